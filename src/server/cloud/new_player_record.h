#pragma once
// The records of a new player, from assets/new_player.

#include "engine/data/reader.h"

namespace game {

engine::Json NewPlayerRecord(std::string_view type);  // in its stored form; null if a new player has none

}  // namespace game
