#pragma once
// Opens the screen with quests and achievements, and collects their rewards. While a request is pending, ServerWait
// keeps the player from sending it twice.

#include "content/catalogue/achievements.h"
#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/rewards.h"
#include "engine/scene/reference.h"
#include "meta/quests/quest.h"
#include "navigation/state_handlers.h"

namespace game {

class AchievementsMenu;

class QuestAchievementSystem final
    : public ListenerHandlerSingleton<
          QuestAchievementSystem, IMessageHandler<MAchievementClaimRewards, MsgSender::Server>,
          IMessageHandler<MClaimAllPendingRewards, MsgSender::Server>, IStateHandler<State::Quest>,
          IStateDataHandler<State::Quest>, IMajorStateTransitionHandler<State::Map>>,
      public IMessageHandler<MClaimPendingReward, MsgSender::Server> {
public:
    engine::Ref<AchievementsMenu> ContentComponent;                 // null unless the screen is loaded
    std::vector<const ContentAchievementData*> ActiveAchievements;  // as listed: those with a reward to collect first
    void RefreshAchievementsList();

    void FetchQuest(const Quest& quest);
    void FetchAllQuests(QuestGroupType type, const std::vector<Quest>& quests);
    void FetchAchievements(std::vector<unsigned> achievements);

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::Quest, State::Type previousState) override;
    void OnExitState(State::Quest, State::Type nextState) override;
    engine::Routine PostLoadMajorStateData() override;
    engine::Routine PostUnloadMajorStateData() override { co_return; }

    DESCRIBE(QuestAchievementSystem, base(engine::Component))

private:
    void OnSingletonDestroy() override;
    engine::Routine Handle(MAchievementClaimRewards::SMsg reply) override;
    engine::Routine Handle(MClaimPendingReward::SMsg reply) override;
    engine::Routine Handle(MClaimAllPendingRewards::SMsg reply) override;
    void Take(const std::vector<std::string>& fetched, const std::vector<RewardData>& rewards,
              std::vector<unsigned> quests);
};

}  // namespace game
