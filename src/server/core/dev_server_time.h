#pragma once
// Tells the client the time: that of this device, corrected by its offset from the clock of the cloud. The offset is
// measured at the start, then once a minute, and at once if the client's clock is wrong or the request demands it.

#include "core/messages/session.h"
#include "data/messages/cheats.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerTime final : public ServerClass<DevServerTime, MTime, MCheatTime> {
public:
    DESCRIBE(DevServerTime)

private:
    void OnAwake() override { Measure(); }
    Reply<MTime> Serve(MTime::CMsg request, PlayerRecords player) override;
    Reply<MCheatTime> Serve(MCheatTime::CMsg request, PlayerRecords player) override;

    void Measure();  // does nothing if a measurement is running
    engine::Routine GetServerTime();
    static bool IsCloudFunctionReady();
    double CurrentTime() const;
    double EarliestTime() const;  // a lower limit, which keeps growing even if the device's clock is put back

    double ServerOffset = 0;  // seconds by which the cloud is ahead of this device
    bool InitialServerOffsetCalculated = false;
    double measured_at_ = 0;  // in seconds since the game was started
    double begun_ = 0;        // the cloud's time when the game was started, or up to a second earlier
    engine::TaskHandle measuring_;
    int CheatTimeOffset = 0;  // seconds that a developer has added
};

}  // namespace game
