#pragma once
// How far the player is in the challenge event that runs, and which ones he has seen end.

#include "content/types/rollable_data.h"
#include "data/records/player_quest_data.h"

namespace game {

class UserChallengeEventData final : public BaseDataObject<UserChallengeEventData>, public IRollableConditionalData {
public:
    Property<unsigned> ActiveChallengeEvent{this, "ActiveChallengeEvent"};  // 0: none
    Property<std::vector<int>> CompletedChallengeEvents{this, "CompletedChallengeEvents"};
    // Of the running event: challenges whose reward was claimed, tasks that this player doesn't get, and those he does.
    Property<std::vector<int>> CompletedChallengeEventChallenges{this, "CompletedChallengeEventChallenges"};
    Property<std::vector<int>> IgnoredChallengeTasks{this, "IgnoredChallengeTasks"};
    Property<RecordList<PlayerQuestData>> ChallengeQuests{this, "ChallengeQuests"};

    DESCRIBE(UserChallengeEventData, stored(ActiveChallengeEvent, "_ActiveChallengeEvent"),
             stored(CompletedChallengeEvents, "_CompletedChallengeEvents"),
             stored(CompletedChallengeEventChallenges, "_CompletedChallengeEventChallenges"),
             stored(IgnoredChallengeTasks, "_IgnoredChallengeTasks"), stored(ChallengeQuests, "_ChallengeQuests"))
};

}  // namespace game
