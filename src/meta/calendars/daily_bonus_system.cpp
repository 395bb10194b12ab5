/*
 * Runs the daily wheel from opening its screen to booking the prize. Entering the screen rolls the
 * day's wheel from a seed and puts the chosen token on it; a turn sends seed and choice to the
 * server, and Handle books the reply before the wheel is animated to the index it names. From Turn
 * until the end of Handle, is_turning_ freezes wheel, choice and buttons, so that the screen still
 * matches the request. Timers start on entering and stop on leaving, and a new day rolls a new
 * wheel.
 */
#include "meta/calendars/daily_bonus_system.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "core/input_gate.h"
#include "data/layer/badges.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/layer/stash.h"
#include "data/records/user_currency_data.h"
#include "data/rules/shop_utilities.h"
#include "data/rules/stats.h"
#include "engine/core/sequence.h"
#include "frame/nav_bar_view.h"
#include "meta/calendars/daily_bonus.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "online/orvane_accounts.h"
#include "ui/zx_audio_manager.h"

using engine::Routine;

namespace game {

SYSTEM(DailyBonusSystem)

// ---- The screen ----

Routine DailyBonusSystem::OpenDailyBonus() {
    // Input stays limited during the wait, so that no tap starts another change of screens in
    // between.
    EventSystemSingleton::LimitInput({});
    co_await engine::Until([] { return !StateManager::IsChangingState(); });
    EventSystemSingleton::AllowInput();
    StateManager::ChangeState<State::DailyLogin>();
}

Routine DailyBonusSystem::LoadStateData() {
    // The roll needs the reward tables, and the cards look up their creatures in the catalogue, so
    // both have to be there before the screen's content is used.
    co_await engine::Until([] { return DailyWheel::IsLoaded() && ContentLayer::Instance()->IsInitialised; });
    ContentComponent = ScreenContent<DailyBonus>(State::DailyLogin());
}

Routine DailyBonusSystem::UnloadStateData() {
    ContentComponent = nullptr;
    co_return;
}

void DailyBonusSystem::OnEnterState(State::DailyLogin, State::Type) {
    if (!ContentComponent) return;
    Ads::Instance()->RegisterAdListener(this, AdPlacementID::DailySpin);
    ContentComponent->GetObject()->SetActive(true);
    Prepare();
    clock_ = TimerManager::AddTimer(1, 0, this, &DailyBonusSystem::CountDown);
    StashClaimed.Add(this, &DailyBonusSystem::Prepare);  // the player may have claimed tokens that are counted here
}

void DailyBonusSystem::OnExitState(State::DailyLogin, State::Type) {
    TimerManager::ClearTimer(clock_);
    TimerManager::ClearTimer(next_day_);
    StashClaimed.RemoveAll(this);
    // The ad service may already be gone when the screen is left.
    if (!Ads::IsNull()) Ads::Instance()->DeregisterAdListener(AdPlacementID::DailySpin);
    if (ContentComponent) ContentComponent->GetObject()->SetActive(false);
    Chosen = 0;
}

// Also runs when a new day begins while the wheel is on screen.
void DailyBonusSystem::Prepare() {
    // A wheel rolled during a turn would no longer match the seed and token that were sent. Handle
    // calls AwaitNextDay afterwards, which makes up for a skipped run.
    if (is_turning_ || !ContentComponent) return;
    Seed = DailyWheel::SeedOfToday();
    Wheel = DailyWheel::Roll(Seed, DataLayer::Instance()->UserGameData);
    ContentComponent->Show(Wheel);
    // Keeps the choice if it still exists. With Chosen 4 and three tokens, option 2 is taken. With
    // no tokens, max prevents 0 - 1 from wrapping around, and Vote rejects option 0.
    Vote(std::min(Chosen, std::max<size_t>(Wheel.Tokens.size(), 1) - 1));
    AwaitNextDay();
}

void DailyBonusSystem::AwaitNextDay() {
    TimerManager::ClearTimer(next_day_);
    constexpr double kPrizeIsSeen = 3;  // seconds that the prize stays, if the new day began during the turn
    // Seed is the one the shown wheel was rolled from, so it differs from today's only if the day
    // changed since then. Otherwise the timer is set one second past the refresh: with 100 seconds
    // left, it waits 101.
    const bool has_begun = Seed != DailyWheel::SeedOfToday();
    const double left = has_begun ? kPrizeIsSeen : ShopUtilities::TimeToNextDailyStoreRefresh() + 1;
    next_day_ = TimerManager::AddTimerAtSpecifiedTime(TimerManager::GetTime() + left, this, &DailyBonusSystem::Prepare);
}

// Votes can be repeated freely before a turn: each one replaces the token put on the wheel by the
// one before.
void DailyBonusSystem::Vote(size_t option) {
    if (is_turning_ || option >= Wheel.Tokens.size()) return;
    Chosen = option;
    Wheel.Put(Wheel.Tokens[option]);
    if (ContentComponent) ContentComponent->ShowVote(option, Wheel);
}

// ---- Turning ----

void DailyBonusSystem::Spin() {
    if (DataLayer::Instance()->UserCurrencyData->CanPlayDailyBonus() == DailyBonusCanPlayResult::True) Turn();
}

void DailyBonusSystem::WatchFilm() {
    // Turn would reject a second turn too, but only after the player had watched the ad for
    // nothing.
    if (!is_turning_ && DataLayer::Instance()->UserCurrencyData->CanPlayDailyBonus() == DailyBonusCanPlayResult::Ad)
        Ads::Instance()->ShowAd(AdPlacementID::DailySpin);
}

void DailyBonusSystem::CountDown() {
    if (ContentComponent && !is_turning_) ContentComponent->ShowNextTurn();
}

void DailyBonusSystem::OnAdLoaded() {
    CountDown();
}

void DailyBonusSystem::OnAdFinished(AdFinishedResult result, const std::string&) {
    if (result != AdFinishedResult::Finished) return;
    // A finished ad is counted even if no turn follows.
    Stats::LogStat(OrvaneAccounts::UserID(), StatType::AddWatched, 1);
    // If a new day began during the ad, the free turn is back. It doesn't start on its own, because the player may want
    // to choose among the new day's tokens first.
    const bool is_due = DataLayer::Instance()->UserCurrencyData->CanPlayDailyBonus() == DailyBonusCanPlayResult::Ad;
    // The player may have left the wheel while the ad was running.
    if (StateManager::IsState<State::DailyLogin>() && is_due) Turn();
}

void DailyBonusSystem::Turn() {
    if (is_turning_ || Chosen >= Wheel.Tokens.size()) return;
    // Set before the request goes out, so that a second tap can't send another one while the reply
    // is pending.
    is_turning_ = true;
    EventSystemSingleton::LimitInput({});
    NavBarView::Instance()->ShowTopBar(false);  // its counters would reveal the prize while the wheel turns
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    // Sends the seed of the wheel on screen rather than a fresh one, so that the prize index in
    // the reply refers to the fields that the player sees.
    Start(AskForPrize({.UserID = OrvaneAccounts::UserID(),
                       .Day = TimerManager::Now().DayOfWeek(),
                       .Seed = Seed,
                       .MonsterPID = Wheel.Tokens[Chosen].ObjectId}));
}

// Asks only when the counters are out of sight, so that the prize can be counted as soon as it is known.
Routine DailyBonusSystem::AskForPrize(MDailyBonus::CMsg request) {
    co_await engine::Seconds(0.3f);
    Dispatcher::Send(std::move(request));
}

Routine DailyBonusSystem::ShowTurn(size_t prize) {
    if (ContentComponent) co_await ContentComponent->Turn(prize);
}

Routine DailyBonusSystem::Handle(MDailyBonus::SMsg reply) {
    UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    purse.LastDailyBonusTime = reply.LastDailyBonusTime;
    purse.LastDailyBonusAdTime = reply.LastDailyBonusAdTime;
    SetBadge(IGNType::DailyBonusAvailable, false);
    // Booked before the animation, so the prize counts even if the screen is closed during the
    // turn. The top bar is hidden, and the cards keep their old counts until the tokens land.
    RewardReceiver::ApplyRewards(reply.Rewards);
    engine::Sequence turning(this, ShowTurn(size_t(reply.PrizeIndex)));
    // A tap now hurries the animation along instead of being ignored.
    EventSystemSingleton::LimitInput({}, [turning]() mutable { turning.Hurry(); });
    co_await turning;
    NavBarView::Instance()->ShowTopBar(true);
    if (ContentComponent) ContentComponent->ShowPrize(size_t(reply.PrizeIndex), reply.Rewards);
    // Cleared only after ShowPrize, which still needs the cards of the wheel that was turned.
    is_turning_ = false;
    EventSystemSingleton::AllowInput();
    // Leaving the screen has cleared this timer, and it must not be set again for a screen that is
    // closed.
    if (StateManager::IsState<State::DailyLogin>()) AwaitNextDay();
}

}  // namespace game
