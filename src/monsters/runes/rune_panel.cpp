/*
 * Shows the rune slots of one creature beside the runes in the player's bag, and asks the server
 * to put a rune on or take one off. Show stores the creature and subscribes to EquipEnd, Refresh
 * rebuilds the bag list, and ChoosePlace picks the slot and draws everything for it. A button
 * press changes nothing here by itself: RequestRuneChange sends a message, and HandleChange later
 * fetches the creature's new record and draws again. Taking a rune off goes through a second
 * popup, which sends the same message with rune 0.
 */
#include "monsters/runes/rune_panel.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/messages/monsters.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/monsters/rune_effect.h"
#include "data/records/user_currency_data.h"
#include "data/rules/descriptions.h"
#include "data/rules/feature_controller.h"
#include "engine/anim/motion.h"
#include "engine/base/text.h"
#include "engine/scene/atlas.h"
#include "frame/nav_bar_view.h"
#include "monsters/progression/enhance_system.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "shop/missing_money.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(EnhanceRunePanel)
REGISTER(RuneRemoveConfirm)
SYSTEM(GlobalRunePopup)

using engine::Object;
using engine::Ref;

namespace {

const UserCurrencyData& Purse() {
    return *DataLayer::Instance()->UserCurrencyData;
}

engine::Sprite SignOf(const ContentRuneData& rune) {
    return CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::Rune, 0, rune.PID);
}

// The sign needs an Image of its own and a child named "Fits"; both the slots and the large view
// of the chosen rune use this.
void ShowKind(Object& sign, const ContentRuneData& rune, bool suits) {
    sign.Get<engine::Image>()->SetSprite(MonsterFactory::Instance()->GetMonsterCategoryIcon(rune._Affinty, suits));
    sign.Child("Fits")->SetActive(suits);
}

// Returns I to V.
std::string StrengthOf(const ContentRuneData& rune) {
    // Rarity is the index, so 2 gives "III". The clamp keeps the index inside the array: values
    // below 0 give "I" and values above 4 give "V".
    constexpr const char* kNumbers[] = {"I", "II", "III", "IV", "V"};
    return kNumbers[std::clamp(int(rune.Rarity), 0, 4)];
}

// Both directions use this message: a PID in rune puts that rune on, and 0 takes the old one off.
// BrokenRune names the old rune only if there is one and it is not kept, so a paid removal and a
// rune put into a free slot both send 0.
void RequestRuneChange(const MonsterData& monster, int place, unsigned rune, bool keeps_old) {
    const ContentRuneData* old = monster.Runes()[size_t(place)];
    ServerWait::Show();
    EnhanceSystem::Instance()->EquipBegin.Raise();
    Dispatcher::Send(MEquipRune::CMsg{.UserID = OrvaneAccounts::UserID(),
                                      .MonsterID = monster.MUID,
                                      .DesiredRune = rune,
                                      .RuneIndex = place,
                                      .KeepRune = keeps_old,
                                      .BrokenRune = old && !keeps_old ? old->PID : 0});
}

}  // namespace

// ---- Opening ----

void EnhanceRunePanel::OnStart() {
    if (!RuneList) return;
    RuneList->WhenTapped("", [this](int index) {
        // A worn rune has to come off first, so while the slot is taken a tap only shows a tooltip
        // at the slot and leaves Selected alone.
        if (Equipped())
            return ToolTipManager::Instance()->Show("LOC_RUNE_TAKEN", Places[size_t(RuneIndex)]->Get<engine::Image>());
        Selected = Runes[size_t(index)];
        ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
        ShowChosen();
        // The tiles compare themselves with Selected when they are filled, so the list must be
        // refreshed after the choice has changed, or the frame would stay on the old card.
        RuneList->Refresh();
    });
}

void EnhanceRunePanel::Show(int runeIndex, std::shared_ptr<MonsterData> target, std::function<void()> onChange) {
    if (!target) return;
    // The collection's record wins over the one passed in, which may be older. The caller's record
    // serves only if the collection has none with this MUID.
    const auto current = MonsterCollection::Instance()->GetMonsterData(target->MUID);
    TargetMonster = current ? current : std::move(target);
    OnChange = std::move(onChange);
    RuneIndex = runeIndex;
    // Show can run again while the panel is open. Without this removal the panel would be
    // subscribed twice, and HandleChange would run twice for one reply.
    EnhanceSystem::Instance()->EquipEnd.RemoveAll(this);
    EnhanceSystem::Instance()->EquipEnd.Add(this, &EnhanceRunePanel::HandleChange);
    GetObject()->SetActive(true);
    SetWords(Title, Localise("LOC_RUNES_OF", TargetMonster->BaseData->InterfaceName));
    SetPicture(Ground, MonsterFactory::Instance()->GetMonsterElementBackground(TargetMonster->Element));
    SetShown(CraftingButton, FeatureController::IsPlaceOpen(State::Crafting()));
    // The model loads in a routine of its own, and the slots and the list are drawn without
    // waiting for it. The handle is kept so that OnDisable can stop the load.
    loading_ = Start(LoadMonster());
    Refresh();
}

engine::Routine EnhanceRunePanel::LoadMonster() {
    if (!MonsterRoot) co_return;
    const Ref<Object> model = co_await MonsterFactory::LoadMonsterModelForUIMonsterDataAsync(
        TargetMonster, MonsterRoot, {.scaleFactor = 340, .dynamicScale = true});
    model_ = model;
}

void EnhanceRunePanel::Hide() {
    GetObject()->SetActive(false);
}

// Undoes what Show set up: it stops a load that is still running, gives the model back, and drops
// the callback with all that it captured. The singletons are checked first because they may be
// gone before this panel is.
void EnhanceRunePanel::OnDisable() {
    loading_.Stop();
    if (model_ && !MonsterFactory::IsNull()) MonsterFactory::Instance()->UnloadMonsterModel(model_.Get(), true);
    model_ = nullptr;
    OnChange = nullptr;
    if (!EnhanceSystem::IsNull()) EnhanceSystem::Instance()->EquipEnd.RemoveAll(this);
}

// ---- What it shows ----

const ContentRuneData* EnhanceRunePanel::Equipped() const {
    // This reads the record held in TargetMonster, so the answer changes only when HandleChange
    // puts a new record there. RuneIndex must be a valid index into the creature's runes.
    return TargetMonster->Runes()[size_t(RuneIndex)];
}

// This decides whether a rune may be put on at all. Suits is the stricter question, and it affects
// only the preselection and the looks.
bool EnhanceRunePanel::DoesAnything(const ContentRuneData& rune) const {
    return UtilityMethods::DoesAnythingFor(rune, *TargetMonster);
}
bool EnhanceRunePanel::Suits(const ContentRuneData& rune) const {
    return UtilityMethods::DoesMoreFor(rune, *TargetMonster);
}

void EnhanceRunePanel::Refresh() {
    Runes.clear();
    // The loop runs over the content table and not over the purse, so Runes holds pointers to
    // content records. That lets other code compare runes by address.
    for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>())
        if (rune->AvailableShop && Purse().GetCurrency(ZXObjectType::Rune, rune->PID) > 0) Runes.push_back(rune);
    // ChoosePlace relies on this order, rarest first. The sort is stable, so runes of equal rarity
    // keep the order of the table.
    std::ranges::stable_sort(Runes, std::greater(), [](const auto* rune) { return rune->Rarity; });
    ChoosePlace(RuneIndex);
}

void EnhanceRunePanel::ChoosePlace(int runeIndex) {
    // A locked slot only explains itself: the tooltip names the grade that opens it, and RuneIndex
    // and Selected stay as they were. Indexes start at 0 but the unlock table counts from 1, so
    // index 2 asks about slot 3.
    if (runeIndex >= TargetMonster->CurrentRuneSlots()) {
        const MonsterGrade grade = MonsterUpgradeDataTable::Instance()->GetRuneUnlockGrade(runeIndex + 1);
        return ToolTipManager::Instance()->Show(
            Localise("LOC_RUNE_UNLOCK_TOOLTIP", UtilityMethods::GetMonsterGradeLoc(grade)),
            Places[size_t(runeIndex)]->Get<engine::Image>(), {}, false);
    }
    RuneIndex = runeIndex;
    // A worn rune always takes the place of the earlier choice, so the details describe what is in
    // the slot.
    Selected = Equipped();
    // Runes score 2, 1 or 0, and max_element returns the first of equal scores, which is the
    // rarest because of the sort. Scores of 0, 1, 2, 2 pick the third rune. If no rune has an
    // effect, all score 0 and the rarest is chosen, but ShowChosen then hides the equip button.
    if (!Selected && !Runes.empty()) {
        // Prefer the rarest rune that suits the creature, then the rarest that has any effect on it.
        Selected = *std::ranges::max_element(
            Runes, {}, [this](const auto* rune) { return Suits(*rune) ? 2 : int(DoesAnything(*rune)); });
    }
    ShowPlaces();
    ShowChosen();
    SetShown(Empty, Runes.empty());
    if (!RuneList) return;
    RuneList->Show(int(Runes.size()), [this](Object& tile, int index) {
        const ContentRuneData& rune = *Runes[size_t(index)];
        tile.Part<engine::Image>("Sign").SetSprite(SignOf(rune));
        tile.Part<engine::Text>("Strength").SetContent(StrengthOf(rune));
        tile.Part<engine::Text>("Count").SetContent(engine::ToText(Purse().GetCurrency(ZXObjectType::Rune, rune.PID)));
        tile.Child("Fits")->SetActive(Suits(rune));
        // A rune without effect is faded but can still be tapped, and ShowChosen then says that it
        // is useless for this creature.
        engine::Motion::SetFade(&tile, DoesAnything(rune) ? 1 : 0.5f);
        // Selected is the worn rune when the slot is taken, and the bag may hold another of the
        // same kind. The check of Equipped keeps that card from being framed as a choice.
        tile.Get<engine::Image>()->SetSprite(
            engine::FindSprite(&rune == Selected && !Equipped() ? "ui/chosen_card" : "ui/card"));
    });
}

void EnhanceRunePanel::ShowPlaces() {
    const auto runes = TargetMonster->Runes();
    // With five places, a maximum of 3 and 2 slots open now, places 0 and 1 are open, place 2
    // shows the lock, and places 3 and 4 are hidden. Hidden places are skipped before runes[i] is
    // read.
    for (size_t i = 0; i < Places.size(); ++i) {
        Object& place = *Places[i];
        place.SetActive(int(i) < TargetMonster->MaxRuneSlots());
        if (int(i) >= TargetMonster->MaxRuneSlots()) continue;
        const bool is_open = int(i) < TargetMonster->CurrentRuneSlots();
        const ContentRuneData* rune = runes[i];
        place.Get<engine::Image>()->SetSprite(
            engine::FindSprite(int(i) == RuneIndex ? "apothecary/socket_free" : "apothecary/socket"));
        place.Child("Rune")->SetActive(rune);
        if (rune) {
            place.Part<engine::Image>("Rune").SetSprite(SignOf(*rune));
            ShowKind(*place.Child("Rune/Kind"), *rune, Suits(*rune));
        }
        place.Child("Free")->SetActive(is_open && !rune);
        place.Child("Lock")->SetActive(!is_open);
        const MonsterGrade grade = MonsterUpgradeDataTable::Instance()->GetRuneUnlockGrade(int(i) + 1);
        // A worn rune gives its name and strength, an open slot says that it is free, and a locked
        // one names the grade that opens it.
        place.Part<engine::Text>("Name").SetContent(
            rune      ? rune->InterfaceName + " " + StrengthOf(*rune)
            : is_open ? Localise("LOC_RUNE_FREE")
                      : Localise("LOC_RUNE_FROM", UtilityMethods::GetMonsterGradeLoc(grade)));
    }
}

// Selected is null when the slot is free and the bag is empty; the details and both buttons are
// then hidden. The two buttons exclude each other, since one needs a free slot and the other a
// taken one.
void EnhanceRunePanel::ShowChosen() {
    SetShown(Chosen, Selected);
    const bool works = Selected && DoesAnything(*Selected);
    SetShown(EquipButton, works && !Equipped());
    SetShown(RemoveButton, Equipped());
    if (!Selected) return;
    const ContentRuneData& rune = *Selected;
    const bool suits = Suits(rune);
    SetPicture(ChosenSign, SignOf(rune));
    SetWords(ChosenName, rune.InterfaceName + " " + StrengthOf(rune));
    SetWords(ChosenWords, UtilityMethods::DescribeRune(rune, TargetMonster.get()));
    if (ChosenKind) ShowKind(*ChosenKind, rune, suits);
    SetWords(ChosenAffinity, UtilityMethods::DescribeRuneAffinity(rune, TargetMonster.get()));
    if (ChosenAffinity) engine::Motion::SetFade(ChosenAffinity, suits ? 1 : 0.5f);
    // For a rune that works, this line tells the price of taking it off again, so the player sees
    // it before putting the rune on.
    SetWords(ChosenPrice,
             works ? Localise("LOC_RUNE_COMES_OFF", UtilityMethods::LocaliseNumberSeperators(rune.RemovalCostValue))
                   : Localise("LOC_RUNE_USELESS", TargetMonster->BaseData->InterfaceName));
}

// ---- Putting runes on, and taking them off ----

void EnhanceRunePanel::OnEquip() {
    // Selected may be the worn rune itself, hence the test for a free slot. As nothing is replaced
    // here, passing false for keeps_old destroys nothing.
    if (Selected && !Equipped() && DoesAnything(*Selected))
        RequestRuneChange(*TargetMonster, RuneIndex, Selected->PID, false);
}

void EnhanceRunePanel::OnClickRemoveButton() {
    const auto& confirm = GlobalRunePopup::Instance()->RuneRemoveConfirm;
    if (confirm && Equipped()) confirm->Show(RuneIndex, TargetMonster);
}

// The panel and the question belong to no single screen, so both are closed whenever any state is
// left.
void GlobalRunePopup::OnExitState(State::All, State::Type) {
    if (RuneInventoryPanel) RuneInventoryPanel->Hide();
    if (RuneRemoveConfirm) RuneRemoveConfirm->GetObject()->SetActive(false);
}

void EnhanceRunePanel::GoToCrafting() {
    Hide();
    StateManager::ChangeState<State::Crafting>();
}

// Called after the server's reply.
void EnhanceRunePanel::HandleChange() {
    // The record held so far still has the old runes, so the new one must be in place before
    // Refresh reads it. If the creature is no longer in the collection, the panel closes and the
    // callback does not run.
    const auto current = MonsterCollection::Instance()->GetMonsterData(TargetMonster->MUID);
    if (!current) return Hide();
    TargetMonster = current;
    Refresh();
    engine::Motion::Punch(Places[size_t(RuneIndex)], 0.2f);
    // The creature hops higher when the slot now holds a rune than when it has just been emptied.
    engine::Motion::Hop(MonsterRoot, Equipped() ? 40 : 16);
    if (OnChange) OnChange();
}

// ---- The question before a rune is taken off ----

// The question names a price, so it shows the currency bar, which the rune panel would otherwise cover.
void RuneRemoveConfirm::ShowPurse(bool show) {
    // OnEnable and OnDisable call this, so the bar goes away with the question, whichever way it
    // is closed.
    if (NavBarView* bars = NavBarView::Existing()) bars->CurrencyBarOverlayUI(show, this);
}

void RuneRemoveConfirm::Show(int runeIndex, std::shared_ptr<MonsterData> target) {
    RuneIndex = runeIndex;
    TargetMonster = std::move(target);
    const ContentRuneData* rune = TargetMonster->Runes()[size_t(RuneIndex)];
    // Without a rune in the slot there is no price to name, and the question does not open.
    if (!rune) return;
    SetPicture(DonateCostIcon, CurrencyIconTable::Instance()->GetCurrencyIcon(rune->_RemovalCostType, 0, 0));
    SetWords(DonateCostText, UtilityMethods::LocaliseNumberSeperators(rune->RemovalCostValue));
    GetObject()->SetActive(true);
    Get<engine::Popup>()->Open();
}

void RuneRemoveConfirm::OnClickConfirmSaveButton() {
    const ContentRuneData* rune = TargetMonster->Runes()[size_t(RuneIndex)];
    if (!rune) return;
    const PriceTag price{rune->_RemovalCostType, rune->RemovalCostValue};
    // If money is missing, the offer gets this same handler as its callback. A second run reads
    // the rune and the price again and checks the purse anew before Save.
    if (!OfferMissingCurrency(price, this, [this] { OnClickConfirmSaveButton(); })) Save();
}

void RuneRemoveConfirm::Remove(bool keepRune) {
    // Both answers end here. The slot is checked again because this must not send a removal for an
    // empty slot.
    if (!TargetMonster->Runes()[size_t(RuneIndex)]) return;
    Get<engine::Popup>()->Close();
    RequestRuneChange(*TargetMonster, RuneIndex, 0, keepRune);
}

}  // namespace game
