// Older saves at login: the whole upgrade, also if the game is killed in between.
#include "data/upgrade/save_upgrade_controller.h"

#include <nlohmann/json.hpp>

#include "data/storage/remote_data_saver.h"
#include "engine/base/text.h"
#include "engine/platform/preferences.h"
#include "frame/auto_open_state_system.h"
#include "game_test.h"
#include "online/orvane_accounts.h"
#include "online/server_connector.h"
#include "services/injected_fault.h"
#include "services/local/tree.h"
#include "start/upgrade_messages_view.h"

using namespace game;
using engine::Json;
using engine::Object;

// Runs the upgrade against the record store inside a started game. A test stores an old save, runs
// the upgrade and compares the records, or the whole database, with what is expected.
class SaveUpgradeTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        StartGame();
        // Read after the start of the game; the paths of the records below are built from this ID.
        user = OrvaneAccounts::UserID();
    }

    // Runs the game until the call is done. A call that never ends is reported by the expectation,
    // so tests of an upgrade that must not end use RunUntil() with another condition instead.
    template <class T>
    static T Wait(engine::Async<T> call) {
        EXPECT_TRUE(RunUntil([&] { return call.IsDone(); }));
        return call.Result();
    }
    static services::RecordStore& Records() { return services::RecordStore::Of("DEV"); }

    // Stores an old save, with some data for each of the steps.
    void StoreOldSave(int version) const {
        // Tests store a save several times, so the traces of the previous run have to go first:
        // the queued messages here, and the records that an upgrade adds through the null values
        // at the end of the update.
        engine::Preferences::Delete("PendingUpgradeMessages");
        Wait(Records().Remove("user_data/" + user));
        // Saves before version 13 hold the boost as text with a decimal comma, which the upgrade
        // has to turn into a number.
        const Json boost = version < 13 ? Json("0,2") : Json(0.2);
        Json monsters, stash;
        // Twelve creatures of five species, so there are duplicates. Levels run from 4 to 15 and
        // grades from 0 to 4. Number 11 is the only egg: it matches the _egg_count of 1 and lies
        // in the incubator below.
        for (int id = 0; id < 12; ++id)
            monsters[std::to_string(id)] = {{"_mid", id},      {"_tid", std::to_string(id % 5)},
                                            {"_lvl", 4 + id},  {"_grd", id % 5},
                                            {"_hh", id != 11}, {"_er", 2},
                                            {"_bst", boost},   {"_plus", id % 3 == 0},
                                            {"_rune_1", "5"},  {"_rune_3", "6"}};
        // Pairs of a reward type and an object ID. The type is also part of the key, such as
        // gift17, so each entry has its own place in the stash.
        const std::pair<int, unsigned> rewards[] = {{3, 0}, {4, 0}, {17, 951781303}, {31, 0}, {7, 0}, {10, 0}, {26, 0}};
        for (const auto& [type, object] : rewards)
            stash["gift" + std::to_string(type)] = {{"_PID", "gift" + std::to_string(type)},
                                                    {"_OwnerID", "0"},
                                                    {"_Message", ""},
                                                    {"PendingReward",
                                                     {{"RewardType", type},
                                                      {"Quantity", 3},
                                                      {"ObjectId", std::to_string(object)},
                                                      {"ExpirationTime", 0},
                                                      {"RewardMetaData", ""},
                                                      {"TrackingSource", 17},
                                                      {"TrackingSourceData", ""}}}};
        // Writes everything in one update, so the save isn't left half old and half new. Null
        // removes a record.
        Wait(Records().Update("", {{"user_data/" + user,
                                    {{"_save", version},
                                     {"_csb", 210},
                                     {"_lvl", 9},
                                     {"_keys", 3},
                                     {"_lkrt", 63'000'000'000},
                                     {"_egg_count", 1},
                                     {"_monster_count", 12},
                                     {"_battleProgressT1Data", {255, 3}},
                                     {"_medalQualityT1Data", {85}},
                                     {"_tutorialProgressData", {1048577}},
                                     {"_seasonal_event_data", {{"_ActiveSeasonalEvent", 7}}}}},
                                   {"user_monster_collection/" + user, monsters},
                                   {"user_pending_rewards/" + user, stash},
                                   {"user_incubators/" + user, {{"0", {{"_ID", 0}, {"_MID", 11}}}}},
                                   {"user_currency/" + user, {{"_SoftCurrency", 5}, {"_SeasonalBoost", -4}}},
                                   {"user_quests/" + user, {{"1", {{"_PID", "1"}}}}},
                                   {"user_pvp_data/" + user, {{"_teams", "1,2,3|4,5,6|7,8,9"}}},
                                   {"user_achievements/" + user, nullptr},
                                   {"user_booster_data/" + user, nullptr},
                                   {"user_keys/" + user, nullptr}}));
    }
    // The whole database, without the counters that the running game changes.
    static Json Everything() {
        // Reads from the root, so that a write to an unexpected place is noticed as well.
        Json all = *Wait(Records().Get(""));
        all.erase("user_pau_conversion");
        return all;
    }
    static void Upgrade() { Wait(SaveUpgradeController::RunSaveUpgrade()); }

    std::string user;
};

TEST_F(SaveUpgradeTest, EveryVersionIsUpgradedToTheCurrentOne) {
    for (int version = 4; version < 20; ++version) {
        StoreOldSave(version);
        Upgrade();
        EXPECT_EQ(Wait(Records().Get("user_data/" + user + "/_save")), Json(20)) << version;
        // The previous version is that of the last step, 19, even if the save started at 4, since
        // each step counts up by one.
        EXPECT_EQ(Wait(Records().Get("user_data/" + user + "/_p_save")), Json(19)) << version;
    }
}

TEST_F(SaveUpgradeTest, InterruptedUpgradeIsResumed) {
    // The first, undisturbed run provides the database and the queued messages with which the
    // interrupted runs are compared.
    StoreOldSave(4);
    Upgrade();
    const Json undisturbed = Everything();
    const std::string messages = engine::Preferences::GetText("PendingUpgradeMessages");
    bool is_over = false;
    // Stops the upgrade one frame later in each round, until it finishes within the given frames.
    // This way, each frame in which it can be cut off is tried once.
    for (int frames = 1; !is_over; ++frames) {
        StoreOldSave(4);
        const auto upgrade = SaveUpgradeController::RunSaveUpgrade();
        engine::Loop::RunFrames(frames);
        // Has to be asked before the tasks are stopped, as it tells whether this run got to its
        // end.
        is_over = upgrade.IsDone();
        engine::task::StopAsyncs();  // drops the rest of the upgrade, as if the game had been killed
        // Starts again from whatever the stopped run has stored. In the last round the save is
        // already current, and this call must change nothing.
        Upgrade();
        ASSERT_TRUE(Everything() == undisturbed)
            << "the save is different if the upgrade is interrupted after " << frames << " frames";
        ASSERT_EQ(engine::Preferences::GetText("PendingUpgradeMessages"), messages) << "each message is queued once";
    }
}

TEST_F(SaveUpgradeTest, CurrentAndNewerVersionsAreNotChanged) {
    // Version 20 is the current one. A save of version 21 comes from a newer game and must not be
    // taken back.
    for (const int version : {20, 21}) {
        StoreOldSave(version);
        const Json before = Everything();
        Upgrade();
        EXPECT_TRUE(Everything() == before);
    }
    Wait(Records().Remove("user_data/" + user));  // a new player has no save
    // The other records of the user still exist. The upgrade must neither change them nor create a
    // user record with a version in it.
    const Json before = Everything();
    Upgrade();
    EXPECT_TRUE(Everything() == before);
}

TEST_F(SaveUpgradeTest, UpgradeNeverEndsWhileTheSaveCannotBeRead) {
    StoreOldSave(12);
    {
        // The block ends the fault, so that the version can be read from the store afterwards.
        const services::InjectedFault closed(Records(), {.failure = "closed"});
        const auto upgrade = SaveUpgradeController::RunSaveUpgrade();
        ASSERT_TRUE(RunUntil([] { return ServerConnector::Instance()->IsFatalErrorShown(); }));
        // The call stays open behind the error message. If it ended, the game would go on with a
        // save that it hasn't read.
        EXPECT_FALSE(upgrade.IsDone());
    }
    EXPECT_EQ(Wait(Records().Get("user_data/" + user + "/_save")), Json(12));
}

TEST_F(SaveUpgradeTest, DamagedRecordStopsTheGameAndIsNotOverwritten) {
    StoreOldSave(6);
    // The steps expect a list of items at this place, so a text can't be read.
    Wait(Records().Set("user_currency/" + user + "/_SubData", "many"));
    const Json before = Everything();
    const auto upgrade = SaveUpgradeController::RunSaveUpgrade();
    ASSERT_TRUE(RunUntil([] { return ServerConnector::Instance()->IsFatalErrorShown(); }));
    EXPECT_FALSE(upgrade.IsDone());
    // Not even the intact records may be written, or the save would be partly upgraded. The copy
    // was taken after the damage, so the damaged value itself must be kept too.
    EXPECT_TRUE(Everything() == before);
}

TEST_F(SaveUpgradeTest, MessagesOfAnUpgradeAreShownOneAfterTheOther) {
    UpgradeMessage news{"LOC_UP_7_8_HEADER"};
    news.AddMessage("LOC_UP_7_8_UPGRADE_MESSAGE");
    // The number is put into the translated line, which becomes "3 new medals" below.
    news.AddMessage("LOC_UP_7_8_MEDALS_B", 3);
    // A text that isn't a key for translation is shown as it is.
    news.AddMessage("An old friend was here.");
    UpgradeMessagesView::QueueMessage("ListUpgradeMessage:a", news);
    UpgradeMessagesView::QueueMessage("ListUpgradeMessage:b", {"", {"LOC_STASH_UPGRADE"}});
    // The queue is a text of names joined by "|". This adds a name for which no message was
    // stored.
    engine::Preferences::SetText("PendingUpgradeMessages",
                                 engine::Preferences::GetText("PendingUpgradeMessages") + "|ListUpgradeMessage:lost");
    auto* view = UpgradeMessagesView::Instance();
    AutoOpenStateSystem::Instance()->Add(view);
    ASSERT_TRUE(view->AutoOpen());
    RunUntilCalm();
    TakePicture("news");
    const Object* panel = Object::Find("News")->Child("Panel");
    EXPECT_EQ(panel->Child("Title")->Get<engine::Text>()->Content(), "While you were away");
    EXPECT_TRUE(
        panel->Child("Message")->Get<engine::Text>()->Content().ends_with("\n3 new medals\nAn old friend was here."));
    Press("NewsRead");
    // Closing the first message leaves the second in the queue, so the view isn't finished yet.
    EXPECT_TRUE(view->HasPendingOrActiveMessages());
    Press("Beside");  // a tap beside the panel closes it, too; the third message can't be read, and is skipped
    ASSERT_TRUE(RunUntil([] { return !Object::Find("News"); }));
    EXPECT_FALSE(view->HasPendingOrActiveMessages());
    EXPECT_FALSE(AutoOpenStateSystem::Instance()->IsAnyStateToAutoOpen());
}

TEST_F(SaveUpgradeTest, PlayerIsToldWhenABackupHasBeenRestored) {
    services::tree::Set("is_older_copy", true);
    Wait(SaveUpgradeController::RunSaveUpgrade());
    // The message may be queued only after the upgrade call has ended, so the test waits for it.
    ASSERT_TRUE(RunUntil(&UpgradeMessagesView::HasPendingMessages));
    EXPECT_TRUE(UpgradeMessagesView::Instance()->AutoOpen());
    RunUntilCalm();
    TakePicture("older_copy");
    EXPECT_EQ(Object::Find("News")->Child("Panel")->Child("Title")->Get<engine::Text>()->Content(),
              "A page is missing");
}
