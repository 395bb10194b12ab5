#pragma once
// The player's profile in the arena, for its screens: name, trophies, teams and season.

#include "data/layer/data_layer.h"
#include "data/messages/arena.h"
#include "data/records/user_pvp_data.h"

namespace game {

class ContentLeagueData;

inline UserPvPData& OwnProfile() {
    return *DataLayer::Instance()->PvPData;
}

// Returns how many more victories give a reward today. Keys and coins run out together, except after a promotion, which
// raises only the limit for coins.
int PaidWinsLeft(const ContentLeagueData& league);

void PublishProfile();  // sends name, region and avatar, for other players to see

std::string Signed(int trophies);  // "+18", "−7"

// Updates the player's records after a battle.
void TakeFightResult(const MPvPBattleResult::SMsg& result);

}  // namespace game
