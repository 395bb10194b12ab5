/*
 * Checks how players and creatures gain experience, and how keys refill. The fixture builds a
 * table of six levels whose numbers are easy to add up by hand, and puts the player at level 1.
 * Rewards, level changes and progress bars are all worked out from that table, while creatures use
 * a formula with a factor for their rarity. Tests about time set the clock themselves before they
 * ask.
 */
#include "data/rules/player_levels.h"

#include "content/catalogue/items.h"
#include "content/config/global_config.h"
#include "content/tables/player_levels_data_table.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_key_data.h"
#include "data/rules/rules_test.h"

using namespace game;
using namespace game::UtilityMethods;

namespace {

// Level 2 needs 20 experience, level 3 needs 30, and so on. Level 6 is the last one.
class PlayerLevels : public RulesTest {
protected:
    PlayerLevels() {
        Global::GConfig->MaxPlayerLevel = 6;
        for (int level = 1; level <= 6; ++level) {
            PlayerLevelsDataTableEntry& row = PlayerLevelsDataTable::Instance()->Add(level);
            // A row holds what it takes to reach its level from the one before. The reward's
            // quantity equals the level, so a list of quantities tells which levels were passed.
            row.RequiredXP = level * 10;
            row.KeyRechargeAmount = 2;
            row.Rewards = "SoftCurrency," + std::to_string(level);
        }
        user().lvl = 1;
    }
};

}  // namespace

TEST_F(PlayerLevels, RiseWithExperience) {
    struct Case {
        int level, xp, added, new_level, new_xp, needed;
        std::vector<int> rewards;
    };
    // Surplus experience carries over: 95 from level 1 pays 20, 30 and 40, which leaves 5 at level
    // 4 with 50 needed. At the last level it is dropped, and the amount needed becomes 1.
    const Case cases[] = {
        {1, 0, 19, 1, 19, 20, {}},       {1, 5, 15, 2, 0, 30, {2}}, {1, 0, 50, 3, 0, 40, {2, 3}},
        {1, 0, 95, 4, 5, 50, {2, 3, 4}}, {5, 59, 1, 6, 0, 1, {6}},  {1, 0, 9999, 6, 0, 1, {2, 3, 4, 5, 6}},
    };
    for (const Case& c : cases) {
        user().lvl = c.level;
        user().xp = c.xp;
        std::vector<int> rewards;
        // The rewards must be asked for first, because ApplyXPToUser changes the level and
        // experience they are worked out from.
        for (const RewardData& reward : GetLevelUpRewards(user(), c.added)) rewards.push_back(reward.Quantity);
        EXPECT_EQ(rewards, c.rewards);
        ApplyXPToUser(user(), c.added);
        EXPECT_EQ(std::tuple(*user().lvl, *user().xp, *user().rxp), std::tuple(c.new_level, c.new_xp, c.needed));
    }
    ApplyXPToUser(user(), 5);  // no-op at the last level
    EXPECT_EQ(user().xp, 0);
    EXPECT_TRUE(GetLevelUpRewards(user(), 5).empty());
}

// The table can have become shorter, or have a gap.
TEST_F(PlayerLevels, UnknownLevelCountsAsTheNearestOne) {
    const PlayerLevelsDataTable& table = *PlayerLevelsDataTable::Instance();
    EXPECT_EQ(table.Nearest(4)->PID, 4);
    EXPECT_EQ(table.Nearest(40)->PID, 6);
    EXPECT_EQ(table.Nearest(-3)->PID, 1);

    // With the limit raised, level 40 isn't the last one. Its next level has no row either, so the
    // nearest one, level 6 with 60 experience, applies, and 59 isn't enough to rise.
    Global::GConfig->MaxPlayerLevel = 50;
    user().lvl = 40;
    user().xp = 0;
    ApplyXPToUser(user(), 59);
    EXPECT_EQ(std::pair(*user().lvl, *user().xp), std::pair(40, 59));
}

// The result has the size of each bar that is filled or begun. From 10 of 20, adding 10 fills the
// first bar exactly and begins the next, hence {20, 30}. At the last level nothing more is begun,
// and a player already there gets a single 0.
TEST_F(PlayerLevels, ProgressBarPassesEachLevelOnTheWay) {
    using Bars = std::vector<float>;
    EXPECT_EQ(GetPlayerXPLevelsForXPAddition(1, 0, 19), Bars({20}));
    EXPECT_EQ(GetPlayerXPLevelsForXPAddition(1, 10, 10), Bars({20, 30}));
    EXPECT_EQ(GetPlayerXPLevelsForXPAddition(4, 0, 9999), Bars({50, 60}));
    EXPECT_EQ(GetPlayerXPLevelsForXPAddition(6, 0, 10), Bars({0}));

    AddSpecies(7).BaseRequiredXP = 10.5f;
    Global::GConfig->XPRarityFactors = {1, 1.1f, 1.25f, 1.5f, 1.8f};
    MonsterData monster;
    monster.TID = 7;
    monster.Level = 1;
    EXPECT_EQ(GetMonsterXPLevelsForXPAddition(monster, 9), Bars({10}));
    // The bars fit 10.5 times 1, 3 and 6, rounded down: 10, 31 and 63. Since 41 is exactly 10 +
    // 31, the third one is begun too.
    EXPECT_EQ(GetMonsterXPLevelsForXPAddition(monster, 41), Bars({10, 31, 63}));
    monster.Rarity = ContentRarity::Mythical;
    // 10.5 times the factor 1.8 is 18.9, rounded down.
    EXPECT_EQ(GetMonsterXPLevelsForXPAddition(monster, 9), Bars({18}));
    monster.Rarity = ContentRarity::Common;
    monster.TID = 8;
    // An unknown species has no bars.
    EXPECT_EQ(GetMonsterXPLevelsForXPAddition(monster, 41), Bars());
}

TEST_F(PlayerLevels, RarerCreaturesNeedMoreExperience) {
    AddSpecies(7).BaseRequiredXP = 10.5f;
    Global::GConfig->XPRarityFactors = {1, 1.1f, 1.25f, 1.5f, 1.8f};
    EXPECT_EQ(CalculateRequiredXP(7, 1, 1), 10);
    EXPECT_EQ(CalculateRequiredXP(7, 1, 0), 10);  // rarities count from 1 to 5
    // 10.5 × 55 × 1.8 = 1039.5, rounded down. Rarities above 5 use the last factor, as the next
    // line shows.
    EXPECT_EQ(CalculateRequiredXP(7, 10, 5), 1039);
    EXPECT_EQ(CalculateRequiredXP(7, 10, 99), 1039);
    // -1 marks an unknown species, so callers have to check for it.
    EXPECT_EQ(CalculateRequiredXP(8, 1, 1), -1);
}

TEST_F(PlayerLevels, KeysRechargeWithTime) {
    Global::GConfig->KeyCapacity.Base = 5;
    SetTime(10'000);
    UserKeyData keys;
    // Sets the number of keys and the time of the last recharge, and returns both as they are at
    // 10'000. Each full interval adds 2 keys, the amount in the fixture's rows. From 8'500, two
    // intervals of 600 give 4 keys and move the time to 9'700, so that the remaining 300 seconds
    // still count.
    const auto recharge = [&](int count, std::int64_t since, int rate = 600) {
        keys.keys = count;
        keys.lkrt = since;
        const RechargedKeys now = CalculateAccumulatedKeys(keys, user(), rate);
        return std::pair(now.accumulatedKeys, now.lastRechargeTime);
    };
    EXPECT_EQ(recharge(1, 0), std::pair(1, 10'000.0));       // never recharged: the wait begins now
    EXPECT_EQ(recharge(1, 9'500), std::pair(1, 9'500.0));    // the time since then stays counted
    EXPECT_EQ(recharge(0, 8'500), std::pair(4, 9'700.0));    // two and a half intervals
    EXPECT_EQ(recharge(2, 1), std::pair(5, 9'601.0));        // up to the capacity
    EXPECT_EQ(recharge(9, 1), std::pair(9, 9'601.0));        // surplus keys aren't lost
    EXPECT_EQ(recharge(1, 10'500), std::pair(1, 10'500.0));  // the clock was set back
    // An interval of 0 fills up to the capacity instead of dividing by zero.
    EXPECT_EQ(recharge(0, 1, 0).first, 5);
}

TEST_F(PlayerLevels, BoosterForEndlessKeysReplacesKeys) {
    data.UserKeyData = std::make_shared<UserKeyData>();
    data.UserBoosterData = std::make_shared<UserBoosterData>();
    Add<ContentBoosterData>(3).Type = BoosterType::EndlessKeys;
    SetTime(100);
    EXPECT_FALSE(HasKeys());
    // The second number is the time when the booster ends: it counts at 100 but no longer at 300.
    // Its id must match the catalogue row, which says that it is for endless keys.
    data.UserBoosterData->ActiveBoosters[3] = {3, 200};
    EXPECT_TRUE(HasKeys());
    SetTime(300);
    EXPECT_FALSE(HasKeys());
    data.UserKeyData->keys = 1;
    EXPECT_TRUE(HasKeys());
}
