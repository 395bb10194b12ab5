#pragma once
// The automatic upgrade raises many creatures by one grade in a single step. These functions suggest which creatures
// rise, and which ones are given up for them. They change nothing.

#include <memory>
#include <vector>

#include "content/types/vocabulary.h"
#include "engine/base/ordered_map.h"

namespace game {

class MonsterData;
using MonsterList = std::vector<std::shared_ptr<MonsterData>>;

struct AutoUpgradePlan {
    engine::OrderedMap<int, std::vector<int>> Materials;  // creatures to give up, by the one to promote; instance ids
    MonsterGrade TargetGrade = MonsterGrade::Unset;       // current grade of the creatures to promote
    ContentRarity TargetRarity = ContentRarity::Uncommon;
};

namespace UtilityMethods {

// Plans the stage (see MonsterUpgradeConfig::AutoUpgradeStages) for exactly this grade and rarity. The plan is empty if
// there is no such stage.
AutoUpgradePlan GetAutoUpgradeMonsters(MonsterGrade grade, ContentRarity rarity);
// Plans the first stage in which a creature can rise. If there is no such stage, the plan has no creatures.
AutoUpgradePlan GetAutoUpgradeMonsters();
bool CanAnyMonsterRise(const AutoUpgradePlan& plan);  // ignores pairs with locked creatures

// Returns the creatures whose element and species suit the next grade of `targetMonster`. Doesn't check their grades.
// If no creature has the target's element, returns nothing, even if any element would do.
MonsterList GetMaterialsByElement(const MonsterList& allMonsters, const MonsterData* targetMonster);

bool IsAnyMonsterLocked(int sourceMonsterId, const std::vector<int>& materials);
bool IsMonsterInAnyTeam(int muid);                            // in the story or in the arena
MonsterGrade GetNextMonsterGrade(MonsterGrade currentGrade);  // in the order D, C, B, A, S; others stay the same

}  // namespace UtilityMethods
}  // namespace game
