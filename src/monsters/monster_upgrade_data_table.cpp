/*
 * Works out what a level costs, and which grade and skin go with a rarity, from the tables in
 * ConfigData. Both price functions fetch the price list of the rarity and let GetCostByLevel
 * choose the entry. Soft currency and elemental stones then cost a start amount plus the level
 * times the entry's cost, while a price in wild stones is the entry's own number.
 */
#include "monsters/monster_upgrade_data_table.h"

namespace game {

using Cost = LevelUpCostType;

CostByLevel MonsterLevelUPCostData::GetCostByLevel(int level, LevelUpCostType costType) const {
    if (CostsByLevel.empty()) return {};
    // The last fitting entry wins. If none fits, the first one is returned whatever its type, so a
    // caller that wants wild stones has to check Type.
    const CostByLevel* answer = &CostsByLevel.front();
    for (const CostByLevel& cost : CostsByLevel) {
        if (cost.MinLevel > level) break;
        // With an Elemental entry from level 1 and a Wild one at 5, Any gives the Wild entry at
        // level 5 and the Elemental one again at 6.
        const bool wild = cost.Type == Cost::Wild && costType != Cost::Elemental && cost.MinLevel == level;
        const bool elemental = cost.Type == Cost::Elemental && costType != Cost::Wild;
        if (wild || elemental) answer = &cost;
    }
    return *answer;
}

MonsterGrade MonsterUpgradeDataTable::GetGradeForRarityLevel(ContentRarity rarity, int level) const {
    const MonsterRarityData& grades = ConfigData.MonsterUpgradeData.at(rarity);
    MonsterGrade reached = grades.MinGrade;
    for (int grade = int(grades.MinGrade); grade <= int(grades.MaxGrade); ++grade) {
        if (GetMaxLevelForGrade(MonsterGrade(grade)) > level) break;
        reached = MonsterGrade(grade);
    }
    return reached;
}

int MonsterUpgradeDataTable::GetSkinIndexForGrade(MonsterGrade grade, ContentRarity rarity) const {
    const MonsterRarityData* data = ConfigData.MonsterUpgradeData.Find(rarity);
    const int* skin = data ? data->SkinLookup.Find(grade) : nullptr;
    return skin ? *skin : 0;
}

int MonsterUpgradeDataTable::CalculateLevelUpSCCost(int level, ContentRarity rarity) const {
    const MonsterLevelUPCostData& costs = ConfigData.MonsterLevelUPCosts.at(rarity);
    // With a start of 100 and an entry of 20, level 5 costs 100 + 5 * 20 = 200.
    return costs.StartSoftCurrency + level * costs.GetCostByLevel(level, Cost::Any).SoftCurrencyCost;
}

int MonsterUpgradeDataTable::CalculateLevelUpManaStoneCost(int level, ContentRarity rarity,
                                                           LevelUpCostType costType) const {
    const MonsterLevelUPCostData& costs = ConfigData.MonsterLevelUPCosts.at(rarity);
    const CostByLevel cost = costs.GetCostByLevel(level, costType);
    if (costType != Cost::Elemental && cost.Type == Cost::Wild) return cost.ManaStonesCost;
    // Not a wild level, so no wild stones are due.
    if (costType == Cost::Wild) return 0;
    return costs.StartManaStones + level * costs.GetCostByLevel(level, Cost::Elemental).ManaStonesCost;
}

}  // namespace game
