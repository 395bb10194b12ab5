/*
 * Checks the lookups that arena and shop code makes in the content tables: leaderboards, seasons,
 * continents, boosters and subscriptions. Each test adds the rows it needs and then asks by PID,
 * type, time or day. The main concern is what happens when nothing matches, since some functions
 * fall back to a default or to the first or last row and others throw.
 */
#include "data/rules/arena_rules.h"

#include "content/catalogue/items.h"
#include "content/catalogue/shop.h"
#include "data/rules/rules_test.h"
#include "data/rules/shop_rules.h"
#include "engine/base/log.h"

using namespace game;
using namespace game::UtilityMethods;

namespace {

using ArenaRules = RulesTest;
using ShopRules = RulesTest;

RewardContainer Reward(const std::string& text) {
    RewardContainer reward;
    reward.Reward = text;
    return reward;
}

}  // namespace

TEST_F(ArenaRules, LeaguesShareLeaderboards) {
    Add<ContentLeagueData>(3).LeagueCategory = "SilverII";
    Add<ContentSeasonLeaderboardData>(8).Categories = {LeagueCategory::GoldI};
    auto& silver = Add<ContentSeasonLeaderboardData>(9);
    silver.Categories = {LeagueCategory::SilverI, LeagueCategory::SilverII};
    silver.RankRewards = {{.MinRank = 1, .MaxRank = 3, .DailyRewardAmount = 50},
                          {.MinRank = 4, .MaxRank = 10, .DailyRewardAmount = 20}};
    EXPECT_EQ(GetSeasonalLeaderboardPID(3), 9u);
    // The addresses are compared, so the function must return the table's own row and not a copy.
    EXPECT_EQ(GetSeasonalLeaderboardData(3), &silver);
    // Both ends of a range belong to it. Ranks outside all ranges, such as 99 and 0, get the last
    // range's 20.
    for (const auto& [rank, amount] : {std::pair(1, 50), {3, 50}, {4, 20}, {99, 20}, {0, 20}})
        EXPECT_EQ(GetRankReward(9, rank).DailyRewardAmount, amount) << rank;

    engine::LogCapture log;
    EXPECT_EQ(GetSeasonalLeaderboardPID(4), 0u);  // an unknown league counts as Training, which has no leaderboard
    EXPECT_TRUE(log.Has("No season leaderboard includes the league Training"));
}

TEST_F(ArenaRules, CurrentSeasonIsUsedOrElseTheFirst) {
    // With no seasons at all there is no first one to fall back to, so callers must handle null.
    EXPECT_EQ(GetNewArenaSeason(), nullptr);
    for (unsigned pid : {1, 2, 3}) {
        auto& season = Add<ContentArenaSeasonData>(pid);
        season._AvailableBegin = pid * 1000;
        season.Duration = 500;
    }
    // Season 2 runs from 2000 up to but not including 2500. At 2500 no season is running, and the
    // first one is used.
    for (const auto& [time, season] : {std::pair(2000.0, 2u), {2499.0, 2}, {2500.0, 1}, {3200.0, 3}}) {
        SetTime(time);
        EXPECT_EQ(GetNewArenaSeason()->PID, season) << time;
    }
}

TEST_F(ArenaRules, UnknownCountriesAreInNorthAmerica) {
    auto& country = Add<ContentContinentsData>(1);
    country.CountryCode = "DE";
    country.Continent = "Europe";
    EXPECT_EQ(GetContinent("DE"), "Europe");
    EXPECT_EQ(GetContinent("??"), "NorthAmerica");
}

TEST_F(ArenaRules, TheArenasTutorialHasBeenPlayedOnceItIsComplete) {
    EXPECT_FALSE(PlayedArenaTutorial());
    user().SetTutorialComplete(50);
    EXPECT_TRUE(PlayedArenaTutorial());
}

TEST_F(ShopRules, BoostersAreFoundByTheirType) {
    Add<ContentBoosterData>(1).Type = BoosterType::GoldFromBattle;
    for (unsigned pid : {2, 3}) {
        auto& keys = Add<ContentBoosterData>(pid);
        keys.Type = BoosterType::KeysRefillTime2x;
        keys.EffectValue = float(pid);
    }
    EXPECT_EQ(GetBoosterType(3), BoosterType::KeysRefillTime2x);
    EXPECT_EQ(GetBoosterType(4), BoosterType::None) << "there is no such booster";
    // Boosters 2 and 3 share the type and the first wins. Their effect value equals their PID, so
    // the 2 below shows that the same row was used.
    EXPECT_EQ(GetBoosterPID(BoosterType::KeysRefillTime2x), 2u);
    EXPECT_EQ(GetActivateBoosterEffectValue(BoosterType::KeysRefillTime2x), 2);
    // Searching by type throws if nothing is found, whereas an unknown PID gives None.
    EXPECT_THROW(GetBoosterPID(BoosterType::EndlessKeys), std::out_of_range);
}

TEST_F(ShopRules, SubscriptionsHaveARewardForEachDay) {
    auto& subscription = Add<ContentDailySubscriptionData>(1);
    // The subscription exists but has no rewards yet, so there is no last one to fall back to.
    // Once it has some, days after the last range, such as 8, get the last reward.
    EXPECT_THROW(GetDailyReward(1, 1), std::out_of_range);
    subscription.DailyRewards = {{1, 6, Reward("Key,1")}, {7, 7, Reward("HardCurrency,50")}};
    for (const auto& [day, reward] :
         {std::pair(1, "Key,1"), {6, "Key,1"}, {7, "HardCurrency,50"}, {8, "HardCurrency,50"}})
        EXPECT_EQ(GetDailyReward(1, day).DailyReward.Reward, reward) << day;
    EXPECT_THROW(GetDailyReward(2, 1), std::out_of_range);
}
