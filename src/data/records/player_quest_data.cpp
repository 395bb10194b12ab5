/*
 * Judges the player's quests by the server clock and by the objectives in the quest table. Most
 * types need only their own progress. A quest of the type Completion gets its target by counting
 * the other quests in the list passed in.
 */
#include "data/records/player_quest_data.h"

#include "data/layer/data_layer.h"
#include "engine/base/text.h"
#include "online/clock/timer_manager.h"

namespace game {

bool PlayerQuestData::Expired() const {
    return TimerManager::GetTime() > Expiry;
}
double PlayerQuestData::TimeRemaining() const {
    return Expiry - TimerManager::GetTime();
}

std::string PlayerQuestData::DBKey() const {
    return engine::ToText(*PID);
}

bool PlayerQuestData::Complete() const {
    // Even with this empty list, quests of other types are still judged by their progress.
    if (DataLayer::IsNull() || !DataLayer::Instance()->DataLoadFinished<PlayerQuestData>()) return Complete({});
    return Complete(DataLayer::Instance()->PlayerQuests.List());
}

bool PlayerQuestData::Complete(const RecordList<PlayerQuestData>& quests) const {
    if (Completed) return true;
    if (QuestObjectiveDataTable::IsNull()) return false;
    const QuestObjectiveDataTable& table = *QuestObjectiveDataTable::Instance();
    const QuestObjective* objective = table.GetQuest(int(*PID));
    if (!objective) return false;
    if (objective->QuestType != QuestType::Completion) return Progress >= objective->CompletionAmount;

    // Counts the quests of the same group that aren't Completion quests themselves. With three
    // such daily quests, the target is 3.
    int target = 0;
    bool listed = false;  // whether `quests` contains this quest; if not, they aren't loaded yet
    for (const auto& quest : quests) {
        const int pid = int(*quest->PID);
        const QuestObjective* other = table.GetQuest(pid);
        listed = listed || quest->PID == PID;
        target += other && other->QuestType != QuestType::Completion &&
                  table.GetQuestGroupType(pid) == table.GetQuestGroupType(int(*PID));
    }
    // An empty list leaves the target at 0, which a Progress of 0 would reach. `listed` prevents
    // that.
    return listed && Progress >= target;
}

}  // namespace game
