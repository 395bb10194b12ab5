/*
 * Finds quests by PID and picks quest groups at random. Look-ups go in two steps:
 * FindLoadedGroup() finds the loaded group that lists the quest, then GetEntry() turns that
 * group's own PID into the entry with the objectives.
 */
#include "content/tables/quest_objective_data_table.h"

namespace game {

SYSTEM(QuestObjectiveDataTable)

const QuestObjective* QuestObjectiveGroup::GetQuest(int pid) const {
    const auto quest = std::ranges::find(objectives, pid, &QuestObjective::PID);
    // Points into the objectives vector, so it must not outlive the group.
    return quest == objectives.end() ? nullptr : &*quest;
}

QuestObjectiveDataTable::Group QuestObjectiveDataTable::FindLoadedGroup(int pid) const {
    const auto group = std::ranges::find_if(LoadedGroups, [&](const Group& loaded) { return loaded->Lists(pid); });
    return group == LoadedGroups.end() ? nullptr : *group;
}

const QuestObjective* QuestObjectiveDataTable::GetQuest(int pid) const {
    const Entry group = GetQuestGroup(pid);
    return group ? group->GetQuest(pid) : nullptr;
}

QuestObjectiveDataTable::Entry QuestObjectiveDataTable::GetQuestGroup(int pid) const {
    const Group group = FindLoadedGroup(pid);
    return group ? GetEntry(group->PID) : nullptr;
}

QuestGroupType QuestObjectiveDataTable::GetQuestGroupType(int pid) const {
    const Group group = FindLoadedGroup(pid);
    return group ? group->type : QuestGroupType::Invalid;
}

QuestObjectiveDataTable::Entry QuestObjectiveDataTable::RollQuestGroup(QuestGroupType type, engine::Random* RNG) const {
    std::vector<Group> candidates;
    for (const Group& group : LoadedGroups)
        if (group->type == type && group->Conditional.CheckCondition()) candidates.push_back(group);
    const double count = double(candidates.size());
    // One number is drawn from RNG even if there are no candidates, so the generator advances
    // either way.
    const double roll = RNG ? RNG->NextDouble() * count : double(engine::RandomFloat(0, float(count)));
    for (size_t i = 0; i < candidates.size(); ++i)
        if (roll <= double(i + 1)) return GetEntry(candidates[i]->PID);
    return nullptr;
}

}  // namespace game
