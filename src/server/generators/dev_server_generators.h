#pragma once
// Gives the player what a generator in the town has produced, and restarts the generator.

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
