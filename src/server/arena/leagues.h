#pragma once
// What the player reaches with trophies: a league, and milestones of the trophy road.

#include <vector>

namespace game {

class ContentLeagueData;
class UserPvPData;

namespace arena {

const ContentLeagueData* TopLeague();  // null if the content has none
// Returns the league for a number of trophies. Throws std::out_of_range if there is none.
const ContentLeagueData& LeagueFor(int trophies);
// Returns the player's current league. If the content no longer has it, this is LeagueFor their trophies.
const ContentLeagueData& LeagueOf(const UserPvPData& profile);

// Marks the milestones that the player has just reached as claimable, and returns their PIDs.
std::vector<unsigned> ReachMilestones(UserPvPData& profile, int trophies);

}  // namespace arena
}  // namespace game
