#include "frame/action_wait_system.h"

#include "core/input_gate.h"
#include "engine/base/contains.h"
#include "frame/auto_open_state_system.h"
#include "map/map_manager.h"
#include "navigation/busy.h"
#include "ui/popups/information_pop_up.h"

namespace game {

bool ActionWaitSystem::WaitForTutorialFinished() {
    return IsTutorialRunning();
}

bool ActionWaitSystem::WaitForDialogueFinished() {
    return IsDialogueRunning();
}

bool ActionWaitSystem::WaitForAutoOpenFinished() {
    const AutoOpenStateSystem* queue = AutoOpenStateSystem::Instance();
    return queue->IsAnyStateToAutoOpen() || queue->IsCheckingForAutoOpenStates;
}

bool ActionWaitSystem::WaitForMapActivity() {
    return !MapManager::IsNull() && !MapManager::Instance()->IsCalm();
}

bool ActionWaitSystem::WaitForReportRead() {
    return !InformationPopUp::IsNull() && InformationPopUp::Instance()->IsShown();
}

bool ActionWaitSystem::WaitForAState(std::span<const State::Type> states) {
    return !engine::Contains(states, StateManager::CurrentState());
}

namespace {

constexpr State::Type kMap[] = {State::Map()}, kHub[] = {State::Hub()}, kMapOrHub[] = {State::Map(), State::Hub()};

// What differs between the options. All of them wait for dialogues, tutorials and MapManager::IsCalm().
struct Blockers {
    std::span<const State::Type> places;  // screens on which the player must be; empty: any screen
    bool auto_open = true;                // also waits for screens that open by themselves, and for banners
};
constexpr Blockers kBlockers[] = {{kMap}, {kHub}, {kMapOrHub}, {}, {kMapOrHub, false}};  // indexed by Option

bool IsBusy(const Blockers& blockers) {
    using namespace ActionWaitSystem;
    return (!blockers.places.empty() && WaitForAState(blockers.places)) || WaitForTutorialFinished() ||
           WaitForDialogueFinished() || WaitForMapActivity() ||
           (blockers.auto_open && (WaitForAutoOpenFinished() || WaitForReportRead()));
}

// Blocks input while it exists, so the block also ends if the task is stopped during the delay.
struct NoInput {
    NoInput() { EventSystemSingleton::LimitInput({}); }
    ~NoInput() { EventSystemSingleton::AllowInput(); }
};

}  // namespace

engine::Routine ActionWaitSystem::WaitForOption(Option option, std::function<void()> action, float delay) {
    if (size_t(option) >= std::size(kBlockers)) co_return;
    const Blockers& blockers = kBlockers[size_t(option)];
    while (IsBusy(blockers)) co_await engine::Until([&blockers] { return !IsBusy(blockers); });
    if (delay > 0) {
        const NoInput pause;
        co_await engine::Seconds(delay);
    }
    action();
}

}  // namespace game
