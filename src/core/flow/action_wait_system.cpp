/*
 * Holds back an action until the game is idle enough for it. The WaitFor checks return true while
 * there is still something to wait for, and IsBusy joins those that matter for an option.
 * WaitForOption polls IsBusy until all of them are false at the same moment, then runs the action,
 * after a delay if one is given.
 */
#include "core/flow/action_wait_system.h"

#include <algorithm>

#include "core/flow/auto_open_state_system.h"
#include "core/input_gate.h"
#include "map/map_manager.h"
#include "tutorial/dialogue_system.h"
#include "tutorial/tutorial_system.h"

namespace game {

bool ActionWaitSystem::WaitForTutorialFinished() {
    return TutorialSystem::Instance()->TutorialRunning();
}

bool ActionWaitSystem::WaitForDialogueFinished() {
    return DialogueSystem::Instance()->IsRunning();
}

bool ActionWaitSystem::WaitForAutoOpenFinished() {
    const AutoOpenStateSystem* queue = AutoOpenStateSystem::Instance();
    return queue->IsAnyStateToAutoOpen() || queue->IsCheckingForAutoOpenStates;
}

bool ActionWaitSystem::WaitForMapActivity() {
    // Without a map manager or a loaded chapter there is no map activity, so nobody waits for it.
    const ChapterMap* chapter = MapManager::IsNull() ? nullptr : MapManager::Instance()->LoadedChapter();
    return chapter && (chapter->IsNodePassRunning() || chapter->IsNodeUnlockRunning());
}

// True while the current state is none of those given. An empty list would therefore wait forever,
// which is why IsBusy tests for that first.
bool ActionWaitSystem::WaitForAState(std::span<const State::Type> states) {
    return std::ranges::find(states, StateManager::CurrentState()) == states.end();
}

namespace {

// Where an option waits for the player to be; nowhere in particular when empty.
std::span<const State::Type> PlacesOf(ActionWaitSystem::Option option) {
    using enum ActionWaitSystem::Option;
    // The order matters, since All_Map takes the first entry and All_Hub the last. The array is
    // static because the returned spans point into it.
    static constexpr State::Type kLanding[] = {State::Map(), State::Hub()};
    switch (option) {
        case All_Map:
            return std::span(kLanding).first(1);
        case All_Hub:
            return std::span(kLanding).last(1);
        case All_Any:
            return {};
        default:
            return kLanding;
    }
}

bool IsBusy(ActionWaitSystem::Option option) {
    const std::span<const State::Type> places = PlacesOf(option);
    // ForAutoOpen skips the last check, so its action can run while states are still queued to
    // open.
    return (!places.empty() && ActionWaitSystem::WaitForAState(places)) ||
           ActionWaitSystem::WaitForTutorialFinished() || ActionWaitSystem::WaitForDialogueFinished() ||
           ActionWaitSystem::WaitForMapActivity() ||
           (option != ActionWaitSystem::Option::ForAutoOpen && ActionWaitSystem::WaitForAutoOpenFinished());
}

}  // namespace

engine::Routine ActionWaitSystem::WaitForOption(Option option, std::function<void()> action, float delay) {
    co_await engine::Until([option] { return !IsBusy(option); });
    if (delay > 0) {
        // Input is limited to what is always allowed, so the player can hardly start something
        // else during the delay.
        EventSystemSingleton::LimitInput({});
        co_await engine::Seconds(delay);
        EventSystemSingleton::AllowInput();
    }
    // The action must not be empty: calling an empty std::function throws.
    action();
}

}  // namespace game
