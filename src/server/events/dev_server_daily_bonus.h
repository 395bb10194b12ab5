#pragma once
// The server's side of the daily wheel: draws the prize and gives it to the player.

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
