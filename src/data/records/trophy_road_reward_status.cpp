/*
 * Builds the list of milestones from the catalogue and reads single entries of it. A new list
 * knows only whether the trophies suffice; it never contains Complete.
 */
#include "data/records/trophy_road_reward_status.h"

#include <algorithm>
#include <limits>

#include "content/catalogue/arena.h"
#include "content/catalogue/content_layer.h"

namespace game {

eMilestoneRewardState TrophyRoadRewardStatus::GetRewardStatus() const {
    // Incomplete is the fallback for a text that names no state.
    return engine::ParseEnum(Status, eMilestoneRewardState::Incomplete);
}

TrophyRoadRewardStatus* TrophyRoadRewardStatus::Find(std::vector<TrophyRoadRewardStatus>& road, unsigned pid) {
    // The pointer leads into `road` and becomes invalid when the vector reallocates.
    const auto found = std::ranges::find(road, pid, &TrophyRoadRewardStatus::PID);
    return found == road.end() ? nullptr : &*found;
}

std::vector<TrophyRoadRewardStatus> TrophyRoadRewardStatus::GetTrophyRewardStatus(int trophies) {
    std::vector<TrophyRoadRewardStatus> road;
    for (const auto& [pid, milestone] : ContentLayer::GetTableContents<ContentTrophyRoadData>())
        road.push_back({pid, trophies >= milestone->TrophiesRequired ? "Claim" : "Incomplete"});
    return road;
}

std::vector<TrophyRoadRewardStatus> TrophyRoadRewardStatus::GetDefaultTrophyRewardStatus() {
    // With 0 trophies, a milestone that requires 0 would already be claimable; the lowest int
    // avoids this.
    return GetTrophyRewardStatus(std::numeric_limits<int>::min());
}

}  // namespace game
