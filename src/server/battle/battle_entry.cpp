// Requests before a battle, and the report of a defeat.

#include "data/records/user_booster_data.h"
#include "engine/core/clock.h"
#include "online/clock/timer_manager.h"
#include "server/battle/battle_stats.h"
#include "server/battle/dev_server_battle.h"
#include "server/quests/dev_server_quests.h"

namespace game {

// Keeps a reward seed and a starting time for each player between requests. The seed request
// stores both, so it has to come before the requests that read the seed back. Entering a battle
// only reports boosters, and a defeat only counts for quests.
SERVER_CLASS(DevServerBattle)

void DevServerBattle::CacheBattleRewardSeed(const std::string& uid, int data) {
    // A player has one entry at a time: a new seed replaces the one from the battle before.
    CachedBattleRewardSeedData[uid] = data;
    begun_[uid] = TimerManager::GetTime();
}

int DevServerBattle::GetCachedBattleRewardSeed(const std::string& uid, bool deleteEntry) {
    const int* cached = CachedBattleRewardSeedData.Find(uid);
    // -1 stands for no seed, so callers test for a negative number. Deleting the seed leaves the
    // starting time in place.
    const int seed = cached ? *cached : -1;
    if (deleteEntry) CachedBattleRewardSeedData.Remove(uid);
    return seed;
}

Reply<MBattleRewardSeed> DevServerBattle::Serve(MBattleRewardSeed::CMsg request, PlayerRecords) {
    const int seed = int(engine::Clock::Frame());
    CacheBattleRewardSeed(request.UserID, seed);
    co_return MBattleRewardSeed::SMsg{.RandomSeed = seed};
}

// Boosters that are active now count for the whole battle, even if they run out before it ends.
Reply<MBattleEnter> DevServerBattle::Serve(MBattleEnter::CMsg, PlayerRecords player) {
    const auto boosters = co_await player.LoadData<UserBoosterData>();
    MBattleEnter::SMsg reply;
    for (const auto& [pid, booster] : boosters->ActiveBoosters)
        if (boosters->IsBoosterActivated(pid)) reply.AppliedBoostersInBattle.push_back(pid);
    co_return reply;
}

Reply<MBattleDefeat> DevServerBattle::Serve(MBattleDefeat::CMsg request, PlayerRecords player) {
    BattleStats deeds = {.user = request.UserID};
    deeds.AddFight(request);
    co_await DevServerQuests::Count(player, std::move(deeds.all));
}

}  // namespace game
