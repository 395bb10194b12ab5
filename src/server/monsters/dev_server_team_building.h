#pragma once
// Drafts on the notice board. Creatures that the player submits for a challenge leave for good. The player gets a
// reward for each challenge of a draft, and one for the whole draft.

#include "data/messages/drafts.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerTeamBuilding final : public ServerClass<DevServerTeamBuilding, MSubmitTeam> {
public:
    DESCRIBE(DevServerTeamBuilding)

private:
    Reply<MSubmitTeam> Serve(MSubmitTeam::CMsg request, PlayerRecords player) override;
};

// Accepts the developers' message for submitting a team, but does nothing: there is no reply, and no creature leaves.
class DevServerTeamBuildingCheat final
    : public ListenerHandlerSingleton<DevServerTeamBuildingCheat,
                                      IMessageHandler<MSubmitTeamCheat, MsgSender::Client>> {
public:
    DESCRIBE(DevServerTeamBuildingCheat)

private:
    engine::Routine Handle(MSubmitTeamCheat::CMsg) override { co_return; }
};

}  // namespace game
