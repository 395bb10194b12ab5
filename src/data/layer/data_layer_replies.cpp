// What the server answers, and what it sends by itself. A handler without a wait is through before Send returns.

#include "arena/pvp_battle_data.h"
#include "content/catalogue/cohort_data.h"
#include "data/layer/data_layer.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_generator_data.h"
#include "data/records/player_quest_data.h"
#include "data/records/season_data.h"
#include "data/records/serialisable_data_list.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_challenge_event_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_daily_subscription_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_message.h"
#include "data/records/user_pvp_data.h"
#include "data/util/time_text.h"
#include "engine/base/number.h"
#include "meta/faction_data.h"
#include "meta/player_achievement_data.h"
#include "monsters/monster_collection.h"
#include "monsters/player_incubator_data.h"
#include "notify/ig_notification_system.h"
#include "notify/message_system.h"
#include "persistence/orvane_accounts.h"
#include "persistence/server_connector.h"
#include "rewards/key_system.h"
#include "rewards/reward_receiver.h"
#include "server/users/dev_broadcasts.h"
#include "start/game_base_loader.h"
#include "teams/player_tb_draft_data.h"

using engine::Routine;
using engine::Until;

namespace game {
namespace {

// ---- Texts ----

// The server writes every text that comes here. One that can't be read means damage: the player learns of it, and the
// handler ends without having changed anything.
[[noreturn]] void ReportDamage(std::string_view record) {
    ServerConnector::Instance()->CriticalError(ErrorType::ErrorFromBackend, std::string(record), "");
    throw std::runtime_error("the text of a " + std::string(record) + " can't be read");
}

template <class R>
std::shared_ptr<R> ReadRecord(const std::string& text) {
    if (auto record = RecordFromJson<R>(text)) return record;
    ReportDamage(engine::TypeOf<R>().Name());
}

// An empty text is no list, and has no records.
template <class R>
RecordList<R> ReadList(const std::string& text) {
    if (text.empty()) return {};
    const std::string_view name = engine::TypeOf<R>().Name();
    if (auto list = RecordFromJson<SerialisableDataList<R>>(text, name)) return std::move(list->DataList);
    ReportDamage(name);
}

// ---- Collections ----

// Adds the record, or replaces the one under its key. Tells whether it is new.
template <class K, class R, class Field>
bool Put(ObservableDictionary<K, R>& records, Field R::* key, const std::shared_ptr<R>& record) {
    const K& id = (*record).*key;
    const bool is_new = !records.ContainsKey(id);
    if (is_new)
        records.Add(id, record);
    else
        records.Replace(id, record);
    return is_new;
}

template <class K, class R, class Field>
void PutIfAbsent(ObservableDictionary<K, R>& records, Field R::* key, const std::shared_ptr<R>& record) {
    if (!records.ContainsKey((*record).*key)) Put(records, key, record);
}

// Takes over the progress of those that are listed, and tells which are complete since now.
template <class R>
void TakeStatus(ObservableDictionary<unsigned, R>& records, const std::string& text,
                const engine::Event<const DataLayer::PIDArgs&>& completed) {
    for (const auto& status : ReadList<R>(text)) {
        const unsigned pid = status->PID;
        std::shared_ptr<R> record = records.Find(pid);
        const bool was_complete = record && record->Complete();
        if (record)
            record->Progress = status->Progress;
        else
            records.Add(pid, record = status);
        if (!was_complete && record->Complete()) completed.Raise({pid});
    }
}

// Something for all players is for this one when it is younger than his account, still valid, and new to him.
template <class R>
void TakeBroadcast(ObservableDictionary<std::string, R>& records, std::string R::* key, const std::shared_ptr<R>& sent,
                   const std::vector<std::string>& claimed, IGNType badge) {
    if (!sent || std::ranges::find(claimed, (*sent).*key) != claimed.end()) return;
    const double created = UtilityMethods::ConvertTimeFromUnix(DataLayer::Instance()->UserGameData->SaveCreationTime);
    if (created >= sent->TimeStamp || sent->ValidDuration <= TimerManager::GetTime() - sent->TimeStamp) return;
    if (Put(records, key, sent->Clone())) IGNotificationSystem::Instance()->Notify(badge);
}

template <class K>
bool IsLoaded() {
    return DataLayer::Instance()->DataLoadFinished<K>();
}

}  // namespace

template <class K>
void DataLayer::Received(bool is_complete) {
    Load<K>().DataRecieved = true;
    if (is_complete) Load<K>().Finished = true;
}

template <class R>
void DataLayer::TakeRecord(std::shared_ptr<R>& record, const std::string& text) {
    record = ReadRecord<R>(text);
    Received<R>();
}

// Observers of the first records don't take the list for complete.
template <class K, class R, class Field>
bool DataLayer::TakeList(ObservableDictionary<K, R>& records, Field R::* key, const std::string& text) {
    const bool is_list = !text.empty();
    if (is_list) {
        const RecordList<R> list = ReadList<R>(text);
        Load<R>().Finished = false;
        records.Clear();
        for (const auto& record : list) Put(records, key, record);
    }
    Received<R>(is_list);
    return is_list;
}

// ---- The login ----

Routine DataLayer::Handle(MUserLogin::SMsg reply) {
    if (reply.UserId.empty()) {
        engine::LogError("MUserLogin - SMsg returned null/empty UserId");
        GameBaseLoader::Instance()->ReloadGame();
        co_await engine::NextFrame();
    }
    Received<MUserLogin>();
}

Routine DataLayer::Handle(MUserData::SMsg reply) {
    UserGameData = ReadRecord<UserData>(reply.Data);
    UserGameData->UserTeamData.SerializedTeamData = UserGameData.get();
    UserRegion = reply.Region;
    Received<UserData>();
    co_return;
}

Routine DataLayer::Handle(MUserCohorts::SMsg reply) {
    RecordList<PlayerCohortData>& cohorts = UserGameData->CohortData;
    const auto find = [&](const std::string& name) {
        return std::ranges::find_if(cohorts, [&](const auto& cohort) { return cohort->CohortName == name; });
    };
    const RecordList<PlayerCohortData> added = ReadList<PlayerCohortData>(reply.NewCohorts);
    const RecordList<PlayerCohortData> changed = ReadList<PlayerCohortData>(reply.ChangedCohorts);
    for (const auto& cohort : added)
        if (find(cohort->CohortName) == cohorts.end()) cohorts.push_back(cohort);
    for (const auto& cohort : changed)
        if (const auto held = find(cohort->CohortName); held != cohorts.end())
            (*held)->CohortValue = cohort->CohortValue;
    for (const std::string& name : reply.RemovedCohorts)
        std::erase_if(cohorts, [&](const auto& cohort) { return cohort->CohortName == name; });
    Received<CohortData>();
    co_return;
}

Routine DataLayer::Handle(MUserCurrency::SMsg reply) {
    TakeRecord(UserCurrencyData, reply.Data);
    co_return;
}

Routine DataLayer::Handle(MUserBoosterData::SMsg reply) {
    TakeRecord(UserBoosterData, reply.Data);
    co_return;
}

Routine DataLayer::Handle(MUserChallengeEventData::SMsg reply) {
    TakeRecord(UserChallengeEventData, reply.Data);
    co_return;
}

Routine DataLayer::Handle(MUserDailySubscriptionData::SMsg reply) {
    TakeRecord(UserDailySubscriptionData, reply.Data);
    co_return;
}

Routine DataLayer::Handle(MUserPvPData::SMsg reply) {
    PvPData = ReadRecord<UserPvPData>(reply.Data);
    PvPData->IsArenaTutorialComplete = reply.IsArenaTutorialComplete;
    PvPData->PvPTeamData.SerializedTeamData = PvPData.get();
    PvPData->DeserializeTeams();
    PvPBattleData::Instance()->ClearBattleData();
    Dispatcher::Send(MPvPTrophiesLoseIfClose::CMsg{.UserID = OrvaneAccounts::UserID()});
    Received<UserPvPData>();
    co_return;
}

Routine DataLayer::Handle(MPvPTrophiesLoseIfClose::SMsg reply) {
    PvPData->TrophyToLoseIfClose = 0;
    RewardReceiver::ApplyReward(reply.Trophies);
    co_return;
}

Routine DataLayer::Handle(MKeyData::SMsg reply) {
    const auto keys = std::make_shared<game::UserKeyData>();
    keys->keys = reply.KeyCount;
    keys->lkrt = reply.LastRechargeTime;
    UserKeyData = keys;
    co_await KeySystem::Instance()->Initialise();
    Received<game::UserKeyData>();
}

Routine DataLayer::Handle(MGetFactionData::SMsg reply) {
    TakeRecord(FactionData, reply.Data);
    co_return;
}

// ---- Lists ----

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
    Received<PlayerAchievementData>(!reply.Data.empty() && reply.IsLastMessage);
    co_return;
}

Routine DataLayer::Handle(MUserPendingRewards::SMsg reply) {
    const DataLoadMetaData& load = Load<PendingRewardsData>();
    for (const auto& reward : ReadList<PendingRewardsData>(reply.Data))
        if (!load.Outdated) PutIfAbsent(PendingRewards, &PendingRewardsData::PID, reward);
    Received<PendingRewardsData>(!load.Outdated && !reply.Data.empty() && reply.IsLastMessage);
    co_return;
}

Routine DataLayer::Handle(MUserMessages::SMsg reply) {
    for (const auto& message : ReadList<UserMessage>(reply.Data)) PutIfAbsent(Messages, &UserMessage::ID, message);
    Received<UserMessage>(!reply.Data.empty() && reply.IsLastMessage);
    co_return;
}

Routine DataLayer::Handle(MDevPendingRewards::SMsg reply) {
    const std::vector<std::string>& claimed = UserGameData->ClaimedDevPendingRewards;
    for (const auto& reward : ReadList<DevPendingRewardsData>(reply.Data))
        if (std::ranges::find(claimed, reward->PID) == claimed.end())
            PutIfAbsent(DevPendingRewards, &DevPendingRewardsData::PID, reward);
    Received<DevPendingRewardsData>(!reply.Data.empty());
    co_return;
}

Routine DataLayer::Handle(MDevUserMessages::SMsg reply) {
    const std::vector<std::string>& claimed = UserGameData->ClaimedDevMessages;
    for (const auto& message : ReadList<DevUserMessageData>(reply.Data))
        if (std::ranges::find(claimed, message->ID) == claimed.end())
            Put(DevMessages, &DevUserMessageData::ID, message);
    Received<DevUserMessageData>(!reply.Data.empty());
    co_return;
}

Routine DataLayer::Handle(MUserQuests::SMsg reply) {
    if (TakeList(PlayerQuests, &PlayerQuestData::PID, reply.Data)) {
        // The list comes again after each visit to the map, but it is to be renewed only once.
        TimerManager::ClearTimer(QuestRefreshTimer);
        QuestRefreshTimer = TimerManager::AddTimerAtSpecifiedTime(reply.QuestRefreshTimestamp, this, [] {
            Dispatcher::Send(MUserQuests::CMsg{.UserID = OrvaneAccounts::UserID()});
        });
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
    if (TakeList(PAUConversionData, &PlayerPAUConversionData::Condition, reply.Data)) CountThisSession();
    co_return;
}

void DataLayer::CountThisSession() {
    AddPAUConversionData(PAUConversionCondition::PlayForXSessions, 1, true);
    AddPAUConversionData(PAUConversionCondition::NoPremiumGachaAfterXSessions, 1, true);
    constexpr int kSeconds = 300;
    TimerManager::AddTimer(kSeconds, 0, this,
                           [this] { AddPAUConversionData(PAUConversionCondition::PlayForXSeconds, kSeconds, true); });
    const std::vector<double>& launches = *UserGameData->LaunchTimes;
    if (launches.size() > 1)
        AddPAUConversionData(PAUConversionCondition::ReturnAfterXSeconds, engine::ToInt(launches[1] - launches[0]),
                             false);
}

void DataLayer::AddPAUConversionData(PAUConversionCondition condition, int value, bool increment) {
    if (!PAUConversionData.ContainsKey(condition)) {
        auto counter = std::make_shared<PlayerPAUConversionData>();
        counter->Condition = condition;
        counter->Value = 0;
        PAUConversionData.Add(condition, counter);
    }
    PlayerPAUConversionData& counter = *PAUConversionData[condition];
    counter.Value = increment ? value + counter.Value : value;
    Dispatcher::Send(
        MPAUUpdate::CMsg{.UserID = OrvaneAccounts::UserID(), .Condition = condition, .Value = counter.Value});
}

// ---- Sent by itself. What changes a list waits until the list is there ----

Routine DataLayer::Handle(MAchievementStatus::SMsg push) {
    TakeStatus(PlayerAchievements, push.Data, AchievementCompleteEvent);
    co_return;
}

Routine DataLayer::Handle(MQuestStatus::SMsg push) {
    co_await Until(IsLoaded<PlayerQuestData>);
    TakeStatus(PlayerQuests, push.Data, QuestCompleteEvent);
}

Routine DataLayer::Handle(MPendingRewardUpdate::SMsg push) {
    co_await Until(IsLoaded<PendingRewardsData>);
    for (const auto& reward : ReadList<PendingRewardsData>(push.Data)) {
        const bool is_new = Put(PendingRewards, &PendingRewardsData::PID, reward);
        // From its expiration on it can be claimed, until it is removed.
        if (is_new && reward->IsExpired() && !reward->IsToBeRemoved())
            IGNotificationSystem::Instance()->Notify(IGNType::StashedReward);
    }
}

Routine DataLayer::Handle(MMessageUpdate::SMsg push) {
    if (push.Data.empty()) co_return;
    for (const auto& message : ReadList<UserMessage>(push.Data))
        if (Put(Messages, &UserMessage::ID, message) && !message->Read)
            IGNotificationSystem::Instance()->Notify(IGNType::NewMessage);
    MessageSystem::Instance()->CheckUrgentMessages();
}

Routine DataLayer::Handle(MDevPendingRewardUpdate::SMsg push) {
    co_await Until(IsLoaded<DevPendingRewardsData>);
    TakeBroadcast(DevPendingRewards, &DevPendingRewardsData::PID, push.Data, UserGameData->ClaimedDevPendingRewards,
                  IGNType::StashedReward);
}

Routine DataLayer::Handle(MDevUserMessageUpdate::SMsg push) {
    co_await Until(IsLoaded<DevUserMessageData>);
    TakeBroadcast(DevMessages, &DevUserMessageData::ID, push.Data, UserGameData->ClaimedDevMessages,
                  IGNType::NewMessage);
}

// ---- The arena's season ----

Routine DataLayer::Handle(MGlobalSeasonLeaderboardData::SMsg reply) {
    if (!reply.Data.empty()) {  // else there is no season
        GlobalSeasonLeaderboardData = ReadRecord<game::GlobalSeasonLeaderboardData>(reply.Data);
        GlobalSeasonLeaderboardData->UpdateConvertedEndTimes();
    }
    Received<game::GlobalSeasonLeaderboardData>();
    co_return;
}

Routine DataLayer::Handle(MGlobalSeasonLeaderboardDataUpdate::SMsg push) {
    co_await Until(IsLoaded<game::GlobalSeasonLeaderboardData>);
    if (push.Data.empty()) co_return;
    const auto season = ReadRecord<game::GlobalSeasonLeaderboardData>(push.Data);
    const auto before = std::exchange(GlobalSeasonLeaderboardData, season);
    season->UpdateConvertedEndTimes();
    if (!before) co_return;
    if (before->SeasonIndex != season->SeasonIndex)
        GlobalLeaderboardSeasonChangeEvent.Raise({before->SeasonIndex, season->SeasonIndex});
    else if (before->Day != season->Day)
        GlobalLeaderboardDayChangeEvent.Raise({before->Day, season->Day});
}

Routine DataLayer::Handle(MUserSeasonLeaderboardRankData::SMsg reply) {
    if (!reply.Data.empty()) SeasonLeaderboardRankData = ReadRecord<UserSeasonLeaderboardRankData>(reply.Data);
    Received<UserSeasonLeaderboardRankData>();
    co_return;
}

Routine DataLayer::Handle(MUserSeasonLeaderboardRankDataUpdate::SMsg push) {
    co_await Until(IsLoaded<UserSeasonLeaderboardRankData>);
    if (!push.Data.empty()) SeasonLeaderboardRankData = ReadRecord<UserSeasonLeaderboardRankData>(push.Data);
}

}  // namespace game
