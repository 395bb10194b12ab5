#pragma once
// Turns the wheel of the day.

#include "data/messages/shop.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerDailyBonus final : public ServerClass<DevServerDailyBonus, MDailyBonus> {
public:
    DESCRIBE(DevServerDailyBonus)

private:
    Reply<MDailyBonus> Serve(MDailyBonus::CMsg request, PlayerRecords player) override;
};

}  // namespace game
