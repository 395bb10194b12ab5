#pragma once
// The player's progress in the current challenge event, and the events that are over for them.

#include "content/types/rollable_data.h"
#include "data/records/player_quest_data.h"

namespace game {

class UserChallengeEventData final : public BaseDataObject<UserChallengeEventData>, public IRollableConditionalData {
public:
    Property<unsigned> ActiveChallengeEvent{this, "ActiveChallengeEvent"};  // 0: none
    Property<std::vector<int>> CompletedChallengeEvents{this, "CompletedChallengeEvents"};
    // For the current event: claimed challenges, tasks that this player doesn't get, and tasks that they do get.
    Property<std::vector<int>> CompletedChallengeEventChallenges{this, "CompletedChallengeEventChallenges"};
    Property<std::vector<int>> IgnoredChallengeTasks{this, "IgnoredChallengeTasks"};
    Property<RecordList<PlayerQuestData>> ChallengeQuests{this, "ChallengeQuests"};

    DESCRIBE(UserChallengeEventData, stored(ActiveChallengeEvent, "_ActiveChallengeEvent"),
             stored(CompletedChallengeEvents, "_CompletedChallengeEvents"),
             stored(CompletedChallengeEventChallenges, "_CompletedChallengeEventChallenges"),
             stored(IgnoredChallengeTasks, "_IgnoredChallengeTasks"), stored(ChallengeQuests, "_ChallengeQuests"))
};

}  // namespace game
