#pragma once
// Small operations on loot.

#include <string>
#include <vector>

#include "content/catalogue/reward_data.h"
#include "loot/roll_table.h"
#include "loot/rollable_object.h"

namespace game::ExtensionMethods {

// How likely every item of a table is in one roll, tables inside it included. `itemType`: only items of that type.
std::vector<RollTableItemChanceData> GetDropChancesFromTable(const RollTableBase& rollTable, float runningWeight = 1,
                                                             int itemType = -1);

// Rolled objects as rewards. Objects that are none are left out; the last one that names a chest sets the chest.
std::vector<RewardData> ToRewards(const Rollables& rollables, std::string& chestPrefabName,
                                  RewardSourceType rewardSource, const std::string& rewardSourceData = "");

}  // namespace game::ExtensionMethods
