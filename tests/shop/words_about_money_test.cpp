// What the player is told before they pay.
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/types/states.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/rules/prices.h"
#include "engine/ui/text.h"
#include "frame/pop_up_handler.h"
#include "game_test.h"

using namespace game;

// Compares texts on the screen with the amounts they speak of. The first test works out the
// expected number with the same price rule as the game, so it holds when the rate changes; the
// second expects fixed words and has to be changed along with them.
TEST_F(GameTest, APlayerWithoutEnoughCoinsIsToldHowManyGemsAreMissing) {
    player = TestPlayer::Experienced();
    player.purse->SoftCurrency = 700;
    player.purse->HardCurrency = 40;
    StartGame();
    constexpr int kCoins = 1'000'000;
    const int price = *UtilityMethods::GetPriceInGems(ZXObjectType::SoftCurrency, kCoins);
    // The amount passed here is priced in full: the 700 coins in the purse don't lower it, and
    // only the 40 gems are subtracted in the message.
    PopUpHandler::Instance()->ShowNEC(ZXObjectType::SoftCurrency, kCoins);
    engine::Loop::RunFrames(3);
    EXPECT_EQ(TextOf("Message"), "You need " + WriteCount(price - 40) + " more gems for this.");
}

TEST_F(GameTest, TheDailySubscriptionSaysWhatItBringsAndCosts) {  // MarketTest checks what it really brings
    player = TestPlayer::Experienced();
    StartGame();
    Open<State::Shop>();
    const engine::Object* paper = engine::Object::Find("Paper");
    EXPECT_EQ(paper->Part<engine::Text>("Words").Content(),
              "60 gems, coins and an egg at once.\nThen a key every 24 hours, 30 times.\n"
              "Lost Property keeps it a day, then loses it.");
    EXPECT_EQ(paper->Part<engine::Text>("Sign/Label").Content(), "Free, just sign");
}
