#pragma once
// How creatures grow: what each grade allows and costs, which grades each rarity can reach, and how strong they get.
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

// Which creatures can be given up for an upgrade: of the same species, of the same element, or any.
DESCRIBED_ENUM(UpgradeCostType, SameMonster, SameElement, Any)
// Mana stones of the creature's element, or wild ones, which creatures of all elements use. Any: the wild ones if the
// level costs some, otherwise those of the element.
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
    // The two parts of a creature's rating at each grade: a constant one, and one that grows with its level.
    engine::OrderedMap<MonsterGrade, int> BaseValues, TotalValues;
    engine::OrderedMap<MonsterGrade, int> SkinLookup;  // by grade: the number of the look, plus the species' BaseGrade
    DESCRIBE(MonsterRarityData, fields(MaxTotalRuneSlots, MinGrade, MaxGrade, LogOffest, AbiilityData, BaseValues,
                                       TotalValues, SkinLookup))
};

// The data of a grade: what an upgrade to the next grade costs, and the limits for creatures of this grade.
struct UpgradeData {
    MonsterGrade CostGrade{};
    int CostAmount = 0;
    UpgradeCostType CostType{};
    int MaxLevel = 0, MaxRunes = 0, MaxAbilities = 0;
    float BoostChance = 0.05f, BoostAmount = 0.05f;
    DESCRIBE(UpgradeData,
             fields(CostGrade, CostAmount, CostType, MaxLevel, MaxRunes, MaxAbilities, BoostChance, BoostAmount))
};

// How much each creature that is given up adds to the chance of a boost.
struct LuckyBoostChanceData {
    float BaseChance = 0, MatchingElementChance = 0, MatchingMonsterChance = 0;
    DESCRIBE(LuckyBoostChanceData, fields(BaseChance, MatchingElementChance, MatchingMonsterChance))
};

// The cost of levels from MinLevel on. If the type is `Wild`, it applies only to that level.
struct CostByLevel {
    int MinLevel = 0;
    LevelUpCostType Type{};
    int SoftCurrencyCost = 0, ManaStonesCost = 0;
    DESCRIBE(CostByLevel, fields(MinLevel, Type, SoftCurrencyCost, ManaStonesCost))
};

struct MonsterLevelUPCostData {
    int StartSoftCurrency = 0, StartManaStones = 0;
    std::vector<CostByLevel> CostsByLevel;  // sorted by MinLevel
    CostByLevel GetCostByLevel(int level, LevelUpCostType costType) const;
    DESCRIBE(MonsterLevelUPCostData, fields(StartSoftCurrency, StartManaStones, CostsByLevel))
};

struct AutoUpgradeMonsterID {
    ContentRarity Rarity{};  // All: any rarity; but creatures that are given up can't be rarer than the target
    MonsterGrade Grade{};
    DESCRIBE(AutoUpgradeMonsterID, fields(Rarity, Grade))
};

// One step of the automatic upgrade: which creatures it upgrades, and which it gives up for that.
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
    ByRarity<float> MonsterShinyBoostByRarity;  // the boost that shiny creatures have from the start
    ByRarity<MonsterLevelUPCostData> MonsterLevelUPCosts;
    std::vector<AutoUpgradeData> AutoUpgradeStages;

    MonsterUpgradeConfig();  // creates an entry for each rarity and each grade

    DESCRIBE(MonsterUpgradeConfig,
             fields(MaxBoostData, MonsterUpgradeData, UpgradeDataByGrade, MonsterRarityLuckyBoostChanceData,
                    MonsterShinyBoostByRarity, MonsterLevelUPCosts, AutoUpgradeStages))
};

// Most functions that take a grade or rarity throw std::out_of_range if ConfigData has no entry for it.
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
    // Returns the rarity's highest grade whose MaxLevel isn't above `level`, or its lowest grade if there is none.
    MonsterGrade GetGradeForRarityLevel(ContentRarity rarity, int level) const;
    static bool IsPlusGrade(MonsterGrade grade);

    // ---- Runes, abilities and skins ----
    int GetMaxAbilitesForGrade(MonsterGrade grade) const { return Of(grade).MaxAbilities; }
    int GetMaxRunesForGrade(MonsterGrade grade) const { return Of(grade).MaxRunes; }
    int GetMaxTotalRunesForRarity(ContentRarity rarity) const { return Of(rarity).MaxTotalRuneSlots; }
    MonsterGrade GetGradeForAbilityUnlock(int abilityIndex) const;             // Unset: no grade has this MaxAbilities
    MonsterGrade GetRuneUnlockGrade(int runeCount) const;                      // MAX: no grade has this MaxRunes
    int GetSkinIndexForGrade(MonsterGrade grade, ContentRarity rarity) const;  // 0 if there is none

    // ---- Strength ----
    int GetRatingTotalForRarityGrade(ContentRarity rarity, MonsterGrade grade) const;
    int GetRatingBaseForRarityGrade(ContentRarity rarity, MonsterGrade grade) const;
    int CalculateRating(int level, ContentRarity rarity, MonsterGrade grade) const;
    AbilityCalculationData GetAbilityDataForRarity(ContentRarity rarity) const;

    // ---- Costs of a level, of all levels up to a certain one, and of a grade ----
    int CalculateLevelUpSCCost(int level, ContentRarity rarity) const;
    int CalculateTotalLevelUpSCCost(int level, ContentRarity rarity) const;
    int CalculateLevelUpManaStoneCost(int level, ContentRarity rarity, LevelUpCostType costType) const;
    int CalculateTotalLevelUpManaStoneCost(int level, ContentRarity rarity, bool refundScaled,
                                           LevelUpCostType targetType) const;
    bool IsWildManastoneLevel(int level, ContentRarity rarity) const;
    int GetSpecialAttackLevel(int level, ContentRarity rarity) const;
    // Returns the level of the special's effects in battles: it rises with each grade, and each level that costs wild
    // stones.
    int GetSpecialStrength(const MonsterData& monster) const;
    int GetUpgradeSCCost(ContentRarity, MonsterGrade) const { return 1; }
    int GetUpgradeTokenCost(ContentRarity, MonsterGrade) const { return 1; }

    // ---- Boosts ----
    // Returns the chance that `source` gets a boost if these creatures are given up for it, from 0 to 1.
    float CalculateBoostPercentage(const MonsterData& source, const MonsterData& material) const;
    float CalculateBoostPercentage(const MonsterData& source,
                                   const std::vector<std::shared_ptr<MonsterData>>& materials) const;
    bool IsMaxBoosts(const MonsterInitData& monster) const;
    bool CanBeBoosted(const MonsterInitData& monster, ContentRarity rarity) const;
    // Returns an attribute whose boost can still rise, or Max if there is none.
    MonsterAttribute GetRandomIncompleteAttribute(const MonsterInitData& monster) const;

    // Returns the rarities whose creatures the automatic upgrade can promote from this grade.
    std::vector<ContentRarity> GetAutoUpgradeRarities(MonsterGrade grade) const;

    DESCRIBE(MonsterUpgradeDataTable)

private:
    const MonsterRarityData& Of(ContentRarity rarity) const { return ConfigData.MonsterUpgradeData.at(rarity); }
    const UpgradeData& Of(MonsterGrade grade) const { return ConfigData.UpgradeDataByGrade.at(grade); }
};

}  // namespace game
