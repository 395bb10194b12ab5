/*
 * Checks how many of the game's 60 frames per second the pacer shows, by stepping the loop in
 * fixed steps and counting pictures, so no real time passes between touches and measurements.
 */
#include "app/frame_pacer.h"

#include "board/system/drop_collection_system.h"
#include "engine/core/loop.h"
#include "engine/ui/input.h"
#include "game_test.h"

using namespace game;

namespace {

class PaceTest : public GameTest {
protected:
    void Wait(int seconds) { PicturesIn(seconds); }
    // Runs the game at 60 frames per second. Returns how many of these 60 are shown, on average.
    int PicturesIn(int seconds) {
        const int before = pace_.Pictures();
        // The result of IsPictureDue isn't needed, because Pictures() keeps the count. 120
        // pictures in 2 seconds give 60.
        for (int frame = 0; frame < 60 * seconds; ++frame) {
            pace_.Watch();
            engine::Loop::Step(1.0 / 60);
            pace_.IsPictureDue();
        }
        return (pace_.Pictures() - before) / seconds;
    }

private:
    app::FramePacer pace_;
};

}  // namespace

TEST_F(PaceTest, IdleScreenShowsFewerFramesUntilItIsTouched) {
    StartGame();
    Open<State::Hub>();
    // The touch starts the idle time. The measurements cover seconds 0 to 3, 5 to 9, 11 to 16 and
    // 24 to 29 after it, and the waits between them skip the changes of rate.
    engine::Input::Move({9, 9});
    EXPECT_EQ(PicturesIn(3), 60);
    Wait(2);
    EXPECT_EQ(PicturesIn(4), 30);
    Wait(2);
    EXPECT_EQ(PicturesIn(5), 20);
    Wait(8);
    EXPECT_EQ(PicturesIn(5), 10) << "a screen that nobody has touched for so long must show only two frames a second";
    engine::Input::Move({5, 5});
    EXPECT_EQ(PicturesIn(3), 60);
}

TEST_F(PaceTest, BattleShowsFewerFramesOnlyWhileItWaitsForThePlayer) {
    player = TestPlayer::Experienced();
    StartGame();
    EnterBattle();
    auto* board = DropCollectionSystem::TypedInstance();
    ASSERT_TRUE(RunUntil([&] { return board->IsMoveAwaited() && board->IsAtRest(); }));
    Wait(11);
    EXPECT_EQ(PicturesIn(2), 20);
    // Nobody touches the screen in these 15 seconds either, but the board now plays by itself.
    board->ToggleAutoPlay();
    EXPECT_EQ(PicturesIn(15), 60);
}
