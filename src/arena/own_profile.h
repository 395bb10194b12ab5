#pragma once
// How the player stands in the arena, for its screens: his name, trophies, teams and season.

#include "data/layer/data_layer.h"
#include "data/messages/arena.h"
#include "data/records/user_pvp_data.h"

namespace game {

inline UserPvPData& OwnProfile() {
    return *DataLayer::Instance()->PvPData;
}

void PublishProfile();  // his name, region and face, for others to see

std::string Signed(int trophies);  // "+18", "−7"

// Writes down what a fight was worth.
void TakeFightResult(const MPvPBattleResult::SMsg& result);

}  // namespace game
