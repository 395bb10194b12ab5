#pragma once
// The teams with which the player defends his rank in the arena, one for each round.

#include "data/records/team_data.h"
#include "data/rules/filter_bits.h"

namespace game {

class ArenaTeamData : public TeamData {
public:
    engine::OrderedMap<std::string, std::vector<int>> GetTeamLevels() const;  // "Team_0": of those who are there
    std::vector<int> GetTeamLevelsAverage() const;  // of each team; an empty place counts as level 0

protected:
    std::uint64_t MemberBit() const override { return UtilityMethods::GetPvPTeamBitAsFilter(); }
};

}  // namespace game
