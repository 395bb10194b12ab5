#pragma once
// What the player reaches with trophies: a league, and milestones of the trophy road.

#include <vector>

namespace game {

class ContentLeagueData;
class UserPvPData;

namespace arena {

const ContentLeagueData* TopLeague();  // null if the content has none
// Both throw std::out_of_range if no league includes this many trophies.
const ContentLeagueData& LeagueFor(int trophies);
const ContentLeagueData& LeagueOf(const UserPvPData& profile);

// Marks the milestones that the player has just reached as claimable, and returns them.
std::vector<unsigned> ReachMilestones(UserPvPData& profile, int trophies);

}  // namespace arena
}  // namespace game
