/*
 * Checks that the sign's animator is held still by a speed of zero, and that changes of state hide
 * the sign in the hub and show it on the map.
 */
#include "navigation/state_test.h"
#include "ui/fx/scene_components.h"

class ComingSoonTest : public StateTest {};

TEST_F(ComingSoonTest, TheSignIsNotAnimatedAndOnlyShowsOnTheMap) {
    Object* sign = Object::Create("Sign");
    auto* controller = sign->Add<ComingSoonAnimController>();
    controller->Anims = sign->Add<engine::Animator>();
    Step();
    EXPECT_EQ(controller->Anims->speed, 0);
    Change<State::Map>();
    Change<State::Hub>();
    EXPECT_FALSE(sign->ActiveSelf());
    Change<State::Map>();
    EXPECT_TRUE(sign->ActiveSelf());
}
