#pragma once
// What the generators of the town have made goes to the player, and they begin anew.

#include "data/messages/rewards.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerGenerators final : public ServerClass<DevServerGenerators, MGeneratorCollect> {
public:
    DESCRIBE(DevServerGenerators)

private:
    Reply<MGeneratorCollect> Serve(MGeneratorCollect::CMsg request, PlayerRecords player) override;
};

}  // namespace game
