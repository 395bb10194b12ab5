#pragma once
// Guests who come for tasks: which one is here, how far the player is with them, and where each task can be done.
//
// All progress is that of the client's UserChallengeEventData, which the server keeps up to date.

#include "content/catalogue/events.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "core/state/state_handlers.h"
#include "data/messages/events.h"

namespace game {

class ChallengeEventUI;
class PlayerQuestData;

class ChallengeEventSystem final
    : public ListenerHandlerSingleton<
          ChallengeEventSystem, IMessageHandler<MBeginChallengeEvent, MsgSender::Server>,
          IMessageHandler<MClaimChallengeEventChallenge, MsgSender::Server>,
          IMessageHandler<MSumonChallengeEvent, MsgSender::Server>,
          IMessageHandler<MEndChallengeEvent, MsgSender::Server>, IStateHandler<State::Map>, IStateHandler<State::Hub>,
          IStateHandler<State::ChallengeEvent>, IStateDataHandler<State::ChallengeEvent>,
          IMajorStateTransitionHandler<State::Map>, IMajorStateTransitionHandler<State::Hub>> {
public:
    using Challenge = ContentChallengeEventData::Challenge;
    using Task = Challenge::Task;
    static constexpr const char* PlayerPref_SeenChallenges = "ChallengeEvent_SeenChallenges";

    bool IsInitialised = false;                                           // it has looked who is here
    const ContentChallengeEventData* ActiveChallengeEventData = nullptr;  // null between two guests
    static bool IsUnlocked();

    engine::Routine Setup() { co_return; }  // it is there from now on
    engine::Routine LoadData();
    void CheckChallengeEventStatus(bool fromLoad);

    // ---- How far he is ----
    static std::shared_ptr<const PlayerQuestData> QuestOf(const Task& task);  // null for none
    static bool IsIgnored(const Task& task);
    static bool IsClaimed(const Challenge& challenge);
    static bool IsOpen(const Task& task);  // something is still to be done
    static bool ChallengeReadyToClaim(const Challenge& challenge);
    bool HasPendingChallengeEventClaim() const;
    bool HasNewUnlockedChallenge() const;
    bool IsReadyToSummon() const;
    bool HasEventEnded() const;
    int LastChanceCost() const;            // of all steps, in gems
    int LastChanceCostDiscounted() const;  // of those that are missing
    void UpdateSeenChallenges() const;

    void GotoQuest(const Task& task) const;  // to the screen where it can be done

    int StateListenerPriority(State::Map) const override { return 1; }
    int StateListenerPriority(State::Hub) const override { return 1; }
    int StateListenerPriority(State::ChallengeEvent) const override { return 1; }
    void OnEnterState(State::Map, State::Type previousState) override { Look(); }
    void OnEnterState(State::Hub, State::Type previousState) override { Look(); }
    void OnEnterState(State::ChallengeEvent, State::Type previousState) override;
    void OnExitState(State::ChallengeEvent, State::Type nextState) override;
    using IStateHandler<State::Map>::OnExitState;
    using IStateHandler<State::Hub>::OnExitState;
    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    engine::Routine PostLoadMajorStateData() override;
    engine::Routine PostUnloadMajorStateData() override { co_return; }

    DESCRIBE(ChallengeEventSystem, base(engine::Component))

private:
    engine::Routine Handle(MBeginChallengeEvent::SMsg reply) override;
    engine::Routine Handle(MClaimChallengeEventChallenge::SMsg reply) override;
    engine::Routine Handle(MSumonChallengeEvent::SMsg reply) override;
    engine::Routine Handle(MEndChallengeEvent::SMsg reply) override;
    void Look();
    void ShowBadges() const;

    engine::Ref<ChallengeEventUI> challengeEventUI;  // while its screen is loaded
};

}  // namespace game
