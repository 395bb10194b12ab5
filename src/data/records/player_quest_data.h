#pragma once
// One of the player's current quests, complete or not.

#include "content/tables/quest_objective_data_table.h"
#include "core/record/data_object.h"

namespace game {

class PlayerQuestData final : public ListDataObject<PlayerQuestData> {
public:
    Property<unsigned> PID{this, "PID"};  // PID of its QuestObjective; for a challenge event, of the event's task
    Property<int> Progress{this, "Progress"};
    Property<double> Expiry{this, "Expiry"};  // server time
    Property<QuestGroupType> Type{this, "Type"};
    Property<bool, int> Completed{this, "Completed"};  // set by the server when the quest is complete

    bool Expired() const;
    double TimeRemaining() const;

    // A quest of the type QuestType::Completion is complete when all others of its group type are, such as all daily
    // ones. So `quests` must be all quests of the player. The first overload takes them from the data layer. Until they
    // are loaded, such a quest counts as incomplete, unless `Completed` is set.
    bool Complete() const;
    bool Complete(const RecordList<PlayerQuestData>& quests) const;

    std::string DBKey() const override;

    DESCRIBE(PlayerQuestData, required(PID, "_PID"), required(Progress, "_Progress"), required(Expiry, "_Expiry"),
             required(Type, "_Type"), required(Completed, "_Completed"))
};

}  // namespace game
