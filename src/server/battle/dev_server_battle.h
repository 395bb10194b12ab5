#pragma once
// Battles of the story, as the server judges them: what a victory gives, and what it costs to stand up again. Whoever
// fights asks for a seed first. Client and server roll the rewards with it, and roll the same.

#include "data/messages/battles.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerBattle final
    : public ServerClass<DevServerBattle, MBattleRewardSeed, MBattleEnter, MBattleDefeat, MBattleResult, MBattleRaid,
                         MReviveAttempt, MEquippedConsumables, MBattleRewardAd> {
public:
    void CacheBattleRewardSeed(const std::string& uid, int data);
    int GetCachedBattleRewardSeed(const std::string& uid, bool deleteEntry);  // -1 when there is none

    DESCRIBE(DevServerBattle)

private:
    // ---- Before the battle, and when it is lost: battle_entry.cpp ----
    Reply<MBattleRewardSeed> Serve(MBattleRewardSeed::CMsg request, PlayerRecords player) override;
    Reply<MBattleEnter> Serve(MBattleEnter::CMsg request, PlayerRecords player) override;
    Reply<MBattleDefeat> Serve(MBattleDefeat::CMsg request, PlayerRecords player) override;

    // ---- A victory, fought or bought: battle_result.cpp, battle_raid.cpp ----
    Reply<MBattleResult> Serve(MBattleResult::CMsg request, PlayerRecords player) override;
    Reply<MBattleRaid> Serve(MBattleRaid::CMsg request, PlayerRecords player) override;

    // ---- battle_extras.cpp ----
    Reply<MReviveAttempt> Serve(MReviveAttempt::CMsg request, PlayerRecords player) override;
    Reply<MEquippedConsumables> Serve(MEquippedConsumables::CMsg request, PlayerRecords player) override;
    Reply<MBattleRewardAd> Serve(MBattleRewardAd::CMsg request, PlayerRecords player) override;

    // By the user's id, until the next start.
    engine::OrderedMap<std::string, int> CachedBattleRewardSeedData;
    engine::OrderedMap<std::string, double> begun_;                         // the last battle, by the game's clock
    engine::OrderedMap<std::string, std::vector<RewardData>> last_spoils_;  // what a film gives once more
};

}  // namespace game
