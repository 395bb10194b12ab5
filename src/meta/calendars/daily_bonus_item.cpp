/*
 * Keeps the market's entry for the daily wheel up to date and opens the wheel on a tap. Setup
 * hides the entry while the feature is locked; otherwise it connects the button and starts a timer
 * that calls Refresh, until Cleanup stops it. No state of the turn is stored here: each refresh
 * and each tap asks the player's currency data again.
 */
#include "meta/calendars/daily_bonus_item.h"

#include "content/localisation/localise.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/rules/feature_controller.h"
#include "meta/calendars/daily_bonus_system.h"
#include "shop/ads.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(DailyBonusItem)

void DailyBonusItem::Setup() {
    const bool is_open = FeatureController::IsFeatureUnlocked(Feature::DailyBonus);
    GetObject()->SetActive(is_open);
    // Stopped before the check, so that a repeated Setup neither leaves a second timer running nor
    // refreshes an entry that is now hidden.
    TimerManager::ClearTimer(CountdownTimer);
    if (!is_open) return;
    if (ButtonComponent) {
        // Setup may run again on the same button, and a second handler would handle one tap twice.
        ButtonComponent->Clicked.RemoveAll();
        ButtonComponent->Clicked.Add(this, &ShopItemBase::PurchaseItem);
    }
    Refresh();
    CountdownTimer = TimerManager::AddTimer(1, 0, this, &DailyBonusItem::Refresh);
}

void DailyBonusItem::Refresh() {
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    const DailyBonusCanPlayResult turn = purse.CanPlayDailyBonus();
    // An ad turn counts here only while an ad is ready; otherwise the waiting time is shown.
    const bool is_free = turn == DailyBonusCanPlayResult::True,
               has_ad = turn == DailyBonusCanPlayResult::Ad && Ads::Instance()->IsReady(AdPlacementID::DailySpin);
    SetShown(BonusPanel, is_free || has_ad);
    SetWords(CostTextComponent, Localise(is_free ? "LOC_DAILY_BONUS_FREE" : "LOC_DAILY_BONUS_AD"));
    const auto left = engine::TimeSpan::FromSeconds(purse.TimeUntilDailyBonusRefresh());
    SetWords(NextFreeText, is_free || has_ad
                               ? Localise("LOC_WHEEL_RULES")
                               : Localise("LOC_DAILY_BONUS_PANEL_COMEBACK", UtilityMethods::LocaliseTimeSpan(left)));
}

void DailyBonusItem::Cleanup() {
    TimerManager::ClearTimer(CountdownTimer);
    ShopItemBase::Cleanup();
}

// Opens the wheel even if the turn costs an ad: the player first chooses a token there, and then starts the ad.
void DailyBonusItem::PurchaseItemInternal() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    // Unlike Refresh, this doesn't ask whether an ad is ready.
    if (DataLayer::Instance()->UserCurrencyData->CanPlayDailyBonus() != DailyBonusCanPlayResult::False)
        DailyBonusSystem::Instance()->ShowDailyBonus();
}

}  // namespace game
