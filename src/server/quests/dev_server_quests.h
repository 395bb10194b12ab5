#pragma once
// Errands of the day and of the week: whatever the player does brings on those that it counts for. What a finished one
// pays waits in his stash until he fetches it.

#include "content/types/vocabulary.h"
#include "data/rules/stats.h"
#include "online/clock/timer_manager.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerQuests final : public ServerClass<DevServerQuests> {
public:
    // When the errands of today and of this week end; game time.
    static double DailyExpiryTme() { return TimerManager::GetDateTimeUTCInDouble(1); }
    static double StartOfWeek() { return TimerManager::StartOfWeek(); }
    static double WeeklyExpiryTime() { return StartOfWeek() + 7 * 86400.0; }
    static double GetExpiryTime(QuestGroupType type);  // 0 for others
    static double GetRemoveTime();  // when what belongs to the guest's event goes with it; 0 without one

    static bool ProcessingBatched();  // deeds that were told at once are not in the errands yet

    // Counts what a deed was good for in the write that stores its result: who is killed then has both, or neither.
    // Once that is stored, all others who count hear of it, deed by deed or at once.
    enum class Telling { One, All };
    static engine::Async<void> Count(PlayerRecords player, std::vector<Stats::StatArgs> deeds,
                                     Telling telling = Telling::One);

    DESCRIBE(DevServerQuests)

private:
    void OnAwake() override;
    void OnStatLogged(const Stats::StatArgs& args);
    void OnStatsLogged(const Stats::StatArgsBatched& args);

    // One after the other: the player's records see to that.
    static engine::Async<void> StatsLogged(std::string userID, std::vector<Stats::StatArgs> stats, bool batched);
    static engine::Async<void> BringOn(PlayerRecords player, std::vector<Stats::StatArgs> stats);
    static inline int batches_ = 0;
};

}  // namespace game
