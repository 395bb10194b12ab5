#pragma once
// The hatcheries. The client has already rolled the creatures, and shows them. The server rolls again with the same
// seed, takes the price and gives the creatures to the player.

#include "data/messages/rewards.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerGacha final
    : public ServerClass<DevServerGacha, MGacha, MConfirmGacha, MResetGachaTime, MEnsureGachaTicketAvailable> {
public:
    DESCRIBE(DevServerGacha)

private:
    Reply<MGacha> Serve(MGacha::CMsg request, PlayerRecords player) override;
    Reply<MConfirmGacha> Serve(MConfirmGacha::CMsg request, PlayerRecords player) override;
    Reply<MResetGachaTime> Serve(MResetGachaTime::CMsg request, PlayerRecords player) override;
    Reply<MEnsureGachaTicketAvailable> Serve(MEnsureGachaTicketAvailable::CMsg request, PlayerRecords player) override;
};

}  // namespace game
