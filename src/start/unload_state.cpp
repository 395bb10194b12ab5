/*
 * Puts the splash screen under the running transition, waits until that has ended, and then has
 * Kernel reload the game.
 */
#include "start/unload_state.h"

#include "navigation/screen_transition.h"
#include "start/game_base_loader.h"
#include "start/kernel.h"

namespace game {

REGISTER(UnloadState)

void UnloadState::OnEnterState(State::Unload, State::Type) {
    engine::Object::FindFirst<Kernel>()->ShowSplash();  // the transition reveals this
    Start(StartUnload());
}

engine::Routine UnloadState::StartUnload() {
    bool was_covered;
    do {
        // Read before the wait, so one more frame passes after the transition is first found to be
        // inactive.
        was_covered = ScreenTransition::Instance()->IsTransitionActive();
        co_await engine::NextFrame();
    } while (was_covered);
    GameBaseLoader::Instance()->Loaded = false;
    engine::Object::FindFirst<Kernel>()->ReloadGame();
}

}  // namespace game
