#pragma once
// Personal offers that the player hasn't been shown yet: a list that is stored on this device. When an offer starts,
// the server replaces the whole list with it. The offer is shown on the map or in the hub.

#include <vector>

namespace game {

std::vector<unsigned> GetPendingBundles();  // PIDs, in the order in which they are shown
void SetPendingBundles(const std::vector<unsigned>& pids);

}  // namespace game
