#pragma once
// How well the computer plays on the puzzle board: a row for each level of skill, with the level as its PID.

#include "content/tables/data_table.h"

namespace game {

struct OpponentCollectorConfigEntry : DataTableEntryBase {
    int SampledMoves = 0;  // the computer picks at random among this many of its best moves
    // How much the computer values a block: of its creature's element, of other elements, of the opponent's element.
    int ElementMatchWeight = 0, NeutralWeight = 0, OpponentWeight = 0;
    int DangerZoneWeight = 0;
    // HealingWeight is multiplied by a factor that depends on the creature's health: ...ChanceAtMin up to ThresholdMin,
    // ...ChanceAtMax at ThresholdMax, and 0 above that. The thresholds are shares of the full health.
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
    // Levels that the code refers to, with their names from board/opponents.json.
    static constexpr int Sharp = 4, HelpingHand = 6, Thirsty = 9;

    DESCRIBE(OpponentCollectorConfig)

    engine::TaskHandle LoadTableAsync() {  // loads it only once, even if two boards start at the same time
        if (!IsLoaded && !loading_) loading_ = SimpleDataTableBase::LoadTableAsync();
        return loading_;
    }

protected:
    std::string TableFilePath() const override { return "config/opponent_collector_config.json"; }

private:
    engine::TaskHandle loading_;
};

}  // namespace game
