#pragma once
// The player's teams for the arena. Each one fights a single round. In the lower leagues, a fight has only one round,
// and only the first team fights.

#include "data/records/team_data.h"
#include "data/rules/filter_bits.h"

namespace game {

class ArenaTeamData : public TeamData {
public:
    // Returns the levels of the members, by team: "Team_0" and so on.
    engine::OrderedMap<std::string, std::vector<int>> GetTeamLevels() const;
    std::vector<int> GetTeamLevelsAverage() const;  // for each team, rounded down; an empty slot counts as level 0

protected:
    std::uint64_t MemberBit() const override { return UtilityMethods::GetPvPTeamBitAsFilter(); }
};

}  // namespace game
