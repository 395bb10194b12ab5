// The player's main record, which the client loads first. Players who haven't finished the first tutorial start over.

#include "data/records/user_data.h"
#include "data/rules/loot_rewards.h"
#include "data/rules/reward_strings.h"
#include "data/upgrade/save_upgrade_controller.h"
#include "loot/loot_tables.h"
#include "online/clock/timer_manager.h"
#include "online/server_connector.h"
#include "server/core/dev_server.h"
#include "server/core/dev_server_pending_rewards.h"
#include "server/users/dev_server_users.h"

namespace game {
namespace {

constexpr int kOldestSave = 4;      // players with an older save version are founders: see StartAfresh()
constexpr size_t kLaunchTimes = 2;  // how many are stored

// Adds the current time to the player's launches, once a day: the player may leave the game open for weeks, or start it
// twice in an evening. Launches after today were recorded while the clock was wrong, and are removed.
void NoteToday(UserData& user) {
    std::vector<double>& launches = *user.LaunchTimes;
    const double now = TimerManager::GetTime();
    const engine::DateTime today = engine::DateTime::FromSeconds(now).Date();
    std::erase_if(launches, [end = today.AddDays(1).TotalSeconds()](double launch) { return launch >= end; });
    if (!launches.empty() && launches.back() >= today.TotalSeconds()) return;
    launches.push_back(now);
    if (launches.size() > kLaunchTimes) launches.erase(launches.begin());
}

// Outside the arena, only the first team is used. The others are cleared, so that their creatures are available again.
void KeepFirstTeam(UserData& user) {
    for (const int index : {1, 2})
        if (UserTeamData* team = user.UserTeamData.GetTeamData(index)) team->Members = {-1, -1, -1};
    user.active_team = 0;
}

}  // namespace

Reply<MUserData> DevServerUsers::Serve(MUserData::CMsg request, PlayerRecords player) {
    ClearCacheForUser(request.UserID);
    const auto stored = co_await player.FindData<UserData>();
    if (!stored || !stored->IsTutorialComplete(0)) co_await StartAfresh(player);

    const auto user = co_await player.LoadData<UserData>();
    NoteToday(*user);
    KeepFirstTeam(*user);
    MUserData::SMsg reply = {.Data = engine::ToJson(*user)};
    co_await player.PushData();
    reply.Region = (co_await DevServer::SendFindRegionRequest(request.UserID)).value_or("");
    co_return reply;
}

Reply<MUserPlaysToday> DevServerUsers::Serve(MUserPlaysToday::CMsg, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    NoteToday(*user);
    co_return MUserPlaysToday::SMsg{.LaunchTimes = *user->LaunchTimes};
}

engine::Async<void> DevServerUsers::StartAfresh(PlayerRecords player) {
    const auto old = co_await player.FindData<UserData>();
    const bool is_founder = old && (old->save < kOldestSave || old->founder);
    if (is_founder) ServerConnector::Instance()->ShowSaveMigrationPopup(true);
    co_await DevServer::ResetUserToDefault(player.UserID());
    player.Forget();
    if (!is_founder) co_return;

    const auto user = co_await player.LoadData<UserData>();
    user->founder = true;
    user->is_pu = old->is_pu;
    user->save = SaveUpgradeController::ServerSaveVersion();
    co_await GiveFounderRewards(player);
    player.AfterPush([] { ServerConnector::Instance()->ShowSaveMigrationPopup(false); });
}

engine::Async<void> DevServerUsers::GiveFounderRewards(PlayerRecords player) {
    FounderRewardTables* tables = FounderRewardTables::Instance();
    tables->LoadTableAsyncFireAndForget();
    co_await engine::Until([] { return FounderRewardTables::Instance()->IsLoaded; });
    const bool has_paid = (co_await player.LoadData<UserData>())->is_pu;
    const auto table = FounderRewardTables::Instance()->GetTable(has_paid ? "PayingUser" : "FreeUser");
    const std::vector<RewardData> rewards =
        UtilityMethods::GetRewardsFromTable(table.get(), {.rewardSource = RewardSourceType::Founder}).Rewards;
    if (rewards.empty()) co_return;
    co_await DevServerPendingRewards::StashIt(player,
                                              UtilityMethods::GetPendingRewards(rewards, "LOC_FOUNDER_STASH_MESSAGE"));
}

}  // namespace game
