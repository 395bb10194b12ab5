#pragma once
// The saves that developers keep by name: all of a player's records, as they were.

namespace game::cloud {

void ServeCachedSaves();

}  // namespace game::cloud
