#pragma once
// Some loot depends on the day. What a battle gives is that of the moment in which it began, as its card has promised.
//
//   const LootTime then(begun);
//   UtilityMethods::GetRewardsFromBattleRollableTable(...);      // in the same frame

#include <optional>
#include <utility>

#include "online/clock/timer_manager.h"

namespace game {

class LootTime {
public:
    explicit LootTime(double time) : before_(std::exchange(then_, time)) {}
    ~LootTime() { then_ = before_; }
    LootTime(const LootTime&) = delete;
    LootTime& operator=(const LootTime&) = delete;

    static double Now() { return then_.value_or(TimerManager::GetTime()); }

private:
    static inline std::optional<double> then_;
    std::optional<double> before_;
};

}  // namespace game
