#pragma once
// Rolls loot tables, and turns the results into rewards for the player.
//
//   const RolledRewards egg =
//       UtilityMethods::GetRewardsFromGachaTable("good_hatch", {.rewardSource = RewardSourceType::Gacha});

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
    // Null: the shared generator. If client and server must roll the same, each passes its own, with the same seed.
    engine::Random* rng = nullptr;
    int rollCount = 1;
    // Data that entries of the table can read. Without conditionData, conditions read the player's UserData and
    // UserCurrencyData. Older tables ignore both.
    std::vector<std::shared_ptr<const IRollableValueData>> valueData = {};
    std::vector<std::shared_ptr<const IRollableConditionalData>> conditionData = {};
};

struct RolledRewards {
    std::vector<RewardData> Rewards;
    std::string Chest = "ChestBaseCommon";  // the chest in which they are shown
};

namespace UtilityMethods {

// Both return no rewards if the table is null.
RolledRewards GetRewardsFromRollableTable(RollableTable* rollTable, const RollArguments& roll);
RolledRewards GetRewardsFromTable(RollTableBase* rollTable, const RollArguments& roll);  // for older tables

// Roll the table with this name. Each function looks for it in a different table manager.
RolledRewards GetRewardsFromBattleRollableTable(const std::string& table, const RollArguments& roll);
RolledRewards GetRewardsFromTeamBuildingRollableTable(const std::string& table, const RollArguments& roll);
RolledRewards GetRewardsFromTokenMonsterSummonTable(const std::string& table, const RollArguments& roll);
RolledRewards GetRewardsFromSeasonalEventTable(const std::string& table, const RollArguments& roll);
RolledRewards GetRewardsFromGachaTable(const std::string& table, const RollArguments& roll);
RolledRewards GetRewardsFromQuestObjectiveTable(const std::string& table, const RollArguments& roll);
// Does the same with one of the first three managers, given by its class name. Returns nullopt for any other class.
std::optional<RolledRewards> GetRewardsFromTableManager(std::string_view manager, const std::string& table,
                                                        const RollArguments& roll);

// Return the chest that a table names, without rolling it; empty if it names none.
std::string GetChestNameFromRollableTable(const RollableTable& table);
std::string GetChestNameFromBattleRollableTable(const std::string& table);
std::string GetChestNameFromTBRollableTable(const std::string& table);

// Whether the chest of a battle opens even without a key: it does if it always contains a creature.
bool OpensWithoutKey(const std::string& table);

}  // namespace UtilityMethods
}  // namespace game
