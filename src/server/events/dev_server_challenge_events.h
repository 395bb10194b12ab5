#pragma once
// Tasks for a guest: one challenge after the other, each with its reward, and whoever has done all of them gets the
// creature. Whatever the player does brings on the tasks that it counts for.

#include "content/catalogue/events.h"
#include "data/messages/events.h"
#include "data/rules/stats.h"
#include "server/core/request_handler.h"

namespace game {

class UserChallengeEventData;

class DevServerChallengeEvents final
    : public ServerClass<DevServerChallengeEvents, MBeginChallengeEvent, MChallengeEventVerify,
                         MClaimChallengeEventChallenge, MSumonChallengeEvent, MEndChallengeEvent> {
public:
    using Challenge = ContentChallengeEventData::Challenge;

    // Among the challenges that are open; null when there is none.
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
