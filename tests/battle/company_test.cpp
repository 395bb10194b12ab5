#include "battle/select/company.h"

#include <gtest/gtest.h>

#include "content/config/global_config.h"
#include "data/monsters/monster_data.h"

namespace game {
namespace {

using enum ElementType;

std::shared_ptr<MonsterData> Monster(int muid, ElementType element, int rating) {
    const auto monster = std::make_shared<MonsterData>();
    monster->MUID = muid;
    monster->Element = element;
    monster->Rating = rating;
    return monster;
}

TEST(SuggestedTeam, IsTheStrongestWhereElementsDontMatter) {
    const std::vector all = {Monster(0, Fire, 10), Monster(1, Water, 40), Monster(2, Earth, 30), Monster(3, Dark, 20)};
    EXPECT_EQ(SuggestTeam({Fire}, all, {}), (std::vector{1, 2, 3}));
    EXPECT_EQ(SuggestTeam({}, all, {}), (std::vector{1, 2, 3}));
    EXPECT_EQ(SuggestTeam({Fire}, {all[0]}, {}), std::vector{0}) << "the player has no other creatures";
}

TEST(SuggestedTeam, SuitsTheEnemies) {
    SuggestedTeamConfig config;
    config.ElementWeightingModifers[4][2] = 1.5f;  // water against fire
    config.ElementWeightingModifers[3][2] = 0.5f;  // earth against fire
    const std::vector all = {Monster(0, Water, 10), Monster(1, Earth, 60), Monster(2, Light, 30), Monster(3, Dark, 20)};
    // The factor for a single enemy is applied three times. The scores are 33.75, 7.5, 30 and 20.
    EXPECT_EQ(SuggestTeam({Fire}, all, config), (std::vector{0, 2, 3}));
    // The scores are 15, 30, 30 and 20. Creatures with the same score keep their order.
    EXPECT_EQ(SuggestTeam({Light, Fire, Light}, all, config), (std::vector{1, 2, 3}));
}

TEST(SuggestedTeam, LeavesOutCreaturesThatAreFarWeakerThanTheFirstTenOnAverage) {
    std::vector all = {Monster(0, Fire, 1000)};
    for (int i = 1; i < 10; ++i) all.push_back(Monster(i, Fire, 100));  // 75 % of the average is 142.5
    all.push_back(Monster(10, Fire, 142));
    all.push_back(Monster(11, Fire, 143));
    EXPECT_EQ(SuggestTeam({Fire}, all, {}), (std::vector{0, 11, 1}));
    all.push_back(Monster(12, Fire, 1001));
    EXPECT_EQ(SuggestTeam({Fire}, all, {}), (std::vector{12, 0, 11})) << "the strongest creature may come last";
}

}  // namespace
}  // namespace game
