#pragma once
// Creatures that take a job from the notice board: they leave for good, and the player is paid for each task of a
// notice and for the whole of it.

#include "data/messages/drafts.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerTeamBuilding final : public ServerClass<DevServerTeamBuilding, MSubmitTeam> {
public:
    DESCRIBE(DevServerTeamBuilding)

private:
    Reply<MSubmitTeam> Serve(MSubmitTeam::CMsg request, PlayerRecords player) override;
};

// The developers' short cut leads nowhere: it has no reply, and nobody leaves.
class DevServerTeamBuildingCheat final
    : public ListenerHandlerSingleton<DevServerTeamBuildingCheat,
                                      IMessageHandler<MSubmitTeamCheat, MsgSender::Client>> {
public:
    DESCRIBE(DevServerTeamBuildingCheat)

private:
    engine::Routine Handle(MSubmitTeamCheat::CMsg) override { co_return; }
};

}  // namespace game
