#pragma once
// Named saves for developers. Each is a copy of all records of a player.

namespace game::cloud {

void ServeCachedSaves();

}  // namespace game::cloud
