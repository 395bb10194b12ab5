#pragma once
// The last state before the game restarts. The restart begins when the transition has ended.

#include "core/base/listeners.h"
#include "navigation/state_handlers.h"

namespace game {

class UnloadState final : public ListenerHandlerComponent<IStateHandler<State::Unload>> {
public:
    void OnEnterState(State::Unload, State::Type previousState) override;

private:
    engine::Routine StartUnload();

    DESCRIBE(UnloadState, base(engine::Component))
};

}  // namespace game
