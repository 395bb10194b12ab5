#pragma once
// The parts of the rewards for a won battle. Victories, raids and ads combine them in different ways.
//
//   const WonBattle battle(entry, request.DifficultyTier, request.UserDisplayedRating, user);
//   const RollArguments how = battle.HowToRoll(RewardSourceType::Raid, nullptr);
//   Rewards common = UtilityMethods::GetRewardsFromBattleRollableTable(battle.CommonTable(), how).Rewards;

#include "content/tables/battle_table_entry.h"
#include "data/records/user_data.h"
#include "data/rules/loot_rewards.h"

namespace game {

using Rewards = std::vector<RewardData>;

class WonBattle {
public:
    // Loot depends on the difficulty, and on the battle's rating as it was shown to the player.
    WonBattle(std::shared_ptr<BattleTableEntry> battle, BattleTier tier, int displayed_rating,
              std::shared_ptr<UserData> user);

    static bool TablesAreLoaded();  // the tables of battles and of their loot

    bool IsOnMainPath() const;
    bool WasWonBefore() const;             // at this difficulty
    std::optional<RewardData> XP() const;  // less for a battle that was won before; none at the highest level

    // ---- Loot. An empty table name gives nothing, and doesn't advance the random generator ----

    bool IsFirstChest() const;  // whether the chest is the one that only the first victory gives
    std::string ChestTable() const;
    std::string CommonTable() const;
    RollArguments HowToRoll(RewardSourceType source, engine::Random* chance) const;

    // ---- Extra rewards ----

    // Returns the rewards for the levels that this experience would reach. Call it before the experience is added.
    Rewards LevelUpRewards(int xp, bool has_gold_booster) const;
    // Returns whether the battle may still give a token of this creature. Once its limit is reached, ads give none
    // either, though tokens from ads don't count towards it.
    bool GivesToken(const RewardData& token) const;
    // Counts a token among the rewards towards the limit (see GivesToken), or removes it if the limit has been reached.
    std::optional<MonsterTokenOnNode> CountMonsterToken(Rewards& rewards) const;

private:
    std::shared_ptr<BattleTableEntry> battle_;
    BattleTier tier_;
    std::shared_ptr<UserData> user_;
};

// Returns the first reward of a kind, or null if there is none.
RewardData* FindReward(Rewards& rewards, int kind);
// Gives each creature a small chance to be shiny. This doesn't use the battle's seed, so the client can't predict it.
void MakeSomeShiny(Rewards& rewards);

}  // namespace game
