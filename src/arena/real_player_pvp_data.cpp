/*
 * Turns the member lists of another player into teams for the rounds of a battle, and writes the
 * records as text. GetTeams chooses the lists and passes each through GetTeam; a single rejected
 * list rejects the whole result.
 */
#include "arena/real_player_pvp_data.h"

#include "engine/base/text.h"

namespace game {

std::string RealPlayerTeam::ToString() const {
    std::string text;
    for (const auto& [name, members] : {std::pair("Team A = ", &TeamA), {"Team B = ", &TeamB}, {"Team C = ", &TeamC}}) {
        text += name;
        for (const auto& monster : *members)
            if (monster) text += engine::ToText(*monster->mid) + " " + engine::ToText(*monster->tid) + ", ";
        text += "\n";
    }
    return text;
}

std::optional<Team> RealPlayerPvPData::GetTeam(const RealPlayerTeam::Members& monsters) {
    // all_of is also true for an empty list, so emptiness is tested separately below.
    const bool known = std::ranges::all_of(monsters, [](const auto& monster) { return monster && monster->Content(); });
    return known && !monsters.empty() ? std::optional(Team{monsters}) : std::nullopt;
}

std::optional<std::vector<Team>> RealPlayerPvPData::GetTeams(int rounds) const {
    std::vector<const RealPlayerTeam::Members*> wanted = {&Teams.TeamA};
    // Two rounds already need all three teams, so the result can be longer than the number of
    // rounds.
    if (rounds >= 2) wanted.insert(wanted.end(), {&Teams.TeamB, &Teams.TeamC});
    std::vector<Team> teams;
    for (const auto* members : wanted) {
        const auto team = GetTeam(*members);
        if (!team) return std::nullopt;
        teams.push_back(*team);
    }
    return teams;
}

std::string RealPlayerPvPData::ToString() const {
    return Name + ", " + Region + ", " + Avatar + ", " + engine::ToText(Trophies);
}

}  // namespace game
