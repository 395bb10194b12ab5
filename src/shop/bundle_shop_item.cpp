/*
 * Turns bundle content into shop items: it picks the offer, fills in the view, counts down the
 * time and hands the purchase to Shop. Setup() relies on ShopItemData, which GetShopItemData() has
 * to set first. The timer then drives the virtual UpdateTimerText(): a plain bundle is hidden when
 * its time is up, while the passing kinds choose their next offer and run Setup() again. What the
 * player has seen and bought is read from the shared currency record through Purse(). Cleanup()
 * ends both the timer and the wait for a transaction.
 */
#include "shop/bundle_shop_item.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/catalogue/shop.h"
#include "content/localisation/localisation_manager.h"
#include "content/localisation/localise.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_currency_data.h"
#include "data/rules/reward_strings.h"
#include "engine/base/contains.h"
#include "monsters/view/monster_info_panel.h"
#include "online/orvane_accounts.h"
#include "shop/bundle_info.h"
#include "shop/bundle_offers.h"
#include "shop/shop.h"
#include "shop/shop_user_interface.h"
#include "ui/zx_audio_manager.h"

namespace game {

// PassingBundleShopItem isn't listed: it is abstract, so no item can be of exactly that type.
REGISTER(BundleShopItem, PersonalizedBundleShopItem, LastBundleOfferShopItem)

namespace {

UserCurrencyData& Purse() {
    return *DataLayer::Instance()->UserCurrencyData;
}

}  // namespace

// ---- For everybody ----

void BundleShopItem::Setup() {
    // The cast gives null for missing content and for content of another kind; both hide the item.
    BundleData = dynamic_cast<const ContentBundleData*>(ShopItemData);
    SetShown(TimerObject, false);
    if (!BundleData) return GetObject()->SetActive(false);
    ShopItemBase::Setup();
    // If the base has left the item inactive, stop here, before a timer is started for it.
    if (!GetObject()->ActiveSelf()) return;
    const ContentBundleData& bundle = *BundleData;
    if (!FeatureController::IsFeatureUnlocked(bundle._FeatureRequired) ||
        (bundle.IsOneTimePurchase && Purse().HasPurchasedBundle(bundle.OneTimePurchaseID)))
        return GetObject()->SetActive(false);
    if (!LastChanceMode) BundleLastChanceSystem::Instance()->RegisterBundle(bundle.PID);

    if (BG && !BG->Sprite()) {
        BG->SetEnabled(false);  // not every bundle has a picture
        // A pop-up has no section, so it gets BackgroundImageName unless ForceShopBackgroundImage
        // is set.
        const bool on_shelf = Section != ShopSection::None || ForceShopBackgroundImage;
        const std::string& name = on_shelf ? bundle.BackgroundShopImageName : bundle.BackgroundImageName;
        if (!name.empty()) LoadBundleImage(name, bundle.ImageBundleName, BG);
    }
    if (bundle._AvailableBegin > 0 && !LastChanceMode) StartTimer();
    SetShown(ValueRating, bundle.ValueRating >= 1);
    if (ValueRatingText) ValueRatingText->SetContent(Localise("LOC_ITEM_VALUE_RATING", bundle.ValueRating));
    SetShown(SubtitleObject, !bundle.InterfaceSubtitle.empty());
    SetWords(SubtitleText, LocaliseOr(bundle.InterfaceSubtitle));
    if (!Info) return;
    Info->Show(bundle);
    if (AutoHideBundleInfo) Info->Hide();
}

void BundleShopItem::SetButtonText() {
    SetShown(CurrencyIconImage, false);
    if (BundleData) SetWords(CostTextComponent, BundleData->CostString);
}

void BundleShopItem::PurchaseItemInternal() {
    if (!BundleData) return;
    Shop& shop = *Shop::Instance();
    // A second tap may come before the first purchase has ended. Without RemoveAll() the handler
    // would then be registered twice. It is added before PurchaseItem(), so that even an immediate
    // result reaches it.
    shop.TransactionComplete.RemoveAll(this);
    shop.TransactionComplete.Add(this, &BundleShopItem::HandleTransactionComplete);
    shop.PurchaseItem(*ShopItemData);
}

void BundleShopItem::HandleTransactionComplete(const TransactionEventArgs& args) {
    // Transactions for other products are announced here too; they are ignored, and the wait goes
    // on.
    if (BundleData && args.PID != BundleData->PID) return;
    Shop::Instance()->TransactionComplete.RemoveAll(this);
    AdditionalPurchaseActions.Raise();
}

void BundleShopItem::StartTimer() {
    if (!TimerObject && Section == ShopSection::None) return;  // a pop-up keeps its offer until it is closed
    SetShown(TimerObject, true);
    // Setup() can run again on the same item. Without this, the earlier timer would go on ticking
    // after its handle had been overwritten.
    StopTimer();
    BundleHandle = TimerManager::AddTimer(1, 0, this, [this] { UpdateTimerText(); });
    // Writes the text at once instead of at the first tick. This has to follow AddTimer(), because
    // UpdateTimerText() does nothing while HasTimer() is false.
    UpdateTimerText();
}

void BundleShopItem::StopTimer() {
    TimerManager::ClearTimer(std::exchange(BundleHandle, {}));
}

std::string BundleShopItem::DetermineTimerText() const {
    return ShopItemData ? UtilityMethods::TimeLeft(ShopItemData->TimeRemaining()) : "";
}

void BundleShopItem::UpdateTimerText() {
    if (!HasTimer() || !ShopItemData) return;
    SetWords(TimerText, DetermineTimerText());
    if (ShopItemData->Available()) return;
    StopTimer();
    Vanish();
}

void BundleShopItem::Vanish() {
    // The item is hidden first, so that the header is updated with the item already inactive.
    GetObject()->SetActive(false);
    ShopUserInterface::Instance()->UpdateHeaderVisibilty(ShopSection::Bundles);
}

void BundleShopItem::ShowInfo() {
    BundleInfo* panel = ShopUserInterface::Instance()->BundleInfo();
    if (panel && BundleData) panel->Show(*BundleData);
}

void BundleShopItem::Cleanup() {
    ShopItemBase::Cleanup();
    // Shop may already be gone when items are cleaned up, so Instance() is called only if it still
    // exists.
    if (!Shop::IsNull()) Shop::Instance()->TransactionComplete.RemoveAll(this);
    StopTimer();
}

// ---- For some players, and a limited time ----

std::string PassingBundleShopItem::DetermineTimerText() const {
    return ShopItemData ? UtilityMethods::TimeLeft(TimeLeft()) : "";
}

// Zero seconds left counts as ended. The timer must stop before the search: if no other offer is
// found, Setup() hides the item, and a timer still running would repeat the search at every tick.
void PassingBundleShopItem::UpdateTimerText() {
    if (!HasTimer()) return;
    SetWords(TimerText, DetermineTimerText());
    if (TimeLeft() > 0) return;
    StopTimer();
    GetShopItemData();
    Setup();
    ShopUserInterface::Instance()->UpdateHeaderVisibilty(ShopSection::Bundles);
}

// ---- For a creature ----

namespace {

// Returns the time at which an offer ends; nullopt if it has never begun for this player.
std::optional<double> EndOf(const ContentPersonalizedBundleData* offer) {
    // The end is counted from when the player first saw the offer: seen at 1000 with a Duration of
    // 3600, it ends at 4600.
    const PAUSeenPair* seen = offer ? Purse().PersonalizedBundlesSeenTime.Find(offer->PID) : nullptr;
    return seen ? std::optional(seen->Time + offer->Duration) : std::nullopt;
}

}  // namespace

// Chooses the offer that ContentPID names if it is still running; in LastChanceMode, if it has ended. Otherwise chooses
// the latest offer that is still running, if any.
void PersonalizedBundleShopItem::GetShopItemData() {
    // Cleared first, so that Setup() hides the item if no offer is found.
    ShopItemData = nullptr;
    const double now = TimerManager::GetTime();
    const auto* wanted = ContentLayer::GetDataObject<ContentPersonalizedBundleData>(ContentPID);
    // With an end of 4600, the offer is running at 4599 and has ended at 4600. Without a known
    // end, the search below decides.
    if (const auto end = EndOf(wanted); end && (LastChanceMode ? now >= *end : now < *end)) {
        ShopItemData = wanted;
        return;
    }
    std::vector<PAUSeenPair> seen;
    for (const auto& [pid, pair] : Purse().PersonalizedBundlesSeenTime) seen.push_back({pid, pair.Time});
    // Newest first, so the first offer still running is the latest. Offers seen at 100, 300 and
    // 200 are tried as 300, 200, 100. At 850, the one from 300 with a Duration of 500 ended at
    // 800, so the one from 200 is taken if it lasts 1000.
    std::ranges::stable_sort(seen, std::greater(), &PAUSeenPair::Time);
    for (const PAUSeenPair& pair : seen) {
        const auto* offer = ContentLayer::GetDataObject<ContentPersonalizedBundleData>(pair.PID);
        if (!offer || now >= pair.Time + offer->Duration) continue;
        ShopItemData = offer;
        return;
    }
}

// PersonalizedBundleData must be set before this is called. The result can be null, so callers
// check it.
std::shared_ptr<MonsterData> PersonalizedBundleShopItem::Monster() const {
    const auto monster =
        UtilityMethods::GenerateMonsterInitialistionData(PersonalizedBundleData->MonsterPID, 1, 0, false);
    return monster ? MonsterFactory::Instance()->GenerateMonsterData(monster) : nullptr;
}

void PersonalizedBundleShopItem::Setup() {
    // Must come before the base's Setup(), which may start the timer and so call TimeLeft(). With
    // this pointer still null, TimeLeft() would return 0 and the offer would count as ended.
    PersonalizedBundleData = dynamic_cast<const ContentPersonalizedBundleData*>(ShopItemData);
    BundleShopItem::Setup();
    if (!GetObject()->ActiveSelf() || !PersonalizedBundleData) return;
    // The base starts a timer only if _AvailableBegin is set, but a personal offer is also limited
    // by its own Duration.
    if (!HasTimer() && !LastChanceMode) StartTimer();
    const auto monster = Monster();
    if (monster)
        SetWords(TitleText,
                 StringUtil::BuildStringFormat(ShopItemData->InterfaceName, monster->BaseData->InterfaceName));
    if (MonsterRoot && monster) {
        MonsterLoaded = false;
        StartLoadingSpinner();
        Start(LoadMonster(monster));
    }
    MonsterFactory& factory = *MonsterFactory::Instance();
    SetPicture(TargetGrade, factory.GetGradeIcon(PersonalizedBundleData->TargetGrade));
    SetPicture(GoalGrade, factory.GetGradeIcon(PersonalizedBundleData->GoalGrade));
}

// The shared pointer is taken by value, so the creature's data stays alive while the coroutine
// waits for the model.
engine::Routine PersonalizedBundleShopItem::LoadMonster(std::shared_ptr<const MonsterData> monsterData) {
    UnloadMonster();
    MonsterRoot->SetActive(true);
    // If another creature is requested before this one has loaded, `place` is destroyed, and this creature isn't shown.
    const engine::Ref<engine::Object> place = engine::Object::Create("Place", MonsterRoot.Get());
    place->Add<engine::RectTransform>();
    const engine::Ref<engine::Object> model = co_await MonsterFactory::LoadMonsterModelForUIMonsterDataAsync(
        monsterData, place, {.scaleFactor = 280, .dynamicScale = true});
    // Cleanup() during the load also destroys `place`, through UnloadMonster(); then model_ isn't
    // set.
    if (!place) co_return;
    model_ = model;
    MonsterLoaded = true;
    CheckLoadingDone();
}

void PersonalizedBundleShopItem::UnloadMonster() {
    if (model_ && !MonsterFactory::IsNull()) MonsterFactory::Instance()->UnloadMonsterModel(model_.Get(), true);
    // Forgetting the model keeps a second call from handing it to the factory again.
    model_ = nullptr;
    if (MonsterRoot) MonsterRoot->DestroyChildren();
}

void PersonalizedBundleShopItem::CheckLoadingDone() {
    if (ImageLoaded && MonsterLoaded) SetShown(LoadingSpinner, false);
}

// Returns 0 if there is no offer or it has never begun, which UpdateTimerText() treats as ended.
double PersonalizedBundleShopItem::TimeLeft() const {
    const auto end = EndOf(PersonalizedBundleData);
    return end ? *end - TimerManager::GetTime() : 0;
}

void PersonalizedBundleShopItem::ShowMonsterInfo() {
    const auto monster = PersonalizedBundleData ? Monster() : nullptr;
    if (!monster || !GlobalMonsterInfo::Panel()) return;
    DataLayer::Instance()->UserGameData->SetMonsterSeen(int(PersonalizedBundleData->MonsterPID));
    GlobalMonsterInfo::Panel()->Show(monster, MonsterInfoPanel::InfoState::MonsterCollection,
                                     InfoRuneSlot::SlotMode::FakeMonster, false, nullptr);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
}

void PersonalizedBundleShopItem::Cleanup() {
    // The base goes first: it stops the timer, so no tick can start loading another creature after
    // this one is unloaded.
    BundleShopItem::Cleanup();
    UnloadMonster();
    CheckLoadingDone();
}

// ---- For what the player did ----

void LastBundleOfferShopItem::GetShopItemData() {
    ShopItemData = nullptr;
    UserCurrencyData& purse = Purse();
    const double now = TimerManager::GetTime();
    // Takes the first offer in the list that is neither bought nor over. Because the loop returns
    // there, the offers after it don't have their time started yet.
    for (const unsigned pid : purse.ConversionOffersSeen) {
        const auto* offer = ContentLayer::GetDataObject<ContentPAUConversionData>(pid);
        const std::vector<unsigned>& bought = *purse.PurchasedBundlePIDs;
        if (!offer || engine::Contains(bought, offer->BundlePID)) continue;
        // The time starts when the offer is first considered here, and the server is told once.
        // Later calls reuse the stored time: started at 5000 with a Duration of 600, the offer is
        // skipped from 5600 on.
        if (!purse.ConversionOffersSeenTime.Contains(pid)) {
            purse.ConversionOffersSeenTime[pid] = {.PID = pid, .Time = now};
            Dispatcher::Send(MPAUSetUnsetSeenTime::CMsg{.UserID = OrvaneAccounts::UserID(), .PAUPID = pid});
        }
        seenTime = purse.ConversionOffersSeenTime[pid].Time;
        if (now >= seenTime + offer->Duration) continue;
        // Two pieces of content are needed: the offer gives the Duration, and the bundle that it
        // names is what is sold.
        conversionContent = offer;
        ContentPID.value = offer->BundlePID;
        ShopItemData = ContentLayer::GetDataObject(offer->BundlePID);
        return;
    }
}

void LastBundleOfferShopItem::Setup() {
    if (!ShopItemData) return GetObject()->SetActive(false);
    BundleShopItem::Setup();
    // The base may have started a timer already; StartTimer() replaces it, so only one runs.
    if (GetObject()->ActiveSelf()) StartTimer();
}

double LastBundleOfferShopItem::TimeLeft() const {
    return conversionContent ? seenTime + conversionContent->Duration - TimerManager::GetTime() : 0;
}

}  // namespace game
