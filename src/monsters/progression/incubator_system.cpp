/*
 * Keeps three things in step for each nest: its record in the data layer, its timer and, while the
 * screen is open, its widget. Most changes come as server replies: a handler writes the record and
 * applies the rewards, then Follow restarts the timer and Refresh redraws the widget, both reading
 * the record just written. Initialise must finish before LoadStateData fetches Content. Records
 * and timers go on without the screen, so code that can run at such times tests Content first. A
 * hatched creature goes through Hatched and ShowHatching to the hatch screen.
 */
#include "monsters/progression/incubator_system.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/types/object_type.h"
#include "core/optional_parts.h"
#include "core/record/serialisable_data_list.h"
#include "data/layer/badges.h"
#include "data/layer/data_layer.h"
#include "data/messages/shop.h"
#include "data/monsters/incubators_and_runes.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/prices.h"
#include "data/rules/shop_rules.h"
#include "data/rules/stats.h"
#include "engine/anim/animator.h"
#include "engine/base/number.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/hatch_system.h"
#include "monsters/incubation/egg_popups.h"
#include "monsters/incubation/incubator.h"
#include "monsters/incubation/incubator_content.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "online/analytics_system.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/boosters/booster_collection_view.h"
#include "shop/shop_user_interface.h"
#include "ui/popups/information_pop_up.h"
#include "ui/zx_audio_manager.h"

using engine::Routine;

namespace game {

SYSTEM(IncubatorSystem)

namespace {

using IncubatorData = std::shared_ptr<PlayerIncubatorData>;

// Dereferences the instance without a test, so the data layer must exist; Initialise checks IsNull
// before it calls this.
DataLayer& Records() {
    return *DataLayer::Instance();
}

// Sorting by ID gives each nest a fixed place, whatever order the records come in. The pages rely
// on this, since they pick nests by position. The vector is new, but its pointers share the real
// records.
std::vector<IncubatorData> OwnedIncubators() {
    std::vector<IncubatorData> incubators = Records().PlayerIncubators.List();
    std::ranges::stable_sort(incubators, {}, [](const IncubatorData& incubator) { return *incubator->ID; });
    return incubators;
}

void Count(StatType type, std::vector<Stats::ParamBase> details = {}) {
    Stats::LogStat(OrvaneAccounts::UserID(), type, 1, std::move(details));
}

// The state alone isn't enough to touch the widgets, and neither is Content, which is loaded
// before the screen is entered; callers test both.
bool IsOpen() {
    return StateManager::IsState<State::Incubation>();
}

}  // namespace

// Gives the free nest with the lowest ID. A nest whose egg is ready still counts as in use until
// the egg has been taken out.
IncubatorData IncubatorSystem::GetFreeIncubator() {
    const std::vector<IncubatorData> incubators = OwnedIncubators();
    const auto free =
        std::ranges::find_if(incubators, [](const IncubatorData& incubator) { return !incubator->InUse(); });
    return free == incubators.end() ? nullptr : *free;
}

// WhyNotHatch names an obstacle, so a nest counts when there is none.
bool IncubatorSystem::HasHatchableEgg() {
    return std::ranges::any_of(OwnedIncubators(), [](const IncubatorData& incubator) {
        return !UtilityMethods::WhyNotHatch(incubator.get());
    });
}

bool IncubatorSystem::HasEggForFreeIncubator() {
    const auto purse = Records().UserCurrencyData;
    const auto lies_in_basket = [&](const auto& entry) {
        return entry.second->SubCurrencyType == SubCurrencyType::Egg &&
               purse->GetCurrency(ZXObjectType::Egg, entry.first) > 0;
    };
    // The order matters: lies_in_basket dereferences the purse, so the test for null must come
    // first. The search through the table is left for last, and is skipped when no nest is free.
    return purse && GetFreeIncubator() &&
           std::ranges::any_of(ContentLayer::GetTableContents<ContentSubCurrencyData>(), lies_in_basket);
}

// ---- On all screens ----

void IncubatorSystem::OnAwake() {
    Start(Initialise());
}

Routine IncubatorSystem::Initialise() {
    // The loop below goes through the nests only once, so a record that loaded after it would get
    // neither a timer nor a badge here.
    co_await engine::Until([] {
        return !DataLayer::IsNull() && Records().DataLoadFinished<PlayerIncubatorData>() &&
               Records().DataLoadFinished<UserBoosterData>() &&
               !ContentLayer::GetTableContents<ContentIncubatorData>().Empty();
    });
    BoosterCollectionView* boosters = BoosterCollectionView::Instance();
    boosters->OnBoosterActivated.Add(this, &IncubatorSystem::OnBoosterActivate);
    boosters->OnBoosterDeactivated.Add(this, &IncubatorSystem::OnBoosterDeactivate);
    // Eggs may have become ready while the game wasn't running. Follow sets no timer for those, so
    // IncubatorFinished won't be called for them, and the badge must be lit here.
    bool is_any_ready = false;
    for (const IncubatorData& incubator : OwnedIncubators()) {
        Follow(incubator);
        is_any_ready |= incubator->InUse() && incubator->Finished();
    }
    if (is_any_ready) SetBadge(IGNType::IncubationFinished, true);
    Initialised = true;
}

// Restarts the nest's timer for the egg that is in it now.
void IncubatorSystem::Follow(const IncubatorData& data) {
    // A reference into the map, so the assignment below stores the new handle there. The first use
    // of an ID creates an empty handle. As the old timer is cleared each time, Follow can be
    // called after any change and leaves at most one timer per nest.
    TimerManager::TimerHandle& timer = timers_[data->ID];
    TimerManager::ClearTimer(std::exchange(timer, {}));
    // An empty nest, or one whose egg is ready, is left without a timer. The handlers for the end
    // and the skipping of an incubation use this to stop the old one.
    if (!data->InUse() || data->Finished()) return;
    // The remaining time may have dipped below zero since the test above, hence the lower limit.
    // The callback holds a share of the record, which keeps it alive as long as the timer.
    timer = TimerManager::AddTimer(std::max(0.0, data->TimeRemaining()), 1, this, [this, data] {
        if (data->InUse() && !data->Finished()) return Follow(data);  // the timer was a moment early
        IncubatorFinished(data);
    });
}

// Refresh does nothing away from the screen, but the sound and the badge come on any screen. The
// state is tested again before the badge is lit, as this method is public and doesn't rely on its
// caller for that.
void IncubatorSystem::IncubatorFinished(IncubatorData data) {
    Refresh(data->ID);
    ZXAudioManager::PlayOneShot(SoundEvent::IncubatorReady);
    if (data->InUse() && data->Finished()) SetBadge(IGNType::IncubationFinished, true);
}

void IncubatorSystem::TellBooster(BoosterType type, bool begins) {
    if (type != BoosterType::HalfHatchingTime) return;
    // The end times aren't changed here: the server works them out and returns them in a message
    // of the same kind, which the handler below writes into the records.
    Dispatcher::Send(
        MIncubationHatchery2xBooster::CMsg{.UserID = OrvaneAccounts::UserID(), .IsBoosterActivated = begins});
    if (IsOpen() && Content) Content->RefreshEggCollection();  // each egg shows its hatching time
}

Routine IncubatorSystem::Handle(MIncubationHatchery2xBooster::SMsg reply) {
    for (const IncubationEndTime& change : reply.Incubators) {
        const IncubatorData incubator = Records().PlayerIncubators.Find(change.ID);
        if (!incubator) continue;
        incubator->EndTime = change.EndTime;
        // The old timer still runs to the old end. If an egg had 60 minutes left and now has 30,
        // it would be noticed half an hour late without this restart.
        Follow(incubator);
    }
    co_return;
}

void IncubatorSystem::OnRewardReceived(const RewardData& reward) {
    if (reward.RewardType == ZXObjectType::Egg) {  // CurrencyRewardHandler adds it to the purse and reports it
        if (IsOpen() && Content) Content->RefreshEggCollection();
        return;
    }
    AnalyticsSystem::TrackItemReceived(reward);
    // The metadata holds a list of nest ids, so one reward can bring several nests. If it can't be
    // read, no nest is added.
    const auto ids = engine::FromJson<SerialisableDataList<int>>(reward.RewardMetaData, "a nest");
    if (!ids) return;
    for (const int id : ids->DataList) {
        // A nest that is already known is left alone; a new record in its place would lose the egg
        // in it.
        if (Records().PlayerIncubators.ContainsKey(id)) continue;
        const auto incubator = std::make_shared<PlayerIncubatorData>();
        incubator->ID = id;
        incubator->PID = reward.ObjectId;
        // The record must be added before PopulateIncubator runs, because UpdatePages counts the
        // records.
        Records().PlayerIncubators.Add(id, incubator);
        // Goes on with the next id instead of returning: the remaining nests need their records
        // even when there is no screen to show them.
        if (!IsOpen() || !Content) continue;
        const auto widget = std::ranges::find_if(
            Content->Incubators, [](const auto& each) { return each->State == IncubatorState::Purchasable; });
        // The page on view may have no place for sale. The nest then appears when
        // PopulateIncubators next draws its page.
        if (widget == Content->Incubators.end()) continue;
        PopulateIncubator(incubator, **widget);
        ZXAudioManager::PlayOneShot(SoundEvent::UnlockSlot);
    }
}

// ---- The screen ----

Routine IncubatorSystem::LoadStateData() {
    // Without this wait, the screen could be drawn from nests that haven't loaded yet. Content
    // stays inactive after loading until OnEnterState shows it.
    co_await engine::Until([this] { return Initialised; });
    Content = ScreenContent<IncubatorContent>(State::Incubation());
    if (Content) Content->GetObject()->SetActive(false);
}

Routine IncubatorSystem::UnloadStateData() {
    Content = nullptr;
    co_return;
}

void IncubatorSystem::OnEnterState(State::Incubation, State::Type) {
    if (!Content) return;
    Content->GetObject()->SetActive(true);
    // The eggs must be laid out before UpdateSellEggProjection, which goes by their number.
    Content->RefreshEggCollection();
    UpdateSellEggProjection();
    if (Content->EggBundleRoot && Global::GConfig->DisplayEggBundlesInIncubator) Content->EggBundleRoot->Setup();
    ScrollToTop();
    // PopulateIncubators works out its first nest from this index, so it must be reset before that
    // call.
    CurrentPageIndex = 0;
    PopulateIncubators();
}

void IncubatorSystem::OnExitState(State::Incubation, State::Type) {
    if (!Content) return;
    // Sell mode would otherwise outlast the visit, since EggSellMode belongs to the system and not
    // to the screen.
    if (EggSellMode) LeaveSellMode();
    for (const auto& widget : Content->Incubators) widget->Reset();
    Content->HatchingOptionPopUp->Close();
    Content->SkipPopup->Close();
    Content->EggSellPopup->Hide();
    Content->GetObject()->SetActive(false);
}

void IncubatorSystem::PopulateIncubators() {
    if (!Content) return;
    const std::vector<IncubatorData> incubators = OwnedIncubators();
    // With 4 widgets to a page, 5 nests and page index 1, first is 4: the first widget shows the
    // fifth nest, the second is for sale as place 5 is below kMostIncubators, and places 6 and 7
    // stay as Reset leaves them.
    const int first = CurrentPageIndex * Content->IncubatorObjectCount();
    for (int i = 0; i < Content->IncubatorObjectCount(); ++i) {
        Incubator& widget = *Content->Incubators[size_t(i)];
        const int place = first + i;
        widget.Reset();
        if (place < int(incubators.size()))
            widget.Setup(incubators[size_t(place)]);
        else if (place < kMostIncubators)
            widget.SetPurchaseable();
        widget.PopulateFromState();
    }
    UpdatePages();
}

// Also updates the prices of the nests for sale, which rise with each purchase.
void IncubatorSystem::PopulateIncubator(IncubatorData data, Incubator& widget) {
    // Refresh passes the widget's own Data, so the parameter has to be a copy: it keeps the record
    // whatever Reset does to the widget. Content must not be null here; the callers in this system
    // test it.
    widget.Reset();
    widget.Setup(std::move(data));
    widget.PopulateFromState();
    for (const auto& other : Content->Incubators)
        if (other->State == IncubatorState::Purchasable) other->SetPurchaseable();
    UpdatePages();
}

// Gives null if the screen is closed or no widget shows this nest, for instance because it is on
// another page. Callers must test the result before they tap it.
Incubator* IncubatorSystem::Refresh(int incubatorID) {
    Incubator* widget = IsOpen() && Content ? Content->WidgetOf(incubatorID) : nullptr;
    if (widget) PopulateIncubator(widget->Data, *widget);
    return widget;
}

// While the player can buy another nest, there is a page with a place for it.
void IncubatorSystem::UpdatePages() {
    if (!Content) return;
    // The lower limit of 1 keeps the divisions below from dividing by zero.
    const int count = Records().PlayerIncubators.Count(), per_page = std::max(1, Content->IncubatorObjectCount());
    // With 4 to a page, 3 nests give 1 page, 4 give 2, and 6 give 2. With 3 to a page, 3 nests
    // give 2 pages, but 6 also give 2 and not 3: the limit is reached and the last page is exactly
    // full, so an extra page would be empty.
    const bool ends_with_page = count == kMostIncubators && count % per_page == 0;
    const int pages = count / per_page + (ends_with_page ? 0 : 1);
    SetWords(Content->PageNumber, std::to_string(CurrentPageIndex + 1) + "/" + std::to_string(pages));
    SetShown(Content->PageNumber, pages > 1);
    SetShown(Content->PreviousPageButton, CurrentPageIndex > 0);
    SetShown(Content->NextPageButton, CurrentPageIndex < pages - 1);
}

// The animation calls PopulateIncubators while the page is out of sight.
void IncubatorSystem::TurnPage(int by) {
    if (!Content) return;
    // Hiding both arrows keeps a second tap from moving the index during the animation;
    // UpdatePages shows them again at the end of PopulateIncubators. The index isn't checked here:
    // it stays in range because UpdatePages hides an arrow that leads nowhere.
    SetShown(Content->PreviousPageButton, false);
    SetShown(Content->NextPageButton, false);
    CurrentPageIndex += by;
    auto* page = Content->PageAnimator ? Content->PageAnimator->Get<IncubatorAnimationEventReceiver>() : nullptr;
    if (page)
        engine::Play(Content->PageAnimator, by > 0 ? "Next" : "Previous", page);
    else
        PopulateIncubators();
}

void IncubatorSystem::ScrollToTop() {
    if (Content && Content->AnchoredScrollRect) Content->AnchoredScrollRect->SetNormalizedPosition({0, 1});
}

// ---- Eggs in the basket ----

void IncubatorSystem::EggSelected(unsigned eggPID) {
    if (!Content) return;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    // The free nest is checked before the options open, and the event is raised only once they are
    // shown, so its listeners hear nothing of a refused egg.
    if (!GetFreeIncubator())
        return InformationPopUp::ShowInfoPopUp("LOC_INCUBATOR_NONE_FREE_HEADER", "LOC_INCUBATOR_NONE_FREE_BODY",
                                               InformationType::Negative);
    Content->HatchingOptionPopUp->Show(eggPID);
    EggSelectedEvent.Raise({eggPID});
}

void IncubatorSystem::EggSellSelected(unsigned eggPID) {
    if (!Content) return;
    if (!UtilityMethods::CanEggBeSold(eggPID))
        return InformationPopUp::ShowInfoPopUp("LOC_HATCHERY_SELL_NEVER_HEADER", "LOC_HATCHERY_SELL_NEVER_BODY",
                                               InformationType::Negative);
    Content->EggSellPopup->Show(eggPID);
}

void IncubatorSystem::GotoSellMode() {
    EggSellMode = true;
    UpdateSellEggProjection();
    ScrollToTop();
}

void IncubatorSystem::LeaveSellMode() {
    // Cleared before the test of Content, so the mode ends even if the screen is gone.
    EggSellMode = false;
    if (!Content) return;
    UpdateSellEggProjection();
    ScrollToTop();
    // OnExitState also comes through here; the tab sound is meant only for a player who stays on
    // this screen.
    if (StateManager::NextState() == State::Incubation()) ZXAudioManager::PlayOneShot(SoundEvent::BtnTab);
}

// Everything here follows from EggSellMode and the number of eggs, so it must be called after
// either changes. In sell mode without eggs, for example, SellEggAnchor and NoEggsToSell are
// shown, and the shopkeeper and both offers are hidden.
void IncubatorSystem::UpdateSellEggProjection() {
    if (!Content) return;
    const bool has_eggs = Content->EggCollectionCount() > 0;
    SetShown(Content->SellEggAnchor, EggSellMode);
    SetShown(Content->EggShopkeeper, EggSellMode && has_eggs);
    SetShown(Content->NoEggsToSell, EggSellMode && !has_eggs);
    SetShown(Content->NoEggToIncubate, !EggSellMode && !has_eggs);
    // Show either eggs for sale or the way to the hatcheries.
    const bool has_bundles = Content->EggBundleRoot && Global::GConfig->DisplayEggBundlesInIncubator;
    SetShown(Content->EggBundleRoot, !EggSellMode && has_bundles);
    SetShown(Content->GachaBannerObj, !EggSellMode && !has_bundles);
    SetShown(Content->SellModeButton, !EggSellMode && has_eggs);
}

// ---- Replies of the server; the player may have left the screen meanwhile ----

Routine IncubatorSystem::Handle(MBeginIncubation::SMsg reply) {
    ServerWait::Hide();
    if (Content) Content->HatchingOptionPopUp->Close();
    ZXAudioManager::PlayOneShot(SoundEvent::IncubatorBegin);
    const IncubatorData incubator = Records().PlayerIncubators[reply.IncubatorID];
    // The whole record is written before Follow and Refresh, which read the egg and its times from
    // it.
    incubator->EggPID = reply.EggPID;
    incubator->StartTime = reply.StartTime;
    incubator->EndTime = reply.EndTime;
    RewardReceiver::ApplyRewards(reply.Results);
    Follow(incubator);
    Incubator* widget = Refresh(incubator->ID);
    ScrollToTop();
    Count(StatType::IncubateEgg, {Stats::PID(reply.EggPID)});
    // An egg whose start isn't before its end, say both at 1000, needs no waiting, so its nest is
    // tapped on the player's behalf. If the nest isn't on view, nothing is tapped.
    if (widget && reply.StartTime >= reply.EndTime) widget->Tap();
    co_return;
}

Routine IncubatorSystem::Handle(MEndIncubation::SMsg reply) {
    ServerWait::Hide();
    const IncubatorData incubator = Records().PlayerIncubators[reply.IncubatorID];
    // The egg's PID is kept aside, since the record is emptied below and the hatch screen still
    // needs it.
    const unsigned egg = incubator->EggPID;
    incubator->EndTime = incubator->StartTime = 0;
    incubator->EggPID = 0;
    RewardReceiver::ApplyRewards(reply.Results);
    Follow(incubator);
    Refresh(incubator->ID);
    ZXAudioManager::PlayOneShot(SoundEvent::IncubatorOpen);
    Count(StatType::HatcheryHatch);
    // This comes last because it changes the state and so leads away from this screen.
    ShowHatching(Hatched(reply.NewInitData), egg);
    co_return;
}

Routine IncubatorSystem::Handle(MSkipIncubation::SMsg reply) {
    ServerWait::Hide();
    if (Content) Content->SkipPopup->Close();
    const IncubatorData incubator = Records().PlayerIncubators[reply.IncubatorID];
    // An egg that became ready meanwhile has cost nothing.
    const auto price = std::ranges::find(reply.Results, ZXObjectType::HardCurrency, &RewardData::RewardType);
    // The price is a reward with a negative quantity: -20 is reported as 20. The time left is
    // divided by 60 and rounded up, so 61 counts as 2. Skips during a tutorial aren't reported.
    if (price != reply.Results.end() && !IsTutorialRunning())
        AnalyticsSystem::TrackHatchingSkip(-price->Quantity, engine::CeilToInt(incubator->TimeRemaining() / 60),
                                           "Common");
    // Must come after the report above, which still needs the time left. EggPID is kept: the egg
    // is ready now, but stays in its nest until the incubation is ended.
    incubator->EndTime = 0;
    RewardReceiver::ApplyRewards(reply.Results);
    Follow(incubator);
    ZXAudioManager::PlayOneShot(SoundEvent::IncubatorReady);
    if (Incubator* widget = Refresh(incubator->ID)) widget->Tap();
    co_return;
}

// The egg never lies in a nest here, so no record, timer or widget changes. It still counts both
// as incubated and as hatched.
Routine IncubatorSystem::Handle(MInstantHatching::SMsg reply) {
    ServerWait::Hide();
    if (Content) Content->HatchingOptionPopUp->Close();
    RewardReceiver::ApplyRewards(reply.Results);
    Count(StatType::HatcheryHatch);
    Count(StatType::IncubateEgg);
    ShowHatching(Hatched(reply.NewInitData), reply.EggPID);
    co_return;
}

// If the collection was full, the new creature waits in the stash, and isn't among the player's. Show it even so.
std::shared_ptr<MonsterData> IncubatorSystem::Hatched(const std::string& monster) {
    const std::shared_ptr<MonsterInitData> record = engine::FromJson<MonsterInitData>(monster, "the hatched creature");
    if (!record) return nullptr;
    const auto owned = MonsterCollection::Instance()->GetMonsterData(record->mid);
    // A matching mid alone isn't enough, since the creature found under it may be a different one.
    // If the TID differs too, one is made from the record just to be shown.
    return owned && owned->TID == *record->tid ? owned : MonsterFactory::Instance()->GenerateMonsterData(record);
}

void IncubatorSystem::ShowHatching(std::shared_ptr<MonsterData> monster, unsigned eggPID) {
    // Without a readable creature the player stays on the present screen; the record and the
    // rewards have been dealt with by then.
    if (!monster) return;
    HatchSystem& hatch = *HatchSystem::Instance();
    // Both fields must be set before the change of state, so that the hatch screen finds them.
    hatch.PendingMonsters = {std::move(monster)};
    hatch.PendingEggPID = eggPID;
    StateManager::ChangeState<State::Hatch>();
}

// The rewards must be applied even if the screen was closed meanwhile; only the flying coins need the screen.
Routine IncubatorSystem::Handle(MSellEggs::SMsg reply) {
    ServerWait::Hide();
    RewardReceiver::ApplyRewards(reply.Rewards);
    if (!Content) co_return;
    // A copy, because entries are removed from it and the rest is moved into the animation. Only
    // gains fly: of +50 and -1, the entry of +50 is left.
    std::vector<RewardData> coins = reply.Rewards;
    std::erase_if(coins, [](const RewardData& reward) { return reward.Quantity <= 0; });
    const engine::Ref<engine::Object> from = Content->EggSellPopup->Amount()->GetObject();
    ZXAudioManager::PlayOneShot(SoundEvent::AchievementReward);
    co_await ShopUserInterface::Instance()->ShowCurrencyParticles(std::move(coins), from);
    // Content may have become null during the wait above, so the earlier test no longer holds.
    if (!Content || !Content->EggSellPopup->IsSold) co_return;  // the player has left, or chosen another egg
    Content->EggSellPopup->Hide();
    if (EggSellMode) LeaveSellMode();
}

}  // namespace game
