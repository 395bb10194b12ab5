#pragma once
// What lies in Lost Property, as the player's game knows it: DataLayer::PendingRewards.

#include <string>
#include <vector>

#include "engine/core/event.h"

namespace game {

// What lay there, beside a letter or in the news, is the player's now. These lie over a screen: that shows it at once.
inline engine::Event<> StashFetched;

// These are fetched. If the list is still on its way, page by page, it begins anew: the server has moved up the rest.
void ForgetStashed(const std::vector<std::string>& ids);

}  // namespace game
