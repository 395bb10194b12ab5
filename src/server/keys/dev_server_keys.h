#pragma once
// Recharges the player's keys over time, also while the game is closed.

#include "data/messages/records.h"
#include "data/messages/rewards.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerKeys final : public ServerClass<DevServerKeys, MKeyData, MKeyRecharge, MKeyRefill2xBooster> {
public:
    DESCRIBE(DevServerKeys)

private:
    Reply<MKeyData> Serve(MKeyData::CMsg request, PlayerRecords player) override;
    Reply<MKeyRecharge> Serve(MKeyRecharge::CMsg request, PlayerRecords player) override;
    Reply<MKeyRefill2xBooster> Serve(MKeyRefill2xBooster::CMsg request, PlayerRecords player) override;
};

}  // namespace game
