#pragma once
// The screen where the player forms the teams for the arena. In leagues where a battle has one round, only the first
// team fights, so that one is selected when the screen opens.

#include "content/types/states.h"
#include "core/base/listeners.h"
#include "navigation/state_handlers.h"

namespace game {

class TeamBuildingSystemPvP final
    : public ListenerHandlerSingleton<TeamBuildingSystemPvP, IStateHandler<State::TeamBuildingPvP>> {
public:
    void OnEnterState(State::TeamBuildingPvP, State::Type previousState) override;

    DESCRIBE(TeamBuildingSystemPvP, base(engine::Component))
};

}  // namespace game
