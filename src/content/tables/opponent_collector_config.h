#pragma once
// How well the computer plays on the puzzle board: what it looks for, at each of its levels. The PID is the level.

#include "content/tables/data_table.h"

namespace game {

struct OpponentCollectorConfigEntry : DataTableEntryBase {
    int SampledMoves = 0;  // it takes one of so many of its best moves
    // What a block is worth to it: of its creature's element, of others, of the opponent's element.
    int ElementMatchWeight = 0, NeutralWeight = 0, OpponentWeight = 0;
    int DangerZoneWeight = 0;
    // Healing counts less the healthier the creature is: from the second chance at the lower threshold to the first one
    // at the upper, and not at all above it.
    int HealingWeight = 0;
    float EnemyHealingThresholdMax = 0.5f, EnemyHealingThresholdMin = 0;
    float EnemyHealingChanceAtMax = 0.5f, EnemyHealingChanceAtMin = 0.8f;

    DESCRIBE(OpponentCollectorConfigEntry, base(DataTableEntryBase),
             fields(ElementMatchWeight, NeutralWeight, OpponentWeight, HealingWeight, DangerZoneWeight, SampledMoves,
                    EnemyHealingThresholdMax, EnemyHealingThresholdMin, EnemyHealingChanceAtMax,
                    EnemyHealingChanceAtMin))
};

class OpponentCollectorConfig final
    : public SimpleDataTableBase<OpponentCollectorConfig, OpponentCollectorConfigEntry> {
public:
    // The levels that code knows, by the names that they have in board/opponents.json.
    static constexpr int Sharp = 4, HelpingHand = 6, Greedy = 7, Spiteful = 8, Thirsty = 9;

    DESCRIBE(OpponentCollectorConfig)

    engine::TaskHandle LoadTableAsync() {  // once, also when a second board begins meanwhile
        if (!IsLoaded && !loading_) loading_ = SimpleDataTableBase::LoadTableAsync();
        return loading_;
    }

protected:
    std::string TableFilePath() const override { return "config/opponent_collector_config.json"; }

private:
    engine::TaskHandle loading_;
};

}  // namespace game
