#pragma once
// Lets a scripted flow wait until the game is idle on the right screen: nobody talks, no tutorial runs, nothing moves
// on the map, no battle is about to be offered there, no screen is about to open by itself, and no report is still to be
// read: several that wait come one after the other.
//
//   Start(ActionWaitSystem::WaitForOption(ActionWaitSystem::Option::All_Map, [] { AskForPermission(); }, 0.5f));

#include <functional>
#include <span>

#include "navigation/state_manager.h"

namespace game::ActionWaitSystem {

enum class Option {
    All_Map,       // on the map, and idle
    All_Hub,       // in the hub, and idle
    All_MapOrHub,  // on one of the two, and idle
    All_Any,       // idle on any screen
    ForAutoOpen    // as All_MapOrHub, but screens that open by themselves don't count: it is them who wait
};

// Runs the action as soon as the game is idle, in the same frame when it is now. With a delay it blocks all input and
// waits so many seconds of game time first; what begins meanwhile doesn't stop the action any more.
engine::Routine WaitForOption(Option option, std::function<void()> action, float delay);

// ---- True as long as the game is busy with it ----
bool WaitForTutorialFinished();
bool WaitForDialogueFinished();
bool WaitForAutoOpenFinished();
bool WaitForMapActivity();
bool WaitForReportRead();
bool WaitForAState(std::span<const State::Type> states);  // another state than these is current
template <class S>
bool WaitForState() {
    return !StateManager::IsState<S>();
}
inline bool WaitForChangingState() {
    return StateManager::IsChangingState();
}

}  // namespace game::ActionWaitSystem
