/*
 * Compares the steps of a change of screen, written down as a story, with the order that the state
 * manager must keep. A screen is left before anything is unloaded, and loaded before it is
 * entered; the curtain covers changes that need loading, except for the very first one. Map and
 * Battle are major states, while Shop and Quest are minor ones that belong to a major state.
 */
#include "state_test.h"

class StateChangeTest : public StateTest {};

TEST_F(StateChangeTest, TheFirstScreenNeedsNoCurtain) {
    EXPECT_TRUE(StateManager::IsNull());
    EXPECT_EQ(StateManager::CurrentState(), State::Type());
    Add<State::Map>();
    EXPECT_TRUE(StateManager::IsState<State::Loading>());
    EXPECT_EQ(StateManager::CurrentMajorState(), State::Invalid());

    StateManager::ChangeState<State::Map>();
    // No curtain has to close first, so the change is over when the call returns.
    EXPECT_FALSE(StateManager::IsChangingState());
    EXPECT_EQ(story,
              "load Map\n"
              "enter Map from Loading\n");
}

TEST_F(StateChangeTest, FromTheMapToABattleAndBackToAMinorScreen) {
    Add<State::Map>();
    Add<State::Battle>()->frames = 3;
    Add<State::Shop>();
    Add<State::Quest>();
    Change<State::Map>();

    // Loaded on first opening, then kept with the map.
    EXPECT_EQ(Change<State::Shop>(),
              "-- covered\n"
              "leave Map for Shop\n"
              "load Shop\n"
              "enter Shop from Map\n"
              "-- uncovered\n");
    // Map was kept loaded, so no curtain is needed.
    EXPECT_EQ(Change<State::Previous>(),
              "leave Shop for Map\n"
              "enter Map from Shop\n");
    EXPECT_EQ(Change<State::Shop>(),
              "leave Map for Shop\n"
              "enter Shop from Map\n");

    EXPECT_EQ(Change<State::Battle>(),
              "-- covered\n"
              "leave Shop for Battle\n"
              "unload Shop\n"
              "unload Map\n"
              "load Battle\n"
              "Battle is loaded\n"
              "enter Battle from Shop\n"
              "-- uncovered\n");
    EXPECT_TRUE(StateManager::IsChangingMajorState());

    // The argument names the major state for Quest: Map is loaded but not entered.
    EXPECT_EQ(Change<State::Quest>(State::Map()),
              "-- covered\n"
              "leave Battle for Quest\n"
              "unload Battle\n"
              "load Map\n"
              "load Quest\n"
              "enter Quest from Battle\n"
              "-- uncovered\n");
    EXPECT_EQ(StateManager::CurrentMajorState(), State::Map());
    EXPECT_EQ(StateManager::PreviousState(), State::Map());  // nobody returns to a battle
}
