#pragma once
// A quest that the player works on.

#include "content/tables/quest_objective_data_table.h"
#include "core/record/data_object.h"

namespace game {

class PlayerQuestData final : public ListDataObject<PlayerQuestData> {
public:
    Property<unsigned> PID{this, "PID"};  // of its objective
    Property<int> Progress{this, "Progress"};
    Property<double> Expiry{this, "Expiry"};  // game time
    Property<QuestGroupType> Type{this, "Type"};
    Property<bool, int> Completed{this, "Completed"};  // and the reward was given

    bool Expired() const;
    double TimeRemaining() const;

    // Some quests are complete when enough others of their group are: `quests` are all that the player has. The first
    // form takes those of the data layer, and waits until they have come.
    bool Complete() const;
    bool Complete(const RecordList<PlayerQuestData>& quests) const;

    std::string DBKey() const override;

    DESCRIBE(PlayerQuestData, required(PID, "_PID"), required(Progress, "_Progress"), required(Expiry, "_Expiry"),
             required(Type, "_Type"), required(Completed, "_Completed"))
};

}  // namespace game
