#pragma once
// The personal offers whose window has still to open: a list on this device, written by the server when an offer
// starts, and worked off on the map and in the hub.

#include <vector>

namespace game {

std::vector<unsigned> GetPendingBundles();  // by PID, in their order
void SetPendingBundles(const std::vector<unsigned>& pids);

}  // namespace game
