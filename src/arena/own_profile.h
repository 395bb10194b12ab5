#pragma once
// How the player stands in the arena, for its screens: his name, trophies, teams and season.

#include "data/layer/data_layer.h"
#include "data/messages/arena.h"
#include "data/records/user_pvp_data.h"

namespace game {

class ContentLeagueData;

inline UserPvPData& OwnProfile() {
    return *DataLayer::Instance()->PvPData;
}

// So many victories are still paid today. In a new league there can be coins left when there are no more keys.
int PaidWinsLeft(const ContentLeagueData& league);

void PublishProfile();  // the player's name, region and face, for others to see

std::string Signed(int trophies);  // "+18", "−7"

// Writes down what a fight was worth.
void TakeFightResult(const MPvPBattleResult::SMsg& result);

}  // namespace game
