#pragma once
// Another player as an opponent in the arena, as the cloud sends them.

#include <optional>
#include <string>
#include <vector>

#include "data/records/team.h"

namespace game {

struct RealPlayerTeam {
    using Members = std::vector<std::shared_ptr<MonsterInitData>>;
    Members TeamA, TeamB, TeamC;
    std::string ToString() const;
    DESCRIBE(RealPlayerTeam, fields(TeamA, TeamB, TeamC))
};

struct RealPlayerPvPData {
    std::string Name, Region, Avatar;
    int Trophies = 0;
    RealPlayerTeam Teams;
    int Version = 0;  // version of the creatures' records

    // Returns a team for each round: one, or all three. Empty if one of these teams can't be used.
    std::optional<std::vector<Team>> GetTeams(int rounds) const;
    // Empty if there are no members, if a place is empty, or if this version of the game doesn't know a member.
    static std::optional<Team> GetTeam(const RealPlayerTeam::Members& monsters);
    std::string ToString() const;

    DESCRIBE(RealPlayerPvPData, fields(Name, Region, Avatar, Trophies, Teams, Version))
};

}  // namespace game
