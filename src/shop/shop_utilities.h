#pragma once
// The daily shop changes its offers several times a day.

#include <cmath>

#include "content/config/global_config.h"
#include "content/global.h"
#include "core/clock/timer_manager.h"

namespace game::ShopUtilities {

// When the present offers came: midnight in UTC, or so many full periods later.
inline double GetTimeBlock() {
    const double now = TimerManager::GetTime(), period = Global::GConfig->DailyBonusRefreshTime;
    const double midnight = std::floor(now / 86400) * 86400;
    if (period <= 0 || now == midnight) return midnight;
    return midnight + (std::ceil((now - midnight) / period) - 1) * period;  // the last instant belongs to the period
}

}  // namespace game::ShopUtilities
