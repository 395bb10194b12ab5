#pragma once
// The automatic upgrade raises many creatures by a grade in one step. This proposes which, and what is given up for
// them. It changes nothing.

#include <memory>
#include <vector>

#include "content/types/vocabulary.h"
#include "data/monsters/promotion_way.h"
#include "engine/base/ordered_map.h"

namespace game {

class MonsterData;
using MonsterList = std::vector<std::shared_ptr<MonsterData>>;

struct AutoUpgradePlan {
    engine::OrderedMap<int, std::vector<int>> Materials;  // for each creature to upgrade; all by instance id
    MonsterGrade TargetGrade = MonsterGrade::Unset;       // of the stage that it follows
    ContentRarity TargetRarity = ContentRarity::Uncommon;
};

namespace UtilityMethods {

// By the stage for exactly this grade and rarity; empty when there is none. Who is kept for somebody helps nobody else.
AutoUpgradePlan GetAutoUpgradeMonsters(MonsterGrade grade, ContentRarity rarity, const KeptFor& kept = {});
// By the first stage in which somebody can rise; empty when there is none.
AutoUpgradePlan GetAutoUpgradeMonsters(const KeptFor& kept = {});
bool CanAnybodyRise(const AutoUpgradePlan& plan);  // a plan can also name creatures that are locked

// Those that the next grade of the target takes.
MonsterList GetMaterialsByElement(const MonsterList& allMonsters, const MonsterData* targetMonster);

bool IsAnyMonsterLocked(int sourceMonsterId, const std::vector<int>& materials);
bool IsMonsterInAnyTeam(int muid);                            // of the story, or of the arena
MonsterGrade GetNextMonsterGrade(MonsterGrade currentGrade);  // D, C, B, A, S; all others stay

}  // namespace UtilityMethods
}  // namespace game
