/*
 * Answers what can hatch for free, for an ad or for tickets, runs the hatchery screen, and carries
 * one purchase at a time from the pressed button to the server's reply. The purchase lives in
 * pendingGacha: Press creates it, PurchaseGacha picks the way to pay, an ad or an offer of missing
 * money may pause it, Hatch rolls and sends the seed, and Handle ends it. TargetGacha, the
 * hatchery open on the screen, is separate from it. Content is set by LoadStateData, then shown
 * and hidden as the player enters and leaves.
 */
#include "rewards/gacha/gacha_system.h"

#include <algorithm>
#include <numeric>

#include "content/bundles/asset_streamer.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/gachas.h"
#include "content/config/cohort_value.h"
#include "content/types/object_type.h"
#include "core/input_gate.h"
#include "data/layer/badges.h"
#include "data/layer/data_layer.h"
#include "data/layer/stash.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/rules/loot_rewards.h"
#include "data/rules/stats.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "frame/nav_bar_view.h"
#include "frame/pop_up_handler.h"
#include "loot/rollable_managers.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/hatch/egg_hatch.h"
#include "monsters/hatch_system.h"
#include "navigation/screen_transition.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "online/analytics_system.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "rewards/gacha/gacha_content.h"
#include "shop/missing_money.h"
#include "ui/controls/screen_fitting.h"

using engine::DateTime;
using engine::Routine;
using engine::TimeSpan;

namespace game {

SYSTEM(GachaSystem)

namespace {

using Kind = ZXObjectType;
using Roll = ContentGachaData::GachaRollData;

const UserData& Player() {
    return *DataLayer::Instance()->UserGameData;
}

int Tickets(const Roll& roll) {
    return GachaSystem::Purse().GetCurrency(Kind::NewGachaTicket, roll.TicketCost.CostType);
}
bool HasTickets(const Roll& roll) {
    return Tickets(roll) >= roll.TicketCost.CostValue;
}
bool TakesTickets(const Roll& roll) {
    return roll.TicketCost.CostType != 0;
}

bool RunsOn(const ContentGachaData& gacha, engine::Weekday day) {
    return engine::Contains(gacha.ActiveDaysOfWeek, day);
}

}  // namespace

const UserCurrencyData& GachaSystem::Purse() {
    return *DataLayer::Instance()->UserCurrencyData;
}

// ---- Available hatcheries ----

std::vector<const ContentGachaData*> GachaSystem::GetAvailableGachas() {
    // The pointers lead into the content table, which keeps ownership. This class stores some of
    // them, so it relies on the entries staying in place.
    std::vector<const ContentGachaData*> available;
    for (const auto& [pid, gacha] : ContentLayer::GetTableContents<ContentGachaData>())
        if (gacha->AvailableShop && gacha->Conditional.CheckCondition()) available.push_back(&*gacha);
    return available;
}

std::vector<const ContentGachaData*> GachaSystem::GetAvailableGachasOfType(GachaType type) {
    auto available = GetAvailableGachas();
    std::erase_if(available, [type](const auto* gacha) { return gacha->Type != type; });
    return available;
}

// The first match in the table's order wins. The day is counted in UTC, as in IsOpen, so the
// choice doesn't change at the player's own midnight.
const ContentGachaData* GachaSystem::CurrenctElementalGacha() {
    for (const auto* gacha : GetAvailableGachasOfType(GachaType::Elemental))
        if (RunsOn(*gacha, TimerManager::UtcNow().DayOfWeek())) return gacha;
    return nullptr;
}

bool GachaSystem::IsOpen(const ContentGachaData& gacha) {
    return gacha.Type != GachaType::Elemental || RunsOn(gacha, TimerManager::UtcNow().DayOfWeek());
}

DateTime GachaSystem::NextElementalGachaWithElementTime(ElementType element) {
    const DateTime today = TimerManager::UtcNow().Date();
    for (const auto* gacha : GetAvailableGachas()) {
        if (!engine::Contains(gacha->IncludedElements, element)) continue;
        // Steps 0 to 6 meet each weekday once. If today is Friday and the hatchery runs only on
        // Mondays, days reaches 3 and that Monday is returned.
        for (int days = 0; days < 7; ++days)
            if (RunsOn(*gacha, today.AddDays(days).DayOfWeek())) return today.AddDays(days);
    }
    return {};
}

// ---- Free hatchings ----

bool GachaSystem::IsAllowedToWatchAd(const ContentGachaData* targetGacha, const UserData& userData,
                                     const UserCurrencyData& userCurrencyData) {
    // Players without a group, or in one not named here, may watch ads. "adafter" refuses them
    // while tickets still pay for a single hatching: at a cost of 1, two tickets give 2 < 1, so no
    // ad; none give 0 < 1, so an ad is allowed. Without a hatchery there is no price to compare.
    const std::string* group = CohortGroupOf(userData, "gachaad");
    if (!group) return true;
    if (*group == "noad") return false;
    if (*group != "adafter" || !targetGacha) return true;
    const auto& ticket = targetGacha->StandardRoll.TicketCost;  // tickets must be used up first
    return userCurrencyData.GetCurrency(Kind::NewGachaTicket, ticket.CostType) < ticket.CostValue;
}

bool GachaSystem::CanHatchForFilm(const ContentGachaData& gacha) {
    return gacha.Type == GachaType::Daily && Purse().CanPlayGacha(gacha) == GachaCanPlayResult::Ad &&
           IsAllowedToWatchAd(&gacha, Player(), Purse()) && CheckAdsReady();
}

// Adds up the hatchings that cost no money. The ad is asked for separately from CanPlayGacha, so
// it can count together with the free hatching. In the group "adafter" it counts even beside
// tickets, although CanHatchForFilm refuses it until they are used up.
int GachaSystem::FreeSpinsAvailable(const ContentGachaData* gacha) const {
    if (!gacha) return 0;
    int spins = 0;
    if (gacha->Type == GachaType::Daily) {
        const std::string* group = CohortGroupOf(Player(), "gachaad");
        spins += Purse().CanPlayGacha(*gacha) == GachaCanPlayResult::Free;
        spins += (!group || *group != "noad") && Purse().GachaAdAvailable(gacha->PID) && CheckAdsReady();
    }
    const Roll& roll = gacha->StandardRoll;
    // The check for a cost above 0 also prevents a division by zero. The division rounds down: 7
    // tickets at a cost of 3 give 2 hatchings.
    if (HasTickets(roll) && roll.TicketCost.CostValue > 0) spins += Tickets(roll) / roll.TicketCost.CostValue;
    return spins;
}

int GachaSystem::FreeGachasAvailable() const {
    // Only the best hatchery of each type counts, so tickets that several of one type accept
    // aren't added twice. Two of the type Daily with 2 and 3 and an Elemental one with 1 give 3 +
    // 1 = 4. The size relies on Elemental having the highest value in GachaType; a higher one
    // would be written past the end.
    std::array<int, size_t(GachaType::Elemental) + 1> most{};
    for (const auto* gacha : GetAvailableGachas())
        most[size_t(gacha->Type)] = std::max(most[size_t(gacha->Type)], FreeSpinsAvailable(gacha));
    return std::accumulate(most.begin(), most.end(), 0);
}

bool GachaSystem::HasFreeGacha() {
    return std::ranges::any_of(GetAvailableGachasOfType(GachaType::Daily), [](const ContentGachaData* gacha) {
        return Purse().CanPlayGacha(*gacha) == GachaCanPlayResult::Free;
    });
}

bool GachaSystem::HasFreeGachaAvailable() {
    return HasFreeGacha() || std::ranges::any_of(GetAvailableGachasOfType(GachaType::Daily),
                                                 [](const ContentGachaData* gacha) { return CanHatchForFilm(*gacha); });
}

bool GachaSystem::HasGachaAvailableViaTicket() {
    const auto pays = [](const Roll& roll) { return TakesTickets(roll) && HasTickets(roll); };
    return std::ranges::any_of(GetAvailableGachas(),
                               [&](const auto* gacha) { return pays(gacha->StandardRoll) || pays(gacha->MultiRoll); });
}

double GachaSystem::TimeUntilDailyGachaRefresh() const {
    std::optional<double> least;
    for (const auto* gacha : GetAvailableGachasOfType(GachaType::Daily)) {
        const double time = Purse().TimeUntilDailyGachaRefresh(gacha->PID);
        // The first hatchery is compared with its own time, so no starting value is needed: 50 and
        // then 20 give 50, then 20.
        least = std::min(least.value_or(time), time);
    }
    return least.value_or(0);
}

TimeSpan GachaSystem::GetTimeUntilNextFreeDaily() {
    const auto daily = GetAvailableGachasOfType(GachaType::Daily);
    if (daily.empty()) return {};
    return TimeSpan::FromSeconds(std::max(0.0, Purse().TimeUntilDailyGachaRefresh(daily.front()->PID)));
}

// ---- The screen ----

// While a hatchery is open, "back" closes it instead of leaving the screen.
void GachaSystem::SetOwnWayBack(bool own) {
    std::vector<engine::Ref<StateChanger>> buttons;
    if (Content) buttons.push_back(Content->Back);
    if (const NavBarView* bars = NavBarView::Existing())
        buttons.insert(buttons.end(), {bars->BackStateChanger, bars->NavBarBackStateChanger});
    for (const auto& button : buttons) {
        if (!button) continue;
        button->AlternativeBackAction = nullptr;
        if (own) button->AlternativeBackAction = [] { Instance()->CloseGacha(); };
    }
}

void GachaSystem::OpenGacha(const ContentGachaData& gacha) {
    if (!Content) return;
    SetGachaState(GachaState::Selected);
    TargetGacha = &gacha;
    GachaSelectedEvent.Raise({gacha.PID});
    SetOwnWayBack(true);
    Content->ApplySelectedGacha(gacha);
    Content->StopMainPanelAutoScroll();
}

// A hatchery closed here isn't remembered for reopening, because OnExitState saves only one that
// is still open.
void GachaSystem::CloseGacha() {
    SetGachaState(GachaState::Main);
    TargetGacha = nullptr;
    AddReadyCallback = nullptr;
    SetOwnWayBack(false);
    if (!Content) return;
    Content->Refresh();
    Content->StopButtonTimers();
}

void GachaSystem::SetGachaState(GachaState state) {
    CurrentGachaState = state;
    if (Content) Content->ShowPanel(state == GachaState::Selected);
}

void GachaSystem::ShowGachaDropWeightPanel(const ContentGachaData& gacha) {
    if (Content) Content->ShowDropRates(gacha);
}

void GachaSystem::ShowElementalGachaSchedule(ElementType element) {
    if (Content && Content->MainPanelSection.GachaElementalSchedule)
        Content->MainPanelSection.GachaElementalSchedule->Open(element);
}

Routine GachaSystem::LoadStateData() {
    co_await engine::Until([] { return StateManager::Instance()->IsLoaded(); });
    Content = ScreenContent<GachaContent>(State::Gacha());
    if (!Content) co_return;
    // The streamers are added to this object, not to the screen's, so UnloadStateData has to
    // destroy them itself.
    if (!PromoStreamer) PromoStreamer = GetObject()->Add<AssetStreamer>();
    if (!PreviewStreamer) PreviewStreamer = GetObject()->Add<AssetStreamer>();
    Content->MainPanelSection.MonsterStreamer = PromoStreamer;
    Content->SelectedSection.MonsterStreamer = PreviewStreamer;
    Content->Setup();
    SafeZoneScaler = StateManager::Instance()->GetRoot(State::Gacha())->GetObject()->Get<SafeZoneRectScaler>();
    if (SafeZoneScaler && Content->SafeZone) {
        SafeZoneScaler->SafeRect = Content->SafeZone;
        SafeZoneScaler->ManualStart();
    }
    Content->GetObject()->SetActive(false);
    // The handler uses Content without a check, so UnloadStateData must remove it before it clears
    // Content. With a hatchery open, only its buttons are redrawn.
    StashClaimed.Add(this, [this] {  // the stash may have contained tickets
        if (TargetGacha) return Content->RefreshGacahHatchButtons(*TargetGacha);
        if (StateManager::IsState<State::Gacha>()) Content->Refresh();
    });
}

Routine GachaSystem::UnloadStateData() {
    StashClaimed.RemoveAll(this);
    if (Content) Content->Cleanup();
    Content = nullptr;
    for (engine::Ref<AssetStreamer>* streamer : {&PromoStreamer, &PreviewStreamer})
        if (*streamer) std::exchange(*streamer, nullptr)->Destroy();
    co_return;
}

void GachaSystem::OnEnterState(State::Gacha, State::Type previousState) {
    Ads::Instance()->RegisterAdListener(this, AdPlacementId);
    // The request to reopen is used up here, whatever comes of it. FreeSpinsAvailable returns 0
    // for null, so IsOpen isn't reached if no hatchery was remembered. IsOpen is needed because
    // the weekday may have changed, and tickets don't open an elemental hatchery on other days.
    const bool retain = std::exchange(CheckForRetainState, false) && FreeSpinsAvailable(PreviousGachaTrarget) > 0 &&
                        IsOpen(*PreviousGachaTrarget);
    if (!Content) return;
    Content->GetObject()->SetActive(true);
    Content->Refresh();
    if (retain)
        OpenGacha(*PreviousGachaTrarget);
    else
        SetGachaState(GachaState::Main);
}

void GachaSystem::OnExitState(State::Gacha, State::Type) {
    if (!Ads::IsNull()) Ads::Instance()->DeregisterAdListener(AdPlacementId);
    // A purchase that still waits for an ad or for money ends with the screen. One already sent
    // must survive, because Hatch itself leaves this screen, and Handle ends it when the reply
    // comes.
    if (pendingGacha && pendingGacha->step != PendingGacha::Step::Sent) pendingGacha.reset();
    if (Content) {
        Content->StopMainPanelAutoScroll();
        Content->StopButtonTimers();
        Content->GetObject()->SetActive(false);
    }
    if (CurrentGachaState != GachaState::Selected) return;
    PreviousGachaTrarget = std::exchange(TargetGacha, nullptr);
    AddReadyCallback = nullptr;
    SetOwnWayBack(false);
}

// ---- Ads ----

void GachaSystem::OnAdLoaded() {
    const bool wanted = TargetGacha && Purse().CanPlayGacha(*TargetGacha) == GachaCanPlayResult::Ad;
    // Calls a copy, so the callback may replace or clear AddReadyCallback while it runs.
    if (const auto callback = AddReadyCallback; wanted && callback) callback();
}

// The next ad may also fail to load while the purchase waits for something else. That doesn't affect the purchase.
void GachaSystem::OnAdLoadFailed(const std::string&) {
    if (pendingGacha && pendingGacha->step == PendingGacha::Step::Film) pendingGacha.reset();
}

void GachaSystem::OnAdFinished(AdFinishedResult result, const std::string&) {
    // Only a purchase in the step Film reacts. If the ad wasn't finished, or this object is
    // inactive, the purchase is dropped, so that Press can accept a new one.
    if (!pendingGacha || pendingGacha->step != PendingGacha::Step::Film) return;
    if (result == AdFinishedResult::Finished && GetObject()->ActiveInHierarchy()) return PurchaseGacha(true);
    pendingGacha.reset();
    if (TargetGacha && Content) Content->RefreshGacahHatchButtons(*TargetGacha);
}

// ---- Hatching ----

namespace {

// The seed is the only source of chance passed in, and the server rolls again from the same one.
// Drawing from the generator in another order would show creatures that the player doesn't get.
// Rewards of other kinds are filtered out only after the roll.
RecordList<MonsterInitData> RollMonsters(const Roll& roll, int seed) {
    engine::Random chance(seed);
    RecordList<MonsterInitData> all;
    for (const RewardData& reward : roll.Reward.GetRewards({.rng = &chance}))
        if (reward.RewardType == Kind::Monster) std::ranges::move(GetMonstersOfReward(reward), std::back_inserter(all));
    return all;
}

}  // namespace

void GachaSystem::Press(bool multi) {
    using Step = PendingGacha::Step;
    // The pop-up about missing money may have been closed without an answer.
    const bool was_dropped =
        pendingGacha && pendingGacha->step == Step::Money && !PopUpHandler::Instance()->HasActivePopup();
    // A second press during a purchase is ignored. The exception is a purchase in the step Money
    // with no pop-up open: nothing would continue it, and it would block the buttons.
    if (!TargetGacha || (pendingGacha && !was_dropped)) return;
    const Roll& roll = multi ? TargetGacha->MultiRoll : TargetGacha->StandardRoll;
    // Any seed will do: every roll has the same number of creatures.
    const int places = std::max(1, int(RollMonsters(roll, engine::RandomSeed()).size()));
    // Room for all the creatures is checked before a purchase exists, so a refusal leaves nothing
    // to undo.
    if (!MonsterCollectionSystem::Instance()->CanAddMonster(true, places)) return;
    pendingGacha = PendingGacha{TargetGacha, multi};
    PurchaseGacha(false);
}

// Reached from Press, after an ad, and once missing money has arrived. It goes by pendingGacha,
// not by the open hatchery. The ways to pay are tried in order: the free daily hatching, an ad,
// then tickets or money. After a finished ad they are skipped, as the ad was the price.
void GachaSystem::PurchaseGacha(bool continueFromAd) {
    if (!pendingGacha) return;
    const ContentGachaData& gacha = *pendingGacha->Gacha;
    GachaRolledEvent.Raise({gacha.PID});
    if (continueFromAd) {
        Stats::LogStat(OrvaneAccounts::UserID(), StatType::AddWatched, 1);
        return Hatch(false, true);
    }
    const bool can_be_free = gacha.Type == GachaType::Daily && !pendingGacha->isMulti;
    if (can_be_free && Purse().CanPlayGacha(gacha) == GachaCanPlayResult::Free) return Hatch(true, false);
    if (can_be_free && CanHatchForFilm(gacha)) {
        // Set before ShowAd, because OnAdFinished and OnAdLoadFailed act only in this step, even
        // if they are called while ShowAd still runs.
        pendingGacha->step = PendingGacha::Step::Film;
        return Ads::Instance()->ShowAd(AdPlacementId);
    }
    if (CanPay(pendingGacha->isMulti ? gacha.MultiRoll : gacha.StandardRoll)) Hatch(false, false);
}

// Returns whether the player can pay. If not, offers what is missing, and starts the purchase again once they have it.
bool GachaSystem::CanPay(const Roll& roll) {
    const PriceTag price{roll.StandardCost.CostType, roll.StandardCost.CostValue};
    const auto retry = [this] { ApplyGachaPurchase(); };
    // Enough tickets settle it without a look at the money. The retry goes through PurchaseGacha
    // with the same pendingGacha, so the price is checked afresh.
    if (HasTickets(roll) || !OfferMissingCurrency(price, this, retry, [this] { CancelGachaPurchase(); })) return true;
    pendingGacha->step = PendingGacha::Step::Money;
    return false;
}

void GachaSystem::Hatch(bool free, bool for_film) {
    const ContentGachaData& gacha = *pendingGacha->Gacha;
    const Roll& roll = pendingGacha->isMulti ? gacha.MultiRoll : gacha.StandardRoll;
    // A fresh seed, not the one with which Press counted places. The server must get this one.
    const int seed = engine::RandomSeed();
    std::vector<std::shared_ptr<MonsterData>> monsters;
    for (const auto& record : RollMonsters(roll, seed)) {
        record->mid = -1;  // the server assigns the ids
        if (auto monster = MonsterFactory::Instance()->GenerateMonsterData(record))
            monsters.push_back(std::move(monster));
    }
    if (monsters.empty()) {
        engine::LogError("No creature can be rolled from " + roll.Reward.Reward);
        return pendingGacha.reset();
    }
    // The highest rarity comes first, and equal ones keep the order of the roll: 1, 3, 2, 3
    // becomes 3, 3, 2, 1. GachaReroll shows only the front one.
    std::ranges::stable_sort(monsters, std::greater(), [](const auto& monster) { return *monster->Rarity; });

    EventSystemSingleton::LimitInput({});  // blocks all input until EggHatch shows the egg
    PendingMonsterMIDs.clear();
    LastRolledGachaTable = roll.Reward.Reward;
    PendingGachaData = &gacha;
    // Must come before ChangeState, since OnExitState drops a purchase in any other step.
    pendingGacha->step = PendingGacha::Step::Sent;
    HatchSystem& hatch = *HatchSystem::Instance();
    hatch.PendingMonsters = std::move(monsters);
    hatch.PendingEggPID = 0;
    hatch.Waiting = true;
    const bool multi = pendingGacha->isMulti;
    StateManager::ChangeState<State::Hatch>();
    Dispatcher::Send(MGacha::CMsg{.UserID = OrvaneAccounts::UserID(),
                                  .GachaID = gacha.PID,
                                  .IsMulti = multi,
                                  .Seed = seed,
                                  .FreeRoll = free,
                                  .AdWatched = for_film});
}

// If the catalogue has no such hatchery, only the badge, the statistics and the purse's record of
// the roll are skipped. The rewards are still applied and the purchase still ends.
Routine GachaSystem::Handle(MGacha::SMsg reply) {
    if (reply.Reroll) MonsterCollection::Instance()->RemoveMonsterData(reply.RerollMUID);
    RewardReceiver::ApplyRewards(reply.Rewards);
    if (const auto* gacha = ContentLayer::GetDataObject<ContentGachaData>(reply.Type)) {
        const bool daily = gacha->Type == GachaType::Daily;
        if (daily) {
            SetBadge(IGNType::DailyGachaAvailable, false);
        } else {
            // Counts rerolls in a row: starting from 0, two rerolls give 1 and 2, and the next
            // ordinary roll gives 0. Daily hatchings leave it alone and are tracked as 0.
            RerollCount = reply.Reroll ? RerollCount + 1 : 0;
            DataLayer::Instance()->AddPAUConversionData(PAUConversionCondition::NoPremiumGachaAfterXSessions, 0, false);
        }
        AnalyticsSystem::TrackGacha(gacha->PID, daily ? 0 : RerollCount);
        DataLayer::Instance()->UserCurrencyData->GachaRoll(gacha->PID, std::int64_t(reply.PlayTime), reply.FreeRoll,
                                                           reply.AdSkip);
    }
    // Stored before Waiting is cleared, so that code waiting for the flag finds the new ids.
    PendingMonsterMIDs = reply.MonsterMIDs;
    HatchSystem::Instance()->Waiting = false;
    pendingGacha.reset();
    co_return;
}

Routine GachaSystem::GachaReroll() {
    // Copied, because the routine waits twice before it uses them. The scene may go away during a
    // wait, so it is checked again after each one.
    const auto monsters = HatchSystem::Instance()->PendingMonsters;
    const engine::Ref<EggHatch> scene = HatchSystem::Instance()->EggHatchRef;
    if (monsters.empty() || !scene) co_return;
    co_await ScreenTransition::Instance()->StartIntro();
    if (scene) scene->ResetGacha();
    co_await ScreenTransition::Instance()->StartOutro();
    if (scene) co_await scene->HatchEgg(monsters.front(), HatchSystem::Instance()->PendingEggPID);
}

}  // namespace game
