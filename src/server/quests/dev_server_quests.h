#pragma once
// The daily and weekly quests, also called errands. This counts what the player does towards them. The rewards of a
// completed quest wait until the player claims them: see dev_server_pending_rewards.h.

#include "content/types/vocabulary.h"
#include "data/rules/stats.h"
#include "online/clock/timer_manager.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerQuests final : public ServerClass<DevServerQuests> {
public:
    // When today's and this week's quests expire, and when this week began. In server time.
    static double DailyExpiryTme() { return TimerManager::GetDateTimeUTCInDouble(1); }
    static double StartOfWeek() { return TimerManager::StartOfWeek(); }
    static double WeeklyExpiryTime() { return StartOfWeek() + 7 * 86400.0; }
    static double GetExpiryTime(QuestGroupType type);  // 0 unless the type is Daily or Weekly
    static double GetRemoveTime();                     // when unclaimed seasonal currencies are removed; 0: no event

    static bool ProcessingBatched();  // whether a batch of stats is still being counted

    // Counts deeds towards quests in the caller's transaction: a game that is killed has stored both a deed and its
    // progress, or neither. After that, Stats reports the deeds to achievements and others, one by one or as a batch.
    enum class ReportMode { One, All };
    static engine::Async<void> Count(PlayerRecords player, std::vector<Stats::StatArgs> deeds,
                                     ReportMode mode = ReportMode::One);

    DESCRIBE(DevServerQuests)

private:
    void OnAwake() override;
    void OnStatLogged(const Stats::StatArgs& args);
    void OnStatsLogged(const Stats::StatArgsBatched& args);

    // These calls run one after the other, because each of them waits for the player's records.
    static engine::Async<void> StatsLogged(std::string userID, std::vector<Stats::StatArgs> stats, bool batched);
    static engine::Async<void> AddProgress(PlayerRecords player, std::vector<Stats::StatArgs> stats);
    static inline int batches_ = 0;
};

}  // namespace game
