/*
 * Turns logged statistics into progress of achievements, and completed achievements into rewards.
 * OnAwake subscribes to single and batched statistics; both end in OnStatLogged, which drops those
 * that no achievement counts before it starts StatLogged. That routine works on records of its own
 * and pushes them itself, while Serve uses the records it is handed and pays each achievement
 * once, guarded by RewardsCollected.
 */
#include "server/quests/dev_server_achievements.h"

#include "content/catalogue/achievements.h"
#include "content/catalogue/content_layer.h"
#include "data/messages/records.h"
#include "data/records/player_achievement_data.h"
#include "engine/base/log.h"
#include "engine/data/formats.h"
#include "server/core/dev_server_rewards.h"

namespace game {

SERVER_CLASS(DevServerAchievements)

namespace {

std::shared_ptr<PlayerAchievementData> FindProgress(const SerialisableDataList<PlayerAchievementData>& achievements,
                                                    unsigned pid) {
    const auto& list = achievements.DataList;
    const auto found = std::ranges::find_if(list, [&](const auto& own) { return own->PID == pid; });
    return found == list.end() ? nullptr : *found;
}

}  // namespace

void DevServerAchievements::OnAwake() {
    Stats::Instance()->StatLoggedEvent.Add(this, &DevServerAchievements::OnStatLogged);
    Stats::Instance()->StatLoggedBatchedEvent.Add(this, [this](const Stats::StatArgsBatched& args) {
        for (const Stats::StatArgs& stat : args.Stats) OnStatLogged(stat);
    });
}

void DevServerAchievements::OnStatLogged(const Stats::StatArgs& args) {
    const auto counts = [&](const ContentAchievementData& goal) {
        return goal._StatType == args.Type && args.Has(goal._Parameters);
    };
    const auto& goals = ContentLayer::GetTableContents<ContentAchievementData>();
    // Looks at the content alone, so that records are loaded only for a statistic that can matter.
    const bool any = std::ranges::any_of(goals, [&](const auto& entry) { return counts(*entry.second); });
    if (args.Value != 0 && any) StatLogged(args);
}

// OnStatLogged doesn't await this routine, so it takes the statistic by value, as the event's
// arguments could be gone after the first co_await, and it catches errors itself. On an error,
// Rollback drops the changes instead of pushing half of them.
engine::Async<void> DevServerAchievements::StatLogged(Stats::StatArgs stat) {
    const PlayerRecords player(stat.UserID);
    try {
        const auto achievements = co_await player.LoadData<PlayerAchievementData>();
        SerialisableDataList<PlayerAchievementData> changed;
        for (const auto& [pid, goal] : ContentLayer::GetTableContents<ContentAchievementData>()) {
            if (goal->_StatType != stat.Type || !stat.Has(goal->_Parameters)) continue;
            auto own = FindProgress(*achievements, pid);
            // Records are made on demand: the first statistic that counts for an achievement
            // creates one.
            if (!own) {
                own = NewRecord<PlayerAchievementData>();
                own->PID = pid;
                achievements->Add(own);
            }
            const int progress = Stats::Advance(stat.Type, own->Progress, stat.Value);
            // Skips claimed achievements and those that Advance left unchanged, so the client
            // hears only of real changes.
            if (own->RewardsCollected || progress == own->Progress) continue;
            own->Progress = progress;
            changed.DataList.push_back(own);
        }
        if (!changed.DataList.empty()) player.Send(MAchievementStatus::SMsg{.Data = engine::ToJson(changed)});
        co_await player.PushData();
    } catch (const std::exception& error) {
        player.Rollback();
        engine::LogError("Progress in achievements wasn't counted: " + std::string(error.what()));
    }
}

Reply<MAchievementClaimRewards> DevServerAchievements::Serve(MAchievementClaimRewards::CMsg request,
                                                             PlayerRecords player) {
    const auto achievements = co_await player.LoadData<PlayerAchievementData>();
    MAchievementClaimRewards::SMsg reply;
    for (const unsigned pid : request.AchievementPIDs) {
        const auto own = FindProgress(*achievements, pid);
        const auto* goal = ContentLayer::GetDataObject<ContentAchievementData>(pid);
        // Unfit claims are passed over without refusing the rest. Progress equal to the threshold
        // is enough. Since RewardsCollected is set right after, a PID that is repeated in the
        // request is paid once.
        if (!own || !goal || own->RewardsCollected || own->Progress < goal->Threshold) continue;
        own->RewardsCollected = true;
        reply.AchievementPIDs.push_back(pid);
        std::ranges::move(goal->_Rewards(), std::back_inserter(reply.Rewards));
    }
    reply.Rewards = co_await DevServerRewards::ApplyRewards(player, std::move(reply.Rewards));
    co_return reply;
}

}  // namespace game
