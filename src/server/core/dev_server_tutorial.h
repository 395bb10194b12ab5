#pragma once
// Stores which tutorials the player has completed.

#include "data/messages/player.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerTutorial final : public ServerClass<DevServerTutorial, MTutorialComplete> {
public:
    DESCRIBE(DevServerTutorial)

private:
    Reply<MTutorialComplete> Serve(MTutorialComplete::CMsg request, PlayerRecords player) override;
};

}  // namespace game
