/*
 * Turns teams of creature ids into one text and back, with '|' between teams and ',' between
 * members, and works out the strength of the current one. Loading appends to the list, so filling
 * up or cutting to three teams is a step of its own afterwards.
 */
#include "teams/team_data.h"

#include <algorithm>

#include "data/util/parsing.h"
#include "engine/base/number.h"
#include "monsters/monster_collection.h"

namespace game {

// The pointer goes into the vector, so it may dangle once teams are added or cut.
UserTeamData* TeamData::GetTeamData(int index) {
    return index >= 0 && index < int(Teams.size()) ? &Teams[size_t(index)] : nullptr;
}

int TeamData::GetCurrentTeamRating() const {
    const UserTeamData* team = GetCurrentTeamData();
    if (!team || team->Members.empty()) return 0;
    int sum = 0;
    for (const int muid : team->Members)
        if (const auto monster = MonsterCollection::Instance()->GetMonsterData(muid)) sum += monster->Rating;
    // Divides by the places, not by the creatures found: ratings 300 and 200 beside an empty place
    // give 500 / 3, rounded to 167.
    return engine::RoundToInt(float(sum) / float(team->Members.size()));
}

bool TeamData::MonsterInAnyTeam(int muid) const {
    return std::ranges::any_of(
        Teams, [&](const UserTeamData& team) { return std::ranges::find(team.Members, muid) != team.Members.end(); });
}

std::string TeamData::ToText() const {
    std::vector<std::string> teams;
    for (const UserTeamData& team : Teams) teams.push_back(UtilityMethods::ListToString(team.Members, ','));
    return engine::Join(teams, "|");
}

void TeamData::AddTeams(std::string_view text) {
    for (const std::string& team : UtilityMethods::SplitToStrings(text, '|'))
        Teams.push_back({UtilityMethods::SplitToInts(team, ',')});
}

bool TeamData::MakeThree(const std::vector<int>& first) {
    if (Teams.size() == 3) return false;
    if (Teams.empty()) Teams.push_back({first});
    Teams.resize(3, {{-1, -1, -1}});
    return true;
}

}  // namespace game
