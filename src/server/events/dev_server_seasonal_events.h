#pragma once
// Seasonal events, with a creature as the guest. The player makes it stronger with charms, and invites it to stay.

#include "data/messages/events.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerSeasonalEvents final
    : public ServerClass<DevServerSeasonalEvents, MBeginSeasonalEvent, MBoostSeasonalEvent, MSumonSeasonalEvent,
                         MEndSeasonalEvent, MConfirmedSeasonalEventEnd> {
public:
    DESCRIBE(DevServerSeasonalEvents)

private:
    Reply<MBeginSeasonalEvent> Serve(MBeginSeasonalEvent::CMsg request, PlayerRecords player) override;
    Reply<MBoostSeasonalEvent> Serve(MBoostSeasonalEvent::CMsg request, PlayerRecords player) override;
    Reply<MSumonSeasonalEvent> Serve(MSumonSeasonalEvent::CMsg request, PlayerRecords player) override;
    Reply<MEndSeasonalEvent> Serve(MEndSeasonalEvent::CMsg request, PlayerRecords player) override;
    Reply<MConfirmedSeasonalEventEnd> Serve(MConfirmedSeasonalEventEnd::CMsg request, PlayerRecords player) override;
};

}  // namespace game
