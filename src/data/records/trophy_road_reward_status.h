#pragma once
// One milestone of the trophy road: whether the player has reached it, and claimed its rewards.

#include <string>
#include <vector>

#include "engine/data/describe.h"

namespace game {

DESCRIBED_ENUM(eMilestoneRewardState, Incomplete, Claim, Complete)

struct TrophyRoadRewardStatus {
    unsigned PID = 0;
    std::string Status;  // the name of an eMilestoneRewardState

    eMilestoneRewardState GetRewardStatus() const;

    static TrophyRoadRewardStatus* Find(std::vector<TrophyRoadRewardStatus>& road, unsigned pid);  // null: none

    // Returns the status of every milestone. Those that `trophies` suffice for can be claimed.
    static std::vector<TrophyRoadRewardStatus> GetTrophyRewardStatus(int trophies);
    static std::vector<TrophyRoadRewardStatus> GetDefaultTrophyRewardStatus();  // none can be claimed

    DESCRIBE(TrophyRoadRewardStatus, stored(PID, "_PID"), stored(Status, "_status"))
};

}  // namespace game
