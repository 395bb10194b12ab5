#pragma once
// A building of the town that produces rewards over time.

#include "core/record/data_object.h"

namespace game {

class PlayerGeneratorData final : public ListDataObject<PlayerGeneratorData> {
public:
    Property<int> ID{this, "ID"};
    Property<unsigned> PID{this, "PID"};        // the kind of building
    Property<double> EndTime{this, "EndTime"};  // when the next reward is ready; server time

    bool Finished() const;
    double TimeRemaining() const;

    std::string DBKey() const override;

    DESCRIBE(PlayerGeneratorData, required(ID, "_ID"), required(PID, "_PID"), required(EndTime, "_EndTime"))
};

}  // namespace game
