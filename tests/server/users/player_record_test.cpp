// Tests of the records that a player gets at login.
#include "content/catalogue/content_layer.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/loader/published_content.h"
#include "content/tables/player_levels_data_table.h"
#include "data/messages/player.h"
#include "data/records/monster_init_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "online/clock/internal_manager.h"
#include "online/clock/timer_manager.h"
#include "server/server_test.h"
#include "services/injected_fault.h"

namespace game {

class PlayerRecordTest : public ServerTest {
protected:
    void SetUp() override {
        ServerTest::SetUp();
        SetTime(1000);
    }
    static void SetTime(double now) { TimerManager::InternalManager::Instance()->CurrentTime = now; }

    // The plain Fetch returns the user's record as an object, while the template below returns the
    // JSON of any other reply, for records that are easier to check as text.
    std::shared_ptr<UserData> Fetch() { return RecordFromJson<UserData>(Ask<MUserData>({}).Data); }
    template <class M>
    engine::Json Fetch(typename M::CMsg request = {}) {
        return engine::Json::parse(Ask<M>(std::move(request)).Data);
    }
};

TEST_F(PlayerRecordTest, PlayersStartOverUntilTheFirstTutorialIsComplete) {
    EXPECT_EQ(Fetch()->lvl, 1);
    EXPECT_EQ(Fetch<MUserMonsterCollection>()["DataList"].size(), 1u) << "a new player has only the ferryman's snail";
    EXPECT_EQ(Fetch<MUserCurrency>()["_SoftCurrency"], 0);
    // Gives the player progress in three records. The next request for the user's data has to undo
    // all of it, since the first tutorial isn't complete.
    Store("user_data", "_lvl", 3);
    Store("user_currency", "_SoftCurrency", 70);
    Store("user_messages", "a", {{"_ID", "a"}});
    EXPECT_EQ(Fetch()->lvl, 1);
    EXPECT_EQ(Stored("user_currency")["_SoftCurrency"], 0);
    EXPECT_TRUE(Stored("user_messages").is_null());
    EXPECT_FALSE(Fetch()->founder);
}

TEST_F(PlayerRecordTest, PlayersKeepTheirRecordsOnceTheFirstTutorialIsComplete) {
    Fetch();
    // From here on the records are kept. Without this line, each Fetch below would start the
    // player over at level 1.
    Ask<MTutorialComplete>({.TutorialIndex = 0});
    Store("user_data", "_lvl", 3);
    Store("user_data", "_teams", "0,1,2|3,-1,-1|4,5,6");
    Store("user_data", "_active_team", 2);
    Restart();
    constexpr int kDay = 86400;
    // Three days and a second start on the last of them, 3000 seconds later, which mustn't add
    // another launch.
    for (const int time : {2 * kDay, 3 * kDay, 4 * kDay, 4 * kDay + 3000}) {
        SetTime(time);
        const auto user = Fetch();
        EXPECT_EQ(user->lvl, 3);
        // The first team is kept, the other two are emptied, and the active team goes back to the
        // first instead of pointing at an empty one.
        EXPECT_EQ(user->teams, "0,1,2|-1,-1,-1|-1,-1,-1");
        EXPECT_EQ(user->active_team, 0);
    }
    // Old launches drop out as well: the one on day 2 is gone by now, and the one on day 3 is gone
    // after the next step.
    EXPECT_EQ(*Fetch()->LaunchTimes, std::vector<double>({3 * kDay, 4 * kDay}))
        << "only the first start on a day counts";
    SetTime(5 * kDay + 60);
    Ask<MUserPlaysToday>({});
    EXPECT_EQ(*Fetch()->LaunchTimes, std::vector<double>({4 * kDay, 5 * kDay + 60}))
        << "a new day counts without a restart";
    // The clock goes back to day 4, so the launch stored for day 5 lies ahead of it and is
    // dropped.
    SetTime(4 * kDay + 7000);
    EXPECT_EQ(*Fetch()->LaunchTimes, std::vector<double>({4 * kDay})) << "launches in the future are removed";

    Store("user_currency", "_SoftCurrency", 70'000);
    // Resets one kind of record by its name. The level stays at 3, which shows that the others
    // aren't touched, until ResetUser below clears everything.
    Wait(DevServer::ResetDataForType(user, "UserCurrencyData"));
    EXPECT_LT(Stored("user_currency")["_SoftCurrency"], 70'000);
    EXPECT_EQ(Fetch()->lvl, 3);
    Wait(DevServer::ResetUser(user));
    EXPECT_EQ(Fetch()->lvl, 1);
}

TEST_F(PlayerRecordTest, AnUnreachableCloudNeverCostsPlayersTheirRecords) {
    Fetch();
    Ask<MTutorialComplete>({.TutorialIndex = 0});
    Store("user_data", "_lvl", 3);
    // After the login the record has to be read from the store again, so the request below really
    // meets the fault.
    LogIn();
    auto& replies = Listen<MUserData>();
    {
        // The store fails as long as this object lives. The frames run inside the block, so the
        // request is made while nothing can be read.
        const services::InjectedFault trouble(Records(), {.failure = "closed for the night"});
        Send<MUserData>({});
        engine::Loop::RunFrames(40);
    }
    ASSERT_TRUE(engine::Loop::RunUntil([&] { return !replies.Messages.empty(); }));
    // The very first reply has to contain the stored level. An early answer with a new record
    // would show level 1 here and could then overwrite the player's progress.
    EXPECT_EQ(RecordFromJson<UserData>(replies.Messages[0].Data)->lvl, 3);
}

TEST_F(PlayerRecordTest, MissingRecordsAreCreated) {
    ContentLayer::Instance()->IsInitialised = true;
    EXPECT_EQ(Fetch<MUserIncubators>().dump(), R"({"DataList":[]})");
    EXPECT_TRUE(Fetch<MUserBoosterData>().is_object());
    EXPECT_TRUE(Stored("user_booster_data").is_object());
    // Changes the record that the request above created. After the login it must be loaded with
    // its booster and not be created again.
    Store("user_booster_data", "_Boosters", engine::Json::array({{{"PID", 3}, {"Count", 1}}}));
    LogIn();
    EXPECT_EQ(Fetch<MUserBoosterData>()["_Boosters"].size(), 1u);
    EXPECT_EQ(Fetch<MGetFactionData>()["Members"].size(), 0u);
}

TEST_F(PlayerRecordTest, KeysRechargeWhileTheGameIsClosed) {
    Fetch();
    PlayerLevelsDataTable::Instance()->Fill(
        R"({"DataList":[{"PID":1,"Level":1,"KeyRechargeAmount":1,"KeyRechargeRate":600}]})");
    Global::GConfig = std::make_shared<GlobalConfig>();
    Global::GConfig->KeyCapacity.Base = 5;
    Global::GConfig->KeyRegenMod.Base = 1;
    Store("user_keys", "_keys", 1);
    Store("user_keys", "_lkrt", 1000);
    LogIn();
    SetTime(2300);
    const auto keys = Ask<MKeyData>({});
    // From 1000 to 2300 are 1300 seconds, which make two full steps of 600, so 1 + 2 = 3 keys.
    EXPECT_EQ(keys.KeyCount, 3);
    // The time moves on by the two full steps only, to 2200. The other 100 seconds still count
    // towards the next key.
    EXPECT_EQ(keys.LastRechargeTime, 2200);
    SetTime(99'999);
    // There was time for far more keys, but the capacity of 5 limits them.
    EXPECT_EQ(Ask<MKeyData>({}).KeyCount, 5);
}

// ---- Groups ----

TEST_F(PlayerRecordTest, APlayerStaysInTheirGroupAsLongAsItExists) {
    PublishedContent content;
    // Publishes the given groups, restarts the game so that it loads them, and sums up in a short
    // text what the server says has changed for the player. Only the first removed cohort is
    // named.
    const auto publish = [&](const std::string& rows) {
        content.AddText("config/cohorts.json", R"({"DataList":[)" + rows + "]}");
        Restart();
        game::Wait(DataLoader::Instance()->Initialise());
        // Listens again after each restart, so the first message belongs to this round.
        auto& replies = Listen<MUserCohorts>();
        Send<MUserCohorts>({});
        WaitUntil([&] { return !replies.Messages.empty(); });
        const auto& reply = replies.Messages[0];
        const auto count = [](const std::string& list) { return engine::Json::parse(list)["DataList"].size(); };
        return std::to_string(count(reply.NewCohorts)) + " new, " + std::to_string(count(reply.ChangedCohorts)) +
               " changed" + (reply.RemovedCohorts.empty() ? "" : ", " + reply.RemovedCohorts[0] + " removed");
    };
    // A cohort is a set of groups of which the player gets one. The player can only get "high" and
    // "many", so the results don't depend on chance.
    const std::string prices = R"({"Cohort":"prices","Group":"low","Percentage":0},
                                  {"Cohort":"keys","Group":"many","Percentage":2},
                                  {"Cohort":"prices","Group":"high","Percentage":3})";
    EXPECT_EQ(publish(prices), "2 new, 0 changed");
    EXPECT_EQ(Stored("user_data")["_cohort_data"][0]["_CohortValue"], "high") << "the other group has a weight of 0";
    // With the same content, the player is neither drawn again nor reported as changed.
    EXPECT_EQ(publish(prices), "0 new, 0 changed");
    // The player's group "high" no longer exists, so the only one left replaces it, and the cohort
    // "keys" is removed because none of its groups remain.
    EXPECT_EQ(publish(R"({"Cohort":"prices","Group":"fair","Percentage":3})"), "0 new, 1 changed, keys removed");
    EXPECT_EQ(Stored("user_data")["_cohort_data"].size(), 1u);
}

}  // namespace game
