/*
 * Looks up a creature's limits in the upgrade table at each call, so none is stored in the
 * creature.
 */
#include "monsters/monster_data.h"

#include "monsters/monster_upgrade_data_table.h"

namespace game {

int MonsterData::MaxLevel() const {
    const MonsterUpgradeDataTable& upgrades = *MonsterUpgradeDataTable::Instance();
    // Two steps: the rarity gives the highest grade, and that grade gives the level.
    return upgrades.GetMaxLevelForGrade(upgrades.GetMaximumGradeForRatity(Rarity));
}
int MonsterData::MaxLevelForGrade() const {
    return MonsterUpgradeDataTable::Instance()->GetMaxLevelForGrade(Grade);
}
bool MonsterData::IsAtMaxGrade() const {
    return Grade == MonsterUpgradeDataTable::Instance()->GetMaximumGradeForRatity(Rarity);
}

}  // namespace game
