/*
 * Checks how logged stats reach their listeners and how goals written as text are matched against
 * them. Logging goes through the Stats singleton, whose two events fill the fixture's vectors, so
 * a test logs first and then reads what was heard. The rules for parsing and adding up are tested
 * by direct calls, without an event.
 */
#include "data/rules/stats.h"

#include "engine/core/engine_test.h"

using namespace game;

namespace {

class StatsTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        Stats::Instance()->StatLoggedEvent.Add(&guard_, [this](const Stats::StatArgs& stat) { heard.push_back(stat); });
        Stats::Instance()->StatLoggedBatchedEvent.Add(
            &guard_, [this](const Stats::StatArgsBatched& batch) { batches.push_back(batch); });
    }
    std::vector<Stats::StatArgs> heard;
    std::vector<Stats::StatArgsBatched> batches;

private:
    // Declared after the two vectors and therefore destroyed before them; the listeners registered
    // under this owner write to those vectors.
    engine::SubscriptionOwner guard_;
};

// Parses the goal, then asks whether the deed has each of its parameters. Extra parameters of the
// deed don't matter.
bool Counts(std::string_view goal, std::vector<Stats::ParamBase> deed) {
    return Stats::StatArgs{.Params = std::move(deed)}.Has(Stats::GetParamsFromString(goal));
}

}  // namespace

TEST_F(StatsTest, ListenersGetEachStatOnce) {
    Stats::LogStat("me", StatType::AddWatched, 0);  // 0 isn't logged
    Stats::LogStat("me", StatType::KeyUpdate, -1, {Stats::PID(1)});
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_EQ(heard[0].UserID, "me");
    EXPECT_EQ(heard[0].Value, -1);
    EXPECT_TRUE(heard[0].Has({Stats::PID(1)}));

    // A batch keeps its entry with value 0, unlike a single stat, and an empty batch still raises
    // the event: hence two batches, the first with two stats.
    Stats::LogStats("me", {{"me", StatType::DefeatMonster, 1}, {"me", StatType::DestroyBlock, 0}});
    Stats::LogStats("me", {});
    EXPECT_EQ(heard.size(), 1u) << "a batch raises only its own event";
    ASSERT_EQ(batches.size(), 2u);
    EXPECT_EQ(batches[0].Stats.size(), 2u);
}

TEST_F(StatsTest, GoalCountsStatsThatMatchAllItsParameters) {
    const std::vector<Stats::ParamBase> fox = {Stats::Element(ElementType::Fire), Stats::Rarity(3),
                                               Stats::Category(MonsterCategory::Beast)};
    EXPECT_TRUE(Counts("", fox));
    EXPECT_TRUE(Counts("Element|Fire|Rarity|3", fox));
    EXPECT_TRUE(Counts("Element||Fire", fox));
    EXPECT_FALSE(Counts("Element|Water", fox));
    EXPECT_FALSE(Counts("TeamElement|Fire", fox)) << "the element of a team is another parameter";
    EXPECT_FALSE(Counts("Element|fire", fox)) << "the name of an element must match exactly";
    EXPECT_TRUE(Counts("Element|Fire|Category", fox)) << "an incomplete list counts as empty";
    // Normal satisfies a goal of Legendary, so tiers aren't compared for equality.
    EXPECT_TRUE(Counts("Tier|Legendary", {Stats::Tier(BattleTier::Normal)}));
    EXPECT_TRUE(Counts("RewardType|HardCurrency", {Stats::RewardType(4)}));
    EXPECT_THROW(Stats::GetParamsFromString("Colour|Red"), std::invalid_argument);
    EXPECT_THROW(Stats::GetParamsFromString("Rarity|Rare"), std::invalid_argument);
}

TEST_F(StatsTest, DraftParametersCanHaveAThreshold) {
    // The fields are name, value and threshold. The fourth field has no effect, a missing
    // threshold becomes 0, and the last Element has no value and adds nothing, which leaves two
    // parameters.
    const auto params = Stats::GetParamsFromStringWithThreshold("Element,Fire,2,9\nRarity,4|Element");
    ASSERT_EQ(params.size(), 2u);
    EXPECT_TRUE(params[0].Compare(Stats::Element(ElementType::Fire)));
    EXPECT_EQ(params[0].ParamThreshold, 2);
    EXPECT_TRUE(params[1].Compare(Stats::Rarity(4)));
    EXPECT_EQ(params[1].ParamThreshold, 0);
}

TEST_F(StatsTest, StatsAddUpExceptLevelsAndTheHighestDamage) {
    EXPECT_EQ(Stats::Advance(StatType::GetItem, 5, 2), 7);
    // A level replaces the old value even if it is lower, while the damage keeps the larger of the
    // two.
    EXPECT_EQ(Stats::Advance(StatType::Level, 5, 2), 2);
    EXPECT_EQ(Stats::Advance(StatType::ScopedDamage, 500, 300), 500);
    EXPECT_EQ(Stats::Advance(StatType::ScopedDamage, 500, 800), 800);
}
