#pragma once
// How creatures grow: what each grade allows and costs, and which grades a rarity can have.

#include <vector>

#include "core/base/singleton.h"
#include "data/vocabulary.h"
#include "engine/base/not_built.h"
#include "engine/base/ordered_map.h"

namespace game {

// Which creatures can be given up for an upgrade.
DESCRIBED_ENUM(UpgradeCostType, SameMonster, SameElement, Any)
// Mana stones of the creature's element, stones that suit all, or what the level asks for.
DESCRIBED_ENUM(LevelUpCostType, Elemental, Wild, Any)

// To leave a grade, and while at it.
struct UpgradeData {
    MonsterGrade CostGrade{};
    int CostAmount = 0;
    UpgradeCostType CostType{};
    int MaxLevel = 0, MaxRunes = 0, MaxAbilities = 0;
    float BoostChance = 0.05f, BoostAmount = 0.05f;
    DESCRIBE(UpgradeData,
             fields(CostGrade, CostAmount, CostType, MaxLevel, MaxRunes, MaxAbilities, BoostChance, BoostAmount))
};

struct MonsterRarityData {
    int MaxTotalRuneSlots = 0;
    MonsterGrade MinGrade{}, MaxGrade{};
    engine::OrderedMap<MonsterGrade, int> SkinLookup;  // which of its skins it wears
    DESCRIBE(MonsterRarityData, fields(MaxTotalRuneSlots, MinGrade, MaxGrade, SkinLookup))
};

// What levels of a rarity cost, from MinLevel on. The cost for `Wild` stones counts at that level only.
struct CostByLevel {
    int MinLevel = 0;
    LevelUpCostType Type{};
    int SoftCurrencyCost = 0, ManaStonesCost = 0;
    DESCRIBE(CostByLevel, fields(MinLevel, Type, SoftCurrencyCost, ManaStonesCost))
};

struct MonsterLevelUPCostData {
    int StartSoftCurrency = 0, StartManaStones = 0;
    std::vector<CostByLevel> CostsByLevel;  // ascending
    CostByLevel GetCostByLevel(int level, LevelUpCostType costType) const;
    DESCRIBE(MonsterLevelUPCostData, fields(StartSoftCurrency, StartManaStones, CostsByLevel))
};

struct AutoUpgradeMonsterID {
    ContentRarity Rarity{};  // All: any
    MonsterGrade Grade{};
    DESCRIBE(AutoUpgradeMonsterID, fields(Rarity, Grade))
};

// One step of the automatic upgrade: what it upgrades, and what it gives up for that.
struct AutoUpgradeData {
    AutoUpgradeMonsterID Target;
    std::vector<AutoUpgradeMonsterID> ValidMaterial;
    DESCRIBE(AutoUpgradeData, fields(Target, ValidMaterial))
};

struct MonsterUpgradeConfig {
    engine::OrderedMap<ContentRarity, MonsterRarityData> MonsterUpgradeData;
    engine::OrderedMap<MonsterGrade, UpgradeData> UpgradeDataByGrade;
    engine::OrderedMap<ContentRarity, MonsterLevelUPCostData> MonsterLevelUPCosts;
    std::vector<AutoUpgradeData> AutoUpgradeStages;
    DESCRIBE(MonsterUpgradeConfig,
             fields(MonsterUpgradeData, UpgradeDataByGrade, MonsterLevelUPCosts, AutoUpgradeStages))
};

class MonsterUpgradeDataTable final : public MonoSingleton<MonsterUpgradeDataTable> {
public:
    MonsterUpgradeConfig ConfigData;
    bool IsLoaded = false;

    engine::Routine LoadData() {
        NOT_BUILT("the rules for upgrades are not read");
        IsLoaded = true;
        co_return;
    }

    // Those for a grade or a rarity throw std::out_of_range when the rules don't have it.
    int GetMinLevelForGrade(MonsterGrade) const { return 1; }
    int GetMaxLevelForGrade(MonsterGrade grade) const { return ConfigData.UpgradeDataByGrade.at(grade).MaxLevel; }
    // The highest grade whose predecessors such a level has outgrown.
    MonsterGrade GetGradeForRarityLevel(ContentRarity rarity, int level) const;
    int GetSkinIndexForGrade(MonsterGrade grade, ContentRarity rarity) const;  // 0 when there is none

    // Of one level up, and of one grade up.
    int CalculateLevelUpSCCost(int level, ContentRarity rarity) const;
    int CalculateLevelUpManaStoneCost(int level, ContentRarity rarity, LevelUpCostType costType) const;
    int GetUpgradeSCCost(ContentRarity, MonsterGrade) const { return 1; }
    int GetUpgradeTokenCost(ContentRarity, MonsterGrade) const { return 1; }

    DESCRIBE(MonsterUpgradeDataTable)
};

}  // namespace game
