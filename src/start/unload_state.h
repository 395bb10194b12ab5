#pragma once
// The last step out of a running game: once the curtain is up again, everything is taken down and built anew.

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
