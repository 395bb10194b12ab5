#pragma once
// The teams with which the player defends his rank in the arena, one for each round.

#include "data/rules/filter_bits.h"
#include "teams/team_data.h"

namespace game {

class ArenaTeamData : public TeamData {
protected:
    std::uint64_t MemberBit() const override { return UtilityMethods::GetPvPTeamBitAsFilter(); }
};

}  // namespace game
