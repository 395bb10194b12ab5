#pragma once
// The server's side of daily and weekly quests.

#include "core/clock/timer_manager.h"

namespace game {

class DevServerQuests {
public:
    // When the quests of today and of this week end; game time.
    static double DailyExpiryTme() { return TimerManager::GetDateTimeUTCInDouble(1); }
    static double WeeklyExpiryTime() { return TimerManager::StartOfWeek() + 7 * 86400.0; }

    static inline bool ProcessingBatched = false;  // what a battle has counted for is not in the quests yet
};

}  // namespace game
