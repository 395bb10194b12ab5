/*
 * Lists the levels of the arena teams' members, and derives the averages from that same list.
 */
#include "data/records/arena_team_data.h"

#include <numeric>

#include "data/monsters/monster_data.h"
#include "engine/base/text.h"

namespace game {

engine::OrderedMap<std::string, std::vector<int>> ArenaTeamData::GetTeamLevels() const {
    engine::OrderedMap<std::string, std::vector<int>> levels;
    for (int team = 0; team < int(Teams.size()); ++team) {
        // Creates the entry even if the team turns out empty, so it still gets an average, of 0.
        std::vector<int>& team_levels = levels["Team_" + engine::ToText(team)];
        for (int slot = 0; slot < int(Teams[size_t(team)].Members.size()); ++slot)
            if (const auto member = GetTeamMemberData(team, slot)) team_levels.push_back(member->Level);
    }
    return levels;
}

std::vector<int> ArenaTeamData::GetTeamLevelsAverage() const {
    std::vector<int> averages;
    // Two members at levels 30 and 20 give 50 / 3 = 16.
    for (const auto& [name, levels] : GetTeamLevels())
        averages.push_back(std::accumulate(levels.begin(), levels.end(), 0) / 3);
    return averages;
}

}  // namespace game
