#pragma once
// A draft that the player may take part in: a list of challenges, each for a team that is given away.

#include <limits>

#include "core/record/data_object.h"

namespace game {

class ContentTBDraftData;

class PlayerTBDraftData final : public ListDataObject<PlayerTBDraftData> {
public:
    Property<unsigned> PID{this, "PID"};
    Property<int> DailySeed{this, "DailySeed"};                            // 0 when it isn't one of the day
    Property<std::vector<unsigned>> CompletedPIDS{this, "CompletedPIDS"};  // challenges, in the order of completion
    double Expiry = std::numeric_limits<double>::max();                    // game time
    bool HasExpiry = false;                                                // else its content says how long it lasts

    const ContentTBDraftData* Content() const;  // null when there is no such notice any more
    double TimeRemaining() const;               // in seconds; below 0 when its time is over
    bool Available() const;
    bool IsAnswered() const;  // all its challenges are done: it waits for nobody any more

    std::string DBKey() const override { return std::to_string(PID); }
    // Rows have the challenges as one text: "12|15|".
    engine::Json ToDBDictionary() const override;
    bool FromDBDictionary(const engine::Json& dictionary, std::string_view key) override;

    DESCRIBE(PlayerTBDraftData, required(PID, "_PID"), stored(DailySeed, "_DailySeed"),
             stored(CompletedPIDS, "_CompletedPIDS"), stored(Expiry, "_Expiry"), stored(HasExpiry, "_HasExpiry"))
};

}  // namespace game
