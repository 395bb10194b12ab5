#pragma once
// Helpers for loot: drop chances, and rewards from rolled objects.

#include <string>
#include <vector>

#include "content/catalogue/reward_data.h"
#include "loot/roll_table.h"
#include "loot/rollable_object.h"

namespace game::ExtensionMethods {

// Returns how likely each item is in one draw from the table, including items of tables inside it, which can be listed
// several times. `itemType`: only items of this ZXRollType; -1: all.
std::vector<RollTableItemChanceData> GetDropChancesFromTable(const RollTableBase& rollTable, float runningWeight = 1,
                                                             int itemType = -1);

// Turns rolled objects into rewards, and leaves out objects that aren't rewards. Sets `chestPrefabName` to the last
// chest that an object names, or to an empty text.
std::vector<RewardData> ToRewards(const Rollables& rollables, std::string& chestPrefabName,
                                  RewardSourceType rewardSource, const std::string& rewardSourceData = "");

}  // namespace game::ExtensionMethods
