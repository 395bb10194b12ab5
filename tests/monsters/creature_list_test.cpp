// The creatures of a player on one screen, with the content that ships.
#include "game_test.h"

using namespace game;

TEST_F(GameTest, CreaturesStandByElementAndTellMore) {
    player = MadeUpPlayer::Experienced();
    StartGame();
    Open<State::MonsterCollection>();
    TakePicture("creatures");
    Press("Earth");
    engine::Loop::RunFrames(60);
    Press("creature_tile");
    engine::Loop::RunFrames(60);
    EXPECT_EQ(TextOf("Panel"), "Thistlewig");
    TakePicture("creature");
}
