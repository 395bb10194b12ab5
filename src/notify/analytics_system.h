#pragma once
// Tells the makers of the game what players do, where players have allowed that.

#include <string>
#include <utility>
#include <vector>

#include "core/base/singleton.h"
#include "data/vocabulary.h"
#include "rewards/reward_data.h"

namespace game {

// A battle that has ended.
struct BattleReport {
    int battlePID = 0;
    BattleTier difficultyTier = BattleTier::Normal;
    bool win = false, firstTime = false;
    int reviveCount = 0;
    int teamRating = 0, blocksSwapped = 0, battleRating = 0;
    bool usedKey = false;
};
// A fight in the arena that has ended.
struct ArenaBattleReport {
    std::string LeagueName;
    int TeamRating = 0, OpponentRating = 0;
    bool Victory = false;
    int RoundsWon = 0, RoundsLost = 0, BattlesDoneToday = 0, PlayerLevel = 0;
    std::string SeasonLeaderboardName, Region;
};
struct NodeDataTableEntry;

class AnalyticsSystem final : public MonoSingleton<AnalyticsSystem> {
public:
    engine::Routine Initialise() { co_return; }

    using Parameters = std::vector<std::pair<std::string, std::string>>;
    static void TrackTutorialStep(const std::string& name, const Parameters& parameters = {}) {}  // nobody listens
    static void TrackBattle(const BattleReport& report) {}
    static void TrackArenaBattle(const ArenaBattleReport& report) {}
    static void TrackRaid(int battlePID, BattleTier difficultyTier, bool usedKey) {}
    static void TrackRateApp(const std::string& exitPoint) {}  // where the player left the question about the game
    static void TrackNodeUnlock(const NodeDataTableEntry& node) {}
    static void TrackBooster(unsigned pid) {}
    static void TrackGacha(unsigned pid, int rerolls) {}
    static void TrackUpgrade(unsigned monsterTID, MonsterGrade grade) {}  // the one that it has left
    static void TrackRuneEquip(unsigned monsterTID, unsigned rune, bool equipped) {}
    static void TrackPremiumPurchase(const std::string& productID, unsigned pid, const std::string& currency,
                                     int costCents) {}  // in the device's store
    static void TrackDonation(DonationOption option, int runesDestroyed, int monsters) {}
    static void TrackItemExpired(const RewardData& data) {}
    static void TrackItemChanged(const RewardData& data) {}  // received or spent

    DESCRIBE(AnalyticsSystem)
};

}  // namespace game
