/*
 * Fills and updates the two lists on the booster screen. BoosterSection does the shared work of
 * copying the template, finding, removing and ordering items, while the derived sections decide
 * what goes in and in what order. BoosterContent passes each change to both, because a booster
 * that starts or ends can leave one list and enter the other. The player's data must be updated
 * before these calls, as the sections read counts and active boosters from it.
 */
#include "rewards/boosters/booster_content.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "data/layer/badges.h"
#include "data/layer/data_layer.h"
#include "data/records/user_booster_data.h"
#include "engine/scene/template.h"

namespace game {

REGISTER(BoosterActiveSection, BoosterAvailableSection, BoosterContent)

namespace {

const UserBoosterData& Owned() {
    return *DataLayer::Instance()->UserBoosterData;
}

}  // namespace

// ---- Both sections ----

void BoosterSection::CreateList() {
    // Items is emptied before the objects are destroyed, so the derived versions can call this and
    // then fill the list anew.
    for (const auto& item : std::exchange(Items, {}))
        if (item) item->GetObject()->Destroy();
}

BoosterItem* BoosterSection::Find(unsigned boosterPID) const {
    const auto found = std::ranges::find_if(Items, [&](const auto& item) { return item->BoosterPId == boosterPID; });
    return found == Items.end() ? nullptr : found->Get();
}

void BoosterSection::Add(unsigned boosterPID, BoosterState state) {
    // A booster that the content no longer has gets no item.
    if (!ContentLayer::GetDataObject<ContentBoosterData>(boosterPID)) return;
    BoosterItem* item = engine::Copy(BoosterItemTemplate, ItemGrid.Get());
    item->InitItem(boosterPID, state);
    Items.emplace_back(item);
}

void BoosterSection::Remove(BoosterItem* item) {
    // The entry leaves the list before its object is destroyed, because Find follows every entry
    // without a null check.
    std::erase_if(Items, [item](const auto& each) { return each == item; });
    item->GetObject()->Destroy();
}

void BoosterSection::SortAndShow(const std::function<double(const BoosterItem&)>& place) {
    Section->SetActive(!Items.empty());
    // Items with equal places keep their order. The loop below then carries the order over to the
    // scene objects.
    std::ranges::stable_sort(Items, {}, [&](const auto& item) { return place(*item); });
    for (size_t i = 0; i < Items.size(); ++i) Items[i]->GetObject()->SetSiblingIndex(int(i));
}

// ---- Active boosters ----

void BoosterActiveSection::CreateList() {
    BoosterSection::CreateList();
    RefreshList();
}

// Also shows boosters that have run out, until the server has ended them.
void BoosterActiveSection::RefreshList() {
    for (const auto& [pid, booster] : Owned().ActiveBoosters)
        if (!Find(pid)) Add(pid, BoosterState::Active);
    Arrange();
}

void BoosterActiveSection::Arrange() {
    // A new item already has its TimeRemaining here, since InitItem sets it for the active state.
    SortAndShow([](const BoosterItem& item) { return item.TimeRemaining; });
}

void BoosterActiveSection::OnActivateBoosterItem(unsigned boosterPID) {
    // Otherwise the list would hold two items with one id, and Find would only reach the first.
    if (BoosterItem* before = Find(boosterPID)) Remove(before);  // one of the same kind that has run out
    Add(boosterPID, BoosterState::Active);
    Arrange();
}

void BoosterActiveSection::OnDeactivateBoosterItem(unsigned boosterPID) {
    if (BoosterItem* item = Find(boosterPID)) Remove(item);
    Arrange();
}

void BoosterActiveSection::ClearTimers() {
    for (const auto& item : Items)
        if (item) item->ClearTimer();
}

// ---- Boosters that the player owns or can buy ----

void BoosterAvailableSection::Arrange() {
    SortAndShow([](const BoosterItem& item) {
        const auto& table = ContentLayer::GetTableContents<ContentBoosterData>();
        // In a table of 10, an owned booster in fourth position gets 3, and one for sale in first
        // position gets 10 + 0. Owned ones thus take 0 to 9 and those for sale 10 to 19.
        double place = item.CurrentBoosterState == BoosterState::Purchasable ? double(table.Size()) : 0;
        for (const auto& [pid, booster] : table) {
            if (pid == item.BoosterPId) break;
            ++place;
        }
        return place;
    });
}

void BoosterAvailableSection::CreateList() {
    BoosterSection::CreateList();
    for (const auto& [pid, count] : Owned().Boosters) Add(pid, BoosterState::Available);
    // This must follow the owned ones, so that Find can keep them from being offered twice. A
    // running booster that the player has no more of is left out until it ends.
    for (const auto& [pid, booster] : ContentLayer::GetTableContents<ContentBoosterData>())
        if (booster->Purchasable && !Owned().IsBoosterActivated(pid) && !Find(pid)) Add(pid, BoosterState::Purchasable);
    Arrange();
}

void BoosterAvailableSection::RefreshList() {
    for (const auto& [pid, count] : Owned().Boosters) {
        BoosterItem* item = Find(pid);
        // An item for sale becomes an owned one in place, so a booster gained from elsewhere
        // doesn't appear twice. Nothing is removed here.
        if (!item)
            Add(pid, BoosterState::Available);
        else if (item->CurrentBoosterState == BoosterState::Purchasable)
            item->SetBoosterState(BoosterState::Available);
        else
            item->UpdateAvailability();
    }
    Arrange();
}

void BoosterAvailableSection::OnActivateBoosterItem(unsigned boosterPID) {
    BoosterItem* item = Find(boosterPID);
    if (!item) return;
    // While some are left, the item stays and shows that one is in use. With none left it goes,
    // and OnDeactivateBoosterItem can offer the booster for sale again later.
    if (Owned().GetBoosterCount(boosterPID) > 0)
        item->UpdateAvailability();
    else
        Remove(item);
}

void BoosterAvailableSection::OnDeactivateBoosterItem(unsigned boosterPID) {
    if (BoosterItem* item = Find(boosterPID)) {
        // UpdateAvailability sets only Active or Available, so calling it on an item for sale
        // would turn that into an owned one.
        if (item->CurrentBoosterState != BoosterState::Purchasable) item->UpdateAvailability();
        return;
    }
    const auto* booster = ContentLayer::GetDataObject<ContentBoosterData>(boosterPID);
    if (booster && booster->Purchasable) Add(boosterPID, BoosterState::Purchasable);
    Arrange();
}

void BoosterAvailableSection::OnPurchaseBoosterItem(unsigned boosterPID) {
    // A bought booster starts at once and moves to the active section. It returns here when it
    // ends.
    if (BoosterItem* item = Find(boosterPID)) Remove(item);
}

// ---- The screen ----

void BoosterContent::Initialize() {
    ActiveSection->CreateList();
    AvailableSection->CreateList();
}

void BoosterContent::ShowContent() {
    // The lists are built when the screen loads, so this picks up boosters gained since then.
    AvailableSection->RefreshList();
    ActiveSection->RefreshList();
    GetObject()->SetActive(true);
    SetBadge(IGNType::BoosterAdded, false);
}

void BoosterContent::ClearTimer() {
    ActiveSection->ClearTimers();
}

void BoosterContent::OnActivateBoosterItem(unsigned boosterPID) {
    ActiveSection->OnActivateBoosterItem(boosterPID);
    AvailableSection->OnActivateBoosterItem(boosterPID);
}

void BoosterContent::OnDeactivateBoosterItem(unsigned boosterPID) {
    ActiveSection->OnDeactivateBoosterItem(boosterPID);
    AvailableSection->OnDeactivateBoosterItem(boosterPID);
}

void BoosterContent::OnPurchaseBooster(unsigned boosterPID) {
    ActiveSection->OnPurchaseBoosterItem(boosterPID);
    AvailableSection->OnPurchaseBoosterItem(boosterPID);
}

}  // namespace game
