// Loading: the login requests one record after the other, then the lists load in the background.

#include "content/catalogue/achievements.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/monsters.h"
#include "content/tables/quest_objective_data_table.h"
#include "content/util/time_text.h"
#include "core/game_session.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_handlers.h"
#include "data/monsters/monster_collection.h"
#include "data/records/cohort_data.h"
#include "data/records/dev_broadcasts.h"
#include "data/records/faction_data.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_achievement_data.h"
#include "data/records/player_generator_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/player_quest_data.h"
#include "data/records/player_tb_draft_data.h"
#include "data/records/season_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_challenge_event_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_daily_subscription_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_message.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/feature_controller.h"
#include "data/storage/data_encryption.h"
#include "data/storage/remote_data_saver.h"
#include "data/upgrade/save_upgrade_controller.h"
#include "engine/base/log.h"
#include "engine/platform/http.h"
#include "online/orvane_accounts.h"
#include "online/server_connector.h"

using engine::Async;
using engine::Routine;
using engine::Until;

namespace game {
namespace {

constexpr float kWarningDelay = 20;  // seconds online, after which the log mentions a request without an answer
constexpr int kPageSize = 5;         // items on each page of the longer lists; the server uses the same number

// Reads `UserGameData` unchecked, so call it only after the user record has arrived.
double AccountCreationTime() {
    return UtilityMethods::ConvertTimeFromUnix(DataLayer::Instance()->UserGameData->SaveCreationTime);
}

}  // namespace

// ---- Requests ----

template <class... T>
void DataLayer::InitLoadMetaData() {
    // Every type needs its entry before its first request, because `Load()` throws for an unknown
    // one. The entries stay for the life of the layer, so a second `Initialise()` on the same
    // object ends in the exception here.
    for (const std::type_index type : {std::type_index(typeid(T))...})
        if (!LoadMetaData.TryAdd(type, {})) throw std::invalid_argument("this type is loaded already");
}

// The flag is reset before the request is sent, because the server may answer before Send returns.
template <class K, class Msg>
Routine DataLayer::SendDataRequest(Msg msg) {
    // The flag belongs to the type of record and not to this request, so any reply of that type
    // ends the wait, whichever request it answers.
    Load<K>().DataRecieved = false;
    Dispatcher::Send(std::move(msg));
    const auto is_here = [this] { return Load<K>().DataRecieved; };
    double online_since = engine::Clock::RealNow();
    co_await Until([&] {
        const double now = engine::Clock::RealNow();
        // Being offline restarts the count, so only an unbroken connection leads to the warning.
        // For a request sent at 100 with the network away from 110 to 130, the warning comes at
        // 150 and not at 120.
        if (!engine::NetworkReachable()) online_since = now;
        return is_here() || now >= online_since + kWarningDelay;
    });
    if (is_here()) co_return;
    engine::LogError("No answer yet to " + MessageID<Msg>());
    // The warning changes nothing else: the request isn't sent again and there is no time limit.
    // During the login, this means that the next request waits as well.
    co_await Until(is_here);
}

template <class K>
engine::TaskHandle DataLayer::StartLoad(Routine load) {
    // The handle is kept so that `RefreshPendingRewards()` can tell whether a load is running, and
    // can wait for it.
    return Load<K>().LoadCoroutine = Start(std::move(load));
}

// ---- The login ----

Routine DataLayer::Initialise() {
    // Awaited before anything is requested, so no record is read until the upgrade has finished.
    co_await SaveUpgradeController::RunSaveUpgrade();
    engine::Object::Create("CurrencyRewardHandler")->Add<CurrencyRewardHandler>();
    engine::Object::Create("PlayerRewardHandler")->Add<PlayerRewardHandler>();
    MonsterCollection::ForceInitSingleton();  // must exist before the first creature arrives as a reward

    InitLoadMetaData<MUserLogin, UserData, game::UserCurrencyData, game::UserKeyData, game::UserBoosterData,
                     game::UserChallengeEventData, game::FactionData, CohortData, MonsterInitData,
                     PlayerAchievementData, PendingRewardsData, DevPendingRewardsData, PlayerQuestData,
                     PlayerTBDraftData, PlayerIncubatorData, UserMessage, DevUserMessageData, PlayerGeneratorData,
                     PlayerPAUConversionData, UserSeasonLeaderboardRankData, game::GlobalSeasonLeaderboardData,
                     UserPvPData, game::UserDailySubscriptionData>();
    // The flag below may be set only after this, as readers take it to mean that the records are
    // there. The background loads need it too: they read the creature count and the creation time
    // from `UserGameData`.
    co_await LoadUserData();
    UserDataInitialised = true;

    // From here on nothing is awaited. The loads run side by side and may finish in any order.
    StartLoad<MonsterInitData>(LoadUserMonsterCollectionData());
    StartLoad<PlayerAchievementData>(LoadUserAchievementData());
    StartLoad<PlayerQuestData>(LoadUserQuestData());
    StartLoad<PlayerIncubatorData>(LoadIncubatorData());
    StartLoad<PlayerGeneratorData>(LoadGeneratorData());
    StartLoad<PlayerPAUConversionData>(LoadPAUConversionData());
    // These use plain `Start`, because each refresh calls `StartLoad` itself for the load inside
    // it. `StartLoad` here would put the outer routine where the handle of that load belongs.
    Start(RefreshDevPendingRewards());
    Start(RefreshDevMessages());
    Start(RefreshPendingRewards());
    Start(RefreshMessages());
    Start(RefreshDrafts());
    Start(MakeBackups());
}

namespace {

// Ends the game if the records are damaged. Otherwise the player would go on, and lose all progress from here on.
Async<void> EndGameIfDamaged(Async<bool> backup) {
    // A result of true means that the backup was made and there is nothing to do. Callers don't
    // wait for this routine, so it has to report the failure itself.
    if (co_await backup) co_return;
    ServerConnector::Instance()->CriticalError(
        ErrorType::ServerBackendConnectionFailure,
        "the player's progress is damaged; the next start continues with a backup", "");
}

}  // namespace

// Makes a backup once all records have been read, and another one each day. If the disk damages the records, the game
// returns to the latest backup.
Routine DataLayer::MakeBackups() {
    // A backup made earlier could miss damage in a list that hasn't been read yet. The gifts and
    // messages from the developers aren't part of the condition, so they don't hold it up.
    co_await Until([this] {
        return DataLoadFinished<MonsterInitData>() && DataLoadFinished<PlayerAchievementData>() &&
               DataLoadFinished<PlayerQuestData>() && DataLoadFinished<PlayerIncubatorData>() &&
               DataLoadFinished<PlayerGeneratorData>() && DataLoadFinished<PlayerPAUConversionData>() &&
               DataLoadFinished<PendingRewardsData>() && DataLoadFinished<UserMessage>() &&
               DataLoadFinished<PlayerTBDraftData>();
    });
    services::RecordStore* cloud = RemoteDataSaver::Instance()->DefaultDatabase;
    // Without a store there is no backup now and none at midnight either.
    if (!cloud) co_return;
    EndGameIfDamaged(cloud->MakeBackup());
    // The daily backup is scheduled without waiting for the result of the first one.
    midnight_.Call(this, [cloud] { EndGameIfDamaged(cloud->MakeDailyBackup()); });
}

// Strictly one request after the other: each must be answered before the next is sent, so one
// missing answer holds up the whole login. The order matters where a later step reads an earlier
// record.
Routine DataLayer::LoadUserData() {
    const std::string id = OrvaneAccounts::UserID();
    // The login has no record of its own, so its message type serves as the key for the loading
    // state.
    co_await SendDataRequest<MUserLogin>(MUserLogin::CMsg{.Account = DataEncryption::Instance()->Encrypt(id)});
    GameSession::Progress.Raise(0.71f);
    co_await SendDataRequest<UserData>(MUserData::CMsg{.UserID = id});
    GameSession::Progress.Raise(0.72f);
    co_await SendDataRequest<CohortData>(MUserCohorts::CMsg{.UserID = id});
    GameSession::Progress.Raise(0.73f);
    // Started but not awaited, so the login goes on while the cohorts are applied to the content.
    Start(ContentLayer::Instance()->ApplyCohortData());
    co_await SendDataRequest<game::UserCurrencyData>(MUserCurrency::CMsg{.UserID = id});
    GameSession::Progress.Raise(0.74f);
    co_await SendDataRequest<game::UserBoosterData>(MUserBoosterData::CMsg{.UserID = id});
    co_await SendDataRequest<game::UserChallengeEventData>(MUserChallengeEventData::CMsg{.UserID = id});
    co_await SendDataRequest<game::UserDailySubscriptionData>(MUserDailySubscriptionData::CMsg{.UserID = id});
    GameSession::Progress.Raise(0.75f);
    // This needs the user record requested above. While the arena is locked, neither season record
    // is requested here, so don't wait for these two without checking the feature first.
    if (FeatureController::IsFeatureUnlocked(Feature::PlayArena, UserGameData.get())) {
        co_await RefreshGlobalSeasonLeaderboardData();
        co_await RefreshUserSeasonLeaderboardRankData();
    }
    co_await SendDataRequest<UserPvPData>(MUserPvPData::CMsg{.UserID = id});
    GameSession::Progress.Raise(0.76f);
    co_await SendDataRequest<game::UserKeyData>(MKeyData::CMsg{.UserID = id});
    co_await RefreshFactionData();
}

// This and the next two return the request's own routine, so awaiting them waits for the reply.
// The old record stays readable until then, and `Finished` isn't reset, so it can't tell whether
// the new record is here.
Routine DataLayer::RefreshGlobalSeasonLeaderboardData() {
    return SendDataRequest<game::GlobalSeasonLeaderboardData>(
        MGlobalSeasonLeaderboardData::CMsg{.UserID = OrvaneAccounts::UserID()});
}
Routine DataLayer::RefreshUserSeasonLeaderboardRankData() {
    return SendDataRequest<UserSeasonLeaderboardRankData>(
        MUserSeasonLeaderboardRankData::CMsg{.UserID = OrvaneAccounts::UserID()});
}
Routine DataLayer::RefreshFactionData() {
    return SendDataRequest<game::FactionData>(MGetFactionData::CMsg{.UserID = OrvaneAccounts::UserID()});
}

// ---- Lists, loaded in the background ----

Routine DataLayer::LoadUserMonsterCollectionData() {
    // The table is awaited before the request and not after it, because the handler passes the
    // creatures on as soon as the reply comes, without checking for the table.
    co_await Until(ContentLayer::IsTableLoaded<ContentMonsterData>);
    co_await SendDataRequest<MonsterInitData>(MUserMonsterCollection::CMsg{
        .UserID = OrvaneAccounts::UserID(), .ExpectedMonsterCount = UserGameData->monster_count});
}

Routine DataLayer::LoadUserAchievementData() {
    co_await Until(ContentLayer::IsTableLoaded<ContentAchievementData>);
    // The index counts items, not pages: twelve achievements take requests at 0, 5 and 10. The
    // loop has no count of its own and ends when the handler reports the last page.
    for (int index = 0; !DataLoadFinished<PlayerAchievementData>(); index += kPageSize) {
        // A frame passes between two pages, so that a long list doesn't take up a single frame.
        if (index > 0) co_await engine::NextFrame();
        co_await SendDataRequest<PlayerAchievementData>(
            MUserAchievements::CMsg{.UserID = OrvaneAccounts::UserID(), .Index = index});
    }
}

Routine DataLayer::LoadUserQuestData() {
    // The handler doesn't check for the objectives, so they must be ready before the quests are
    // requested.
    co_await Until([] { return QuestObjectiveDataTable::Instance()->IsInitialised; });
    co_await SendDataRequest<PlayerQuestData>(MUserQuests::CMsg{.UserID = OrvaneAccounts::UserID()});
}
Routine DataLayer::LoadUserDraftData() {
    co_await Until(ContentLayer::IsTableLoaded<ContentTBDraftData>);
    co_await SendDataRequest<PlayerTBDraftData>(MUserDrafts::CMsg{.UserID = OrvaneAccounts::UserID()});
}
// Incubators, generators and the counters for offers wait for no content table; their requests go
// out at once.
Routine DataLayer::LoadIncubatorData() {
    return SendDataRequest<PlayerIncubatorData>(MUserIncubators::CMsg{.UserID = OrvaneAccounts::UserID()});
}
Routine DataLayer::LoadGeneratorData() {
    return SendDataRequest<PlayerGeneratorData>(MUserGenerators::CMsg{.UserID = OrvaneAccounts::UserID()});
}
Routine DataLayer::LoadPAUConversionData() {
    return SendDataRequest<PlayerPAUConversionData>(MUserPAUConversion::CMsg{.UserID = OrvaneAccounts::UserID()});
}

// ---- Lists that can be loaded again ----

template <class K, class Key>
Routine DataLayer::RefreshList(ObservableDictionary<Key, K> DataLayer::* list, Routine (DataLayer::*load)()) {
    // The state is reset before the list is emptied, so observers of the clearing already see it
    // as not loaded, and pushes that wait for the list hold off until the new one is complete.
    Load<K>() = {};
    (this->*list).Clear();
    // Awaiting the load means that whoever awaits the refresh continues with a filled list.
    co_await StartLoad<K>((this->*load)());
}

// Only one load may run at a time, because the pages of two would mix. A load that is running starts over.
Routine DataLayer::RefreshPendingRewards() {
    DataLoadMetaData& load = Load<PendingRewardsData>();
    if (!load.LoadCoroutine) co_return co_await RefreshList(&DataLayer::PendingRewards, &DataLayer::LoadPendingRewards);
    // `Finished` must be false, or the running loop could end instead of starting over. `Outdated`
    // makes the handler drop the page that is still on its way. If that is the page at 10, it is
    // thrown away and the next request is for 0. The caller then waits for the same load.
    load.Finished = false;
    load.Outdated = true;
    PendingRewards.Clear();
    co_await load.LoadCoroutine;
}
Routine DataLayer::RefreshMessages() {
    return RefreshList(&DataLayer::Messages, &DataLayer::LoadMessages);
}
Routine DataLayer::RefreshDevPendingRewards() {
    return RefreshList(&DataLayer::DevPendingRewards, &DataLayer::LoadDevPendingRewards);
}
Routine DataLayer::RefreshDevMessages() {
    return RefreshList(&DataLayer::DevMessages, &DataLayer::LoadDevMessages);
}
Routine DataLayer::RefreshDrafts() {
    return RefreshList(&DataLayer::PlayerDrafts, &DataLayer::LoadUserDraftData);
}

Routine DataLayer::LoadPendingRewards() {
    for (int index = 0; !DataLoadFinished<PendingRewardsData>(); index += kPageSize) {
        if (index > 0) co_await engine::NextFrame();
        // The flag is read and cleared in one step, before the request goes out; otherwise the
        // handler would drop the new first page too. No older page can still be due here, because
        // the request before it has been answered.
        if (std::exchange(Load<PendingRewardsData>().Outdated, false)) {
            index = 0;
            PendingRewards.Clear();
        }
        co_await SendDataRequest<PendingRewardsData>(
            MUserPendingRewards::CMsg{.UserID = OrvaneAccounts::UserID(), .Index = index});
    }
}

Routine DataLayer::LoadMessages() {
    // The request has no index, so each round asks for the inbox from the start until a reply
    // completes it. Messages from earlier rounds are kept and not added twice.
    for (bool again = false; !DataLoadFinished<UserMessage>(); again = true) {
        if (again) co_await engine::NextFrame();
        co_await SendDataRequest<UserMessage>(MUserMessages::CMsg{.UserID = OrvaneAccounts::UserID()});
    }
}

// Sent once, without pages. The creation time is read when the request is built, so the user
// record must have arrived before this is called.
Routine DataLayer::LoadDevPendingRewards() {
    return SendDataRequest<DevPendingRewardsData>(
        MDevPendingRewards::CMsg{.AccountCreationTime = AccountCreationTime()});
}
Routine DataLayer::LoadDevMessages() {
    return SendDataRequest<DevUserMessageData>(MDevUserMessages::CMsg{.AccountCreationTime = AccountCreationTime()});
}

}  // namespace game
