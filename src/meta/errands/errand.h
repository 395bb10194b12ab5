#pragma once
// One of the player's errands, of today or of this week: how far it is, what it pays, and where it is done. The last
// one of a list is its headline: it is done when all the others are.

#include <memory>

#include "content/catalogue/reward_data.h"
#include "content/types/state_type.h"
#include "content/types/vocabulary.h"

namespace game {

class PlayerQuestData;
struct QuestObjective;

DESCRIBED_ENUM(QuestPanelState, Invalid, InProgress, CompleteReward, Collected)

struct Errand {
    std::shared_ptr<PlayerQuestData> Record;
    const QuestObjective* Objective = nullptr;  // never null

    bool IsHeadline() const;
    QuestPanelState State() const;  // Invalid: it is too late for it
    int Target() const;
    int Progress() const;                     // at most the target
    std::vector<RewardData> Rewards() const;  // that wait, or that it will bring

    // Those of a list that still count: first what can be fetched, then what can be done, then what is behind him.
    static std::vector<Errand> OfList(QuestGroupType type);
};

// What an errand pays. Whoever asks, and whenever on its day, is told the same: the list promises what the server
// gives.
std::vector<RewardData> RollErrandRewards(const PlayerQuestData& record, const QuestObjective& objective);

// Where such an errand is done. None where there is nothing to open.
State::Type GetScreenOf(QuestType type);
// With the road and the element that it asks for, if it does.
void GoToErrand(QuestType type, BattleTier tier, ElementType element = ElementType::All);

}  // namespace game
