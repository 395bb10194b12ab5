#pragma once
// The client's side of the stash, which players know as Lost Property. Its rewards are in DataLayer::PendingRewards.

#include <string>
#include <vector>

#include "engine/core/event.h"

namespace game {

// Raised when rewards have left DataLayer::PendingRewards, mostly because the player has claimed them: in the stash, a
// message, the news or the quests. Some of these open on top of a screen, which must then update what it shows.
inline engine::Event<> StashClaimed;

// Removes claimed rewards from the client's list. If the list is still loading, loading starts over: the remaining
// rewards have moved up on the server, so the next page would skip some.
void RemoveFromStash(const std::vector<std::string>& ids);

}  // namespace game
