/*
 * Checks the rules for blocks and elements, the rating of teams and battles, and the bits that
 * describe creatures in filters. The conversions and comparisons are plain functions of their
 * arguments, while the team ratings need species and upgrade content, which the fixture provides.
 * Filters are built by joining single bits with OR and are read back with the matching IsFilter
 * functions.
 */
#include "data/rules/battle_rules.h"

#include "content/tables/battle_table_entry.h"
#include "data/monsters/monster_factory.h"
#include "data/rules/filter_bits.h"
#include "data/rules/rules_test.h"

using namespace game;
using namespace game::UtilityMethods;

TEST(BattleRules, EachElementalBlockHasItsElement) {
    for (const auto& [block, element] : {std::pair(BlockType::Fire, ElementType::Fire),
                                         {BlockType::Earth, ElementType::Earth},
                                         {BlockType::Water, ElementType::Water},
                                         {BlockType::Light, ElementType::Light},
                                         {BlockType::Dark, ElementType::Dark},
                                         {BlockType::Chromatic, ElementType::All}}) {
        // The pairs must hold in both directions. Chromatic and All belong together although their
        // names differ.
        EXPECT_EQ(GetElementFromBlockType(block), element);
        EXPECT_EQ(GetBlockTypeFromElement(element), block);
        EXPECT_TRUE(IsElementalBlockType(block));
    }
    for (BlockType block : {BlockType::Inactive, BlockType::Rock, BlockType::Healing}) {
        EXPECT_EQ(GetElementFromBlockType(block), ElementType::None);
        EXPECT_FALSE(IsElementalBlockType(block));
    }
    // The way back loses information: Rock gives None, and None gives Inactive.
    for (ElementType element : {ElementType::Inert, ElementType::None, ElementType::Leader})
        EXPECT_EQ(GetBlockTypeFromElement(element), BlockType::Inactive);
    EXPECT_TRUE(IsObstacleBlockType(BlockType::Rock) && IsObstacleBlockType(BlockType::Ice));
    EXPECT_FALSE(IsObstacleBlockType(BlockType::Drained));
}

TEST(BattleRules, TeamRatingIsComparedWithTheRangeOfTheBattle) {
    // The range from 40 to 60 includes both ends. The extended comparison also splits it at the
    // battle's own rating of 50, so 49 is WithinLower and 50 is Within; the simple one calls both
    // Within.
    BattleTableEntry battle;
    battle.Ratings = {50};
    battle.MinRatings = {40};
    battle.MaxRatings = {60};
    using enum BattleRatingLevel;
    for (const auto& [rating, level, exactly] : {std::tuple(39, Below, Below),
                                                 {40, Within, WithinLower},
                                                 {49, Within, WithinLower},
                                                 {50, Within, Within},
                                                 {60, Within, Within},
                                                 {61, Above, Above}}) {
        EXPECT_EQ(CompareTeamRatingToBattleRating(rating, battle), level) << rating;
        EXPECT_EQ(CompareTeamRatingToBattleRatingExtended(rating, battle), exactly) << rating;
    }
}

using TeamRating = RulesTest;

TEST_F(TeamRating, IsTheAverageOfAllCreatures) {
    MakeUpgrades();
    // Level and boosts are the same for both species, so their ratings differ just by the tweak,
    // which is 1 point here.
    const auto make = [](unsigned species) {
        auto monster = std::make_shared<MonsterInitData>();
        monster->tid = species;
        monster->lvl = 5;
        return monster;
    };
    AddSpecies(1).RatingTweak = 1000;
    AddSpecies(2).RatingTweak = 1001;
    const int rating = GetTeamRating({{{make(1)}}});
    EXPECT_EQ(GetTeamRating({{{make(2)}}}), rating + 1);
    // An empty team must not count as a zero. With r for the first rating, the three creatures
    // give (3r + 2) / 3, which rounds to r + 1.
    EXPECT_EQ(GetTeamRating({{{make(1), make(2)}}, {}, {{make(2)}}}), rating + 1);  // 2/3 more, rounded up
    // An exact half goes to the even neighbour: 100.5 would become 100 and 101.5 would become 102.
    // Adding rating % 2 expresses this for whatever rating the content gives.
    EXPECT_EQ(GetTeamRating({{{make(1), make(2)}}}), rating + rating % 2);          // 1/2 more, to the even number
    // Without creatures the result is 0, so there is no division by zero.
    EXPECT_EQ(GetTeamRating({}), 0);

    // A boosted creature counts as much as its owner's screens say.
    const auto boosted = make(1);
    boosted->BoostAttack = boosted->BoostHealth = boosted->BoostAbility = 0.4f;
    // The rating is worked out along two paths that must apply boosts in the same way. The next
    // check makes sure that they aren't both ignoring them.
    EXPECT_EQ(GetTeamRating({{{boosted}}}), MonsterFactory::Instance()->GenerateMonsterData(boosted)->Rating);
    EXPECT_GT(GetTeamRating({{{boosted}}}), rating);
}

// A dialogue can name these bits by their number ("<mf=4>"), which would change its meaning if they moved.
TEST(FilterBits, KeepTheirPositions) {
    // Nine filters are joined, one of each kind. If two shared a bit, fewer than nine bits would
    // be set and the comparison would fail.
    const std::uint64_t boss = GetElementAsFilter(ElementType::Inert) | GetCategoryAsFilter(MonsterCategory::Spirit) |
                               GetRarityAsFilter(ContentRarity::Mythical) | GetNonConsumableBitAsFilter() |
                               GetTeamBitAsFilter() | GetEnlistedBitAsFilter() | GetClassAsFilter(MonsterClass::Boss) |
                               GetGradeAsFilter(MonsterGrade::S_Plus) | GetPvPTeamBitAsFilter();
    std::uint64_t expected = 0;
    // The cast is needed because bits 32 and 33 don't fit in an int, and shifting one that far is
    // undefined.
    for (int bit : {5, 9, 14, 16, 17, 18, 22, 32, 33}) expected |= std::uint64_t(1) << bit;
    EXPECT_EQ(boss, expected);
    EXPECT_TRUE(IsFilterElement(boss, ElementType::Inert) && IsFilterTeam(boss) && IsFilterNonConsumable(boss));
    EXPECT_FALSE(IsFilterElement(boss, ElementType::Fire) || IsFilterRarity(boss, ContentRarity::Rare));
}
