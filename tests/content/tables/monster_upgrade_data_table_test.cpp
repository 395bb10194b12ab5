/*
 * Checks the rules for levelling, grading and boosting monsters on tables that are filled by hand,
 * so no files are loaded. Most tests put a few values into ConfigData and compare the results with
 * numbers that can be worked out from them. Each test builds its own table, so they share no
 * state. One test covers AbilityGain() alone, which needs no table.
 */
#include "content/tables/monster_upgrade_data_table.h"

#include <gtest/gtest.h>

#include "data/monsters/monster_data.h"
#include "monsters/progression/ability_gain.h"

using namespace game;
using Cost = LevelUpCostType;

TEST(MonsterUpgradeDataTable, WildStonesAreRequiredOnlyAtTheirLevel) {
    // In each row the first number is the level from which it applies. The wild row is for level
    // 10 alone, and elemental rows last until the next one.
    const MonsterLevelUPCostData costs{
        20, 2, {{1, Cost::Elemental, 10, 1}, {10, Cost::Wild, 15, 10}, {11, Cost::Elemental, 20, 3}}};
    struct Case {
        int level;
        Cost type;
        int min_level;
    };
    // At level 10 Any finds the wild row, while Elemental still finds the row from level 1. At
    // level 12 there is no wild row, so the search falls back to the first row.
    for (const auto& [level, type, min_level] :
         {Case{9, Cost::Elemental, 1}, Case{10, Cost::Any, 10}, Case{10, Cost::Elemental, 1}, Case{12, Cost::Any, 11},
          Case{12, Cost::Wild, 1}})
        EXPECT_EQ(costs.GetCostByLevel(level, type).MinLevel, min_level) << level;

    MonsterUpgradeDataTable table;
    table.ConfigData.MonsterLevelUPCosts[ContentRarity::Common] = costs;
    const auto stones = [&](int level, Cost type) {
        return table.CalculateLevelUpManaStoneCost(level, ContentRarity::Common, type);
    };
    // Elemental stones are 2 plus the level times the last number of the row: 2 + 9 * 1 = 11, and
    // 2 + 12 * 3 = 38 at level 12. Wild stones are a flat 10.
    EXPECT_EQ(stones(9, Cost::Any), 11);
    EXPECT_EQ(stones(10, Cost::Any), 10);
    EXPECT_EQ(stones(10, Cost::Wild), 10);
    EXPECT_EQ(stones(12, Cost::Wild), 0);
    EXPECT_EQ(stones(12, Cost::Elemental), 38);
    // 20 plus the level times the third number of the row: 20 + 10 * 15 = 170.
    EXPECT_EQ(table.CalculateLevelUpSCCost(10, ContentRarity::Common), 170);
}

TEST(MonsterUpgradeDataTable, GradeDependsOnTheLevel) {
    MonsterUpgradeDataTable table;
    for (int grade = 0; grade < int(MonsterGrade::MAX); ++grade)
        table.ConfigData.UpgradeDataByGrade[MonsterGrade(grade)].MaxLevel = 10 * (grade - 1);  // C ends at 10
    table.ConfigData.MonsterUpgradeData[ContentRarity::Rare] = {.MinGrade = MonsterGrade::C,
                                                                .MaxGrade = MonsterGrade::S};
    // A grade is reached at its MaxLevel, so 15 is still C because C_Plus needs 20. Level 5 is
    // raised to MinGrade, and 999 is held at MaxGrade.
    for (const auto& [level, grade] : {std::pair(5, MonsterGrade::C),
                                       {10, MonsterGrade::C},
                                       {15, MonsterGrade::C},
                                       {20, MonsterGrade::C_Plus},
                                       {999, MonsterGrade::S}})
        EXPECT_EQ(table.GetGradeForRarityLevel(ContentRarity::Rare, level), grade) << level;
}

TEST(AbilityGain, IsTheDifferenceOfTheDisplayedValues) {
    const auto tenths = [](float gain) { return int(gain * 1000); };
    EXPECT_EQ(tenths(AbilityGain(0.0668f, 0.0831f)), 17);  // shown as 6.6% and 8.3%, so 1.7%, not 1.63%
    // Both values are shown as 6.6%, cut off and not rounded, so no gain is visible.
    EXPECT_EQ(AbilityGain(0.0661f, 0.0668f), 0);
}

TEST(MonsterUpgradeDataTable, RarityLimitsTheGradeAndGradesUnlockRunesAndAbilities) {
    MonsterUpgradeDataTable table;
    EXPECT_EQ(table.ClampGradeForRatity(MonsterGrade::S_Plus, ContentRarity::Rare), MonsterGrade::A_Plus);
    EXPECT_EQ(table.ClampGradeForRatity(MonsterGrade::D, ContentRarity::Rare), MonsterGrade::C);
    EXPECT_TRUE(MonsterUpgradeDataTable::IsPlusGrade(MonsterGrade::S_Plus));
    EXPECT_FALSE(MonsterUpgradeDataTable::IsPlusGrade(MonsterGrade::S));
    // While no grade allows three, the two look-ups answer differently: MAX for runes and Unset
    // for abilities.
    EXPECT_EQ(table.GetRuneUnlockGrade(3), MonsterGrade::MAX);
    EXPECT_EQ(table.GetGradeForAbilityUnlock(3), MonsterGrade::Unset);
    table.ConfigData.UpgradeDataByGrade[MonsterGrade::B] = {.MaxRunes = 3, .MaxAbilities = 3};
    EXPECT_EQ(table.GetRuneUnlockGrade(3), MonsterGrade::B);
    EXPECT_EQ(table.GetGradeForAbilityUnlock(3), MonsterGrade::B);
}

TEST(MonsterUpgradeDataTable, BoostChanceDependsOnTheMaterialsAndBoostsHaveAMaximum) {
    MonsterUpgradeDataTable table;
    // Binary fractions, so the sums are exact and can be compared with EXPECT_EQ.
    table.ConfigData.MonsterRarityLuckyBoostChanceData[ContentRarity::Common] = {0.25f, 0.125f, 0.5f};
    const auto make = [](int id, unsigned species, ElementType element) {
        auto monster = std::make_shared<MonsterData>();
        monster->MUID = id;
        monster->TID = species;
        monster->Element = element;
        return monster;
    };
    const auto source = make(1, 7, ElementType::Fire), stranger = make(2, 8, ElementType::Water),
               kin = make(3, 7, ElementType::Fire);
    // The source itself is in the list and adds nothing. The stranger gives the basic 0.25, and
    // kin, which shares species and element, 0.25 + 0.125 + 0.5 = 0.875. Together they make 1.125,
    // which is limited to 1.
    EXPECT_EQ(table.CalculateBoostPercentage(*source, {source, stranger}), 0.25f);
    EXPECT_EQ(table.CalculateBoostPercentage(*source, *kin), 0.875f);
    EXPECT_EQ(table.CalculateBoostPercentage(*source, {stranger, kin}), 1);

    MonsterInitData monster;
    monster.grd = int(MonsterGrade::S_Plus);
    // Three boosts are the maximum for an attribute. With attack and health full only ability is
    // left, so the random choice has one possible result.
    monster.BoostAttack = 3;
    monster.BoostHealth = 3;
    EXPECT_TRUE(table.CanBeBoosted(monster, ContentRarity::Mythical));
    EXPECT_FALSE(table.CanBeBoosted(monster, ContentRarity::Legendary));
    EXPECT_EQ(table.GetRandomIncompleteAttribute(monster), MonsterAttribute::Ability);
    monster.BoostAbility = 3;
    EXPECT_TRUE(table.IsMaxBoosts(monster));
}
