/*
 * Runs a player's challenge event as a small state machine around ActiveChallengeEvent: 0 means
 * none, otherwise it is the PID of the event whose quests, ignored tasks and claimed challenges
 * the same record holds. Beginning an event creates a quest for each task whose condition holds;
 * logged stats then advance those quests, verification fits them to changed content, and claiming
 * pays out finished challenges. Summoning the creature or ending the event moves the PID to the
 * completed list, so the event isn't offered again. The handlers change the server's record first
 * and then call TellClient, which brings the client's copy into line.
 */
#include "server/events/dev_server_challenge_events.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/types/object_type.h"
#include "data/layer/reward_receiver.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_challenge_event_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/guests.h"
#include "data/rules/lookup.h"
#include "data/rules/loot_rewards.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/platform/preferences.h"
#include "meta/quests/quest_objective_constants.h"
#include "server/core/client_copy.h"
#include "server/core/dev_server_pending_rewards.h"
#include "server/core/dev_server_rewards.h"
#include "server/events/event_monster.h"

namespace game {

SERVER_CLASS(DevServerChallengeEvents)

namespace {

using Event = ContentChallengeEventData;
using Task = Event::Challenge::Task;
using Progress = UserChallengeEventData;
constexpr RewardSourceType kFromChallenge = RewardSourceType::ChallengeEvent;

// Gives null both when no event is active and when the active PID is no longer in the content, so
// a caller that must tell the two apart also looks at ActiveChallengeEvent.
const Event* ActiveEvent(const Progress& progress) {
    return ContentLayer::GetDataObject<Event>(progress.ActiveChallengeEvent);
}

void AddQuest(Progress& progress, const Event& event, const Task& task) {
    // A quest that the task already has is left untouched, so a repeated call neither duplicates
    // it nor loses its progress.
    if (UtilityMethods::GetChallengeQuest(progress, task.PID)) return;
    auto quest = NewRecord<PlayerQuestData>();
    quest->PID = unsigned(task.PID);
    quest->Type = QuestGroupType::ChallengeEvent;
    quest->Expiry = event._AvailableEnd;
    progress.ChallengeQuests->push_back(std::move(quest));
}

// Returns the first available event that the player hasn't had yet.
const Event* FindNext(const Progress& progress) {
    return UtilityMethods::FirstRecord<Event>([&](const Event& event) {
        return event.Available() && event.Conditional.CheckCondition() &&
               !engine::Contains(*progress.CompletedChallengeEvents, int(event.PID));
    });
}

void Forget(Progress& progress) {
    progress.ChallengeQuests = {};
    progress.IgnoredChallengeTasks = {};
    progress.CompletedChallengeEventChallenges = {};
}
void LeaveEvent(Progress& progress) {
    // The PID has to be stored before the next line sets it to 0. FindNext skips the events in
    // this list.
    progress.CompletedChallengeEvents->push_back(int(*progress.ActiveChallengeEvent));
    progress.ActiveChallengeEvent = 0;
    Forget(progress);
}

// Marks the record as changed and hands over a snapshot of it with the rewards to apply. The clone
// is made during this call, so changes to the progress have to come before it, or the client's
// copy would miss them.
void TellClient(const PlayerRecords& player, Progress& progress, std::vector<RewardData> rewards = {}) {
    progress.SetDirty();
    const auto follow = [latest = progress.Clone(), rewards = std::move(rewards)](Progress& client) {
        client.CompletedChallengeEvents = *latest->CompletedChallengeEvents;
        client.CompletedChallengeEventChallenges = *latest->CompletedChallengeEventChallenges;
        client.IgnoredChallengeTasks = *latest->IgnoredChallengeTasks;
        client.ChallengeQuests = *latest->ChallengeQuests;
        client.ActiveChallengeEvent = latest->ActiveChallengeEvent;
        RewardReceiver::ApplyRewards(rewards);
    };
    ChangeClientCopy(player, &DataLayer::UserChallengeEventData, follow);
}

std::vector<RewardData> RewardsOf(const Event::Challenge& challenge) {
    return challenge.ChallengeReward.GetRewards({.rewardSource = kFromChallenge});
}

// Puts the rewards that the player has earned in the event, but not claimed, into the stash.
engine::Async<void> StashUnclaimed(PlayerRecords player, const Event& event, const Progress& progress) {
    std::vector<RewardData> unclaimed;
    for (const Event::Challenge& challenge : event.Challenges)
        if (!UtilityMethods::ChallengeClaimed(challenge, progress) &&
            UtilityMethods::ChallengeReadyToClaim(challenge, progress))
            std::ranges::move(RewardsOf(challenge), std::back_inserter(unclaimed));
    RecordList<PendingRewardsData> stash;
    // Merging comes before the entries are made, because each merged reward gets an entry with a
    // PID of its own.
    for (RewardData& reward : RewardReceiver::MergeRewardsByObjectID(std::move(unclaimed))) {
        auto& pending = *stash.emplace_back(NewRecord<PendingRewardsData>());
        pending.PID = DevServerPendingRewards::GetNewPID();
        pending.OwnerID = event.PID;
        pending.SetPendingReward(std::move(reward));
    }
    if (!stash.empty()) co_await DevServerPendingRewards::StashIt(player, std::move(stash));
}

// ---- The progress of tasks ----

bool Counts(const Task& task, const Stats::StatArgs& stat) {
    // A task type without a mapping counts nothing. For the others the type of the stat must match
    // first, and then the details that the task asks for.
    const StatType* wanted = QuestObjectiveConstants::StatMapping.Find(task.Type);
    if (!wanted || *wanted != stat.Type) return false;
    const bool any_element = task.ElementType == ElementType::All;
    switch (stat.Type) {
        case StatType::Invalid:
        case StatType::CompleteQuest:
            return false;
        case StatType::DefeatMonster:
            return any_element || stat.Has({Stats::Element(task.ElementType)});
        case StatType::DefeatBattle:
            // A Battle task is judged by its tier alone and ignores the element. Other tasks that
            // count won battles look at the team's element, where All accepts any.
            if (task.Type == QuestType::Battle) return stat.Has({Stats::Tier(task.BattleTier)});
            return any_element || stat.Has({Stats::TeamElement(task.ElementType)});
        case StatType::DestroyBlock:
            return stat.Has({Stats::Block(task.BlockType)});
        default:
            return true;
    }
}

// Advances the open quests that the stat counts for, and returns whether any progress moved, which
// decides whether the client is told. A quest whose task GetChallengeTask doesn't find, for
// example because its challenge isn't available at the moment, keeps its progress.
bool Apply(const Stats::StatArgs& stat, const Event& event, Progress& progress) {
    bool changed = false;
    for (const auto& quest : *progress.ChallengeQuests) {
        const Task* task = DevServerChallengeEvents::GetChallengeTask(event, int(*quest->PID));
        if (quest->Completed || !task || !Counts(*task, stat)) continue;
        const int count = Stats::Advance(stat.Type, quest->Progress, stat.Value);
        if (count == quest->Progress) continue;
        quest->Progress = count;
        // With a CompletionAmount of 5, a count of 4 leaves the quest open and 5 completes it.
        // From then on the check above skips the quest, so its progress stays as it is.
        quest->Completed = count >= task->CompletionAmount;
        changed = true;
    }
    return changed;
}

}  // namespace

const Task* DevServerChallengeEvents::GetChallengeTask(const Event& challengeEvent, int pid) {
    for (const Challenge& challenge : challengeEvent.Challenges) {
        if (!challenge.Available()) continue;
        const auto task = std::ranges::find(challenge.Tasks, pid, &Task::PID);
        // The pointer leads into the event's own list of tasks, so it is valid only as long as
        // that list is.
        if (task != challenge.Tasks.end()) return &*task;
    }
    return nullptr;
}

// ---- Counting what the player does ----

void DevServerChallengeEvents::OnAwake() {
    // A single stat with the value 0 is dropped here, before any record is loaded.
    Stats::Instance()->StatLoggedEvent.Add(this, [](const Stats::StatArgs& args) {
        if (args.Value != 0) StatsLogged(args.UserID, {args});
    });
    Stats::Instance()->StatLoggedBatchedEvent.Add(this, [](const Stats::StatArgsBatched& args) {
        if (!args.Stats.empty()) StatsLogged(args.UserID, args.Stats);
    });
}

// The callbacks above start this without awaiting it. It therefore takes its arguments by value,
// since those of the callback may be gone when it resumes, and catches exceptions itself, since no
// caller would see them.
engine::Async<void> DevServerChallengeEvents::StatsLogged(std::string userID, std::vector<Stats::StatArgs> stats) {
    const PlayerRecords player(userID);
    try {
        const auto progress = co_await player.LoadData<Progress>();
        const Event* event = ActiveEvent(*progress);
        bool changed = false;
        if (event && event->Available())
            for (const Stats::StatArgs& stat : stats) changed |= Apply(stat, *event, *progress);
        // The whole batch is applied first, so the client is told at most once, and not at all if
        // no quest moved.
        if (changed) TellClient(player, *progress);
        co_await player.PushData();
    } catch (const std::exception& error) {
        player.Rollback();
        engine::LogError("Progress in the event's tasks wasn't counted: " + std::string(error.what()));
    }
}

// ---- An event, from its beginning to its end ----

Reply<MBeginChallengeEvent> DevServerChallengeEvents::Serve(MBeginChallengeEvent::CMsg, PlayerRecords player) {
    const auto progress = co_await player.LoadData<Progress>();
    if (ActiveEvent(*progress)) co_return MBeginChallengeEvent::SMsg{};  // it stays until the player decides
    if (progress->ActiveChallengeEvent != 0) {                           // no longer in the content
        // The vanished event is recorded as completed, and the client is told at once, since the
        // handler may return below without having found another event.
        LeaveEvent(*progress);
        TellClient(player, *progress);
    }
    const Event* event = FindNext(*progress);
    if (!event) co_return MBeginChallengeEvent::SMsg{};

    // What is left of an earlier event must go before the loops below fill the same lists for the
    // new one.
    Forget(*progress);
    progress->ActiveChallengeEvent = event->PID;
    for (const Challenge& challenge : event->Challenges)
        for (const Task& task : challenge.Tasks) {
            // A task that fails its condition now goes to the ignored list, which verification
            // skips, so it isn't offered later in this event. Whether the challenge is available
            // doesn't matter here: its quests are created anyway, but don't advance until it is.
            if (task.Conditional.CheckCondition())
                AddQuest(*progress, *event, task);
            else
                progress->IgnoredChallengeTasks->push_back(task.PID);
        }
    player.AfterPush([] { engine::Preferences::SetText("ChallengeEvent_SeenChallenges", ""); });
    TellClient(player, *progress);
    co_return MBeginChallengeEvent::SMsg{.BeginingSeasonEvent = event->PID};
}

// Adapts the tasks of the current event to content that has changed since the last start.
Reply<MChallengeEventVerify> DevServerChallengeEvents::Serve(MChallengeEventVerify::CMsg, PlayerRecords player) {
    const auto progress = co_await player.LoadData<Progress>();
    const Event* event = ActiveEvent(*progress);
    if (!event) co_return MChallengeEventVerify::SMsg{};
    bool changed = false;
    for (const Challenge& challenge : event->Challenges)
        for (const Task& task : challenge.Tasks) {
            if (engine::Contains(*progress->IgnoredChallengeTasks, task.PID)) continue;
            const auto quest = UtilityMethods::GetChallengeQuest(*progress, task.PID);
            // A task completed at 5 that now asks for 8 gets past this line and is reopened with
            // its progress of 5. If it still asks for 5, or the quest is open anyway, nothing has
            // to be done.
            if (quest && (!quest->Completed || quest->Progress >= task.CompletionAmount)) continue;
            changed = true;
            if (quest)
                quest->Completed = false;
            else if (task.Conditional.CheckCondition())
                AddQuest(*progress, *event, task);
            else {
                // An ignored task adds no work to the challenge, so the continue keeps a claim
                // that was already made.
                progress->IgnoredChallengeTasks->push_back(task.PID);
                continue;
            }
            // The challenge has gained or regained a task, so it no longer counts as claimed. If
            // it wasn't claimed, this erases nothing.
            std::erase(*progress->CompletedChallengeEventChallenges, challenge.PID);
        }
    if (changed) TellClient(player, *progress);
    co_return MChallengeEventVerify::SMsg{};
}

Reply<MClaimChallengeEventChallenge> DevServerChallengeEvents::Serve(MClaimChallengeEventChallenge::CMsg request,
                                                                     PlayerRecords player) {
    const MClaimChallengeEventChallenge::SMsg refused{.Success = false};
    const auto progress = co_await player.LoadData<Progress>();
    const Event* event = ActiveEvent(*progress);
    if (!event || engine::Contains(*progress->CompletedChallengeEventChallenges, request.ChallengePID))
        co_return refused;
    const auto challenge = std::ranges::find(event->Challenges, request.ChallengePID, &Challenge::PID);
    if (challenge == event->Challenges.end() || !UtilityMethods::ChallengeReadyToClaim(*challenge, *progress))
        co_return refused;

    progress->CompletedChallengeEventChallenges->push_back(challenge->PID);
    // The list that ApplyRewards returns, not the one passed in, goes both to the client's copy
    // and into the reply, so the two agree.
    const auto rewards = co_await DevServerRewards::ApplyRewards(player, RewardsOf(*challenge));
    TellClient(player, *progress, rewards);
    co_return MClaimChallengeEventChallenge::SMsg{.Chest = challenge->ChallengeReward.GetChestName(),
                                                  .Rewards = rewards};
}

Reply<MSumonChallengeEvent> DevServerChallengeEvents::Serve(MSumonChallengeEvent::CMsg request, PlayerRecords player) {
    MSumonChallengeEvent::SMsg reply{.Success = false};
    const auto progress = co_await player.LoadData<Progress>();
    const Event* event = ActiveEvent(*progress);
    const auto guest = event ? MakeGuest(event->ChallengeMonster, event->ChallengeMonsterBackgroundOverride) : nullptr;
    if (!guest) co_return reply;
    // The guest comes first, followed by the price if there is one. Neither belongs to the rewards
    // that the reply lists.
    std::vector<RewardData> applied = {GuestReward(*guest, kFromChallenge, "")};
    if (request.FromLastChance) {
        const int price = UtilityMethods::LastChancePrice(*event, *progress);
        // A purse that holds exactly the price is enough. The refusals here and below come before
        // any change to the records.
        if ((co_await player.LoadData<UserCurrencyData>())->HardCurrency < price) co_return reply;
        applied.push_back(
            {.RewardType = ZXObjectType::HardCurrency, .Quantity = -price, .TrackingSource = kFromChallenge});
    } else if (!UtilityMethods::AllChallengesDone(*event, *progress)) {
        co_return reply;  // without all challenges, the creature has to be bought
    }
    // This is 1 if all challenges are done and 2 if the creature is bought. The slice at the end
    // relies on ApplyRewards keeping these first entries in place.
    const size_t first_present = applied.size();
    for (const Challenge& challenge : event->Challenges) {
        // Challenges not yet claimed are paid out along with the creature, without asking whether
        // they are finished, so a buyer also gets the rewards of those still open.
        if (UtilityMethods::ChallengeClaimed(challenge, *progress)) continue;
        std::ranges::move(RewardsOf(challenge), std::back_inserter(applied));
        if (reply.Chest.empty()) reply.Chest = challenge.ChallengeReward.GetChestName();
    }
    // This must follow the loop, because it clears the list of claimed challenges that the loop
    // depends on.
    LeaveEvent(*progress);
    applied = co_await DevServerRewards::ApplyRewards(player, std::move(applied));
    TellClient(player, *progress, applied);
    reply.Success = true;
    reply.MonsterData = MonsterFactory::Instance()->GenerateMonsterData(guest);
    reply.Rewards.assign(applied.begin() + std::ptrdiff_t(first_present), applied.end());
    co_return reply;
}

Reply<MEndChallengeEvent> DevServerChallengeEvents::Serve(MEndChallengeEvent::CMsg, PlayerRecords player) {
    const auto progress = co_await player.LoadData<Progress>();
    const Event* event = ActiveEvent(*progress);
    if (!event) co_return MEndChallengeEvent::SMsg{};
    // This must run before LeaveEvent, which clears the quests and claims that show what the
    // player has earned.
    co_await StashUnclaimed(player, *event, *progress);
    LeaveEvent(*progress);
    TellClient(player, *progress);
    co_return MEndChallengeEvent::SMsg{};
}

}  // namespace game
