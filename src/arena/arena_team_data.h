#pragma once
// The teams with which the player defends his rank in the arena, one for each round.

#include "teams/team_data.h"

namespace game {

class ArenaTeamData : public TeamData {};

}  // namespace game
