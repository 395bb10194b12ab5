// Handlers for replies and pushes from the server that change the collections.

#include "content/util/time_text.h"
#include "data/layer/badges.h"
#include "data/layer/reading.h"
#include "data/monsters/monster_collection.h"
#include "data/records/dev_broadcasts.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_achievement_data.h"
#include "data/records/player_generator_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/player_quest_data.h"
#include "data/records/player_tb_draft_data.h"
#include "data/records/user_message.h"
#include "engine/base/contains.h"
#include "engine/base/number.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"

using engine::Routine;
using engine::Until;

namespace game {
namespace {

// Adds the record, or replaces the one with the same key. Returns whether the key is new.
template <class K, class R, class Field>
bool Put(ObservableDictionary<K, R>& records, Field R::* key, const std::shared_ptr<R>& record) {
    const K& id = (*record).*key;
    const bool is_new = !records.ContainsKey(id);
    // A known key goes through `Replace`, a new one through `Add`. Callers use the result to set a
    // badge for new records only, so an update to a known record doesn't light it again.
    if (is_new)
        records.Add(id, record);
    else
        records.Replace(id, record);
    return is_new;
}

// Keeps the object that is already in the list. The replies that list rewards and messages use
// this, so asking for the same page twice leaves known records as they are, while pushes use `Put`
// and do overwrite.
template <class K, class R, class Field>
void PutIfAbsent(ObservableDictionary<K, R>& records, Field R::* key, const std::shared_ptr<R>& record) {
    if (!records.ContainsKey((*record).*key)) Put(records, key, record);
}

// Only the progress is copied. The record stays the same object and keeps its other fields, so
// pointers to it remain good.
void CopyProgress(PlayerAchievementData& record, const PlayerAchievementData& status) {
    record.Progress = status.Progress;
}
// For quests the completed flag travels with the progress, so both are taken over.
void CopyProgress(PlayerQuestData& record, const PlayerQuestData& status) {
    record.Completed = status.Completed;
    record.Progress = status.Progress;
}

// Applies the progress in `text` to the records, adds those that are missing, and raises `completed` for each one that
// has become complete.
template <class R>
void TakeStatus(ObservableDictionary<unsigned, R>& records, const std::string& text,
                const engine::Event<const DataLayer::PIDArgs&>& completed) {
    for (const auto& status : ReadList<R>(text)) {
        const unsigned pid = status->PID;
        std::shared_ptr<R> record = records.Find(pid);
        // This must be read before the progress is copied, or the change to complete could not be
        // seen. A record that was complete already raises nothing again, but a missing one counts
        // as incomplete, so it raises the event if it arrives complete.
        const bool was_complete = record && record->Complete();
        if (record)
            CopyProgress(*record, *status);
        else
            records.Add(pid, record = status);
        if (!was_complete && record->Complete()) completed.Raise({pid});
    }
}

// Adds a message or gift from the developers, unless it is older than this account, expired, or claimed before.
template <class R>
void TakeBroadcast(ObservableDictionary<std::string, R>& records, std::string R::* key, const std::shared_ptr<R>& sent,
                   const std::vector<std::string>& claimed, IGNType badge) {
    // A push can come without a record, so null is tested before the key is read. `UserGameData`
    // must be loaded by now, because the next step reads it unchecked.
    if (!sent || engine::Contains(claimed, (*sent).*key)) return;
    const double created = UtilityMethods::ConvertTimeFromUnix(DataLayer::Instance()->UserGameData->SaveCreationTime);
    // Both limits are exclusive. With a `TimeStamp` of 1000 and a `ValidDuration` of 600, the
    // record is still taken at 1599 but dropped at 1600, and an account created at exactly 1000
    // doesn't get it.
    if (created >= sent->TimeStamp || sent->ValidDuration <= TimerManager::GetTime() - sent->TimeStamp) return;
    // The list gets a clone, so later changes to the listed record don't reach the object that
    // came with the push.
    if (Put(records, key, sent->Clone())) SetBadge(badge, true);
}

}  // namespace

// Observers are notified of each record. Until the last one has been added, the list counts as not loaded.
template <class K, class R, class Field>
bool DataLayer::TakeList(ObservableDictionary<K, R>& records, Field R::* key, const std::string& text) {
    const bool is_list = !text.empty();
    if (is_list) {
        // The text is read in full before the old records are cleared. If two records in it share
        // a key, the later one wins, because `Put` replaces.
        const RecordList<R> list = ReadList<R>(text);
        Load<R>().Finished = false;
        records.Clear();
        for (const auto& record : list) Put(records, key, record);
    }
    // An empty text is reported too, as a reply without a complete list, so that a request waiting
    // for it can end.
    Received<R>(is_list);
    return is_list;
}

// A single reply carries the whole collection, so it is reported as complete. The creatures go
// through `MonsterCollection` instead of straight into the dictionaries here, and the server's
// total overwrites the count that the request sent as expected.
Routine DataLayer::Handle(MUserMonsterCollection::SMsg reply) {
    const RecordList<MonsterInitData> monsters = ReadList<MonsterInitData>(reply.Data);
    if (UserGameData->monster_count != reply.TotalMonsterCount) UserGameData->monster_count = reply.TotalMonsterCount;
    for (const auto& monster : monsters) MonsterCollection::Instance()->AddMonsterData(monster);
    Received<MonsterInitData>();
    co_return;
}

Routine DataLayer::Handle(MUserAchievements::SMsg reply) {
    for (const auto& achievement : ReadList<PlayerAchievementData>(reply.Data))
        Put(PlayerAchievements, &PlayerAchievementData::PID, achievement);
    // Only a reply that has text and is marked as the last one completes the list. After the
    // others, `LoadUserAchievementData()` sends its next request.
    Received<PlayerAchievementData>(!reply.Data.empty() && reply.IsLastMessage);
    co_return;
}

Routine DataLayer::Handle(MUserPendingRewards::SMsg reply) {
    // This is a reference to the live state, not a copy. The flag is tested again for each record,
    // so as soon as a refresh marks the load as outdated, nothing more from this page gets in.
    const DataLoadMetaData& load = Load<PendingRewardsData>();
    for (const auto& reward : ReadList<PendingRewardsData>(reply.Data))
        if (!load.Outdated) PutIfAbsent(PendingRewards, &PendingRewardsData::PID, reward);
    // An outdated page never completes the list, even if it is the last one. The reply is still
    // reported, which lets `LoadPendingRewards()` go on and start over at the first page.
    Received<PendingRewardsData>(!load.Outdated && !reply.Data.empty() && reply.IsLastMessage);
    co_return;
}

Routine DataLayer::Handle(MUserMessages::SMsg reply) {
    const RecordList<UserMessage> inbox = ReadList<UserMessage>(reply.Data);
    for (const auto& message : inbox) PutIfAbsent(Messages, &UserMessage::ID, message);
    // Only a complete reply may remove messages; after an empty or partial one, those missing from
    // it may still exist. The comparison uses this reply alone, so the last one must carry the
    // whole inbox. The loop runs over a copy of the list, because `Remove` changes the original.
    const bool is_whole = !reply.Data.empty() && reply.IsLastMessage;
    // The server discards messages when there are too many, so remove those that its list no longer has.
    for (const auto& known : is_whole ? std::vector(Messages.List()) : RecordList<UserMessage>())
        if (!engine::Contains(inbox, *known->ID, [](const auto& sent) { return *sent->ID; }))
            Messages.Remove(known->ID);
    Received<UserMessage>(is_whole);
    co_return;
}

// Gifts that the player has claimed are left out here, because the server's list can still contain
// them.
Routine DataLayer::Handle(MDevPendingRewards::SMsg reply) {
    const std::vector<std::string>& claimed = UserGameData->ClaimedDevPendingRewards;
    for (const auto& reward : ReadList<DevPendingRewardsData>(reply.Data))
        if (!engine::Contains(claimed, reward->PID))
            PutIfAbsent(DevPendingRewards, &DevPendingRewardsData::PID, reward);
    Received<DevPendingRewardsData>(!reply.Data.empty());
    co_return;
}

Routine DataLayer::Handle(MDevUserMessages::SMsg reply) {
    const std::vector<std::string>& claimed = UserGameData->ClaimedDevMessages;
    // Unlike a gift, a message that is already listed is replaced by the one just sent.
    for (const auto& message : ReadList<DevUserMessageData>(reply.Data))
        if (!engine::Contains(claimed, message->ID)) Put(DevMessages, &DevUserMessageData::ID, message);
    Received<DevUserMessageData>(!reply.Data.empty());
    co_return;
}

Routine DataLayer::Handle(MUserQuests::SMsg reply) {
    // Without a list, the running timer stays as it is and no event is raised.
    if (TakeList(PlayerQuests, &PlayerQuestData::PID, reply.Data)) {
        // The list can arrive again before its timer is due. The old timer is cleared, so that only one remains.
        double renewal = reply.QuestRefreshTimestamp;
        const double now = TimerManager::GetTime();
        // A time in the past is moved to just ahead: with a renewal at 1000 and the clock at 1004,
        // the timer is set for 1005.
        if (renewal < now) renewal = now + 1;  // the day has ended before the reply arrived
        TimerManager::ClearTimer(QuestRefreshTimer);
        // The callback only sends requests. The new quests come back through this same handler,
        // which then sets the timer for the following renewal, so each list that arrives keeps the
        // chain going.
        QuestRefreshTimer = TimerManager::AddTimerAtSpecifiedTime(renewal, this, [] {
            Dispatcher::Send(MUserQuests::CMsg{.UserID = OrvaneAccounts::UserID()});
            Dispatcher::Send(MUserMessages::CMsg{.UserID = OrvaneAccounts::UserID()});  // some are due on a certain day
        });
        // Raised last, so that listeners find the new quests and the new timer in place.
        QuestsArrived.Raise();
    }
    co_return;
}

Routine DataLayer::Handle(MUserDrafts::SMsg reply) {
    TakeList(PlayerDrafts, &PlayerTBDraftData::PID, reply.Data);
    co_return;
}

Routine DataLayer::Handle(MUserIncubators::SMsg reply) {
    TakeList(PlayerIncubators, &PlayerIncubatorData::ID, reply.Data);
    co_return;
}

Routine DataLayer::Handle(MUserGenerators::SMsg reply) {
    TakeList(PlayerGenerators, &PlayerGeneratorData::ID, reply.Data);
    co_return;
}

Routine DataLayer::Handle(MUserPAUConversion::SMsg reply) {
    // The session is counted on top of the stored counters, so their list must be in first.
    // Counted earlier, it would start from zero and then be cleared by `TakeList`. Each list that
    // arrives counts one session, so request it once per login.
    if (TakeList(PAUConversionData, &PlayerPAUConversionData::Condition, reply.Data)) CountThisSession();
    co_return;
}

void DataLayer::CountThisSession() {
    AddPAUConversionData(PAUConversionCondition::PlayForXSessions, 1, true);
    AddPAUConversionData(PAUConversionCondition::NoPremiumGachaAfterXSessions, 1, true);
    constexpr int kPlaySeconds = 300;
    // Playing time grows in whole steps of 300 seconds: after 299 seconds nothing has been added
    // yet.
    TimerManager::AddTimer(kPlaySeconds, 0, this, [this] {
        AddPAUConversionData(PAUConversionCondition::PlayForXSeconds, kPlaySeconds, true);
    });
    // The first two entries decide, and with fewer than two the counter isn't touched. For 1000
    // and 4600 it is set to 3600. It is set and not increased, so later sessions with the same two
    // entries give the same value.
    const std::vector<double>& launches = *UserGameData->LaunchTimes;
    if (launches.size() > 1)
        AddPAUConversionData(PAUConversionCondition::ReturnAfterXSeconds, engine::ToInt(launches[1] - launches[0]),
                             false);
}

// Call this once the counters have loaded, since one that isn't in the list starts at 0.
void DataLayer::AddPAUConversionData(PAUConversionCondition condition, int value, bool increment) {
    if (!PAUConversionData.ContainsKey(condition)) {
        auto counter = std::make_shared<PlayerPAUConversionData>();
        counter->Condition = condition;
        counter->Value = 0;
        PAUConversionData.Add(condition, counter);
    }
    PlayerPAUConversionData& counter = *PAUConversionData[condition];
    // With a counter at 5 and a `value` of 1, the result is 6 with `increment` and 1 without it.
    counter.Value = increment ? value + counter.Value : value;
    // The server gets the new total, not the difference, so the message has to be built after the
    // counter has changed.
    Dispatcher::Send(
        MPAUUpdate::CMsg{.UserID = OrvaneAccounts::UserID(), .Condition = condition, .Value = counter.Value});
}

// ---- Pushes from the server. Most of them wait until the list that they change has been loaded ----

Routine DataLayer::Handle(MAchievementStatus::SMsg push) {
    // This one doesn't wait. A status whose record hasn't loaded yet is added as a record of its
    // own, and the page that brings the full one later replaces it.
    TakeStatus(PlayerAchievements, push.Data, AchievementCompleteEvent);
    co_return;
}

Routine DataLayer::Handle(MQuestStatus::SMsg push) {
    // A list that arrives clears the old records, so progress applied before it would be lost.
    // `push` is taken by value and so stays alive during the wait.
    co_await Until(IsLoaded<PlayerQuestData>);
    TakeStatus(PlayerQuests, push.Data, QuestCompleteEvent);
}

Routine DataLayer::Handle(MPendingRewardUpdate::SMsg push) {
    // A refresh sets the list back to not loaded and empties it, so a push that arrives meanwhile
    // waits here instead of being cleared away.
    co_await Until(IsLoaded<PendingRewardsData>);
    for (const auto& reward : ReadList<PendingRewardsData>(push.Data)) {
        const bool is_new = Put(PendingRewards, &PendingRewardsData::PID, reward);
        // Until it expires, a reward is claimed where the player won it. After that it shows up in the stash.
        if (is_new && reward->IsExpired() && !reward->IsToBeRemoved()) SetBadge(IGNType::StashedReward, true);
    }
}

Routine DataLayer::Handle(MMessageUpdate::SMsg push) {
    // An empty push raises no event. There is no wait for the inbox: a message added early stays,
    // because the reply to a request only adds those that are absent, and removes it only if a
    // complete list lacks it.
    if (push.Data.empty()) co_return;
    for (const auto& message : ReadList<UserMessage>(push.Data))
        if (Put(Messages, &UserMessage::ID, message) && !message->Read) SetBadge(IGNType::NewMessage, true);
    MessagesArrived.Raise();
}

Routine DataLayer::Handle(MDevPendingRewardUpdate::SMsg push) {
    // Once this list is loaded, the login is over and `UserGameData` exists. The claimed gifts are
    // looked up after the wait, so one claimed in the meantime is left out.
    co_await Until(IsLoaded<DevPendingRewardsData>);
    TakeBroadcast(DevPendingRewards, &DevPendingRewardsData::PID, push.Data, UserGameData->ClaimedDevPendingRewards,
                  IGNType::StashedReward);
}

Routine DataLayer::Handle(MDevUserMessageUpdate::SMsg push) {
    // The same order as for gifts: wait first, then compare with the claimed messages.
    co_await Until(IsLoaded<DevUserMessageData>);
    TakeBroadcast(DevMessages, &DevUserMessageData::ID, push.Data, UserGameData->ClaimedDevMessages,
                  IGNType::NewMessage);
}

}  // namespace game
