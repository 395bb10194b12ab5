#pragma once
// Keys come back with time, also while nobody plays.

#include "data/messages/records.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerKeys final : public ServerClass<DevServerKeys, MKeyData> {
public:
    DESCRIBE(DevServerKeys)

private:
    Reply<MKeyData> Serve(MKeyData::CMsg request, PlayerRecords player) override;
};

}  // namespace game
