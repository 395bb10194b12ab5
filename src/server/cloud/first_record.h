#pragma once
// What a new player has: the files of assets/new_player.

#include "engine/data/reader.h"

namespace game {

engine::Json FirstRecord(std::string_view type);  // as it is stored; null when he has none of that type

}  // namespace game
