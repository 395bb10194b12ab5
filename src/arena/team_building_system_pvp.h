#pragma once
// Where the player forms his teams for the arena, among all his creatures. Where a fight has one round, only the first
// team fights: that is the one to form.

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
