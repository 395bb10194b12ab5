#pragma once
// Where trophies lead: into a league, and along the trophy road.

#include <vector>

namespace game {

class ContentLeagueData;
class UserPvPData;

namespace arena {

const ContentLeagueData* TopLeague();  // null when there is none
// Both throw std::out_of_range when no league has room for so many.
const ContentLeagueData& LeagueFor(int trophies);
const ContentLeagueData& LeagueOf(const UserPvPData& profile);

// Milestones that can be claimed from now on.
std::vector<unsigned> ReachMilestones(UserPvPData& profile, int trophies);

}  // namespace arena
}  // namespace game
