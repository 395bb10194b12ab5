#pragma once
// The server's side of story battles: what a victory gives, and what a revival costs. Before a battle the client
// requests a random seed. Client and server both roll the rewards with it, and get the same result, except that only
// the server decides which creatures are shiny.

#include "data/messages/battles.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerBattle final
    : public ServerClass<DevServerBattle, MBattleRewardSeed, MBattleEnter, MBattleDefeat, MBattleResult, MBattleRaid,
                         MReviveAttempt, MEquippedConsumables, MBattleRewardAd> {
public:
    void CacheBattleRewardSeed(const std::string& uid, int data);
    int GetCachedBattleRewardSeed(const std::string& uid, bool deleteEntry);  // -1 if there is none

    DESCRIBE(DevServerBattle)

private:
    // ---- Before a battle, and after a defeat: battle_entry.cpp ----
    Reply<MBattleRewardSeed> Serve(MBattleRewardSeed::CMsg request, PlayerRecords player) override;
    Reply<MBattleEnter> Serve(MBattleEnter::CMsg request, PlayerRecords player) override;
    Reply<MBattleDefeat> Serve(MBattleDefeat::CMsg request, PlayerRecords player) override;

    // ---- Victories and raids: battle_result.cpp, battle_raid.cpp ----
    Reply<MBattleResult> Serve(MBattleResult::CMsg request, PlayerRecords player) override;
    Reply<MBattleRaid> Serve(MBattleRaid::CMsg request, PlayerRecords player) override;

    // ---- Revivals, equipped items and ads: battle_extras.cpp ----
    Reply<MReviveAttempt> Serve(MReviveAttempt::CMsg request, PlayerRecords player) override;
    Reply<MEquippedConsumables> Serve(MEquippedConsumables::CMsg request, PlayerRecords player) override;
    Reply<MBattleRewardAd> Serve(MBattleRewardAd::CMsg request, PlayerRecords player) override;

    // By the user's id. These are lost when the game is closed.
    engine::OrderedMap<std::string, int> CachedBattleRewardSeedData;
    engine::OrderedMap<std::string, double> begun_;                         // when the last battle began; server time
    engine::OrderedMap<std::string, std::vector<RewardData>> last_spoils_;  // what an ad can give again
};

}  // namespace game
