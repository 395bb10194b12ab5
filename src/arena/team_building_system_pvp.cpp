#include "arena/team_building_system_pvp.h"

#include "data/layer/data_layer.h"
#include "data/records/user_pvp_data.h"

namespace game {

SYSTEM(TeamBuildingSystemPvP)

void TeamBuildingSystemPvP::OnEnterState(State::TeamBuildingPvP, State::Type) {
    UserPvPData& player = *DataLayer::Instance()->PvPData;
    if (player.RoundsInFight() == 1 && player.active_team != 0) player.active_team = 0;
}

}  // namespace game
