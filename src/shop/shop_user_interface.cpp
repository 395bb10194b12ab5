/*
 * Runs the market's screen and the pop-ups around a purchase. LoadStateData() collects the items,
 * headers and banners below the content; entering the market sets them up, leaving it cleans them
 * up, and UnloadStateData() drops the lists. Items open their question through
 * ShowPurchaseConfirmation(), which keeps the pop-up in PurchaseConfirmationPopUp for the
 * listeners and for closing it. The shop's events then cover and uncover the screen and announce
 * the result. The list of seen PIDs is read on loading, and written back only on leaving the
 * market.
 */
#include "shop/shop_user_interface.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/catalogue/shop.h"
#include "content/types/object_type.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/rules/shop_utilities.h"
#include "data/rules/stats.h"
#include "engine/base/contains.h"
#include "engine/data/formats.h"
#include "engine/platform/preferences.h"
#include "frame/nav_bar_view.h"
#include "frame/pop_up_handler.h"
#include "loot/rollable_managers.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "notify/ig_notification_system.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/gacha/gacha_drop_rates.h"
#include "rewards/gacha/gacha_system.h"
#include "rewards/hud/currency_fly_up.h"
#include "shop/bundle_info.h"
#include "shop/daily_store_item.h"
#include "shop/daily_subscription_items.h"
#include "shop/shop.h"
#include "shop/shop_content.h"
#include "shop/shop_purchase_confirmation.h"
#include "tutorial/tutorial_system.h"
#include "ui/popups/information_pop_up.h"
#include "ui/zx_audio_manager.h"

using engine::Ref;

namespace game {

SYSTEM(ShopUserInterface)

namespace {

constexpr const char* kSeen = "Shop_Seen_PIDs";

// Returns whether new items in this section are marked as seen when the market opens there. In other sections they stay
// new, so the market keeps opening there.
bool RemembersSeen(ShopSection section) {
    // UpdateShopSection() uses the same test, so a section added here is also refreshed by it.
    return section == ShopSection::SoftCurrency || section == ShopSection::HardCurrency ||
           section == ShopSection::Bundles || section == ShopSection::Faction;
}

template <class T>
std::vector<Ref<T>> AllBelow(const engine::Component& root) {
    // The parts are kept as references, so that the loops over these lists can skip those that no
    // longer exist.
    std::vector<Ref<T>> found;
    for (T* part : root.GetObject()->GetAllInChildren<T>(true)) found.emplace_back(part);
    return found;
}

}  // namespace

// Must subscribe before all others, so that it uncovers the screen first: another listener may start the next purchase
// at once, which covers the screen again.
void ShopUserInterface::OnAwake() {
    Shop::Instance()->TransactionBegin.Add(this, &ShopUserInterface::OnTransactionBegin);
    Shop::Instance()->TransactionComplete.Add(this, &ShopUserInterface::OnTransactionComplete);
}

// ---- Entering and leaving the market ----

engine::Routine ShopUserInterface::LoadStateData() {
    co_await engine::Until([] { return GachaRewardsRollableManager::Instance()->IsInitialised; });
    ContentComponent = ScreenContent<ShopContent>(State::Shop());
    if (ContentComponent) {
        ShopItems = AllBelow<ShopItemBase>(*ContentComponent);
        ShopHeaders = AllBelow<ShopHeader>(*ContentComponent);
        ShopPromotionBanners = AllBelow<ShopPromotionBanner>(*ContentComponent);
    }
    // Cleared first, so that a missing or unreadable preference gives an empty list, and all items
    // count as not seen.
    SeenPIDS.DataList.clear();
    if (engine::Preferences::Has(kSeen))
        if (const auto seen =
                engine::FromJson<SerialisableDataList<unsigned>>(engine::Preferences::GetText(kSeen), kSeen))
            SeenPIDS.DataList = seen->DataList;
    // The records are looked up already here, not just on entering, because HasNewItem() reads
    // them and can be asked before the market opens.
    for (const auto& item : ShopItems)
        if (item) item->GetShopItemData();
    co_await engine::Until([] { return Shop::IsInitialised; });
}

engine::Routine ShopUserInterface::UnloadStateData() {
    SeenPIDS.DataList.clear();
    ShopItems.clear();
    ShopHeaders.clear();
    ShopPromotionBanners.clear();
    // From here on, methods that test ContentComponent do nothing or return null.
    ContentComponent = nullptr;
    co_return;
}

void ShopUserInterface::OnEnterState(State::Shop, State::Type previousState) {
    if (!ContentComponent) return;
    if (previousState != State::Hatch()) ZXAudioManager::PlayOneShot(SoundEvent::ShopEnter);
    // Odds registered during an earlier visit are dropped; ShowGachaDropRates() registers them
    // again when they are asked for.
    if (ContentComponent->GachaDropRates) ContentComponent->GachaDropRates->ClearDropRates();
    ContentComponent->GetObject()->SetActive(true);
    // Fetched before the items are set up, in the same order as in RefreshDaily().
    DailyItemData = ShopUtilities::GetDailyStoreItems(0);
    // All records are renewed before the first Setup(), since offers may have begun or ended since
    // the market was loaded.
    for (const auto& item : ShopItems)
        if (item) item->GetShopItemData();
    for (const auto& item : ShopItems)
        if (item) item->Setup();
    for (const auto& header : ShopHeaders)
        if (header) header->Setup();
    for (const auto& banner : ShopPromotionBanners)
        if (banner) banner->Setup();
    // Comes last, because it counts the items that Setup() left active and needs the header's own
    // Setup() to be done.
    UpdateHeaderVisibilty(ShopSection::Bundles);
}

void ShopUserInterface::OnExitState(State::Shop, State::Type) {
    ShowGachaDropRates(false);
    if (PurchaseConfirmationPopUp) {
        // A question can still be open when the player leaves. Its listeners go first, so that it
        // no longer reports to an item of a closed market.
        PurchaseConfirmationPopUp->ClearEvents();
        HidePurchaseConfirmation();
    }
    DailyItemData.clear();
    for (const auto& item : ShopItems)
        if (item) item->Cleanup();
    for (const auto& banner : ShopPromotionBanners)
        if (banner) banner->Cleanup();
    if (ContentComponent) ContentComponent->GetObject()->SetActive(false);
    TutorialSystem::Instance()->TutorialsProhibited = false;
    // What UpdateSeenForSection() adds is held only in memory until this point.
    engine::Preferences::SetText(kSeen, engine::ToJson(SeenPIDS));
}

// ---- What the player has seen ----

bool ShopUserInterface::HasSeenPID(unsigned pid) const {
    return engine::Contains(SeenPIDS.DataList, pid);
}

bool ShopUserInterface::HasPresent() const {
    const auto purse = DataLayer::Instance()->UserCurrencyData;
    // There may be no currency data yet; then there is no present to announce.
    if (!purse || !FeatureController::IsFeatureUnlocked(Feature::DailyShop)) return false;
    // Fetched anew, because DailyItemData is emptied when the player leaves the market, and this
    // can be asked from elsewhere.
    const auto offers = ShopUtilities::GetDailyStoreItems(0);
    // The position in the list is also the slot number that the purchase check expects, so the
    // offers must not be filtered or sorted before this loop.
    for (int slot = 0; slot < int(offers.size()); ++slot)
        if (offers[size_t(slot)].CostType == ZXObjectType::Free && purse->CanPurchaseDailyItem(slot)) return true;
    return false;
}

bool ShopUserInterface::HasNewItem() const {
    return std::ranges::any_of(ShopItems, [this](const Ref<ShopItemBase>& item) {
        const ContentDataObject* sold = item ? item->ShopItemData : nullptr;
        // An item counts only while its record is marked as new, is in the shop and hasn't been
        // seen. One such item is enough.
        return sold && sold->New && sold->AvailableShop && !HasSeenPID(sold->PID);
    });
}

void ShopUserInterface::UpdateSeenForSection(ShopSection section) {
    if (!RemembersSeen(section)) return;
    // Adding only what is missing keeps the saved list free of duplicates, however often the
    // section is visited.
    for (const auto& item : ShopItems)
        if (item && item->ShopItemData && item->Section == section) SeenPIDS.AddUnique(item->ShopItemData->PID);
}

// ---- The sections ----

void ShopUserInterface::UpdateShopSection(ShopSection section) {
    if (!RemembersSeen(section)) return;
    for (const auto& item : ShopItems) {
        // Items that had no record when they were last looked up are skipped, so this doesn't
        // bring them into view.
        if (!item || !item->ShopItemData || item->Section != section) continue;
        item->GetShopItemData();
        item->Setup();
    }
    IGNotificationSystem::Instance()->OnEnterNavBarState();
}

void ShopUserInterface::Refresh(unsigned pid) {
    if (!StateManager::IsState<State::Shop>()) return;
    for (const auto& item : ShopItems) {
        // The PID is compared before the record is renewed, because GetShopItemData() may move the
        // item on to another candidate. The loop doesn't stop at the first match: the same record
        // can be sold in several places.
        if (!item || !item->ShopItemData || item->ShopItemData->PID != pid) continue;
        item->GetShopItemData();
        item->Setup();
    }
    // The header's Setup() has to come before the check below, which can hide a header but can't
    // show it again.
    for (const auto& header : ShopHeaders)
        if (header && header->Section == ShopSection::Bundles) header->Setup();
    UpdateHeaderVisibilty(ShopSection::Bundles);
}

void ShopUserInterface::UpdateHeaderVisibilty(ShopSection section) {
    const auto header =
        std::ranges::find_if(ShopHeaders, [&](const auto& each) { return each && each->Section == section; });
    // A header that is already hidden stays so, whatever its section holds. It may be closed to
    // the player, and active items alone must not reveal it.
    if (header == ShopHeaders.end() || !(*header)->GetObject()->ActiveSelf()) return;
    // With two items in the section, one active item keeps the header; once both are inactive, it
    // is hidden.
    const bool has_any = std::ranges::any_of(ShopItems, [&](const Ref<ShopItemBase>& item) {
        return item && item->Section == section && item->GetObject()->ActiveSelf();
    });
    (*header)->GetObject()->SetActive(has_any);
}

void ShopUserInterface::RefreshDaily() {
    DailyItemData = ShopUtilities::GetDailyStoreItems(0);
    // The cast gives null both for an item of another class and for an empty reference, so no
    // separate test is needed.
    for (const auto& item : ShopItems)
        if (auto* slot = dynamic_cast<DailyStoreItem*>(item.Get())) slot->Setup();
}

std::vector<const ContentBundleData*> ShopUserInterface::GetActiveBundleData() const {
    return Shop::Instance()->GetAvailableItemsByType<ContentBundleData>();
}

BundleInfo* ShopUserInterface::BundleInfo() const {
    return ContentComponent ? ContentComponent->BundleInfo.Get() : nullptr;
}

void ShopUserInterface::ShowSubscriptionPurchased(unsigned pid) {
    if (!StateManager::IsState<State::Shop>()) return;
    for (const auto& item : ShopItems) {
        auto* paper = dynamic_cast<DailySubscriptionShopItem*>(item.Get());
        if (!paper || !paper->ShopItemData || paper->ShopItemData->PID != pid) continue;
        // Sets the item up again before the header is checked, because this can change whether the
        // item is active.
        paper->Setup();
        UpdateHeaderVisibilty(ShopSection::Bundles);
        // The timer's function holds a reference to the notice instead of a pointer to the item,
        // and can thus tell whether the notice still exists when it runs.
        const Ref<SubscriptionPurchasedPopUp> notice = paper->SubscriptionPurchasedPopup;
        TimerManager::AddTimer(0.5, 1, this, [notice, pid] {
            // The player may have left the market while the timer ran, so the screen is checked a
            // second time.
            if (!notice || !StateManager::IsState<State::Shop>()) return;
            // The statistic is logged in the function given to Show(), together with hiding the
            // notice, and not when the purchase is made.
            notice->Show([notice, pid] {
                notice->Hide();
                ZXAudioManager::PlayOneShot(SoundEvent::BtnBack);
                Stats::LogStat(OrvaneAccounts::UserID(), StatType::PurchaseDailySubscription, -1, {Stats::PID(pid)});
            });
        });
    }
}

// ---- Confirmations ----

PurchaseConfirmation* ShopUserInterface::Ask(const std::string& title, const std::string& purchaseCost, int costType) {
    PurchaseConfirmation* question = PopUpHandler::Instance()->RequestPopUp(
        PopUpHandler::PopUpType::ShopPurchaseConfirmation, title, "LOC_CONFIRMATION_BODY", purchaseCost, costType);
    // The listeners of the items and HidePurchaseConfirmation() find the question through this
    // member, so each new question has to be stored here.
    PurchaseConfirmationPopUp = question;
    return question;
}

PurchaseConfirmation* ShopUserInterface::ShowPurchaseConfirmation(const engine::Sprite& icon,
                                                                  const std::string& itemName,
                                                                  const std::string& purchaseCost,
                                                                  const std::string& quantity, int costType,
                                                                  const std::string& description, bool showCurrency) {
    // Only the title is added here; the version below does the work.
    return ShowPurchaseConfirmation(icon, itemName, purchaseCost, quantity, costType, description,
                                    "LOC_CONFIRM_PURCHASE", showCurrency);
}

PurchaseConfirmation* ShopUserInterface::ShowPurchaseConfirmation(const engine::Sprite& icon,
                                                                  const std::string& itemName,
                                                                  const std::string& purchaseCost,
                                                                  const std::string& quantity, int costType,
                                                                  const std::string& description,
                                                                  const std::string& title, bool showCurrency) {
    PurchaseConfirmation* question = Ask(title, purchaseCost, costType);
    // The cast is null if there is no pop-up or if it is of a simpler class. The picture and
    // details are then left out, but the caller still gets the question.
    if (auto* with_picture = dynamic_cast<ShopPurchaseConfirmation*>(question))
        with_picture->SetShopItemDetails(icon, itemName, quantity, showCurrency, description);
    return question;
}

PurchaseConfirmation* ShopUserInterface::ShowPurchaseConfirmation(
    const engine::Sprite& icon, const std::string& itemName, const std::string& purchaseCost,
    const std::string& quantity, int costType, const std::string& description, const ContentGachaData& gachaData,
    const std::vector<unsigned>& gachaPids, bool showCurrency) {
    // Differs from the versions above in that the details also carry the hatchery and its PIDs, so
    // that the odds can be shown with the question.
    PurchaseConfirmation* question = Ask("LOC_CONFIRM_PURCHASE", purchaseCost, costType);
    if (auto* with_picture = dynamic_cast<ShopPurchaseConfirmation*>(question))
        with_picture->SetShopItemDetails(icon, itemName, quantity, gachaData, gachaPids, showCurrency, description);
    return question;
}

PurchaseConfirmation* ShopUserInterface::ShowPurchaseConfirmation(int type, const ContentMonsterData* monsterTokenData,
                                                                  int rarityTokenData, const std::string& itemName,
                                                                  const std::string& purchaseCost,
                                                                  const std::string& quantity, int costType,
                                                                  bool showCurrency, const std::string& description) {
    // Two kinds are in play here: type says whether a creature or a token is shown, and costType
    // is the kind of the price.
    PurchaseConfirmation* question = Ask("LOC_CONFIRM_PURCHASE", purchaseCost, costType);
    if (auto* with_picture = dynamic_cast<ShopPurchaseConfirmation*>(question))
        with_picture->SetShopItemDetails(type, monsterTokenData, rarityTokenData, itemName, quantity, showCurrency,
                                         description);
    return question;
}

// Can be called when no question was ever opened. The member isn't reset here, so the bar can be
// given the same pop-up after its removal.
void ShopUserInterface::HidePurchaseConfirmation() {
    if (!PurchaseConfirmationPopUp) return;
    PopUpHandler::Instance()->RemovePopUp(*PurchaseConfirmationPopUp);
    if (!NavBarView::IsNull()) NavBarView::Instance()->CurrencyBarOverlayUI(false, PurchaseConfirmationPopUp.Get());
}

// ---- The odds of the hatcheries ----

// Shows the odds of all hatcheries that the player can use, including those that are closed today.
void ShopUserInterface::ShowGachaDropRates(bool show) {
    // Stays empty when hiding, as the version below then ignores the PIDs.
    std::vector<unsigned> open;
    if (show)
        for (const ContentGachaData* gacha : GachaSystem::GetAvailableGachas()) {
            // Each hatchery is registered before the panel is shown, because entering the market
            // clears the odds and the panel is given only PIDs.
            AddGachaDropRateInfo(*gacha, {});
            open.push_back(gacha->PID);
        }
    ShowGachaDropRates(show, open);
}

void ShopUserInterface::ShowGachaDropRates(bool show, const std::vector<unsigned>& pids) {
    // Outside a loaded market there is no panel, and the call has no effect.
    GachaDropRatePanel* panel = ContentComponent ? ContentComponent->GachaDropRates.Get() : nullptr;
    if (!panel) return;
    panel->GetObject()->SetActive(show);
    panel->ResetScroll();
    if (show) panel->Show(pids);
}

void ShopUserInterface::AddGachaDropRateInfo(const ContentGachaData& gachaData, const engine::Sprite& background) {
    if (ContentComponent && ContentComponent->GachaDropRates)
        ContentComponent->GachaDropRates->RegisterGachaBundle(gachaData, background, true);
}

// ---- After a purchase ----

void ShopUserInterface::OnTransactionBegin() {
    // Remembers that this object has covered the screen, so that only the matching completion
    // uncovers it.
    covers_screen_ = true;
    ServerWait::Show();
}

// A bundle can be delivered while the screen is covered for another request. It must stay covered then: otherwise a
// second tap could send that request again.
void ShopUserInterface::OnTransactionComplete(const TransactionEventArgs& args) {
    // The flag is read and cleared in one step. A completion without a begin finds false and
    // leaves the cover of another request alone.
    if (std::exchange(covers_screen_, false)) ServerWait::Hide();
    // Neither particles nor a message follow if the player cancelled, if purchase data is still
    // pending, or if a hatching is shown or about to be.
    const bool is_silent = args.FailureReason == Shop::kUserCancelled || Shop::Instance()->HasPendingPurchaseData() ||
                           StateManager::IsState<State::Hatch>() || GachaSystem::Instance()->PendingGachaData;
    if (is_silent) return;
    // Starts before the tutorial is checked, so gains still fly up during a tutorial while the
    // message is held back. The null location is replaced by the market's own.
    if (args.Success) Start(ShowCurrencyParticles(args.Results, nullptr));
    if (IsTutorialRunning()) return;
    if (args.Success)
        InformationPopUp::ShowInfoPopUp("LOC_PURCHASE_SUCCESS_HEADER", "LOC_PURCHASE_SUCCESS_BODY",
                                        InformationType::Positive);
    else
        InformationPopUp::ShowInfoPopUp("LOC_PURCHASE_ERROR_HEADER", "LOC_PURCHASE_ERROR_BODY",
                                        InformationType::Negative);
}

void ShopUserInterface::ShowRewardPanels(const std::vector<RewardData>& mergedRewards, float displayHeight,
                                         bool onlyDisplayIncrement, float showDelay) {
    if (auto* gains = engine::Object::FindFirst<CurrencyFlyUp>())
        gains->DisplayRewardPanels(mergedRewards, displayHeight, onlyDisplayIncrement, showDelay);
}

// The rewards are taken by value because the routine can go on after the caller's list is gone.
engine::Routine ShopUserInterface::ShowCurrencyParticles(std::vector<RewardData> rewards,
                                                         Ref<engine::Object> spawnLocation) {
    const auto gained = [&rewards](int kind) {
        int sum = 0;
        for (const RewardData& reward : rewards) sum += reward.RewardType == kind ? reward.Quantity : 0;
        // Losses count as zero. 100 and 50 coins with -20 gems give 150 coins and 0 gems.
        return std::max(sum, 0);
    };
    if (!spawnLocation && ContentComponent) spawnLocation = ContentComponent->CurrencySpawnLocation;
    const int coins = gained(ZXObjectType::SoftCurrency), gems = gained(ZXObjectType::HardCurrency);
    const Ref<CurrencyFlyUp> gains = engine::Object::FindFirst<CurrencyFlyUp>();
    // As neither sum is negative, a total of 0 means that nothing was gained. Without the limit
    // above, 20 coins and -20 gems would cancel out and the coins wouldn't fly.
    if (!gains || !spawnLocation || coins + gems == 0) co_return;
    gains->InitialseCurrencyRewards(rewards, spawnLocation, nullptr, spawnLocation, nullptr, coins, gems,
                                    SoundEvent::CollectSC);
    // The animation is started on the CurrencyFlyUp itself, and this routine ends only when it has
    // finished.
    co_await gains->Start(gains->Activate());
}

void ShopUserInterface::ShowGains(const std::vector<RewardData>& rewards, const Ref<engine::Object>& from) {
    // The panels list all the rewards, whereas the particles cover only coins and gems, so other
    // rewards appear just in the panels.
    ShowRewardPanels(rewards);
    Start(ShowCurrencyParticles(rewards, from));
}

}  // namespace game
