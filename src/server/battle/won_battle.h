#pragma once
// What a won battle gives. Victories, raids and ads for more put their rewards together from these.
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
    // Loot depends on the difficulty, and on the rating that the player saw.
    WonBattle(std::shared_ptr<BattleTableEntry> battle, BattleTier tier, int displayed_rating,
              std::shared_ptr<UserData> user);

    static bool TablesAreLoaded();  // those of battles and of their loot

    bool IsOnMainPath() const;
    bool WasWonBefore() const;             // at this difficulty
    std::optional<RewardData> XP() const;  // less for a battle that was won before; none at the highest level

    // ---- Loot. A table without a name gives nothing, and uses up no chance ----

    bool IsFirstChest() const;  // what only the first victory gives
    std::string ChestTable() const;
    std::string CommonTable() const;
    RollArguments HowToRoll(RewardSourceType source, engine::Random* chance) const;

    // ---- What comes on top ----

    // Of the levels that so much experience reaches. Ask before it is applied.
    Rewards LevelUpRewards(int xp, bool has_gold_booster) const;
    // A battle gives only so many tokens of a creature, also to those who watch a film.
    bool GivesToken(const RewardData& token) const;
    // Counts those among the rewards, or takes them out.
    std::optional<MonsterTokenOnNode> CountMonsterToken(Rewards& rewards) const;

private:
    std::shared_ptr<BattleTableEntry> battle_;
    BattleTier tier_;
    std::shared_ptr<UserData> user_;
};

// The first reward of a kind; null when there is none.
RewardData* FindReward(Rewards& rewards, int kind);
// Now and then a creature is shiny, and nobody can foresee it.
void MakeSomeShiny(Rewards& rewards);

}  // namespace game
