/*
 * Checks how a RewardContainer produces its rewards, either by reading them from a text or by
 * rolling a table that it looks up by name in a manager. The kind of the container decides how the
 * same Reward string is understood. The expiry times come from the settings of each currency,
 * unless the container overrides them.
 */
#include "loot/reward_container.h"

#include "content/config/global_config.h"
#include "content/global.h"
#include "content/types/object_type.h"
#include "data/rules/loot_rewards.h"
#include "engine/core/engine_test.h"
#include "loot/rollable_managers.h"
#include "online/clock/standing_clock.h"

using namespace game;

namespace {

// Roll() gives coins and DropAll() a chest, so the results show which of them was used: rewards
// are rolled, while the chest's name comes from everything that the table can drop.
class WarmEgg final : public RollableTable {
public:
    game::Rollables Roll(int, engine::Random*, bool) override { return {std::make_shared<Coins>()}; }
    game::Rollables DropAll() const override {
        auto chest = std::make_shared<ChestReferenceRollableObject>();
        chest->Value = "gold";
        return {chest};
    }

private:
    class Coins final : public RollableKind<Coins>, public IRewardConverter {
        RewardData ToReward(RewardSourceType source, const std::string&) override {
            return {.RewardType = ZXObjectType::SoftCurrency, .Quantity = 5, .TrackingSource = source};
        }
    };
};

using RewardContainerTest = EngineTest;

}  // namespace

TEST_F(RewardContainerTest, RewardsComeFromATextOrATable) {
    RewardContainer text;
    text.Reward = "Key,3|SoftCurrency,100";
    text.RewardChest = "wood";
    ASSERT_EQ(text.GetRewards(RewardSourceType::Quest, "7").size(), 2u);
    EXPECT_EQ(text.GetRewards(RewardSourceType::Quest, "7")[0].TrackingSourceData, "7");
    EXPECT_EQ(text.GetRewards(RewardSourceType::Shop)[0].TrackingSource, RewardSourceType::Shop);
    EXPECT_EQ(text.GetChestName(), "wood");

    RewardContainer table;
    table.RewardType = RewardType::Rollable;
    table.Reward = "warm_egg";
    // A table that isn't registered yet gives no rewards.
    EXPECT_TRUE(table.GetRewards(RewardSourceType::Gacha).empty());
    GachaRewardsRollableManager::Instance()->RollableTables["warm_egg"] = std::make_shared<WarmEgg>();
    EXPECT_EQ(table.GetRewards(RewardSourceType::Gacha).at(0).Quantity, 5);
    EXPECT_EQ(table.GetChestName(), "gold");
    // The table is registered with the gacha manager only, so another manager doesn't find the
    // name.
    EXPECT_TRUE(table.GetRewards(RollArguments{}, TeamBuildingRollableManager::Instance()).empty());

    table.RewardType = RewardType::Rolltable;
    EXPECT_TRUE(table.GetRewards(RewardSourceType::Gacha).empty());
}

TEST_F(RewardContainerTest, RewardsGetTheirExpiryTimes) {
    const StandingClock clock(1000);
    Global::GConfig->CurrencyExpireConfigs[ZXObjectType::Key].CanExpire = true;
    RewardContainer container;
    container.Reward = "Key,3|SoftCurrency,100|MonsterToken,1,5";
    const auto removal = [&] {
        std::vector<double> times;
        for (const RewardData& reward : container.GetRewards(RewardSourceType::Shop))
            times.push_back(reward.RemovalTotal());
        return times;
    };
    // Only keys may expire here, 14 days after the clock's 1000 seconds; 0 means that the reward
    // stays for good.
    EXPECT_EQ(removal(), (std::vector<double>{1000 + 14 * 86400, 0, 0}));
    container.expiryOverrideData = {.CanExpire = true, .ExpiryTime = 60};
    // The override applies to all rewards, even to those that otherwise don't expire: 1000 + 60 =
    // 1060.
    EXPECT_EQ(removal(), (std::vector<double>{1060, 1060, 1060}));
    container.expiryOverrideData->CanExpire = false;
    // An override that forbids expiry also wins over the setting for keys.
    EXPECT_EQ(removal(), (std::vector<double>{0, 0, 0}));
}
