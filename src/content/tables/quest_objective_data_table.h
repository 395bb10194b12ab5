#pragma once
// What quests ask for, and what they give. Quests come in groups, for a day or for a week. The player gets one group
// for each day, and one for each week.

#include "content/catalogue/generic_conditional.h"
#include "content/tables/binary_data_table.h"
#include "content/types/quest_type.h"
#include "content/types/vocabulary.h"
#include "engine/base/random.h"
#include "loot/reward_container.h"

namespace game {

struct QuestObjective {
    int PID = 0;
    game::QuestType QuestType = game::QuestType::Completion;
    int CompletionAmount = 0;
    // The types Battle and DefeatBattle count only battles at this difficulty.
    game::BattleTier BattleTier = game::BattleTier::Normal;
    // Id of a text with a place for the amount; for the type Completion, id of the title of its group.
    std::string DescriptionLoc;
    MultiConditional Conditional;  // which players get this quest
    std::string MultipleItemChestLoc;
    RewardContainer Reward;

    DESCRIBE(QuestObjective, fields(PID, QuestType, CompletionAmount, BattleTier, DescriptionLoc, Conditional,
                                    MultipleItemChestLoc, Reward))
};

struct QuestObjectiveGroupMeta : BinaryTableGroup {  // its PIDs are those of the quests
    int PID = 0;
    QuestGroupType type = QuestGroupType::Daily;
    MultiConditional Conditional;  // which players can get this group

    DESCRIBE(QuestObjectiveGroupMeta, base(BinaryTableGroup), fields(PID, type, Conditional))
};

struct QuestObjectiveGroup : BinaryTableEntry {
    std::vector<QuestObjective> objectives;
    const QuestObjective* GetQuest(int pid) const;

    DESCRIBE(QuestObjectiveGroup, base(BinaryTableEntry), fields(objectives))
};

class QuestObjectiveDataTable final
    : public BinaryDataTableBase<QuestObjectiveDataTable, QuestObjectiveGroupMeta, QuestObjectiveGroup> {
public:
    const engine::OrderedMap<std::string, Group>& QuestGroupMetas() const { return Groups; }

    // Look-ups by the PID of a quest, in the loaded groups. They return null or Invalid if there is none.
    const QuestObjective* GetQuest(int pid) const;
    Entry GetQuestGroup(int pid) const;
    QuestGroupType GetQuestGroupType(int pid) const;
    bool QuestExists(int pid) const { return FindLoadedGroup(pid) != nullptr; }

    // Picks one of the groups that the player can get now, all equally likely. Returns null if there is none.
    // Generators in the same state pick the same group.
    Entry RollQuestGroup(QuestGroupType type, engine::Random* RNG = nullptr) const;

    DESCRIBE(QuestObjectiveDataTable)

protected:
    std::string ManifestFileName() const override { return "quests/quests.manifest.encrypted"; }
    engine::TaskHandle LoadStartGroup(const std::string& groupName) override { return LoadGroupAdditive(groupName); }

private:
    Group FindLoadedGroup(int pid) const;
};

}  // namespace game
