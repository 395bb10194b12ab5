#pragma once
// The trophy road is a row of milestones. This is whether the player has reached one, and taken its rewards.

#include <string>
#include <vector>

#include "engine/data/describe.h"

namespace game {

DESCRIBED_ENUM(eMilestoneRewardState, Incomplete, Claim, Complete)

struct TrophyRoadRewardStatus {
    unsigned PID = 0;
    std::string Status;  // the name of the state

    eMilestoneRewardState GetRewardStatus() const;

    static TrophyRoadRewardStatus* Find(std::vector<TrophyRoadRewardStatus>& road, unsigned pid);  // null: not there

    // One for every milestone: those that so many trophies reach can be claimed.
    static std::vector<TrophyRoadRewardStatus> GetTrophyRewardStatus(int trophies);
    static std::vector<TrophyRoadRewardStatus> GetDefaultTrophyRewardStatus();  // none can

    DESCRIBE(TrophyRoadRewardStatus, stored(PID, "_PID"), stored(Status, "_status"))
};

}  // namespace game
