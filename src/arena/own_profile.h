#pragma once
// The player's profile in the arena, for its screens: name, trophies, teams and season.

#include "data/layer/data_layer.h"
#include "data/messages/arena.h"
#include "data/records/user_pvp_data.h"

namespace game {

inline UserPvPData& OwnProfile() {
    return *DataLayer::Instance()->PvPData;
}

void PublishProfile();  // sends name, region and avatar, for other players to see

std::string Signed(int trophies);  // "+18", "−7"

// Updates the player's records after a battle.
void TakeFightResult(const MPvPBattleResult::SMsg& result);

}  // namespace game
