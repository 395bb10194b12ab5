#pragma once
// Tells the client the time. It is that of this device, corrected by how far the clock of the cloud differs: that is
// measured at the start, then once a minute, and at once when the client's clock strays or somebody needs the exact
// time.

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

    void Measure();  // unless it is being done
    engine::Routine GetServerTime();
    static bool IsCloudFunctionReady();
    double CurrentTime() const;
    double LeastTime() const;  // what has passed while the game runs has passed, whatever the device's clock says

    double ServerOffset = 0;  // seconds that the cloud is ahead
    bool InitialServerOffsetCalculated = false;
    double measured_at_ = 0;  // in seconds of play
    double begun_ = 0;        // the cloud's time when the play began, or a second less
    engine::TaskHandle measuring_;
    int CheatTimeOffset = 0;  // seconds that a developer has added
};

}  // namespace game
