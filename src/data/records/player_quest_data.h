#pragma once
// A quest that the player is working on.

#include "content/tables/quest_objective_data_table.h"
#include "core/record/data_object.h"

namespace game {

class PlayerQuestData final : public ListDataObject<PlayerQuestData> {
public:
    Property<unsigned> PID{this, "PID"};  // PID of its objective
    Property<int> Progress{this, "Progress"};
    Property<double> Expiry{this, "Expiry"};  // server time
    Property<QuestGroupType> Type{this, "Type"};
    Property<bool, int> Completed{this, "Completed"};  // set by the server when the quest is complete

    bool Expired() const;
    double TimeRemaining() const;

    // Some quests are complete when all other quests of their group are, so `quests` must be all quests of the player.
    // The first overload takes them from the data layer. Until they are loaded, such a quest isn't complete.
    bool Complete() const;
    bool Complete(const RecordList<PlayerQuestData>& quests) const;

    std::string DBKey() const override;

    DESCRIBE(PlayerQuestData, required(PID, "_PID"), required(Progress, "_Progress"), required(Expiry, "_Expiry"),
             required(Type, "_Type"), required(Completed, "_Completed"))
};

}  // namespace game
