#pragma once
// How the player stands in the arena, for its screens: his name, trophies, teams and season.

#include "data/layer/data_layer.h"
#include "data/records/user_pvp_data.h"

namespace game {

inline UserPvPData& OwnProfile() {
    return *DataLayer::Instance()->PvPData;
}

}  // namespace game
