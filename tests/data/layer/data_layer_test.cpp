// The data layer with a fake server, which notes the requests, and usually answers them one frame later.

#include "data/layer/data_layer.h"
#include "data/layer/stash.h"

#include "content/catalogue/achievements.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/monsters.h"
#include "content/tables/player_levels_data_table.h"
#include "content/tables/quest_objective_data_table.h"
#include "core/record/serialisable_data_list.h"
#include "data/monsters/monster_data.h"
#include "data/records/cohort_data.h"
#include "data/records/dev_broadcasts.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_achievement_data.h"
#include "data/records/player_generator_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/player_quest_data.h"
#include "data/records/player_tb_draft_data.h"
#include "data/records/season_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_key_data.h"
#include "data/records/user_message.h"
#include "data/records/user_pvp_data.h"
#include "engine/base/log.h"
#include "online/clock/standing_clock.h"
#include "online/clock/timer_manager.h"
#include "online/cloud_test.h"

using namespace game;
using engine::Loop::RunFrames;
using engine::Loop::RunUntil;
using engine::Loop::Step;

namespace {

// Shared by the handlers of all tests, so the fixture clears it before each one.
std::string asked;  // requests in their order, separated by spaces

// Plays the server for one kind of message: it notes the request, waits `frames` frames and sends
// what `reply` returns.
template <class M>
class Answer : public ListenerHandlerComponent<IMessageHandler<M, MsgSender::Client>> {
public:
    using Reply = std::function<typename M::SMsg(const typename M::CMsg& request)>;
    std::string name;
    Reply reply;
    int frames = 1;

    // The request is taken by value because the routine goes on after the sender has returned; a
    // reference could be dangling by the time of the reply.
    engine::Routine Handle(M::CMsg request) override {
        // Noted on arrival, before the wait, so `asked` shows the order of the requests and not of
        // the answers.
        asked += name + " ";
        co_await engine::Frames(frames);
        // The reply is made after the wait, so it shows the test's data as they are at that
        // moment, including changes made since the request.
        Dispatcher::Send(reply(request));
    }
};

class CounterUpdates : public ListenerHandlerComponent<IMessageHandler<MPAUUpdate, MsgSender::Client>> {
public:
    engine::Routine Handle(MPAUUpdate::CMsg request) override {
        asked += std::to_string(int(request.Condition)) + "=" + std::to_string(request.Value) + " ";
        co_return;
    }
};

template <class R>
std::string ListOf(const std::vector<std::shared_ptr<R>>& records) {
    return engine::ToJson(SerialisableDataList<R>(records));
}

std::shared_ptr<PendingRewardsData> Reward(const std::string& pid) {
    auto reward = std::make_shared<PendingRewardsData>();
    reward->PID = pid;
    return reward;
}

template <class R>
std::shared_ptr<R> Task(unsigned pid, int progress, bool done = false) {
    auto task = std::make_shared<R>();
    task->PID = pid;
    task->Progress = progress;
    // R may have one of these flags or the other. A line whose member is missing is dropped at
    // compile time, so one helper builds both achievements and quests.
    if constexpr (requires { task->RewardsCollected; }) task->RewardsCollected = done;
    if constexpr (requires { task->Completed; }) task->Completed = done;
    return task;
}

constexpr double kNow = 63'800'000'000;  // server time of the tests

class DataLayerTest : public CloudTest {
protected:
    void SetUp() override {
        CloudTest::SetUp();
        asked.clear();
        clock.emplace(kNow);
        layer = DataLayer::Instance();
        QuestObjectiveDataTable::Instance()->IsInitialised = true;
        PlayerLevelsDataTable::Instance()->Fill(R"({"DataList":[{"PID":0},{"PID":4},{"PID":7}]})");
        ContentLayer& content = *ContentLayer::Instance();
        content.AddTable<ContentMonsterData>().IsLoaded = true;
        content.AddTable<ContentAchievementData>().IsLoaded = true;
        content.AddTable<ContentTBDraftData>().IsLoaded = true;

        Replies<MUserLogin>("login", [](auto&) { return MUserLogin::SMsg{.UserId = "keeper"}; });
        // Reads `user` when the request is answered, so a test can still change it after SetUp but
        // before the login. The handlers for cohorts and purse work the same way.
        Replies<MUserData>("user", [this](auto&) { return MUserData::SMsg{.Data = user, .Region = "Duskmere"}; });
        Replies<MUserCohorts>("cohorts", [this](auto&) { return cohorts; });
        Replies<MUserCurrency>("purse", [this](auto&) { return MUserCurrency::SMsg{.Data = purse}; });
        Replies<MUserBoosterData>("boosters");
        Replies<MUserChallengeEventData>("challenges");
        Replies<MUserDailySubscriptionData>("subscriptions");
        Replies<MUserPvPData>("arena");
        Replies<MKeyData>("keys", [](auto&) { return MKeyData::SMsg{.KeyCount = 3}; });
        Replies<MGetFactionData>("houses");

        Replies<MUserMonsterCollection>("monsters");
        Replies<MUserAchievements>("achievements", Page<MUserAchievements>(achievements));
        Replies<MUserQuests>("quests");
        Replies<MUserIncubators>("incubators");
        Replies<MUserGenerators>("generators");
        Replies<MUserPAUConversion>("counters");
        Replies<MUserPendingRewards>("stash", Page<MUserPendingRewards>(stash));
        Replies<MUserMessages>(
            "inbox", [](auto&) { return MUserMessages::SMsg{.Data = R"({"DataList":[]})", .IsLastMessage = true}; });
        Replies<MDevPendingRewards>("gifts");
        Replies<MDevUserMessages>("news");
        Replies<MUserDrafts>("drafts");
    }

    template <class M>
    static M::SMsg Empty(const M::CMsg&) {
        typename M::SMsg message;
        // An empty object reads as a record with default values or as a list without entries.
        if constexpr (requires { message.Data; }) message.Data = "{}";
        return message;
    }
    // Replies with an empty record or list, unless there is a `reply`.
    template <class M>
    Answer<M>* Replies(const char* name, Answer<M>::Reply reply = nullptr) {
        // A second call for the same message takes over from the first. The stash test relies on
        // this: after its own `Replies`, each page is still noted once.
        auto* answer = engine::Object::Create(name)->Add<Answer<M>>();
        answer->name = name;
        answer->reply = reply ? reply : Empty<M>;
        return answer;
    }

    template <class M, class R>
    static Answer<M>::Reply Page(const std::vector<std::shared_ptr<R>>& all) {
        // Holds a reference to the list, which has to outlive the handler; in return, later
        // changes to the list show in the next page.
        return [&all](const typename M::CMsg& request) -> typename M::SMsg {
            // A page has up to five entries. Twelve entries give pages from 0, 5 and 10, the last
            // with two entries. An index beyond the end, as after the list has shrunk, is moved
            // back to the end and gives an empty last page.
            const size_t first = std::min(size_t(request.Index), all.size()), end = std::min(first + 5, all.size());
            typename M::SMsg page;
            page.Data = ListOf<R>({all.begin() + long(first), all.begin() + long(end)});
            page.IsLastMessage = end == all.size();
            return page;
        };
    }

    // Runs the login to its end. The long lists may still be on their way then, so tests that
    // depend on them run a few more frames. A failed ASSERT leaves this function but not the test
    // that called it.
    void Login() {
        layer->Start(layer->Initialise());
        ASSERT_TRUE(RunUntil([] { return DataLayer::UserDataInitialised; }, 30));
    }

    std::optional<StandingClock> clock;
    DataLayer* layer = nullptr;
    std::string user = "{}", purse = "{}";
    MUserCohorts::SMsg cohorts;
    std::vector<std::shared_ptr<PlayerAchievementData>> achievements;
    std::vector<std::shared_ptr<PendingRewardsData>> stash;
};

struct Listener : engine::Component {
    std::string heard;
    void OnDone(const DataLayer::PIDArgs& e) { heard += std::to_string(e.PID) + " "; }
    void OnSeason(const DataLayer::LeaderboardSeasonArgs& e) {
        heard += "season " + std::to_string(e.NewSeasonIndex) + " ";
    }
    void OnDay(const DataLayer::LeaderboardDayArgs& e) { heard += "day " + std::to_string(e.NewDay) + " "; }
};

}  // namespace

TEST_F(DataLayerTest, LoginRequestsOneRecordAfterTheOther) {
    user = R"({"_lvl":4,"_monster_count":2})";
    layer->Start(layer->Initialise());
    ASSERT_TRUE(RunUntil([] { return !asked.empty(); }, 5));
    EXPECT_EQ(asked, "login ");
    EXPECT_FALSE(layer->DataLoadFinished<UserData>());
    ASSERT_TRUE(RunUntil([&] { return layer->DataLoadFinished<UserData>(); }, 5));
    EXPECT_EQ(layer->UserGameData->lvl, 4);
    EXPECT_FALSE(DataLayer::UserDataInitialised);

    ASSERT_TRUE(RunUntil([] { return DataLayer::UserDataInitialised; }, 30));
    EXPECT_EQ(asked,
              "login user cohorts purse boosters challenges subscriptions arena keys houses "
              "monsters achievements quests incubators generators counters gifts news stash inbox drafts ");
    EXPECT_EQ(layer->UserKeyData->keys, 3);
    EXPECT_EQ(layer->UserRegion, "Duskmere");
    EXPECT_FALSE(layer->DataRecieveFinished<GlobalSeasonLeaderboardData>()) << "the arena is locked";
    EXPECT_FALSE(layer->DataLoadFinished<PlayerIncubatorData>()) << "lists load in the background";
    EXPECT_FALSE(layer->DataLoadFinished<MonsterData>()) << "MonsterData is never loaded, but derived";
    Step();
    Step();
    EXPECT_TRUE(layer->DataLoadFinished<PlayerIncubatorData>());
    EXPECT_TRUE(layer->DataLoadFinished<MonsterInitData>());
}

TEST_F(DataLayerTest, MissingReplyIsLogged) {
    // Nobody handles the booster request now. The message comes only after a long wait, hence the
    // high limit below.
    engine::Object::Find("boosters")->Destroy();
    engine::LogCapture log;
    layer->Start(layer->Initialise());
    EXPECT_TRUE(RunUntil([&] { return log.Has("No answer yet to MUserBoosterData+CMsg"); }, 10'000));
}

TEST_F(DataLayerTest, LongListsLoadInPages) {
    for (const char* pid : {"a", "b", "c", "d", "e", "f", "g", "h", "i", "j", "k", "l"}) stash.push_back(Reward(pid));
    Replies<MUserPendingRewards>("stash", Page<MUserPendingRewards>(stash))->frames = 3;
    Login();
    ASSERT_TRUE(RunUntil([&] { return layer->DataLoadFinished<PendingRewardsData>(); }, 20));
    EXPECT_EQ(layer->PendingRewards.Count(), 12);
    EXPECT_EQ(layer->PendingRewards.List().back()->PID.operator const std::string&(), "l");

    // If the list is loaded again while its pages still arrive, late pages of the first load don't count.
    asked.clear();
    Listener* first = engine::Object::Create("First")->Add<Listener>();
    Listener* second = engine::Object::Create("Second")->Add<Listener>();
    const engine::TaskHandle begun = first->Start(layer->RefreshPendingRewards());
    // A refresh empties the list and takes back the finished mark at once, before a page arrives.
    EXPECT_EQ(layer->PendingRewards.Count(), 0);
    EXPECT_FALSE(layer->DataLoadFinished<PendingRewardsData>());
    RunUntil([] { return asked == "stash stash stash "; }, 20);
    // The third page is requested now, but its answer takes three frames and is still on its way
    // when the second load begins. That load starts over at the first page, so three more requests
    // follow and make six. If the late page, which is flagged as the last, were taken as an answer
    // to the new load, it could end that load too early.
    Step();
    const engine::TaskHandle again = second->Start(layer->RefreshPendingRewards());
    ASSERT_TRUE(RunUntil([&] { return !again && !begun; }, 30));
    EXPECT_EQ(asked, "stash stash stash stash stash stash ");
    EXPECT_TRUE(layer->DataLoadFinished<PendingRewardsData>());
    EXPECT_EQ(layer->PendingRewards.Count(), 12);

    // Rewards are claimed after the first page. The others move up on the server, but none of them may be skipped.
    asked.clear();
    const engine::TaskHandle last = second->Start(layer->RefreshPendingRewards());
    ASSERT_TRUE(RunUntil([&] { return layer->PendingRewards.Count() == 5; }, 20));
    // Pages are found by position. With "a" and "b" gone, position 5 holds "h" instead of "f", so
    // a load that simply went on from 5 would miss "f" and "g". The client must end up with the
    // ten that are left, "c" to "l".
    stash.erase(stash.begin(), stash.begin() + 2);
    RemoveFromStash({"a", "b"});
    ASSERT_TRUE(RunUntil([&] { return !last; }, 40));
    EXPECT_EQ(layer->PendingRewards.Count(), 10);
}

// Loads the stash again when the first reward arrives.
struct Impatient : engine::Component {
    void OnChange(const CollectionChange<std::string, PendingRewardsData>& change) {
        // The order of the two conditions matters: a change of another kind, such as clearing the
        // list, must not use up the one chance. Without `done`, the rewards of the reload would
        // start yet another reload, without end.
        if (change.Action == CollectionAction::Add && !std::exchange(done, true))
            Start(DataLayer::Instance()->RefreshPendingRewards());
    }
    bool done = false;
};

TEST_F(DataLayerTest, ListIsCompleteIfItIsReloadedWhileItArrives) {
    stash = {Reward("a"), Reward("b"), Reward("c")};
    auto* observer = engine::Object::Create("Stash")->Add<Impatient>();
    // Attached before the login, so the reload begins inside the notice of the first reward,
    // possibly before the rest of its page has been added.
    layer->PendingRewards.CollectionChanged.Add(observer, &Impatient::OnChange);
    Login();
    RunFrames(10);
    EXPECT_EQ(layer->PendingRewards.Count(), 3);
    EXPECT_TRUE(layer->DataLoadFinished<PendingRewardsData>());
}

TEST_F(DataLayerTest, PushesWaitUntilTheirListIsLoaded) {
    Replies<MUserPendingRewards>("stash", Page<MUserPendingRewards>(stash))->frames = 10;
    stash = {Reward("old")};
    Login();
    Dispatcher::Send(MPendingRewardUpdate::SMsg{.Data = ListOf<PendingRewardsData>({Reward("new")})});
    RunFrames(5);
    // The pushed reward is held back, not lost: when the list arrives, "old" and "new" are both
    // there.
    EXPECT_EQ(layer->PendingRewards.Count(), 0);
    ASSERT_TRUE(RunUntil([&] { return layer->PendingRewards.Count() == 2; }, 20));
    EXPECT_TRUE(layer->PendingRewards.ContainsKey("old"));
    Dispatcher::Send(MPendingRewardUpdate::SMsg{.Data = ListOf<PendingRewardsData>({Reward("third")})});
    EXPECT_EQ(layer->PendingRewards.Count(), 3) << "once the list is loaded, pushes apply at once";
}

TEST_F(DataLayerTest, DamagedRecordStopsTheLoginAndIsLogged) {
    engine::LogCapture log;
    purse = R"({"_SoftCurrency":)";
    layer->Start(layer->Initialise());
    RunFrames(30);
    // Thirty frames are enough for a whole login, so the requests end here because of the damaged
    // purse.
    EXPECT_EQ(asked, "login user cohorts purse ");
    EXPECT_TRUE(log.Has("error 4, ErrorFromBackend: UserCurrencyData"));
    EXPECT_EQ(layer->UserCurrencyData, nullptr);
}

TEST_F(DataLayerTest, LoginWithoutAUserIdIsLogged) {
    engine::LogCapture log;
    // Takes the place of the fixture's handler. Its default reply leaves UserId empty.
    Replies<MUserLogin>("login");
    layer->Start(layer->Initialise());
    RunFrames(2);
    EXPECT_TRUE(log.Has("MUserLogin - SMsg returned null/empty UserId"));
}

TEST_F(DataLayerTest, CohortsAreAddedChangedAndRemoved) {
    const auto cohort = [](const char* name, const char* value) {
        auto cohort = std::make_shared<PlayerCohortData>();
        cohort->CohortName = name;
        cohort->CohortValue = value;
        return cohort;
    };
    user = R"({"_cohort_data":[{"_CohortName":"shop","_CohortValue":"a"},{"_CohortName":"keys","_CohortValue":"b"}]})";
    // "shop" is there already, so it keeps its value "a" instead of the "new" one. "eggs" is
    // added, and "gone" must not be left at the end, so removals have to be applied after
    // additions.
    cohorts.NewCohorts = ListOf<PlayerCohortData>({cohort("shop", "new"), cohort("eggs", "c"), cohort("gone", "d")});
    // A change to a group that the player doesn't have adds nothing, so "unknown" doesn't appear.
    cohorts.ChangedCohorts = ListOf<PlayerCohortData>({cohort("keys", "changed"), cohort("unknown", "e")});
    cohorts.RemovedCohorts = {"gone"};
    Login();
    std::string groups;
    for (const auto& group : layer->UserGameData->CohortData)
        groups += *group->CohortName + "=" + *group->CohortValue + " ";
    EXPECT_EQ(groups, "shop=a keys=changed eggs=c ");
}

TEST_F(DataLayerTest, CompletionEventIsRaisedOnce) {
    ContentLayer::GetTable<ContentAchievementData>()->Add(1).Threshold = 10;
    ContentLayer::GetTable<ContentAchievementData>()->Add(2).Threshold = 10;
    achievements = {Task<PlayerAchievementData>(1, 5)};
    Login();
    RunFrames(3);
    auto* listener = engine::Object::Create("Listener")->Add<Listener>();
    layer->AchievementCompleteEvent.Add(listener, &Listener::OnDone);
    layer->QuestCompleteEvent.Add(listener, &Listener::OnDone);
    const auto send = [&](unsigned pid, int progress, bool collected = false) {
        Dispatcher::Send(MAchievementStatus::SMsg{
            .Data = ListOf<PlayerAchievementData>({Task<PlayerAchievementData>(pid, progress, collected)})});
        return std::exchange(listener->heard, "");
    };
    EXPECT_EQ(send(1, 9), "");
    EXPECT_EQ(send(1, 10), "1 ");
    // The threshold was reached by the update before, so 11 raises nothing, but the progress is
    // still stored.
    EXPECT_EQ(send(1, 11), "");
    EXPECT_EQ(layer->PlayerAchievements[1]->Progress, 11);
    EXPECT_EQ(send(2, 0, true), "2 ")
        << "an achievement that is new to the client must be reported even if it is claimed already";

    Dispatcher::Send(MQuestStatus::SMsg{.Data = ListOf<PlayerQuestData>({Task<PlayerQuestData>(7, 1, true)})});
    EXPECT_EQ(listener->heard, "7 ");
}

TEST_F(DataLayerTest, GiftsAreIgnoredIfClaimedExpiredOrOlderThanTheAccount) {
    // The account is an hour old. Its creation time is stored in milliseconds since 1970.
    const double created = (kNow - 3600 - engine::kUnixEpoch.TotalSeconds()) * 1000;
    user = R"({"_saveCreationTime":)" + std::to_string(created) + R"(,"_claimedDevPendingRewards":["claimed"]})";
    Login();
    RunFrames(3);
    const auto send = [&](const char* pid, double age, double duration) {
        auto gift = std::make_shared<DevPendingRewardsData>();
        gift->PID = pid;
        gift->TimeStamp = kNow - age;
        gift->ValidDuration = duration;
        Dispatcher::Send(MDevPendingRewardUpdate::SMsg{.Data = gift});
        return layer->DevPendingRewards.ContainsKey(pid);
    };
    // Still valid, since its age of 60 seconds is less than the 120 it lasts. The next ones fail
    // one condition each: 4000 is more than the account's 3600 seconds though the gift lasts
    // 10000, then 60 is more than 30, and the last is in the claimed list.
    EXPECT_TRUE(send("hat", 60, 120));
    EXPECT_FALSE(send("before the account", 4000, 10000));
    EXPECT_FALSE(send("too late", 60, 30));
    EXPECT_FALSE(send("claimed", 60, 120));
}

TEST_F(DataLayerTest, NewSeasonIsNotRaisedAsANewDay) {
    Login();
    auto* listener = engine::Object::Create("Listener")->Add<Listener>();
    layer->GlobalLeaderboardSeasonChangeEvent.Add(listener, &Listener::OnSeason);
    layer->GlobalLeaderboardDayChangeEvent.Add(listener, &Listener::OnDay);
    const auto send = [&](int season, int day) {
        GlobalSeasonLeaderboardData data;
        data.SeasonIndex = season;
        data.Day = day;
        Dispatcher::Send(MGlobalSeasonLeaderboardDataUpdate::SMsg{.Data = engine::ToJson(data)});
        return std::exchange(listener->heard, "");
    };
    EXPECT_EQ(send(1, 1), "");
    EXPECT_EQ(layer->GlobalSeasonLeaderboardData, nullptr) << "the push waits until the record is loaded";
    Replies<MGlobalSeasonLeaderboardData>("season");
    layer->Start(layer->RefreshGlobalSeasonLeaderboardData());
    ASSERT_TRUE(RunUntil([&] { return !listener->heard.empty(); }, 10));
    EXPECT_EQ(std::exchange(listener->heard, ""), "season 1 ");
    EXPECT_EQ(send(1, 2), "day 2 ");
    EXPECT_EQ(send(1, 2), "");
    // Season and day both change here, but the season alone is reported.
    EXPECT_EQ(send(2, 3), "season 2 ");
}

TEST_F(DataLayerTest, RequestIsAnsweredAfterItsScreenHasClosed) {
    Login();
    Replies<MGlobalSeasonLeaderboardData>("season");
    auto* screen = engine::Object::Create("Arena")->Add<Listener>();
    screen->Start(layer->RefreshGlobalSeasonLeaderboardData());
    // The screen that began the refresh is gone before the answer comes, so the data layer has to
    // take it in without that screen's help.
    screen->GetObject()->Destroy();
    RunFrames(3);
    EXPECT_TRUE(layer->DataLoadFinished<GlobalSeasonLeaderboardData>());
}

TEST_F(DataLayerTest, CountersContinueFromTheStoredValues) {
    user = R"({"_launchTimes":[100.0,350.9]})";
    Replies<MUserPAUConversion>("counters", [](auto&) {
        return MUserPAUConversion::SMsg{.Data = R"({"DataList":[{"_Condition":2,"_Value":6}]})"};
    });
    engine::Object::Create("Server")->Add<CounterUpdates>();
    Login();
    asked.clear();
    // Counters are sent after their stored values have arrived: 6 sessions become 7, and the
    // counter without a stored value starts at 1. The time away is 350.9 - 100.0 = 250.9 seconds,
    // cut to 250.
    RunFrames(2);
    EXPECT_EQ(asked, "2=7 3=1 1=250 ")
        << "the counters are sessions, sessions without a gacha, and the seconds that the player was away";
    // With true the value is added, 499 and then 100 making 599; with false it replaces the
    // counter, so 7 becomes 0.
    layer->AddPAUConversionData(PAUConversionCondition::TotalRealMoneySpent, 499, true);
    layer->AddPAUConversionData(PAUConversionCondition::TotalRealMoneySpent, 100, true);
    layer->AddPAUConversionData(PAUConversionCondition::PlayForXSessions, 0, false);
    EXPECT_EQ(asked, "2=7 3=1 1=250 5=499 5=599 2=0 ");
}

// Checks whether each quest that arrives is complete.
struct QuestBadge : engine::Component {
    void OnChange(const CollectionChange<unsigned, PlayerQuestData>& change) {
        // Asks during the notice, when quests that follow in the same list may not be there yet.
        for (const auto& [pid, quest] : change.NewItems) shown = shown || quest->Complete();
    }
    bool shown = false;
};

TEST_F(DataLayerTest, QuestIsNotCompleteWhileItsGroupIsLoading) {
    auto daily = std::make_shared<QuestObjectiveGroupMeta>();
    auto group = std::make_shared<QuestObjectiveGroup>();
    daily->PIDs = {1, 2};
    group->objectives.push_back({.PID = 1, .QuestType = QuestType::Completion});
    group->objectives.push_back({.PID = 2, .QuestType = QuestType::DailySpin, .CompletionAmount = 1});
    QuestObjectiveDataTable::Instance()->LoadedGroups.push_back(daily);
    QuestObjectiveDataTable::Instance()->Entries["0"] = group;
    Replies<MUserQuests>("quests",
                         [](auto&) { return MUserQuests::SMsg{.Data = R"({"DataList":[{"_PID":1},{"_PID":2}]})"}; });
    Login();
    RunFrames(2);
    auto* badge = engine::Object::Create("Badge")->Add<QuestBadge>();
    layer->PlayerQuests.CollectionChanged.Add(badge, &QuestBadge::OnChange);
    // The request is sent directly, so the same list arrives again, now with the badge attached.
    // When quest 1 comes in, quest 2 may still be missing, and that gap must not be taken for a
    // finished group.
    Dispatcher::Send(MUserQuests::CMsg());
    RunFrames(2);
    EXPECT_FALSE(badge->shown);
    // Its own progress is enough now, although quest 2 is still open.
    layer->PlayerQuests[1]->Progress = 1;
    EXPECT_TRUE(layer->PlayerQuests[1]->Complete());
}

TEST_F(DataLayerTest, QuestsAreRenewedOnceEvenIfTheirListArrivesAgain) {
    Replies<MUserQuests>("quests",
                         [](auto&) { return MUserQuests::SMsg{.Data = "{}", .QuestRefreshTimestamp = kNow + 60}; });
    Login();
    Dispatcher::Send(MUserQuests::CMsg());
    // The list has now been requested three times, the login included, with the same time for its
    // renewal. That must not lead to three renewals.
    Dispatcher::Send(MUserQuests::CMsg());
    RunFrames(3);
    TimerManager::InternalManager::Instance()->IsInitialised = true;
    asked.clear();
    clock->Set(kNow + 59);
    RunFrames(2);
    EXPECT_EQ(asked, "");
    // One second past the renewal time: one request for quests and one for the inbox, even after
    // five frames.
    clock->Set(kNow + 61);
    RunFrames(5);
    EXPECT_EQ(asked, "quests inbox ");
    // The reply still names kNow + 60, which is past by now, so another renewal is due. It waited
    // for the clock to move on, instead of asking again in each frame.
    clock->Set(kNow + 63);
    RunFrames(5);
    EXPECT_EQ(asked, "quests inbox quests inbox ")
        << "another list must be requested, because the day of this one had ended before it arrived";
}
