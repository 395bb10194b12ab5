#pragma once
// What lies in Lost Property, as the player's game knows it: DataLayer::PendingRewards.

#include <string>
#include <vector>

namespace game {

// These are fetched. If the list is still on its way, page by page, it begins anew: the server has moved up the rest.
void ForgetStashed(const std::vector<std::string>& ids);

}  // namespace game
