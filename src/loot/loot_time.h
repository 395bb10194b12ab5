#pragma once
// The time for loot that depends on the day. A battle gives the loot of the time when it began, as its page has
// promised, even if it ends after midnight.
//
//   const LootTime then(begun);
//   UtilityMethods::GetRewardsFromBattleRollableTable(...);      // no co_await in between: others roll, too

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
