#pragma once
// The time for loot that depends on the day. A battle that ends after midnight gives the loot of the day on which it
// began, because the game has announced that loot.
//
//   const LootTime time_of_battle(begun);      // applies until the end of the block
//   UtilityMethods::GetRewardsFromBattleRollableTable(...);
//
// Don't co_await while a LootTime exists: rolls of other tasks would use its time, too.

#include <optional>
#include <utility>

#include "online/clock/timer_manager.h"

namespace game {

class LootTime {
public:
    explicit LootTime(double time) : previous_(std::exchange(override_, time)) {}
    ~LootTime() { override_ = previous_; }
    LootTime(const LootTime&) = delete;
    LootTime& operator=(const LootTime&) = delete;

    static double Now() { return override_.value_or(TimerManager::GetTime()); }

private:
    static inline std::optional<double> override_;
    std::optional<double> previous_;
};

}  // namespace game
