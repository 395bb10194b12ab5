/*
 * Keeps the booster button and its rotating icons in step with the active boosters. Booster
 * events, entering the map or the hub, and a timer set for the earliest expiry all lead to
 * SetButton, which works out afresh what still runs and has the icons brought up to date. The icon
 * list holds at most one icon per booster type, and a coroutine shows them in turn.
 */
#include "rewards/boosters/booster_button.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/records/user_booster_data.h"
#include "data/rules/shop_rules.h"
#include "engine/scene/template.h"
#include "rewards/boosters/booster_collection_view.h"

namespace game {

SYSTEM(BoosterButton)
REGISTER(BoosterIcon, BoosterIcons)

namespace {

constexpr int kTutorial = 49;  // would lead the player to this button; there is no such lesson at present

// Returns null if new content has removed a booster that is still running.
const ContentBoosterData* ContentOf(unsigned pid) {
    return ContentLayer::GetDataObject<ContentBoosterData>(pid);
}

}  // namespace

// ---- The icons ----

void BoosterIcon::SetIcon(BoosterType type) {
    Type = type;
    Icon->SetSprite(CurrencyIconTable::Instance()->GetCurrencyIcon(ZXObjectType::Booster, int(type),
                                                                   UtilityMethods::GetBoosterPID(type)));
}

void BoosterIcons::Init() {
    const UserBoosterData& boosters = *DataLayer::Instance()->UserBoosterData;
    for (const auto& [pid, booster] : boosters.ActiveBoosters)
        if (const ContentBoosterData* content = ContentOf(pid))
            boosters.IsBoosterActivated(pid) ? AddIcon(content->Type) : RemoveIcon(content->Type);
}

void BoosterIcons::AddIcon(BoosterType type) {
    if (std::ranges::any_of(Icons, [type](const auto& icon) { return icon->Type == type; })) return;
    BoosterIcon* icon = engine::Copy(IconTemplate, GetObject());
    icon->SetIcon(type);
    icon->SetActive(Icons.empty());
    Icons.emplace_back(icon);
    // If no icon is current, the first one shows at once instead of waiting for the next switch.
    if (!currentActiveIcon) {
        currentActiveIcon = Icons.front();
        currentActiveIcon->SetActive(true);
    }
}

void BoosterIcons::RemoveIcon(BoosterType type) {
    const auto found = std::ranges::find_if(Icons, [type](const auto& icon) { return icon->Type == type; });
    if (found == Icons.end()) return;
    (*found)->GetObject()->Destroy();
    Icons.erase(found);
}

engine::Routine BoosterIcons::Rotate() {
    co_await engine::NextFrame();
    while (true) {
        ShowNext();
        co_await engine::Seconds(SwitchTimeInSec);
    }
}

void BoosterIcons::ShowNext() {
    if (Icons.empty()) return;
    const auto current = std::ranges::find(Icons, currentActiveIcon);
    // With three icons, index 2 gives (2 + 1) % 3 = 0, so the turn wraps. A current icon that is
    // no longer in the list also leads to 0.
    const size_t next = current == Icons.end() ? 0 : size_t(current - Icons.begin() + 1) % Icons.size();
    // Hide first, then show: a single icon is both the old and the next one, and the other order
    // would leave it hidden.
    if (currentActiveIcon) currentActiveIcon->SetActive(false);
    currentActiveIcon = Icons[next];
    currentActiveIcon->SetActive(true);
    if (IconsAnimator) IconsAnimator->Trigger("Switch");
}

// ---- The button ----

void BoosterButton::OnAwake() {
    GetObject()->SetName("BoosterButton");
    BoosterCollectionView& boosters = *BoosterCollectionView::Instance();
    boosters.OnBoosterActivated.Add(this, &BoosterButton::BoosterActivated);
    boosters.OnBoosterDeactivated.Add(this, &BoosterButton::BoosterDeactivated);
}

void BoosterButton::BoosterActivated(BoosterType type) {
    if (Icons) Icons->AddIcon(type);
    SetButton();
}

void BoosterButton::BoosterDeactivated(BoosterType type) {
    SetButton();
    // Init visits only boosters still in ActiveBoosters. This one was taken out before the event
    // was raised, so its icon has to be removed here.
    if (Icons) Icons->RemoveIcon(type);
}

void BoosterButton::SetButton() {
    const DataLayer& data = *DataLayer::Instance();
    if (!data.UserBoosterData) return;
    // ActiveBoosters also contains boosters that have run out but that the server hasn't ended yet.
    double next_end = 0;
    // Zero means that no running booster was found yet. The first one sets the value and later
    // ones can only lower it: ends at 500 and 300 give 300.
    for (const auto& [pid, booster] : data.UserBoosterData->ActiveBoosters)
        if (ContentOf(pid) && data.UserBoosterData->IsBoosterActivated(pid) &&
            (next_end == 0 || booster.ExpirationTime < next_end))
            next_end = booster.ExpirationTime;
    // The old timer goes even if nothing runs any more. When the new one fires, it calls this
    // method again, which then picks the next booster to end.
    TimerManager::ClearTimer(next_end_);
    if (next_end > 0) next_end_ = TimerManager::AddTimerAtSpecifiedTime(next_end, this, &BoosterButton::SetButton);
    if (ActiveBoosters) ActiveBoosters->SetActive(next_end > 0);
    if (Icons) Icons->Init();
    if (HighlightButton && data.UserGameData->IsTutorialComplete(kTutorial)) HighlightButton->SetActive(false);
}

}  // namespace game
