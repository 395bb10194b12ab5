#pragma once
// The client's copy of the player's records: single records, and collections of creatures, quests, messages and so on.
// Screens and systems read them here. The server has a copy of its own, and that one decides.
//
//   const UserData& user = *DataLayer::Instance()->UserGameData;
//   DataLayer::Instance()->Messages.CollectionChanged.Add(this, &Inbox::OnMessagesChanged);
//
// The records are loaded at login. Before you read them, wait until the data layer exists and UserDataInitialised is
// true. Collections arrive later: for these, wait until DataLoadFinished<TheirRecord>() is true. For creatures, the
// record is MonsterInitData.

#include <typeindex>

#include "core/base/dispatcher.h"
#include "core/record/base_data_layer.h"
#include "core/record/observable_dictionary.h"
#include "data/messages/records.h"
#include "data/records/player_pau_conversion_data.h"
#include "data/records/user_data.h"
#include "online/clock/every_midnight.h"

namespace game {

class FactionData;
class GlobalSeasonLeaderboardData;
class MonsterData;
class MonsterInitData;
class PendingRewardsData;
class PlayerAchievementData;
class PlayerGeneratorData;
class PlayerIncubatorData;
class PlayerQuestData;
class PlayerTBDraftData;
class UserBoosterData;
class UserChallengeEventData;
class UserCurrencyData;
class UserDailySubscriptionData;
class UserKeyData;
class UserMessage;
class UserPvPData;
class UserSeasonLeaderboardRankData;

class DataLayer;
template <class... M>
using DataLayerOfReplies = BaseDataLayer<DataLayer, IMessageHandler<M, MsgSender::Server>...>;

class DataLayer final
    : public DataLayerOfReplies<MUserLogin, MUserData, MUserCohorts, MUserCurrency, MUserBoosterData,
                                MUserChallengeEventData, MUserDailySubscriptionData, MGlobalSeasonLeaderboardData,
                                MUserSeasonLeaderboardRankData, MUserPvPData, MPvPTrophiesLoseIfClose, MKeyData,
                                MGetFactionData, MUserMonsterCollection, MUserAchievements, MUserPendingRewards,
                                MUserMessages, MDevPendingRewards, MDevUserMessages, MUserQuests, MUserDrafts,
                                MUserIncubators, MUserGenerators, MUserPAUConversion, MAchievementStatus, MQuestStatus,
                                MPendingRewardUpdate, MMessageUpdate, MDevPendingRewardUpdate, MDevUserMessageUpdate,
                                MGlobalSeasonLeaderboardDataUpdate, MUserSeasonLeaderboardRankDataUpdate> {
public:
    DataLayer();

    // ---- Records ----
    // Null until they arrive; the two about the arena's season can stay null. A later reply replaces the whole record,
    // so observe the type of the record, not the object.
    std::shared_ptr<UserData> UserGameData;
    std::shared_ptr<game::UserCurrencyData> UserCurrencyData;
    std::shared_ptr<game::UserKeyData> UserKeyData;
    std::shared_ptr<UserSeasonLeaderboardRankData> SeasonLeaderboardRankData;  // the player's ranks in the arena
    std::shared_ptr<game::GlobalSeasonLeaderboardData> GlobalSeasonLeaderboardData;
    std::shared_ptr<UserPvPData> PvPData;
    std::shared_ptr<game::UserBoosterData> UserBoosterData;
    std::shared_ptr<game::UserDailySubscriptionData> UserDailySubscriptionData;
    std::shared_ptr<game::UserChallengeEventData> UserChallengeEventData;
    std::shared_ptr<game::FactionData> FactionData;  // never null
    std::string UserRegion;

    // ---- Collections ----
    ObservableDictionary<int, MonsterInitData> PlayerMonsterInitData;  // creatures as they are stored, by instance id
    ObservableDictionary<int, MonsterData> PlayerMonsters;             // the same creatures with all derived values
    ObservableDictionary<unsigned, PlayerAchievementData> PlayerAchievements;
    ObservableDictionary<std::string, PendingRewardsData> PendingRewards;        // unclaimed, in the stash or elsewhere
    ObservableDictionary<std::string, DevPendingRewardsData> DevPendingRewards;  // new gifts, not yet in the stash
    ObservableDictionary<unsigned, PlayerQuestData> PlayerQuests;
    ObservableDictionary<unsigned, PlayerTBDraftData> PlayerDrafts;
    ObservableDictionary<int, PlayerIncubatorData> PlayerIncubators;
    ObservableDictionary<std::string, UserMessage> Messages;            // the inbox
    ObservableDictionary<std::string, DevUserMessageData> DevMessages;  // new messages, not yet in the inbox
    ObservableDictionary<PAUConversionCondition, PlayerPAUConversionData> PAUConversionData;
    ObservableDictionary<int, PlayerGeneratorData> PlayerGenerators;

    // Adds `value` to a counter that can trigger special offers, or without `increment`, sets the counter to it. Also
    // tells the server.
    void AddPAUConversionData(PAUConversionCondition condition, int value, bool increment);

    // ---- Events ----
    struct PIDArgs {
        unsigned PID;
    };
    struct LeaderboardSeasonArgs {
        int OldSeasonIndex, NewSeasonIndex;
    };
    struct LeaderboardDayArgs {
        int OldDay, NewDay;
    };
    engine::Event<const PIDArgs&> AchievementCompleteEvent, QuestCompleteEvent;
    engine::Event<> QuestsArrived;    // the whole list has arrived, for example at midnight
    engine::Event<> MessagesArrived;  // the server has sent new messages
    engine::Event<const LeaderboardSeasonArgs&> GlobalLeaderboardSeasonChangeEvent;
    engine::Event<const LeaderboardDayArgs&> GlobalLeaderboardDayChangeEvent;

    // ---- Loading: data_layer_load.cpp ----
    engine::Routine Initialise();                    // logs in, then loads the collections in the background
    static inline bool UserDataInitialised = false;  // the login is complete; collections may still be loading

    // The loading state of one type of records.
    struct DataLoadMetaData {
        bool DataRecieved = false;  // a reply has arrived since the last SendDataRequest()
        bool Finished = false;      // nothing is left to load
        bool Outdated = false;      // the pages that have arrived are out of date: loading must start over
        engine::TaskHandle LoadCoroutine;
    };
    engine::OrderedMap<std::type_index, DataLoadMetaData> LoadMetaData;
    template <class T>
    bool DataLoadFinished() const {
        const DataLoadMetaData* load = LoadMetaData.Find(typeid(T));
        return load && load->Finished;
    }
    template <class T>
    bool DataRecieveFinished() const {
        const DataLoadMetaData* load = LoadMetaData.Find(typeid(T));
        return load && load->DataRecieved;
    }

    // These empty the list and load it again.
    engine::Routine RefreshPendingRewards();
    engine::Routine RefreshMessages();
    engine::Routine RefreshDevPendingRewards();
    engine::Routine RefreshDevMessages();
    engine::Routine RefreshDrafts();
    // These request the record again.
    engine::Routine RefreshUserSeasonLeaderboardRankData();
    engine::Routine RefreshGlobalSeasonLeaderboardData();
    engine::Routine RefreshFactionData();

    DESCRIBE(DataLayer)

private:
    template <class... T>
    void InitLoadMetaData();
    template <class T>
    DataLoadMetaData& Load() {
        if (DataLoadMetaData* load = LoadMetaData.Find(typeid(T))) return *load;
        throw std::out_of_range("records of this type are not loaded, or not yet");
    }
    template <class T>
    void Received(bool is_complete = true);  // a reply has been applied; false: the list isn't complete yet
    template <class R>
    void TakeRecord(std::shared_ptr<R>& record, const std::string& text);
    // Replaces all `records` with the list in `text`. If `text` is empty, returns false and keeps the old records.
    template <class K, class R, class Field>
    bool TakeList(ObservableDictionary<K, R>& records, Field R::* key, const std::string& text);
    engine::Routine LoadUserData();
    engine::Routine MakeBackups();
    template <class K, class Msg>
    engine::Routine SendDataRequest(Msg msg);
    template <class K>
    engine::TaskHandle StartLoad(engine::Routine load);
    template <class K, class Key>
    engine::Routine RefreshList(ObservableDictionary<Key, K> DataLayer::* list, engine::Routine (DataLayer::*load)());

    engine::Routine LoadUserMonsterCollectionData();
    engine::Routine LoadUserAchievementData();
    engine::Routine LoadPendingRewards();
    engine::Routine LoadMessages();
    engine::Routine LoadDevPendingRewards();
    engine::Routine LoadDevMessages();
    engine::Routine LoadUserQuestData();
    engine::Routine LoadUserDraftData();
    engine::Routine LoadIncubatorData();
    engine::Routine LoadGeneratorData();
    engine::Routine LoadPAUConversionData();

    // ---- Replies and pushes from the server: data_layer_replies.cpp, data_layer_lists.cpp ----
    engine::Routine Handle(MUserLogin::SMsg reply) override;
    engine::Routine Handle(MUserData::SMsg reply) override;
    engine::Routine Handle(MUserCohorts::SMsg reply) override;
    engine::Routine Handle(MUserCurrency::SMsg reply) override;
    engine::Routine Handle(MUserBoosterData::SMsg reply) override;
    engine::Routine Handle(MUserChallengeEventData::SMsg reply) override;
    engine::Routine Handle(MUserDailySubscriptionData::SMsg reply) override;
    engine::Routine Handle(MGlobalSeasonLeaderboardData::SMsg reply) override;
    engine::Routine Handle(MUserSeasonLeaderboardRankData::SMsg reply) override;
    engine::Routine Handle(MUserPvPData::SMsg reply) override;
    engine::Routine Handle(MPvPTrophiesLoseIfClose::SMsg reply) override;
    engine::Routine Handle(MKeyData::SMsg reply) override;
    engine::Routine Handle(MGetFactionData::SMsg reply) override;
    engine::Routine Handle(MUserMonsterCollection::SMsg reply) override;
    engine::Routine Handle(MUserAchievements::SMsg reply) override;
    engine::Routine Handle(MUserPendingRewards::SMsg reply) override;
    engine::Routine Handle(MUserMessages::SMsg reply) override;
    engine::Routine Handle(MDevPendingRewards::SMsg reply) override;
    engine::Routine Handle(MDevUserMessages::SMsg reply) override;
    engine::Routine Handle(MUserQuests::SMsg reply) override;
    engine::Routine Handle(MUserDrafts::SMsg reply) override;
    engine::Routine Handle(MUserIncubators::SMsg reply) override;
    engine::Routine Handle(MUserGenerators::SMsg reply) override;
    engine::Routine Handle(MUserPAUConversion::SMsg reply) override;
    engine::Routine Handle(MAchievementStatus::SMsg push) override;
    engine::Routine Handle(MQuestStatus::SMsg push) override;
    engine::Routine Handle(MPendingRewardUpdate::SMsg push) override;
    engine::Routine Handle(MMessageUpdate::SMsg push) override;
    engine::Routine Handle(MDevPendingRewardUpdate::SMsg push) override;
    engine::Routine Handle(MDevUserMessageUpdate::SMsg push) override;
    engine::Routine Handle(MGlobalSeasonLeaderboardDataUpdate::SMsg push) override;
    engine::Routine Handle(MUserSeasonLeaderboardRankDataUpdate::SMsg push) override;

    void CountThisSession();

    TimerManager::TimerHandle QuestRefreshTimer;
    EveryMidnight midnight_;

    static inline const bool reset_ = engine::Loop::OnReload([] { UserDataInitialised = false; });
};

}  // namespace game
