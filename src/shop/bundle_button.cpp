/*
 * Chooses the shop bundle whose offer ends soonest and shows its icon and countdown on a button.
 * Refresh picks the bundle and starts ShowIcon, which waits for the icon object and hands the
 * bundle to the BundleButtonIcon on it. The icon then runs its own one-second countdown and, when
 * no time is left, calls Refresh again so that another bundle can take its place. The conditions
 * at the end are separate from the button, though ShopBundleConditional shares its test for
 * bundles already bought.
 */
#include "shop/bundle_button.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/shop.h"
#include "content/localisation/localise.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "meta/events/asset_place.h"
#include "navigation/state_manager.h"
#include "shop/shop_user_interface.h"
#include "tutorial/tutorial_system.h"

namespace game {

REGISTER(BundleButtonController, BundleButtonIcon, ShopBundleConditional, HasSeenPersonalizedBundleConditional,
         EnableViaShopBundle)

namespace {

// Without a data layer or a purse the answer is false, so a one-time bundle counts as not yet
// bought. A bundle that can be bought repeatedly gives false too.
bool IsBought(const ContentBundleData& bundle) {
    const auto purse = DataLayer::IsNull() ? nullptr : DataLayer::Instance()->UserCurrencyData;
    return bundle.IsOneTimePurchase && purse && purse->HasPurchasedBundle(bundle.OneTimePurchaseID);
}

}  // namespace

// ---- The button ----

void BundleButtonController::Refresh() {
    if (!FeatureController::IsFeatureUnlocked(Feature::Shop)) return SetShown(BundleIconRoot, false);
    // Leaves the button as it was, because nothing can be chosen before the table is loaded.
    if (!ContentLayer::IsTableLoaded<ContentBundleData>()) return;
    const ContentBundleData* next = nullptr;
    for (const auto& [pid, bundle] : ContentLayer::GetTableContents<ContentBundleData>()) {
        const bool is_offered = bundle->AvailableShop && !bundle->AvailableFrom.empty() && bundle->Available() &&
                                !IsBought(*bundle) && FeatureController::IsFeatureUnlocked(bundle->_FeatureRequired);
        // The comparison is strict, so on a tie the earlier bundle in the table stays. With 7200,
        // 3600 and 3600 left, the second is chosen and the third doesn't replace it.
        if (is_offered && (!next || bundle->TimeRemaining() < next->TimeRemaining())) next = bundle;
    }
    SetShown(BundleIconRoot, next);
    if (!next) return;
    const bool is_same = CurrentBundle && CurrentBundle->PID == next->PID;
    CurrentBundle = next;
    // The icon of this bundle is already there, so it isn't loaded again. Its countdown has to be
    // restarted because Cleanup() stops it when the player leaves the map or the hub.
    if (buttonIcon && is_same) return buttonIcon->RestartTextUpdate();
    Start(ShowIcon(next->BundleIcon.empty() ? "ShopBundleIcon_Event" : next->BundleIcon));
}

// Takes the name by value so that the coroutine has its own copy while it is suspended.
engine::Routine BundleButtonController::ShowIcon(std::string name) {
    const engine::Ref<engine::Object> icon = co_await BundleIconRoot->Show(std::move(name));
    if (!icon) co_return;
    buttonIcon = icon->Get<BundleButtonIcon>();
    if (buttonIcon) buttonIcon->Setup(this, CurrentBundle);
}

void BundleButtonController::Cleanup() {
    SetShown(BundleIconRoot, false);
    if (buttonIcon) buttonIcon->Cleanup();
}

void BundleButtonIcon::Setup(BundleButtonController* controller, const ContentBundleData* bundle) {
    Controller = controller;
    CurrentBundle = bundle;
    SetWords(TitleText, bundle ? LocaliseOr(bundle->InterfaceSubtitle) : "");
    UpdateTimerText();
}

// Clears the old timer first, so the icon has one countdown at most. Each run that finds time left
// adds the timer for the next run.
void BundleButtonIcon::UpdateTimerText() {
    Cleanup();
    if (!CurrentBundle) return;
    const double left = CurrentBundle->TimeRemaining();
    if (left > 0) {
        SetWords(TimerText, UtilityMethods::TimeLeft(left));
        TimerTextHandle = TimerManager::AddTimer(1, 1, this, &BundleButtonIcon::UpdateTimerText);
        return;
    }
    SetWords(TimerText, Localise("LOC_DRAFT_LAST_CHANCE"));
    if (Controller) Controller->Refresh();
}

void BundleButtonIcon::RestartTextUpdate() {
    // A handle that is still set means that the countdown is running, so there is nothing to
    // restart.
    if (!TimerTextHandle) UpdateTimerText();
}

void BundleButtonIcon::Cleanup() {
    TimerManager::ClearTimer(std::exchange(TimerTextHandle, {}));
}

void BundleButtonIcon::OnClick() {
    // The section and the tutorial ban are set before the state changes, so they are already in
    // place when the shop is entered.
    ShopUserInterface::Instance()->QueuedShopSection = ShopSection::Bundles;
    TutorialSystem::Instance()->TutorialsProhibited = true;
    StateManager::ChangeState<State::Shop>();
}

// ---- Conditions ----

bool ShopBundleConditional::InternalCheckCondition() const {
    // An empty list gives false, and so does a PID without a content record.
    return std::ranges::any_of(BundlePIDs, [](unsigned pid) {
        const auto* bundle = ContentLayer::GetDataObject<ContentBundleData>(pid);
        return bundle && bundle->Available() && !IsBought(*bundle);
    });
}

bool HasSeenPersonalizedBundleConditional::InternalCheckCondition() const {
    return userCurrencyData && userCurrencyData->PersonalizedBundlesSeenTime.Contains(BundleID);
}

void EnableViaShopBundle::RunEnable() {
    // The condition is read once per call, so the targets keep their state until RunEnable() is
    // called again.
    const bool shown = BundleConditional.CheckCondition() == TargetState;
    for (const auto& target : Targets) SetShown(target, shown);
}

}  // namespace game
