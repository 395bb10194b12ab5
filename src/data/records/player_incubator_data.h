#pragma once
// A place in which one egg rests until it hatches.

#include "core/record/data_object.h"

namespace game {

class PlayerIncubatorData final : public ListDataObject<PlayerIncubatorData> {
public:
    Property<int> ID{this, "ID"};
    Property<unsigned> PID{this, "PID"};                      // what kind of incubator it is
    Property<unsigned, std::int64_t> EggPID{this, "EggPID"};  // 0: it is empty
    Property<double> StartTime{this, "StartTime"};            // server time
    Property<double> EndTime{this, "EndTime"};

    bool InUse() const { return EggPID != 0; }
    bool Finished() const;         // can also be true for an empty incubator, so check InUse first
    double TimeRemaining() const;  // seconds; below 0 once the egg is ready
    std::string DBKey() const override { return std::to_string(ID); }

    DESCRIBE(PlayerIncubatorData, required(ID, "_ID"), required(PID, "_PID"), stored(EggPID, "_EggPID"),
             stored(StartTime, "_StartTime"), required(EndTime, "_EndTime"))
};

}  // namespace game
