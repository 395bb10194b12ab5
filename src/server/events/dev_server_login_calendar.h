#pragma once
// The server's side of login calendars, which give the player a reward for each day.

#include "data/messages/events.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerLoginCalendar final
    : public ServerClass<DevServerLoginCalendar, MActivateCalendar, MClaimCalendarDay, MResetCalendar> {
public:
    DESCRIBE(DevServerLoginCalendar)

private:
    Reply<MActivateCalendar> Serve(MActivateCalendar::CMsg request, PlayerRecords player) override;
    Reply<MClaimCalendarDay> Serve(MClaimCalendarDay::CMsg request, PlayerRecords player) override;
    Reply<MResetCalendar> Serve(MResetCalendar::CMsg request, PlayerRecords player) override;
};

}  // namespace game
