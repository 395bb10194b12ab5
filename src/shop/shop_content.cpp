/*
 * Scrolls the market to a section when the player enters, and decides which headings and
 * promotions are visible. A timer that lives from OnEnterState to OnExitState updates the
 * countdown of today's offers and refreshes them when the time block changes. A promotion has a
 * timer of its own, which takes the banner down and updates its section when the sale ends.
 */
#include "shop/shop_content.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/factions.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/rules/lookup.h"
#include "data/rules/shop_utilities.h"
#include "frame/nav_bar_view.h"
#include "rewards/gacha/gacha_drop_rates.h"
#include "shop/bundle_info.h"
#include "shop/shop_item_base.h"
#include "shop/shop_user_interface.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

REGISTER(ShopContent, ShopHeader, ShopFactionHeader, ShopPromotionBanner)

// ---- The sections ----

void ShopContent::OnListenerAwake() {
    if (AnchoredScrollRect) AnchoredScrollRect->Changed.Add(this, &ShopContent::OnScrolled);
}

void ShopContent::OnScrolled(engine::Vec2 place) {
    // The top is y = 1, so the background is hidden there and appears after a small scroll, for
    // instance at 0.98.
    if (!NavBarView::IsNull()) SetShown(NavBarView::Instance()->ScrollBG, place.y < 0.99f);
}

// Returns the section at which the market opens: one with an item that is new to the player, otherwise one with a
// discount, otherwise None, for the top.
ShopSection ShopContent::ChooseSection() {
    ShopUserInterface& shop = *ShopUserInterface::Instance();
    const auto find = [&](auto test) {
        // The first match in the order of ShopItems wins. Empty slots and records that aren't for
        // sale are passed over.
        const auto found = std::ranges::find_if(shop.ShopItems, [&](const auto& item) {
            return item && item->ShopItemData && item->ShopItemData->AvailableShop && test(*item->ShopItemData);
        });
        return found == shop.ShopItems.end() ? ShopSection::None : (*found)->Section;
    };
    ShopSection section = find([&](const ContentDataObject& item) { return item.New && !shop.HasSeenPID(item.PID); });
    if (section == ShopSection::None) section = find([](const ContentDataObject& item) { return item.PercentOff > 0; });
    shop.UpdateSeenForSection(section);
    return section;
}

void ShopContent::OnEnterState(State::Shop, State::Type) {
    ShopUserInterface& shop = *ShopUserInterface::Instance();
    // A section that other code has queued comes first, and ChooseSection isn't consulted. The
    // exchange below uses it up, so the next visit chooses afresh.
    if (shop.QueuedShopSection == ShopSection::None) shop.QueuedShopSection = ChooseSection();
    GoToSection(std::exchange(shop.QueuedShopSection, ShopSection::None));
    // Set before the first update, which would otherwise compare with the block of an earlier
    // visit and could refresh the offers needlessly.
    PreviousDailyShopTimeBLock = ShopUtilities::GetTimeBlock();
    UpdateDailyStoreTimer();
    DailyStoreRefreshTimer = TimerManager::AddTimer(1, 0, this, &ShopContent::UpdateDailyStoreTimer);
}

void ShopContent::OnExitState(State::Shop, State::Type) {
    if (BundleInfo) BundleInfo->Hide();
    TimerManager::ClearTimer(std::exchange(DailyStoreRefreshTimer, {}));
}

void ShopContent::GoToSection(ShopSection section) {
    if (!AnchoredScrollRect) return;
    const auto& headers = ShopUserInterface::Instance()->ShopHeaders;
    const auto found = std::ranges::find_if(headers, [&](const auto& header) {
        // A hidden heading can't be a target, so a section whose heading is switched off opens the
        // market at the top.
        return header && header->Section == section && header->GetObject()->ActiveSelf();
    });
    AnchoredScrollRect->StopMovement();
    if (found == headers.end()) return AnchoredScrollRect->SetNormalizedPosition({0, 1});
    AnchoredScrollRect->ScrollTo((*found)->GetObject());
}

engine::Sprite ShopContent::GetBGSpriteForCostType(int costType) const {
    // The first entry for the cost type wins, and a type without an entry gives an empty sprite.
    const auto found = std::ranges::find_if(CostTypesToBGSprites, [&](const CostTypeToSprite& entry) {
        return ZXObjectType::FromString(entry.Type) == costType;
    });
    return found == CostTypesToBGSprites.end() ? engine::Sprite() : found->Sprite;
}

// ---- Today's offers ----

void ShopContent::UpdateDailyStoreTimer() {
    SetWords(DailyStoreRefreshTimerText, UtilityMethods::TimeLeft(ShopUtilities::TimeToNextDailyStoreRefresh()));
    const double now = ShopUtilities::GetTimeBlock();
    // Stores the new block and compares the old one in a single step, so a change from 7 to 8
    // refreshes once and the next tick finds 8 on both sides.
    if (std::exchange(PreviousDailyShopTimeBLock, now) != now) ShopUserInterface::Instance()->RefreshDaily();
}

void ShopContent::ShowDailyRefreshToolTip() {
    if (DailyStoreRefreshTimerText)
        ToolTipManager::Instance()->Show(Localise("TOOLTIP_DAILY_SHOP_TIMER", DailyStoreRefreshTimerText->Content()),
                                         DailyStoreRefreshTimerText.Get(), engine::Color(1, 1, 1), false);
}

// ---- Headings ----

void ShopHeader::Setup() {
    // A heading without a Screen depends only on its feature.
    const bool is_there = !Screen || FeatureController::IsPlaceOpen(Screen);
    GetObject()->SetActive(is_there && FeatureController::IsFeatureUnlocked(FeatureRequired));
}

void ShopFactionHeader::Setup() {
    // The general rules run first, and the faction can only narrow them: a heading that they hid
    // stays hidden. A heading for a faction is also hidden if there is no user.
    ShopHeader::Setup();
    const auto user = UtilityMethods::User();
    if (faction == Faction::None || !GetObject()->ActiveSelf()) return;
    const unsigned wanted =
        faction == Faction::Spike ? ContentFactionData::FactionAPID : ContentFactionData::FactionBPID;
    GetObject()->SetActive(user && user->faction == wanted);
}

// ---- Promotions ----

void ShopPromotionBanner::Setup() {
    // Setup can run again, so the old timer is stopped first. The banner starts hidden, and each
    // early return below leaves it so.
    Cleanup();
    GetObject()->SetActive(false);
    ReferenceSaleItem = ContentLayer::GetDataObject(PromoReferencePID);
    if (!ReferenceSaleItem || !ReferenceSaleItem->AvailableShop || !ReferenceSaleItem->Available()) return;
    const bool has_time = ReferenceSaleItem->_AvailableBegin > 0;
    SetShown(TimerRoot, has_time);
    GetObject()->SetActive(true);
    // Without a start time or a TimerRoot no timer runs, and the banner stays as it is until Setup
    // runs again.
    if (!TimerRoot || !has_time) return;
    // The timer has to exist before the direct call, because UpdateTimerText returns at once when
    // the handle is empty.
    PromoTimerHandle = TimerManager::AddTimer(1, 0, this, &ShopPromotionBanner::UpdateTimerText);
    UpdateTimerText();
}

void ShopPromotionBanner::UpdateTimerText() {
    if (!PromoTimerHandle) return;
    SetWords(TimerText, UtilityMethods::TimeLeft(ReferenceSaleItem->TimeRemaining()));
    if (ReferenceSaleItem->Available()) return;
    // The timer is stopped and the banner hidden before the section is updated, so that these
    // steps can't undo what the update does.
    Cleanup();
    GetObject()->SetActive(false);
    ShopUserInterface::Instance()->UpdateShopSection(SectionToRefresh);
}

void ShopPromotionBanner::Cleanup() {
    // The exchange leaves the handle empty, which is how UpdateTimerText knows that the countdown
    // is over.
    TimerManager::ClearTimer(std::exchange(PromoTimerHandle, {}));
}

}  // namespace game
