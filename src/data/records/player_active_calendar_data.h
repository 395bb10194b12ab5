#pragma once
// A login calendar that the player collects rewards from.

#include <algorithm>

#include "core/record/data_object.h"
#include "engine/base/contains.h"

namespace game {

class PlayerActiveCalendarData final : public BaseDataObject<PlayerActiveCalendarData> {
public:
    Property<int> PID{this, "PID"};
    Property<double> ActivationTime{this, "ActivationTime"};  // server time
    std::vector<int> ClaimedDays;                             // PIDs of the days, not their numbers
    // Midnight before the last claim, in local time. When another calendar begins, this can be set to today, so that
    // the player has to wait until tomorrow.
    Property<double> PreviousClaimTime{this, "PreviousClaimTime"};

    bool IsDayClaimed(int dayPID) const { return engine::Contains(ClaimedDays, dayPID); }

    DESCRIBE(PlayerActiveCalendarData, stored(PID, "_PID"), stored(ActivationTime, "_ActivationTime"),
             stored(ClaimedDays, "_ClaimedDays"), stored(PreviousClaimTime, "_PreviousClaimTime"))
};

}  // namespace game
