/*
 * Fills the pop-ups for eggs and turns their buttons into requests to the server. The actions
 * follow one pattern: check the rules against the player's current data, show the server wait,
 * then send a message; the player's data isn't changed here. While the wait is showing, further
 * requests are refused, so a double tap sends just one. Prices that change with time are redrawn
 * by a timer, which is cleared when the pop-up is disabled, and are worked out again before gems
 * are spent.
 */
#include "monsters/incubation/egg_popups.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/base/dispatcher.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/messages/monsters.h"
#include "data/monsters/incubators_and_runes.h"
#include "data/records/user_currency_data.h"
#include "data/rules/descriptions.h"
#include "data/rules/prices.h"
#include "engine/core/clock.h"
#include "engine/ui/popup.h"
#include "loot/rollable_managers.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/progression/incubator_system.h"
#include "navigation/busy.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/gacha/gacha_drop_rates.h"
#include "shop/missing_money.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(EggInfoItem, HatchOptionsPopUp, IncubatorSkipPopup, EggSellPopup)

namespace {

const UserCurrencyData& Purse() {
    return *DataLayer::Instance()->UserCurrencyData;
}

void OpenPopup(const engine::Component& content) {
    content.Get<engine::Popup>()->Open();
}
void ClosePopup(const engine::Component& content) {
    // Closing is also requested for pop-ups that were never opened, as when
    // IncubatorSkipPopup::Show gets an egg that is already done.
    if (content.GetObject()->ActiveSelf()) content.Get<engine::Popup>()->Close();
}

// Must be checked before the player pays gems for a creature. If there is no room for it, a pop-up says so.
bool HasRoom() {
    return MonsterCollectionSystem::Instance()->CanAddMonster(true, 1);
}

}  // namespace

void EggInfoItem::Initialise(const ContentSubCurrencyData* egg) {
    // For null, or a currency that isn't an egg, the shares on display stay as they are.
    if (!egg || egg->SubCurrencyType != SubCurrencyType::Egg) return;
    const auto table = EggHatchingRollableManager::Instance()->GetTable(egg->eggData.Reward.Reward);
    ShowShares(GetRarityShares(table.get()), Rarities);
}

// ---- An egg in the basket ----

void HatchOptionsPopUp::Show(unsigned eggPID) {
    EggPID = eggPID;
    // Reads EggPID, so that has to be set first. It runs before the pop-up opens, so that the
    // texts already belong to this egg.
    RefreshPopUp();
    if (EggInfoItem) EggInfoItem->Initialise(ContentLayer::GetDataObject<ContentSubCurrencyData>(eggPID));
    SetWords(EggName, CurrencyIconTable::Instance()->GetCurrencyName(ZXObjectType::Egg, 1, eggPID));
    SetPicture(EggIcon, UtilityMethods::GetSubCurrencyIcon(eggPID));
    OpenPopup(*this);
    // The handle is tested because Show may be called again while the pop-up is open, and a second
    // timer would lose track of the first. OnDisable empties the handle, so the next opening
    // starts a new one.
    if (!RefreshHandle && !IsTutorialRunning())
        RefreshHandle = TimerManager::AddTimer(1, 0, this, &HatchOptionsPopUp::RefreshPopUp);
}

// Also called by a timer, because the time and the price depend on how long a booster still lasts.
void HatchOptionsPopUp::RefreshPopUp() {
    const DataLayer& data = *DataLayer::Instance();
    const double time = UtilityMethods::GetHatchingTime(EggPID, *data.UserBoosterData);
    if (time <= 0) return;
    SetWords(IncubateTimer, UtilityMethods::LocaliseTimeSpan(engine::TimeSpan::FromSeconds(time), false));
    // Kept in a field because InstantHatch checks the purse against the same number that the
    // player sees.
    HatchingCost = UtilityMethods::GetInstantHatchingCost(EggPID, *data.UserBoosterData, *data.UserGameData);
    SetWords(InstantHatchCost, UtilityMethods::LocaliseNumberSeperators(HatchingCost));
    TutorialSkip = false;
}

void HatchOptionsPopUp::Close() {
    ClosePopup(*this);
}

void HatchOptionsPopUp::Incubate() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    const auto incubator = IncubatorSystem::GetFreeIncubator();
    // The test for a free nest must stay in front, since the next check receives its pointer. The
    // nest is picked at the moment of the tap, not when the pop-up opened.
    if (!incubator || UtilityMethods::WhyNotIncubate(incubator.get(), EggPID, Purse()) || ServerWait::Showing()) return;
    ServerWait::Show();
    Dispatcher::Send(
        MBeginIncubation::CMsg{.UserID = OrvaneAccounts::UserID(), .IncubatorID = incubator->ID, .EggPID = EggPID});
}

// Costs gems. A player who has too few is offered more first.
void HatchOptionsPopUp::InstantHatch() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    // Even an egg that hatches at once needs a free nest. HasRoom comes last because it can open a
    // pop-up of its own, which shouldn't appear if another check already stops the tap.
    if (!IncubatorSystem::GetFreeIncubator() || ServerWait::Showing() || !HasRoom()) return;
    RefreshPopUp();  // while a booster runs, the price can change from one minute to the next
    // The callback starts InstantHatch from the top, so the nest, the room and the price are all
    // checked again after the player has got more gems.
    if (OfferMissingCurrency({ZXObjectType::HardCurrency, HatchingCost}, this, [this] { InstantHatch(); })) return;
    if (!UtilityMethods::WhyNotHatchAtOnce(EggPID, HatchingCost, Purse())) DoInstantHatching();
}

// Makes no checks itself, so call it only after those in InstantHatch. The message names the egg
// but not the price.
void HatchOptionsPopUp::DoInstantHatching() const {
    ServerWait::Show();
    Dispatcher::Send(
        MInstantHatching::CMsg{.UserID = OrvaneAccounts::UserID(), .EggPID = EggPID, .TutorialSkip = TutorialSkip});
}

// ---- An egg in a nest ----

void IncubatorSkipPopup::Show(std::shared_ptr<PlayerIncubatorData> incubator) {
    Incubator = std::move(incubator);
    // Once the egg is ready, the next tick ends up here and the pop-up closes by itself.
    if (!Incubator || Incubator->TimeRemaining() <= 0) return Close();
    const DataLayer& data = *DataLayer::Instance();
    Cost = UtilityMethods::GetSkipCost(*Incubator, *data.UserGameData);
    SetWords(CostText, UtilityMethods::LocaliseNumberSeperators(Cost));
    SetPicture(EggIcon, UtilityMethods::GetSubCurrencyIcon(Incubator->EggPID));
    if (!GetObject()->ActiveSelf()) OpenPopup(*this);
    if (!RefreshHandle) RefreshHandle = TimerManager::AddTimer(1, 0, this, &IncubatorSkipPopup::Refresh);
}

void IncubatorSkipPopup::Close() {
    // The handle is emptied as the timer is cleared, so that a later Show can start a new one.
    TimerManager::ClearTimer(std::exchange(RefreshHandle, {}));
    ClosePopup(*this);
}

void IncubatorSkipPopup::Skip() {
    if (!Incubator || ServerWait::Showing()) return;
    Refresh();  // since the pop-up was drawn, the price may have fallen, or the egg may have become ready
    // Refresh may just have closed the pop-up, but it leaves Incubator set, so the time can still
    // be read here.
    if (Incubator->TimeRemaining() <= 0 || !HasRoom()) return;
    if (OfferMissingCurrency({ZXObjectType::HardCurrency, Cost}, this, [this] { Skip(); })) return;
    ServerWait::Show();
    Dispatcher::Send(MSkipIncubation::CMsg{.UserID = OrvaneAccounts::UserID(), .IncubatorID = Incubator->ID});
}

// ---- Selling eggs ----

void EggSellPopup::Show(unsigned eggPID) {
    // Ends a press left over from the last time, which would otherwise go on changing the amount
    // for the new egg.
    Hold(0);
    IsSold = false;
    SelectedEggPID = eggPID;
    CurrentEggCount = 1;
    // Read once per opening, as the limit for the buttons. ConfirmPressed checks the purse again.
    MaxEggCanSell = Purse().GetCurrency(ZXObjectType::Egg, eggPID);
    SetPicture(EggIcon, UtilityMethods::GetSubCurrencyIcon(eggPID));
    SetWords(EggName, CurrencyIconTable::Instance()->GetCurrencyName(ZXObjectType::Egg, 1, eggPID));
    SetShown(SellWarning, UtilityMethods::ShowEggSellRarityWarning(eggPID));
    ShowAmounts();
    OpenPopup(*this);
    if (PopupAnim) PopupAnim->Trigger("Enter");
}

void EggSellPopup::Hide() {
    if (PopupAnim) PopupAnim->Trigger("Exit");
    ClosePopup(*this);
}

// Call this after each change of the amount. It also limits stepping, because Update stops at a
// disabled button: with 3 eggs, "increase" is disabled at 3 and "decrease" at 1.
void EggSellPopup::ShowAmounts() {
    if (DecreaseButton) DecreaseButton->SetInteractable(CurrentEggCount > 1);
    if (IncreaseButton) IncreaseButton->SetInteractable(CurrentEggCount < MaxEggCanSell);
    if (SellButton)
        SellButton->SetInteractable(!UtilityMethods::WhyNotSellEggs(SelectedEggPID, CurrentEggCount, Purse()));
    SetWords(EggAmount, std::to_string(CurrentEggCount));
    const int coins = CurrentEggCount * UtilityMethods::GetEggSellValue(SelectedEggPID);
    SetWords(SoftCurrencyAmount, "+" + UtilityMethods::LocaliseNumberSeperators(coins));
}

void EggSellPopup::Hold(int direction) {
    direction_ = direction;
    UpdateRate = direction == 0 ? 0 : ButtonHoldRate;  // the first step comes at once
}

void EggSellPopup::Update() {
    if (direction_ == 0) return;
    const auto& button = direction_ > 0 ? IncreaseButton : DecreaseButton;
    // Reached when a held button hits its limit, or when a disabled one is pressed. Hold(0) ends
    // the press, so the sound plays once and not in every frame.
    if (!button || !button->Interactable()) {
        ZXAudioManager::PlayOneShot(SoundEvent::TapInvalid);
        return Hold(0);
    }
    UpdateRate += engine::Clock::Delta();
    // Hold starts the count at the full 0.15 seconds, so the first Update steps. Step then sets it
    // to 0: with frames of 0.016 seconds, the next step follows after ten frames, at 0.16.
    if (UpdateRate >= ButtonHoldRate) Step(direction_);
}

void EggSellPopup::Step(int by) {
    // std::clamp requires that the upper bound isn't below the lower one. The inner max ensures
    // this when the player has no eggs; the amount then stays 1.
    CurrentEggCount = std::clamp(CurrentEggCount + by, 1, std::max(1, MaxEggCanSell));
    UpdateRate = 0;
    ShowAmounts();
    if (CoinRewardAnimator) CoinRewardAnimator->Trigger("Update");
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
}

void EggSellPopup::ConfirmPressed() {
    if (IsSold || ServerWait::Showing() || UtilityMethods::WhyNotSellEggs(SelectedEggPID, CurrentEggCount, Purse()))
        return;
    // Blocks a second sale even after the server wait has gone; Show resets it for the next one.
    IsSold = true;
    ServerWait::Show();
    Dispatcher::Send(
        MSellEggs::CMsg{.UserID = OrvaneAccounts::UserID(), .EggPID = SelectedEggPID, .EggCount = CurrentEggCount});
}

void EggSellPopup::SoftCurrecnyTooltip(const engine::Component* target) {
    ToolTipManager::Instance()->Show("TOOLTIP_REWARD_SOFTCURRENCY", target);
}
void EggSellPopup::ManastoneTooltip(const engine::Component* target) {
    ToolTipManager::Instance()->Show("LOC_HATCHERY_SELL_CONFIM_MANA_TOOLTIP", target);
}

}  // namespace game
