#pragma once
// An errand is a quest of the day or the week: its progress, its rewards, and where it is done. One quest of each list
// is the headline, which is completed when all the others are.

#include <memory>

#include "content/catalogue/reward_data.h"
#include "content/types/quest_type.h"
#include "content/types/state_type.h"
#include "content/types/vocabulary.h"

namespace game {

class PlayerQuestData;
struct QuestObjective;

DESCRIBED_ENUM(QuestPanelState, Invalid, InProgress, CompleteReward, Collected)

struct Quest {
    std::shared_ptr<PlayerQuestData> Record;
    const QuestObjective* Objective = nullptr;  // null only in a default-constructed Errand

    bool IsHeadline() const;
    QuestPanelState State() const;  // Invalid: completed, but expired
    int Target() const;
    int Progress() const;                     // at most the target
    std::vector<RewardData> Rewards() const;  // those left to collect; if none are left, all that the quest gives

    // Returns the quests of a list that haven't expired: those with rewards to collect first, finished ones last.
    static std::vector<Quest> OfList(QuestGroupType type);
};

// Rolls the rewards of a quest. The seed depends only on the quest and its expiry date, so the server gives what the
// list has promised.
std::vector<RewardData> RollQuestRewards(const PlayerQuestData& record, const QuestObjective& objective);

// Returns the screen where quests of this type are done. Empty if there is none, or if the player can't open it yet.
State::Type GetScreenOf(QuestType type);
// Opens the screen where the quest is done, if there is one. Quests of type Battle ask for a difficulty.
void OpenScreenOf(QuestType type, BattleTier tier);

}  // namespace game
