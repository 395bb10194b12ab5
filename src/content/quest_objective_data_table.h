#pragma once
// What quests ask for. They come in groups: those of a day, of a week, of an event.

#include <algorithm>

#include "core/base/singleton.h"
#include "engine/data/describe.h"

namespace game {

enum class QuestGroupType { Daily, Weekly, ChallengeEvent, Invalid };
DESCRIBE_ENUM(QuestGroupType, Daily, Weekly, ChallengeEvent, Invalid)

// Completion: fulfil the other quests of the group. The other types count something else.
DESCRIBED_ENUM(QuestType, Completion, DailySpin, DailyHatch, Battle, IncubateEgg, CraftRunes, EquipRunes,
               LevelUpMonsters, CompleteDraftChallenge, ArenaBattle, WatchAds, BuyDailyItem, UpgradeMonsters,
               UseBattleItems, PremiumHatch, HatcheryHatch, SpecialAttacks, FactionDonate, DefeatMonsters,
               DestroyBlocks, DefeatBattle)

struct QuestObjective {
    int PID = 0;
    game::QuestType QuestType = QuestType::Completion;
    int CompletionAmount = 0;
};

struct QuestObjectiveGroup {
    QuestGroupType type = QuestGroupType::Invalid;
    std::vector<QuestObjective> objectives;
};

class QuestObjectiveDataTable final : public MonoSingleton<QuestObjectiveDataTable> {
public:
    bool IsInitialised = false;
    std::vector<QuestObjectiveGroup> LoadedGroups;

    // Of the group that has the quest; null or Invalid when none does.
    const QuestObjective* GetQuest(int pid) const {
        for (const QuestObjectiveGroup& group : LoadedGroups)
            for (const QuestObjective& quest : group.objectives)
                if (quest.PID == pid) return &quest;
        return nullptr;
    }
    QuestGroupType GetQuestGroupType(int pid) const {
        for (const QuestObjectiveGroup& group : LoadedGroups)
            if (std::ranges::find(group.objectives, pid, &QuestObjective::PID) != group.objectives.end())
                return group.type;
        return QuestGroupType::Invalid;
    }

    DESCRIBE(QuestObjectiveDataTable)
};

}  // namespace game
