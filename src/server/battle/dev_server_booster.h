#pragma once
// Boosters are temporary effects. The player activates one that they own, or buys one, which is activated immediately.

#include "data/messages/cheats.h"
#include "data/messages/shop.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerBooster final : public ServerClass<DevServerBooster, MUserActivateBooster, MUserBoosterPurchase,
                                                  MUserDeactivateBooster, MUserDeactivateBoosterCheat> {
public:
    DESCRIBE(DevServerBooster)

private:
    Reply<MUserActivateBooster> Serve(MUserActivateBooster::CMsg request, PlayerRecords player) override;
    Reply<MUserBoosterPurchase> Serve(MUserBoosterPurchase::CMsg request, PlayerRecords player) override;
    Reply<MUserDeactivateBooster> Serve(MUserDeactivateBooster::CMsg request, PlayerRecords player) override;
    Reply<MUserDeactivateBoosterCheat> Serve(MUserDeactivateBoosterCheat::CMsg request, PlayerRecords player) override;
};

}  // namespace game
