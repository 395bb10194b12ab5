#pragma once
// Personal offers that the player hasn't been shown yet: a list that is stored on this device. The server writes it
// when an offer starts; the map and the hub show the offers one after the other.

#include <vector>

namespace game {

std::vector<unsigned> GetPendingBundles();  // PIDs, in the order in which they are shown
void SetPendingBundles(const std::vector<unsigned>& pids);

}  // namespace game
