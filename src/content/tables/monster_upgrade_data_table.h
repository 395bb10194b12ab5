#pragma once
// How creatures grow: what each grade allows and costs, which grades a rarity can have, and how strong that makes them.
//
//   MonsterUpgradeDataTable::Instance()->GetMaxLevelForGrade(MonsterGrade::B)

#include <memory>
#include <vector>

#include "content/types/vocabulary.h"
#include "core/base/singleton.h"
#include "engine/base/ordered_map.h"

namespace game {

class MonsterData;
class MonsterInitData;

// Which creatures can be given up for an upgrade.
DESCRIBED_ENUM(UpgradeCostType, SameMonster, SameElement, Any)
// Mana stones of the creature's element, stones that suit all, or what the level asks for.
DESCRIBED_ENUM(LevelUpCostType, Elemental, Wild, Any)

struct MaximumBoostData {
    float Attack = 3, Health = 3, Ability = 3;
    DESCRIBE(MaximumBoostData, fields(Attack, Health, Ability))
};

struct AbilityCalculationData {
    float LogBase = 1, LogOffset = 1, Modifier = 0.0001f, AbilityBase = 0;
    DESCRIBE(AbilityCalculationData, fields(LogBase, LogOffset, Modifier, AbilityBase))
};

struct MonsterRarityData {
    int MaxTotalRuneSlots = 0;
    MonsterGrade MinGrade{}, MaxGrade{};
    int LogOffest = 5;
    AbilityCalculationData AbiilityData;
    engine::OrderedMap<MonsterGrade, int> BaseValues, TotalValues;  // of its rating: at the first level, and the growth
    engine::OrderedMap<MonsterGrade, int> SkinLookup;               // which of its skins it wears
    DESCRIBE(MonsterRarityData, fields(MaxTotalRuneSlots, MinGrade, MaxGrade, LogOffest, AbiilityData, BaseValues,
                                       TotalValues, SkinLookup))
};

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

// How much a creature that is given up adds to the chance of a boost.
struct LuckyBoostChanceData {
    float BaseChance = 0, MatchingElementChance = 0, MatchingMonsterChance = 0;
    DESCRIBE(LuckyBoostChanceData, fields(BaseChance, MatchingElementChance, MatchingMonsterChance))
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
    template <class Value>
    using ByRarity = engine::OrderedMap<ContentRarity, Value>;

    MaximumBoostData MaxBoostData;
    ByRarity<MonsterRarityData> MonsterUpgradeData;
    engine::OrderedMap<MonsterGrade, UpgradeData> UpgradeDataByGrade;
    ByRarity<LuckyBoostChanceData> MonsterRarityLuckyBoostChanceData;
    ByRarity<float> MonsterShinyBoostByRarity;  // with which shiny creatures start
    ByRarity<MonsterLevelUPCostData> MonsterLevelUPCosts;
    std::vector<AutoUpgradeData> AutoUpgradeStages;

    MonsterUpgradeConfig();  // with an entry for each rarity and each grade

    DESCRIBE(MonsterUpgradeConfig,
             fields(MaxBoostData, MonsterUpgradeData, UpgradeDataByGrade, MonsterRarityLuckyBoostChanceData,
                    MonsterShinyBoostByRarity, MonsterLevelUPCosts, AutoUpgradeStages))
};

// What is asked about a grade or a rarity throws std::out_of_range when the rules don't have it.
class MonsterUpgradeDataTable final : public MonoSingleton<MonsterUpgradeDataTable> {
public:
    MonsterUpgradeConfig ConfigData;
    bool IsLoaded = false;
    engine::Routine LoadData();

    // ---- Levels and grades ----
    int GetMinLevelForGrade(MonsterGrade) const { return 1; }
    int GetMaxLevelForGrade(MonsterGrade grade) const { return Of(grade).MaxLevel; }
    int GetFirstLevelCap() const { return GetMaxLevelForGrade(MonsterGrade::D); }
    bool IsMaxLevelForGrade(MonsterGrade grade, int level) const { return level >= GetMaxLevelForGrade(grade); }
    bool IsMaxLevel(int level) const { return IsMaxLevelForGrade(MonsterGrade::S_Plus, level); }
    MonsterGrade GetMinimumGradeForRarity(ContentRarity rarity) const { return Of(rarity).MinGrade; }
    MonsterGrade GetMaximumGradeForRatity(ContentRarity rarity) const { return Of(rarity).MaxGrade; }
    MonsterGrade ClampGradeForRatity(MonsterGrade grade, ContentRarity rarity) const;
    // The highest grade whose level the creature has outgrown.
    MonsterGrade GetGradeForRarityLevel(ContentRarity rarity, int level) const;
    static bool IsPlusGrade(MonsterGrade grade);

    // ---- Runes, abilities and skins ----
    int GetMaxAbilitesForGrade(MonsterGrade grade) const { return Of(grade).MaxAbilities; }
    int GetMaxRunesForGrade(MonsterGrade grade) const { return Of(grade).MaxRunes; }
    int GetMaxTotalRunesForRarity(ContentRarity rarity) const { return Of(rarity).MaxTotalRuneSlots; }
    MonsterGrade GetGradeForAbilityUnlock(int abilityIndex) const;             // Unset when none has so many
    MonsterGrade GetRuneUnlockGrade(int runeCount) const;                      // MAX when none has so many
    int GetSkinIndexForGrade(MonsterGrade grade, ContentRarity rarity) const;  // 0 when there is none

    // ---- Strength ----
    int GetRatingTotalForRarityGrade(ContentRarity rarity, MonsterGrade grade) const;
    int GetRatingBaseForRarityGrade(ContentRarity rarity, MonsterGrade grade) const;
    int CalculateRating(int level, ContentRarity rarity, MonsterGrade grade) const;
    AbilityCalculationData GetAbilityDataForRarity(ContentRarity rarity) const;

    // ---- Costs: of one level up, of all levels up to one, and of one grade up ----
    int CalculateLevelUpSCCost(int level, ContentRarity rarity) const;
    int CalculateTotalLevelUpSCCost(int level, ContentRarity rarity) const;
    int CalculateLevelUpManaStoneCost(int level, ContentRarity rarity, LevelUpCostType costType) const;
    int CalculateTotalLevelUpManaStoneCost(int level, ContentRarity rarity, bool refundScaled,
                                           LevelUpCostType targetType) const;
    bool IsWildManastoneLevel(int level, ContentRarity rarity) const;
    int GetSpecialAttackLevel(int level, ContentRarity rarity) const;
    // Of the special's effects in a battle: one more for each grade, and for each level that odd stones have paid.
    int GetSpecialStrength(const MonsterData& monster) const;
    int GetUpgradeSCCost(ContentRarity, MonsterGrade) const { return 1; }
    int GetUpgradeTokenCost(ContentRarity, MonsterGrade) const { return 1; }

    // ---- Boosts ----
    // The chance that giving up these creatures makes the source better, 0 to 1.
    float CalculateBoostPercentage(const MonsterData& source, const MonsterData& material) const;
    float CalculateBoostPercentage(const MonsterData& source,
                                   const std::vector<std::shared_ptr<MonsterData>>& materials) const;
    bool IsMaxBoosts(const MonsterInitData& monster) const;
    bool CanBeBoosted(const MonsterInitData& monster, ContentRarity rarity) const;
    MonsterAttribute GetRandomIncompleteAttribute(const MonsterInitData& monster) const;  // Max when all are full

    std::vector<ContentRarity> GetAutoUpgradeRarities(MonsterGrade grade) const;  // of the stages for the grade

    DESCRIBE(MonsterUpgradeDataTable)

private:
    const MonsterRarityData& Of(ContentRarity rarity) const { return ConfigData.MonsterUpgradeData.at(rarity); }
    const UpgradeData& Of(MonsterGrade grade) const { return ConfigData.UpgradeDataByGrade.at(grade); }
};

}  // namespace game
