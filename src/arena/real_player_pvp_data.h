#pragma once
// Another player, as the cloud hands him out to be fought in the arena.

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
    int Version = 0;  // of his creatures' records

    // A team for each round: one, or all three. None when one of them can't be sent.
    std::optional<std::vector<Team>> GetTeams(int rounds) const;
    // None for an empty place, for a creature that this version of the game doesn't know, and for nobody.
    static std::optional<Team> GetTeam(const RealPlayerTeam::Members& monsters);
    std::string ToString() const;

    DESCRIBE(RealPlayerPvPData, fields(Name, Region, Avatar, Trophies, Teams, Version))
};

}  // namespace game
