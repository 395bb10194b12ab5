#pragma once
// A draft that the player may take part in: a list of challenges. For each, the player gives away a team of creatures.

#include <limits>

#include "core/record/data_object.h"

namespace game {

class ContentTBDraftData;

class PlayerTBDraftData final : public ListDataObject<PlayerTBDraftData> {
public:
    Property<unsigned> PID{this, "PID"};
    Property<int> DailySeed{this, "DailySeed"};                            // 0 if it isn't a daily draft
    Property<std::vector<unsigned>> CompletedPIDS{this, "CompletedPIDS"};  // challenges, in the order of completion
    double Expiry = std::numeric_limits<double>::max();                    // server time
    bool HasExpiry = false;                                                // false: Content() says when the draft ends

    const ContentTBDraftData* Content() const;  // null if the catalogue no longer has it
    double TimeRemaining() const;               // seconds; below 0 once it has ended
    bool Available() const;
    bool IsAnswered() const;  // all of its challenges are complete

    std::string DBKey() const override { return std::to_string(PID); }
    // Rows hold the completed challenges as one text: "12|15|".
    engine::Json ToDBDictionary() const override;
    bool FromDBDictionary(const engine::Json& dictionary, std::string_view key) override;

    DESCRIBE(PlayerTBDraftData, required(PID, "_PID"), stored(DailySeed, "_DailySeed"),
             stored(CompletedPIDS, "_CompletedPIDS"), stored(Expiry, "_Expiry"), stored(HasExpiry, "_HasExpiry"))
};

}  // namespace game
