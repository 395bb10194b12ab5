#pragma once
// Rolls loot tables and turns what falls out into rewards for the player.
//
//   const RolledRewards egg =
//       UtilityMethods::GetRewardsFromGachaTable("warm_egg", {.rewardSource = RewardSourceType::Gacha});

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "content/catalogue/reward_data.h"
#include "content/types/rollable_data.h"
#include "engine/base/random.h"

namespace game {

class RollableTable;
class RollTableBase;

struct RollArguments {
    RewardSourceType rewardSource = RewardSourceType::Invalid;
    std::string rewardSourceData = {};
    // None: the shared chance. Where client and server must roll alike, both bring one with the same seed.
    engine::Random* rng = nullptr;
    int rollCount = 1;
    // What the table's objects are told; without conditions, the player's main record and purse. Not for older tables.
    std::vector<std::shared_ptr<const IRollableValueData>> valueData = {};
    std::vector<std::shared_ptr<const IRollableConditionalData>> conditionData = {};
};

struct RolledRewards {
    std::vector<RewardData> Rewards;
    std::string Chest = "ChestBaseCommon";  // in which they are shown
};

namespace UtilityMethods {

// No table, no rewards.
RolledRewards GetRewardsFromRollableTable(RollableTable* rollTable, const RollArguments& roll);
RolledRewards GetRewardsFromTable(RollTableBase* rollTable, const RollArguments& roll);  // of the older kind

// Tables by name, from those who keep them.
RolledRewards GetRewardsFromBattleRollableTable(const std::string& table, const RollArguments& roll);
RolledRewards GetRewardsFromTeamBuildingRollableTable(const std::string& table, const RollArguments& roll);
RolledRewards GetRewardsFromTokenMonsterSummonTable(const std::string& table, const RollArguments& roll);
RolledRewards GetRewardsFromSeasonalEventTable(const std::string& table, const RollArguments& roll);
RolledRewards GetRewardsFromGachaTable(const std::string& table, const RollArguments& roll);
RolledRewards GetRewardsFromQuestObjectiveTable(const std::string& table, const RollArguments& roll);
// The first three by the class of who keeps the table; none for any other class.
std::optional<RolledRewards> GetRewardsFromTableManager(std::string_view manager, const std::string& table,
                                                        const RollArguments& roll);

// The chest of a table, without rolling it; empty when it names none.
std::string GetChestNameFromRollableTable(const RollableTable& table);
std::string GetChestNameFromBattleRollableTable(const std::string& table);
std::string GetChestNameFromTBRollableTable(const std::string& table);

// Of a battle: somebody is in that chest for certain, and doesn't wait there until the player has a key.
bool OpensWithoutKey(const std::string& table);

}  // namespace UtilityMethods
}  // namespace game
