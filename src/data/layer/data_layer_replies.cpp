// Handlers for replies and pushes from the server. A handler that doesn't wait has finished before Send returns.
// The handlers for lists are in data_layer_lists.cpp.

#include "core/game_session.h"
#include "data/layer/kept_fight.h"
#include "data/layer/key_system.h"
#include "data/layer/pvp_battle_data.h"
#include "data/layer/reading.h"
#include "data/layer/reward_receiver.h"
#include "data/records/cohort_data.h"
#include "data/records/faction_data.h"
#include "data/records/season_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_challenge_event_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_daily_subscription_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_pvp_data.h"
#include "engine/base/log.h"
#include "online/orvane_accounts.h"
#include "online/server_connector.h"

using engine::Routine;
using engine::Until;

namespace game {

// ReadRecord and ReadList return nothing after calling this function, so it must end in a throw on
// every path. The error is shown first because nothing after the throw would run.
void ReportDamage(std::string_view record) {
    ServerConnector::Instance()->CriticalError(ErrorType::ErrorFromBackend, std::string(record), "");
    throw std::runtime_error("the server has sent a damaged record: " + std::string(record));
}

// ReadRecord throws on a damaged text before the assignment, so the old record stays in place and
// the load isn't marked as finished. On success the whole object is replaced, and a shared pointer
// taken earlier still points to the old one.
template <class R>
void DataLayer::TakeRecord(std::shared_ptr<R>& record, const std::string& text) {
    record = ReadRecord<R>(text);
    Received<R>();
}

// ---- The login ----

Routine DataLayer::Handle(MUserLogin::SMsg reply) {
    if (reply.UserId.empty()) {
        engine::LogError("MUserLogin - SMsg returned null/empty UserId");
        GameSession::ReloadGame.Raise();
        // This wait also makes the function a coroutine, so it needs no co_return, unlike the
        // handlers that never wait.
        co_await engine::NextFrame();
    }
    Received<MUserLogin>();
}

Routine DataLayer::Handle(MUserData::SMsg reply) {
    UserGameData = ReadRecord<UserData>(reply.Data);
    // The team data is given the address of the record that contains it. Each reply creates a new
    // record, so this must be set again each time, before the load is marked as finished.
    UserGameData->UserTeamData.SerializedTeamData = UserGameData.get();
    UserRegion = reply.Region;
    Received<UserData>();
    co_return;
}

// The reply holds only differences, which are applied to the cohorts in UserGameData. That record
// must therefore have arrived before.
Routine DataLayer::Handle(MUserCohorts::SMsg reply) {
    RecordList<PlayerCohortData>& cohorts = UserGameData->CohortData;
    const auto find = [&](const std::string& name) {
        return std::ranges::find_if(cohorts, [&](const auto& cohort) { return cohort->CohortName == name; });
    };
    // Both lists are parsed before the first change, so a damaged text in either leaves the held
    // cohorts as they were.
    const RecordList<PlayerCohortData> added = ReadList<PlayerCohortData>(reply.NewCohorts);
    const RecordList<PlayerCohortData> changed = ReadList<PlayerCohortData>(reply.ChangedCohorts);
    // A cohort that is already held keeps its value here; only the list of changes can overwrite
    // it.
    for (const auto& cohort : added)
        if (find(cohort->CohortName) == cohorts.end()) cohorts.push_back(cohort);
    // Changes come after additions, so one reply can add a cohort and also change it. A change to
    // a name that isn't held is ignored.
    for (const auto& cohort : changed)
        if (const auto held = find(cohort->CohortName); held != cohorts.end())
            (*held)->CohortValue = cohort->CohortValue;
    // Removals come last, so a name that is both added and removed in one reply ends up absent.
    for (const std::string& name : reply.RemovedCohorts)
        std::erase_if(cohorts, [&](const auto& cohort) { return cohort->CohortName == name; });
    Received<CohortData>();
    co_return;
}

Routine DataLayer::Handle(MUserCurrency::SMsg reply) {
    TakeRecord(UserCurrencyData, reply.Data);
    co_return;
}

Routine DataLayer::Handle(MUserBoosterData::SMsg reply) {
    TakeRecord(UserBoosterData, reply.Data);
    co_return;
}

Routine DataLayer::Handle(MUserChallengeEventData::SMsg reply) {
    TakeRecord(UserChallengeEventData, reply.Data);
    co_return;
}

Routine DataLayer::Handle(MUserDailySubscriptionData::SMsg reply) {
    TakeRecord(UserDailySubscriptionData, reply.Data);
    co_return;
}

Routine DataLayer::Handle(MUserPvPData::SMsg reply) {
    // The new profile must be in place before KeptFight::Find compares its numbers with the stored
    // fight, and before the server's answer to the message below changes its trophies.
    PvPData = ReadRecord<UserPvPData>(reply.Data);
    PvPData->IsArenaTutorialComplete = reply.IsArenaTutorialComplete;
    PvPData->PvPTeamData.SerializedTeamData = PvPData.get();
    PvPData->DeserializeTeams();
    PvPBattleData::Instance()->ClearBattleData();
    // If the player left a fight before its end, the server settles it now. But a finished fight that couldn't be
    // reported is still stored on this device: PvPArenaSystem reports it later.
    if (!KeptFight::Find(*PvPData)) Dispatcher::Send(MPvPTrophiesLoseIfClose::CMsg{.UserID = OrvaneAccounts::UserID()});
    Received<UserPvPData>();
    co_return;
}

Routine DataLayer::Handle(MPvPTrophiesLoseIfClose::SMsg reply) {
    PvPData->TrophyToLoseIfClose = 0;
    // The reply gives the change in trophies, so a loss is negative and is stored here as a
    // positive number. ApplyReward may take away less, because the trophies can't fall below the
    // league's minimum. With 1005 trophies, a minimum of 1000 and a change of -8, the player keeps
    // 1000, but this field holds 8.
    PvPData->LostByLeaving = -reply.Trophies.Quantity;
    RewardReceiver::ApplyReward(reply.Trophies);
    co_return;
}

Routine DataLayer::Handle(MKeyData::SMsg reply) {
    const auto keys = std::make_shared<game::UserKeyData>();
    keys->keys = reply.KeyCount;
    keys->lkrt = reply.LastRechargeTime;
    // KeySystem reads the keys through the data layer, so the record must be stored before
    // Initialise starts the countdown. Initialise may wait for the table of player levels, and the
    // keys count as loaded only after that.
    UserKeyData = keys;
    co_await KeySystem::Instance()->Initialise();
    Received<game::UserKeyData>();
}

Routine DataLayer::Handle(MGetFactionData::SMsg reply) {
    TakeRecord(FactionData, reply.Data);
    co_return;
}

// ---- The arena's season ----

Routine DataLayer::Handle(MGlobalSeasonLeaderboardData::SMsg reply) {
    if (!reply.Data.empty()) {  // empty if there is no season
        GlobalSeasonLeaderboardData = ReadRecord<game::GlobalSeasonLeaderboardData>(reply.Data);
        GlobalSeasonLeaderboardData->UpdateConvertedEndTimes();
    }
    // The load also finishes without a season, so code that has waited for it must still expect a
    // null pointer.
    Received<game::GlobalSeasonLeaderboardData>();
    co_return;
}

Routine DataLayer::Handle(MGlobalSeasonLeaderboardDataUpdate::SMsg push) {
    // A push can come before the reply to the login. Without this wait, that older reply would
    // then overwrite the newer season. The push is passed by value, so its text outlives the wait.
    co_await Until(IsLoaded<game::GlobalSeasonLeaderboardData>);
    if (push.Data.empty()) co_return;
    const auto season = ReadRecord<game::GlobalSeasonLeaderboardData>(push.Data);
    const auto held = std::exchange(GlobalSeasonLeaderboardData, season);
    // The end times are converted before an event is raised, so that listeners find the new season
    // complete.
    season->UpdateConvertedEndTimes();
    const int season_before = held ? held->SeasonIndex : 0, day_before = held ? held->Day : 0;
    // A new season hides the change of day: going from season 3, day 7 to season 4, day 1 raises
    // only the season event, with 3 and 4. If both numbers are the same, no event is raised.
    // Having had no season counts as season 0.
    if (season_before != season->SeasonIndex)
        GlobalLeaderboardSeasonChangeEvent.Raise({season_before, season->SeasonIndex});
    else if (day_before != season->Day)
        GlobalLeaderboardDayChangeEvent.Raise({day_before, season->Day});
}

Routine DataLayer::Handle(MUserSeasonLeaderboardRankData::SMsg reply) {
    if (!reply.Data.empty()) SeasonLeaderboardRankData = ReadRecord<UserSeasonLeaderboardRankData>(reply.Data);
    Received<UserSeasonLeaderboardRankData>();
    co_return;
}

Routine DataLayer::Handle(MUserSeasonLeaderboardRankDataUpdate::SMsg push) {
    // As with the season, the first reply must be stored before a push may replace it.
    co_await Until(IsLoaded<UserSeasonLeaderboardRankData>);
    if (!push.Data.empty()) SeasonLeaderboardRankData = ReadRecord<UserSeasonLeaderboardRankData>(push.Data);
}

}  // namespace game
