/*
 * Moves quests forward when statistics are logged, and stashes the rewards of those that are
 * completed. Statistics arrive either through the events, which lead to StatsLogged with records
 * of its own, or through Count, which adds progress to the records that its caller already holds.
 * Both meet in AddProgress. The mark IsInQuests keeps a statistic that Count has dealt with from
 * being counted again when its event arrives.
 */
#include "server/quests/dev_server_quests.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/events.h"
#include "content/tables/quest_objective_data_table.h"
#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_quest_data.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/data/formats.h"
#include "meta/quests/quest.h"
#include "meta/quests/quest_objective_constants.h"
#include "server/core/dev_server_pending_rewards.h"

namespace game {

SERVER_CLASS(DevServerQuests)

namespace {

using StatList = std::vector<Stats::StatArgs>;

// Beyond the matching type, a battle must also have the objective's tier, and a completed quest
// must belong to the same group as this quest. So a quest that counts completed quests ignores
// those of other groups.
bool CountsTowards(const PlayerQuestData& quest, const Stats::StatArgs& stat) {
    if (quest.Expired() || quest.Completed) return false;
    const auto& table = *QuestObjectiveDataTable::Instance();
    const QuestObjective* objective = table.GetQuest(int(*quest.PID));
    const StatType* wanted = objective ? QuestObjectiveConstants::StatMapping.Find(objective->QuestType) : nullptr;
    if (!wanted || *wanted != stat.Type) return false;
    if (*wanted == StatType::DefeatBattle) return stat.Has({Stats::Tier(objective->BattleTier)});
    if (*wanted == StatType::CompleteQuest) {
        const auto group = table.GetQuestGroup(int(*quest.PID));
        return group && stat.Has({Stats::PID(unsigned(group->PID))});
    }
    return true;
}

// Until the quest's time is over, the reward is claimed at the quest, after that in the stash. Currencies of the
// seasonal event are removed when that event ends. Other rewards stay, unless the content limits their time there.
void SetExpiry(RewardData& reward, QuestGroupType type) {
    reward.ExpirationTime = DevServerQuests::GetExpiryTime(type);
    if (reward.RewardType == ZXObjectType::SeasonalSummon || reward.RewardType == ZXObjectType::SeasonalBoost) {
        reward.RemovalTime = DevServerQuests::GetRemoveTime();
        reward.RemovalSpan = 0;
    } else if (reward.RemovalTime + reward.RemovalSpan != 0) {
        // The limit starts when the quest's time is over, and RemovalSpan keeps its value: with an
        // expiry of 1000 and a span of 200, the reward gets 1000 and 200.
        reward.RemovalTime = reward.ExpirationTime;
    }
}

// Needs a quest whose objective is in the table. AddProgress gets here only after CountsTowards
// has found it there. Each reward becomes a stash entry with a PID of its own.
RecordList<PendingRewardsData> RollRewards(const PlayerQuestData& quest, QuestGroupType type) {
    RecordList<PendingRewardsData> stash;
    for (RewardData reward : RollQuestRewards(quest, *QuestObjectiveDataTable::Instance()->GetQuest(int(*quest.PID)))) {
        SetExpiry(reward, type);
        auto& pending = *stash.emplace_back(NewRecord<PendingRewardsData>());
        pending.PID = DevServerPendingRewards::GetNewPID();
        pending.OwnerID = quest.PID;
        pending.Message = type == QuestGroupType::Daily ? "LOC_REWARD_DAILY_BODY" : "LOC_REWARD_WEEKLY_BODY";
        pending.SetPendingReward(std::move(reward));
    }
    return stash;
}

}  // namespace

double DevServerQuests::GetExpiryTime(QuestGroupType type) {
    if (type == QuestGroupType::Daily) return DailyExpiryTme();
    return type == QuestGroupType::Weekly ? WeeklyExpiryTime() : 0;
}

double DevServerQuests::GetRemoveTime() {
    const auto* event = ContentLayer::GetDataObject<ContentSeasonalEventData>(UtilityMethods::ActiveSeasonalEvent());
    return event ? event->_AvailableEnd : 0;
}

bool DevServerQuests::ProcessingBatched() {
    return batches_ > 0;
}

void DevServerQuests::OnAwake() {
    batches_ = 0;
    Stats::Instance()->StatLoggedEvent.Add(this, &DevServerQuests::OnStatLogged);
    Stats::Instance()->StatLoggedBatchedEvent.Add(this, &DevServerQuests::OnStatsLogged);
}

void DevServerQuests::OnStatLogged(const Stats::StatArgs& args) {
    if (args.Value != 0 && !args.IsInQuests) StatsLogged(args.UserID, {args}, false);
}

void DevServerQuests::OnStatsLogged(const Stats::StatArgsBatched& args) {
    StatList stats = args.Stats;
    std::erase_if(stats, &Stats::StatArgs::IsInQuests);
    if (!stats.empty()) StatsLogged(args.UserID, std::move(stats), true);
}

engine::Async<void> DevServerQuests::StatsLogged(std::string userID, StatList stats, bool batched) {
    // Adds 1 for a batch and 0 otherwise. The matching subtraction stands after the catch block,
    // so that a failed batch doesn't leave ProcessingBatched at true.
    batches_ += batched;
    const PlayerRecords player(userID);
    try {
        // A single statistic can come before the quest table is ready, and without this wait
        // CountsTowards could miss its objective.
        if (!batched) co_await engine::Until([] { return QuestObjectiveDataTable::Instance()->IsInitialised; });
        co_await AddProgress(player, std::move(stats));
        co_await player.PushData();
    } catch (const std::exception& error) {
        player.Rollback();
        engine::LogError("Progress in quests wasn't counted: " + std::string(error.what()));
    }
    batches_ -= batched;
}

engine::Async<void> DevServerQuests::Count(PlayerRecords player, StatList deeds, ReportMode mode) {
    // After a restart, a fight from before (KeptFight) may be reported while the quests aren't loaded yet. Then
    // OnStatLogged counts it later.
    const bool is_known = QuestObjectiveDataTable::Instance()->IsInitialised;
    // Changes the caller's records directly. The deeds are passed as a copy, because they are
    // still needed for the log. They are marked only if they were counted here;
    // DevServerAchievements doesn't look at the mark and counts them either way.
    if (is_known) co_await AddProgress(player, deeds);
    for (Stats::StatArgs& deed : deeds) deed.IsInQuests = is_known;
    player.AfterPush([user = player.UserID(), deeds = std::move(deeds), mode] {
        if (mode == ReportMode::All) return Stats::LogStats(user, deeds);
        for (const Stats::StatArgs& deed : deeds) Stats::LogStat(deed);
    });
}

engine::Async<void> DevServerQuests::AddProgress(PlayerRecords player, StatList stats) {
    const auto quests = co_await player.LoadData<PlayerQuestData>();
    RecordList<PlayerQuestData> changed;
    StatList finished;  // completed quests, to be logged for achievements and others
    // The list grows while it is worked through, so the size is read anew each time and an index
    // replaces iterators. For example, a fight at index 0 completes a quest, its CompleteQuest is
    // appended at index 1, and the next pass can advance a quest that counts completed quests.
    for (size_t i = 0; i < stats.size(); ++i) {
        const Stats::StatArgs stat = stats[i];  // a copy, since the loop appends to `stats`
        for (const auto& quest : quests->DataList) {
            if (!CountsTowards(*quest, stat)) continue;
            const int progress = Stats::Advance(stat.Type, quest->Progress, stat.Value);
            if (progress == quest->Progress) continue;
            quest->Progress = progress;
            // Several statistics can advance the same quest, but the client gets it once, with its
            // final progress.
            if (!engine::Contains(changed, quest)) changed.push_back(quest);
            if (!quest->Complete(quests->DataList)) continue;

            // Set before the appended statistic is looked at, so a quest can't count its own
            // completion. As a completed quest takes no more progress, it appends only once and
            // the loop comes to an end.
            quest->Completed = true;
            const auto& table = *QuestObjectiveDataTable::Instance();
            const int pid = int(*quest->PID);
            const QuestGroupType type = table.GetQuestGroupType(pid);
            // The last field marks the statistic as counted, since this loop handles it itself.
            // When `finished` is logged later, OnStatLogged therefore skips it.
            stats.push_back({player.UserID(),
                             StatType::CompleteQuest,
                             1,
                             {Stats::PID(unsigned(table.GetQuestGroup(pid)->PID)), Stats::PIDAlt(quest->PID)},
                             true});
            finished.push_back(stats.back());
            finished.push_back(
                {player.UserID(), StatType::QuestComplete, 1, {Stats::QuestCategory(type), Stats::PID(quest->PID)}});
            auto rewards = RollRewards(*quest, type);
            if (!rewards.empty()) co_await DevServerPendingRewards::StashIt(player, std::move(rewards));
        }
    }
    if (!changed.empty()) {
        SerialisableDataList<PlayerQuestData> news;
        news.DataList = std::move(changed);
        player.Send(MQuestStatus::SMsg{.Data = engine::ToJson(news)});
    }
    player.AfterPush([finished = std::move(finished)] {
        for (const Stats::StatArgs& stat : finished) Stats::LogStat(stat);
    });
}

}  // namespace game
