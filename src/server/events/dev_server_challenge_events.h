#pragma once
// Challenge events, in which a creature comes as a guest. Each challenge has several tasks and a reward. A player who
// completes all challenges of the event gets the creature.

#include "content/catalogue/events.h"
#include "data/messages/events.h"
#include "data/rules/stats.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerChallengeEvents final
    : public ServerClass<DevServerChallengeEvents, MBeginChallengeEvent, MChallengeEventVerify,
                         MClaimChallengeEventChallenge, MSumonChallengeEvent, MEndChallengeEvent> {
public:
    using Challenge = ContentChallengeEventData::Challenge;

    // Returns the task with this PID, or null if it belongs to no challenge that is available now.
    static const Challenge::Task* GetChallengeTask(const ContentChallengeEventData& challengeEvent, int pid);

    DESCRIBE(DevServerChallengeEvents)

private:
    void OnAwake() override;
    static engine::Async<void> StatsLogged(std::string userID, std::vector<Stats::StatArgs> stats);

    Reply<MBeginChallengeEvent> Serve(MBeginChallengeEvent::CMsg request, PlayerRecords player) override;
    Reply<MChallengeEventVerify> Serve(MChallengeEventVerify::CMsg request, PlayerRecords player) override;
    Reply<MClaimChallengeEventChallenge> Serve(MClaimChallengeEventChallenge::CMsg request,
                                               PlayerRecords player) override;
    Reply<MSumonChallengeEvent> Serve(MSumonChallengeEvent::CMsg request, PlayerRecords player) override;
    Reply<MEndChallengeEvent> Serve(MEndChallengeEvent::CMsg request, PlayerRecords player) override;
};

}  // namespace game
