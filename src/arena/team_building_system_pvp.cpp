/*
 * On entering the screen, resets the selection to team 0 if battles have a single round.
 */
#include "arena/team_building_system_pvp.h"

#include "arena/own_profile.h"

namespace game {

SYSTEM(TeamBuildingSystemPvP)

void TeamBuildingSystemPvP::OnEnterState(State::TeamBuildingPvP, State::Type) {
    UserPvPData& player = OwnProfile();
    if (player.RoundsInFight() == 1 && player.active_team != 0) player.active_team = 0;
}

}  // namespace game
