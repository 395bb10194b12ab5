#pragma once
// Lets a scripted flow wait until the game is idle on the right screen: no dialogue, tutorial or screen change is
// running, no map node is opening or celebrating, no battle is about to be offered, no screen is about to open by
// itself, and no banner is shown. A flow that starts any of these keeps the others waiting.
//
//   Start(ActionWaitSystem::WaitForOption(ActionWaitSystem::Option::All_Map, [] { AskForPermission(); }, 0.5f));

#include <functional>
#include <span>

#include "navigation/state_manager.h"

namespace game::ActionWaitSystem {

enum class Option {
    All_Map,       // on the map, and idle
    All_Hub,       // in the hub, and idle
    All_MapOrHub,  // on either of the two, and idle
    All_Any,       // idle on any screen
    ForAutoOpen    // as All_MapOrHub, for the screens that open by themselves: doesn't wait for them, nor for banners
};

// Runs the action as soon as the game is idle; if it is idle already, in the same frame. With a delay, blocks input and
// waits for `delay` seconds of game time first. The action then runs even if something else has begun meanwhile.
engine::Routine WaitForOption(Option option, std::function<void()> action, float delay);

// ---- Return true while the game is still busy ----
bool WaitForTutorialFinished();
bool WaitForDialogueFinished();
bool WaitForAutoOpenFinished();
bool WaitForMapActivity();
bool WaitForReportRead();
bool WaitForAState(std::span<const State::Type> states);  // true unless one of these is the current screen
template <class S>
bool WaitForState() {
    return !StateManager::IsState<S>();
}
inline bool WaitForChangingState() {
    return StateManager::IsChangingState();
}

}  // namespace game::ActionWaitSystem
