/*
 * Gives the player 100 coins and starts their flight to the counter on the map. The text must
 * still read 1,000 right after the reward is applied, and reach 1,100 only once the flight has
 * brought the coins.
 */
#include "rewards/hud/presents.h"

#include "content/types/object_type.h"
#include "data/layer/reward_receiver.h"
#include "data/records/user_currency_data.h"
#include "game_test.h"

namespace game {

using PresentsTest = GameTest;

TEST_F(PresentsTest, CounterGoesUpOnlyAsCoinsLand) {
    player.purse->SoftCurrency = 1000;
    StartGame();
    Open<State::Map>();
    engine::Loop::RunFrames(60);
    ASSERT_EQ(TextOf("Coins"), "1,000");
    const RewardData coins{.RewardType = ZXObjectType::SoftCurrency, .Quantity = 100};
    RewardReceiver::ApplyReward(coins);
    FlyHome(coins, engine::Object::Find("Coins"));
    EXPECT_EQ(TextOf("Coins"), "1,000") << "the coins are still flying";
    EXPECT_TRUE(RunUntil([] { return TextOf("Coins") == "1,100"; })) << TextOf("Coins");
}

}  // namespace game
