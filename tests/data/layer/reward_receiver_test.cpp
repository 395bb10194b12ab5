/*
 * Checks how rewards reach their listeners and how lists of rewards are summed up. A component on
 * an object hears of a reward through RewardReceiver, which picks the handlers by the reward's
 * type. Merging works on plain lists: MergeRewards flags the entries it has added up and appends
 * their sum. Both delivery and MergeRewardsByObjectID skip flagged entries, so nothing counts
 * twice. ToText turns a list into one line, so that order, flags and amounts can be compared at
 * once.
 */
#include "data/layer/reward_receiver.h"

#include "core/base/listeners.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/core/engine_test.h"

using namespace game;

namespace {

using Kind = ZXObjectType;

struct Eggs final : ListenerHandlerComponent<IRewardHandler<RewardEgg, RewardKey>> {
    void OnRewardReceived(const RewardData& data) override { heard += engine::ToText(data.Quantity) + " "; }
    std::string heard;
};

class RewardReceiverTest : public EngineTest {};

std::string ToText(const std::vector<RewardData>& rewards) {
    std::string text;
    for (const RewardData& reward : rewards) {
        if (reward.HasBeenMerged) text += "~";
        text += std::string(Kind::ToString(reward.RewardType)) + ":" + engine::ToText(reward.ObjectId) + "x" +
                engine::ToText(reward.Quantity) + " ";
    }
    return text;
}

}  // namespace

TEST_F(RewardReceiverTest, EveryHandlerOfAKindGetsTheReward) {
    auto* first = engine::Object::Create("First")->Add<Eggs>();
    auto* second = engine::Object::Create("Second")->Add<Eggs>();
    RewardReceiver::Instance()->RegisterRewardListener(Kind::Egg, first);  // it is registered already
    // Eggs handles eggs and keys only, so the 3 is not heard. Ignore and the bare number 4711 must
    // not disturb the rest of the list, and the 6 is skipped because it is flagged as merged.
    RewardReceiver::ApplyRewards({{.RewardType = Kind::Egg, .Quantity = 1},
                                  {.RewardType = Kind::Key, .Quantity = -2},
                                  {.RewardType = Kind::Medal, .Quantity = 3},
                                  {.RewardType = Kind::Ignore, .Quantity = 4},
                                  {.RewardType = 4711, .Quantity = 5},
                                  {.RewardType = Kind::Egg, .Quantity = 6, .HasBeenMerged = true}});
    EXPECT_EQ(first->heard, "1 -2 ");
    EXPECT_EQ(second->heard, "1 -2 ");
    first->GetObject()->Destroy();
    // After this step first must not be read any more, and the receiver must no longer send to it.
    engine::Loop::Step();
    RewardReceiver::ApplyReward({.RewardType = Kind::Egg, .Quantity = 7});
    EXPECT_EQ(second->heard, "1 -2 7 ");
}

TEST_F(RewardReceiverTest, CurrencyWithoutASourceIsLogged) {
    engine::LogCapture log;
    RewardReceiver::Instance();
    RewardReceiver::ApplyReward({.RewardType = Kind::SoftCurrency, .TrackingSource = RewardSourceType::Quest});
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
    RewardReceiver::ApplyReward({.RewardType = Kind::SoftCurrency});
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1);
}

TEST_F(RewardReceiverTest, RewardsOfOneTypeAreSummedUp) {
    std::vector<RewardData> rewards = {
        {.RewardType = Kind::SoftCurrency, .Quantity = 10, .TrackingSource = RewardSourceType::Battle},
        {.RewardType = Kind::Key, .Quantity = 1},
        {.RewardType = Kind::SoftCurrency, .Quantity = 15, .TrackingSource = RewardSourceType::Quest}};
    RewardReceiver::MergeRewards(Kind::SoftCurrency, rewards);
    EXPECT_EQ(ToText(rewards), "~SoftCurrency:0x10 Key:0x1 ~SoftCurrency:0x15 SoftCurrency:0x25 ");
    // The sum takes its source from the first merged entry, not from the later Quest.
    EXPECT_EQ(rewards.back().TrackingSource, RewardSourceType::Battle);
    EXPECT_EQ(ToText(RewardReceiver::MergeRewardsByObjectID(rewards)), "Key:0x1 SoftCurrency:0x25 ");

    rewards = {{.RewardType = Kind::Key, .Quantity = 10}, {.RewardType = Kind::Key, .Quantity = -10}};
    // 10 - 10 is 0, so both entries are flagged but no sum is appended.
    RewardReceiver::MergeRewards(Kind::Key, rewards);
    EXPECT_EQ(ToText(rewards), "~Key:0x10 ~Key:0x-10 ");
}

TEST_F(RewardReceiverTest, RewardsAreMergedByObject) {
    const std::vector<RewardData> rewards = {
        {.RewardType = Kind::ManaStone, .Quantity = 2, .ObjectId = 5},
        {.RewardType = Kind::Monster, .Quantity = 1, .ObjectId = 9},
        {.RewardType = Kind::ManaStone, .Quantity = 3, .ObjectId = 5, .RemovalTime = 50},
        {.RewardType = Kind::Rune, .Quantity = -1, .ObjectId = 5}};
    // Type and object id together form the group: 2 + 3 mana stones become 5, while the rune with
    // the same id stays apart. Its -1 is dropped here, but it is kept when only mana stones are
    // merged, as below.
    EXPECT_EQ(ToText(RewardReceiver::MergeRewardsByObjectID(rewards)), "ManaStone:5x5 Monster:9x1 ");
    EXPECT_EQ(RewardReceiver::MergeRewardsByObjectID(rewards)[0].RemovalTime, 50) << "the sum keeps the removal time";
    EXPECT_EQ(ToText(RewardReceiver::MergeRewardsByObjectID(rewards, Kind::ManaStone)),
              "Monster:9x1 Rune:5x-1 ManaStone:5x5 ");
}
