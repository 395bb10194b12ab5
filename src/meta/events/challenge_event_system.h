#pragma once
// Challenge events, in which a guest sets tasks: the current event, the player's progress, and where each task can be
// done.
//
// The progress is in the client's UserChallengeEventData, which the server keeps up to date.

#include "content/catalogue/events.h"
#include "content/types/states.h"
#include "data/messages/events.h"
#include "meta/events/guest_system.h"

namespace game {

class ChallengeEventUI;
class PlayerQuestData;

class ChallengeEventSystem final
    : public GuestSystem<ChallengeEventSystem, State::ChallengeEvent, ChallengeEventUI, MBeginChallengeEvent,
                         MClaimChallengeEventChallenge, MSumonChallengeEvent, MEndChallengeEvent> {
public:
    using Challenge = ContentChallengeEventData::Challenge;
    using Task = Challenge::Task;
    static constexpr const char* PlayerPref_SeenChallenges = "ChallengeEvent_SeenChallenges";

    const ContentChallengeEventData* ActiveChallengeEventData = nullptr;  // null while there is no guest
    static bool IsUnlocked();

    void CheckChallengeEventStatus(bool fromLoad);

    // ---- The player's progress ----
    static std::shared_ptr<const PlayerQuestData> QuestOf(const Task& task);  // null if the task has none
    static bool IsIgnored(const Task& task);                                  // the player doesn't get this task
    static bool IsClaimed(const Challenge& challenge);
    static bool IsOpen(const Task& task);  // the player still has to complete it
    static bool ChallengeReadyToClaim(const Challenge& challenge);
    bool HasPendingChallengeEventClaim() const;
    bool HasNewUnlockedChallenge() const;
    bool IsReadyToSummon() const;
    bool HasEventEnded() const;
    int LastChanceCost() const;            // gems for all challenges
    int LastChanceCostDiscounted() const;  // gems for the incomplete ones
    void UpdateSeenChallenges() const;

    void GotoQuest(const Task& task) const;  // opens the screen where the task can be done, unless the event is over

    DESCRIBE(ChallengeEventSystem, base(engine::Component))

private:
    engine::Routine Handle(MBeginChallengeEvent::SMsg reply) override;
    engine::Routine Handle(MClaimChallengeEventChallenge::SMsg reply) override;
    engine::Routine Handle(MSumonChallengeEvent::SMsg reply) override;
    engine::Routine Handle(MEndChallengeEvent::SMsg reply) override;

    engine::Ref<ChallengeEventUI>& ScreenUI() override { return challengeEventUI; }
    void CheckStatus(bool fromLoad) override { CheckChallengeEventStatus(fromLoad); }
    void ShowBadges() const override;
    void OnArrival() override { UpdateSeenChallenges(); }

    engine::Ref<ChallengeEventUI> challengeEventUI;
};

}  // namespace game
