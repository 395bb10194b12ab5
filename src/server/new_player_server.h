#pragma once
// Stands in for the server's handlers of records until they are built: whoever logs in is a new player, and nothing is
// kept.

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/records.h"

namespace game {

// What a new player has: an empty record, or an empty list.
template <class M>
M::SMsg FirstReply() {
    typename M::SMsg reply;
    if constexpr (requires { reply.Data; }) reply.Data = "{}";
    if constexpr (requires { reply.IsLastMessage; }) reply.IsLastMessage = true;
    return reply;
}
template <>
MUserData::SMsg FirstReply<MUserData>();
template <>
MKeyData::SMsg FirstReply<MKeyData>();

template <class M>
class FirstAnswer : public IMessageHandler<M, MsgSender::Client> {
    engine::Routine Handle(M::CMsg) override {
        co_await engine::NextFrame();
        Dispatcher::Send(FirstReply<M>());
    }
};

class NewPlayerServer final
    : public ListenerHandlerSingleton<
          NewPlayerServer, FirstAnswer<MUserData>, FirstAnswer<MUserCohorts>, FirstAnswer<MUserCurrency>,
          FirstAnswer<MUserBoosterData>, FirstAnswer<MUserChallengeEventData>, FirstAnswer<MUserDailySubscriptionData>,
          FirstAnswer<MGlobalSeasonLeaderboardData>, FirstAnswer<MUserSeasonLeaderboardRankData>,
          FirstAnswer<MUserPvPData>, FirstAnswer<MKeyData>, FirstAnswer<MGetFactionData>,
          FirstAnswer<MUserMonsterCollection>, FirstAnswer<MUserAchievements>, FirstAnswer<MUserPendingRewards>,
          FirstAnswer<MUserMessages>, FirstAnswer<MDevPendingRewards>, FirstAnswer<MDevUserMessages>,
          FirstAnswer<MUserQuests>, FirstAnswer<MUserDrafts>, FirstAnswer<MUserIncubators>,
          FirstAnswer<MUserGenerators>, FirstAnswer<MUserPAUConversion>> {
public:
    DESCRIBE(NewPlayerServer)
};

}  // namespace game
