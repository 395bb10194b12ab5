// Keys in the whole game: the client requests a key when it is due, and the server counts.
#include "data/layer/key_system.h"
#include "content/catalogue/items.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "data/layer/reward_receiver.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_key_data.h"
#include "data/rules/player_levels.h"
#include "data/rules/shop_rules.h"
#include "engine/scene/atlas.h"
#include "frame/pop_up_handler.h"
#include "game_test.h"
#include "online/orvane_accounts.h"
#include "rewards/key_purchase_before_battle_popup.h"
#include "server/core/dev_server_rewards.h"

using namespace game;

namespace {

// The tests count time as if a key recharged every 600 seconds, whatever the game's own rate is.
class KeysTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        StartGame();
        ASSERT_EQ(Keys(), 5);  // a full set
        // Dividing the game's own rate by 600 lets every wait here be written in test seconds. If
        // the rate were 60, second would be 0.1, and Pass(600) would take 60 on the engine's
        // clock.
        second = UtilityMethods::GetKeyRechargeRate(*DataLayer::Instance()->UserGameData, false) / 600.0;
    }
    static int Keys() { return DataLayer::Instance()->UserKeyData->keys; }
    static double Next() { return KeySystem::Instance()->GetKeyRechargeTimeRemaining() / second; }
    static double UntilFull() { return KeySystem::Instance()->GetTimeUntilKeysFull() / second; }

    // Steps the game until the engine's clock has moved on far enough. Without the wait for the
    // server afterwards, a key request sent in the last steps could still be unanswered when the
    // test looks at the count.
    static void Pass(double seconds) {
        const double until = engine::Clock::RealNow() + seconds * second;
        while (engine::Clock::RealNow() < until) engine::Loop::Step();
        RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); });
    }
    // The server's record is changed and saved before the client's copy, so both agree when the
    // next key request is counted. The price is a reward with a negative quantity: Spend(2)
    // applies -2 keys.
    static void Spend(int count) {
        const PlayerRecords server(OrvaneAccounts::UserID());
        const RewardData price = {.RewardType = ZXObjectType::Key, .Quantity = -count};
        const auto work = DevServerRewards::ApplyReward(server, price);
        ASSERT_TRUE(RunUntil([&] { return work.IsDone(); }));
        const auto saved = server.PushData();
        ASSERT_TRUE(RunUntil([&] { return saved.IsDone(); }));
        RewardReceiver::ApplyReward(price);
    }
    // Changes both copies of the record, like a request that the server has answered.
    static void ChangeBoosters(const std::function<void(UserBoosterData&)>& change) {
        const PlayerRecords server(OrvaneAccounts::UserID());
        const auto boosters = server.LoadData<UserBoosterData>();
        ASSERT_TRUE(RunUntil([&] { return boosters.IsDone(); }));
        // The function runs twice, once on the server's record and once on the client's, so it
        // mustn't depend on being called a single time.
        change(*boosters.Result());
        const auto saved = server.PushData();
        ASSERT_TRUE(RunUntil([&] { return saved.IsDone(); }));
        change(*DataLayer::Instance()->UserBoosterData);
        Pass(0.1);
    }
    static void StartBooster(BoosterType type) {
        ChangeBoosters(
            [=](UserBoosterData& boosters) { boosters.AddActiveBooster(UtilityMethods::GetBoosterPID(type)); });
    }
    // Restarts the game after so many seconds. If the number is negative, the player has set back the clock.
    static void ComeBack(double later) {
        // Jumps add up, so -700 followed by 700 cancels out. They only have an effect after
        // StartClock, because the device clock installed there is what reads the offset.
        clock_offset += later * second;
        Restart();
        ASSERT_TRUE(RunUntil([] { return !KeySystem::IsNull() && KeySystem::Instance()->IsInitialised; }));
    }
    static void StartClock() {
        clock_offset = 0;
        engine::SetDeviceClock([start = engine::UtcNow()] {
            return start + engine::TimeSpan::FromSeconds(engine::Clock::RealNow() + clock_offset);
        });
    }
    static inline double clock_offset = 0;
    static inline double second = 1;  // the length of one second of these tests

    static void EndBoosters() {  // expired boosters stay in the list until the server removes them
        ChangeBoosters([](UserBoosterData& boosters) {
            for (auto& [pid, booster] : boosters.ActiveBoosters) booster.ExpirationTime = 1;
            boosters.SetDirty();
        });
    }
};

}  // namespace

TEST_F(KeysTest, SpentKeysRechargeOneByOne) {
    // With a full set nothing recharges, so these 200 seconds must not shorten the first wait to
    // 400.
    Pass(200);
    Spend(2);
    EXPECT_EQ(Keys(), 3);
    EXPECT_NEAR(Next(), 600, 2) << "the wait must begin when the first key is spent";
    EXPECT_NEAR(UntilFull(), 1200, 2);
    engine::Loop::Step();
    EXPECT_EQ(TextOf("Keys"), "3/5");
    Pass(602);
    EXPECT_EQ(Keys(), 4);
    Pass(602);
    EXPECT_EQ(Keys(), 5);
    EXPECT_EQ(UntilFull(), 0);
    Pass(700);
    EXPECT_EQ(Keys(), 5);
}

TEST_F(KeysTest, BoosterShortensTheRemainingWaitUntilItExpires) {
    Spend(4);
    Pass(200);
    StartBooster(BoosterType::KeysRefillTime2x);
    EXPECT_NEAR(Next(), 200, 3);  // half of 400
    Pass(202);
    EXPECT_EQ(Keys(), 2);
    EXPECT_NEAR(Next(), 300, 5);

    // About 300 boosted seconds were left, which is 600 at the normal rate. The 350 seconds that
    // follow would be enough for a key with the booster, but not without it.
    EndBoosters();
    EXPECT_NEAR(Next(), 600, 10);
    Pass(350);
    EXPECT_EQ(Keys(), 2);
}

TEST_F(KeysTest, RequestThatComesTooEarlyIsRetried) {
    Spend(1);
    Pass(100);
    Global::GConfig->KeyRegenMod.Base = 2;  // as if the player had reached a level at which keys recharge more slowly
    // The client expects a key after 600 seconds in all, but with the changed rate a key takes
    // 1200. So the count stays at 4, the wait must show the 600 still missing, and the key has to
    // arrive after those.
    Pass(502);
    EXPECT_EQ(Keys(), 4);
    EXPECT_NEAR(Next(), 600, 5);
    Pass(602);
    EXPECT_EQ(Keys(), 5);
}

TEST_F(KeysTest, KeysRechargeWhileTheGameIsClosedButNotByChangingTheClock) {
    StartClock();
    Spend(5);
    // 1300 seconds hold two keys and 100 seconds of progress. That rest is kept, so the second
    // absence makes 1400 and gives two more keys.
    ComeBack(1300);
    EXPECT_EQ(Keys(), 2);
    EXPECT_LT(Next(), 600);
    for (int i = 0; i < 4; ++i) ComeBack(0);
    EXPECT_EQ(Keys(), 2) << "restarts alone give no keys";
    ComeBack(1300);
    EXPECT_EQ(Keys(), 4);

    // Set the clock back and forward again, several times.
    Spend(3);
    // If setting the clock back also moved the start of the wait back, each forward jump of 700
    // would look like a full recharge and earn a key.
    for (int i = 0; i < 3; ++i) {
        ComeBack(-700);
        ComeBack(700);
    }
    EXPECT_EQ(Keys(), 1);
    ComeBack(-100'000);
    EXPECT_EQ(Keys(), 1);
}

TEST_F(KeysTest, BoosterCountsUntilItExpiresWhileTheGameIsClosed) {
    StartClock();
    Spend(5);
    StartBooster(BoosterType::KeysRefillTime2x);
    ChangeBoosters([](UserBoosterData& boosters) {
        for (auto& [pid, booster] : boosters.ActiveBoosters)
            booster.ExpirationTime = TimerManager::GetTime() + 650 * second;
        boosters.SetDirty();
    });
    ComeBack(1300);
    EXPECT_EQ(Keys(), 3) << "two keys in the first 600 seconds, with the booster, and one in the last 650";
    // The third key begins with 50 boosted seconds, worth 100, and needs 500 more. It is ready
    // 1150 seconds after the start, which leaves 150 of the 1300 for the fourth: 600 - 150 = 450.
    EXPECT_NEAR(Next(), 450, 20);
    Pass(2);
    EXPECT_TRUE(DataLayer::Instance()->UserBoosterData->ActiveBoosters.Empty()) << "the booster has expired";
    for (int i = 0; i < 3; ++i) ComeBack(0);
    EXPECT_EQ(Keys(), 3);
}

// The game can be closed before the client has removed the expired booster from the list.
TEST_F(KeysTest, AnExpiredBoosterSpeedsUpTheRechargeOnlyOnce) {
    StartClock();
    Spend(5);
    StartBooster(BoosterType::KeysRefillTime2x);
    Pass(100);
    // Only the server's record is given a past expiration time. The client's copy keeps the old
    // one, as in the moment between expiry and removal.
    const PlayerRecords server(OrvaneAccounts::UserID());
    const auto boosters = server.LoadData<UserBoosterData>();
    ASSERT_TRUE(RunUntil([&] { return boosters.IsDone(); }));
    for (auto& [pid, booster] : boosters.Result()->ActiveBoosters) booster.ExpirationTime = TimerManager::GetTime() - 1;
    boosters.Result()->SetDirty();
    const auto saved = server.PushData();
    ASSERT_TRUE(RunUntil([&] { return saved.IsDone(); }));

    const auto ask = [] {
        Dispatcher::Send(MKeyData::CMsg{.UserID = OrvaneAccounts::UserID()});
        EXPECT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
        return std::int64_t(DataLayer::Instance()->UserKeyData->lkrt);
    };
    // The declarators are evaluated from left to right, so before is read ahead of the first
    // request. Only about 200 of 600 seconds are earned and no key is due, so lkrt has to show the
    // boosted time: counting it moves the value back, and counting it twice would move it further.
    const std::int64_t before = DataLayer::Instance()->UserKeyData->lkrt, counted = ask();
    EXPECT_LT(counted, before);
    EXPECT_EQ(ask(), counted);
}

TEST_F(KeysTest, CounterShowsNoNumberWhileKeysAreEndless) {
    Spend(5);
    Pass(1);
    TakePicture("keys_counter");
    StartBooster(BoosterType::EndlessKeys);
    EXPECT_FALSE(engine::Object::Find("Keys")->Child("Label")->ActiveSelf());
    EXPECT_TRUE(engine::Object::Find("Keys")->Child("Endless")->ActiveSelf());
    TakePicture("keys_endless");
    Press("Keys");
    Pass(1);
    TakePicture("keys_tool_tip");
}

TEST_F(KeysTest, PlayerWithoutKeysCanDeclineToBuySome) {
    auto* question = dynamic_cast<KeyPurchaseBeforeBattlePopup*>(
        PopUpHandler::Instance()->RequestPopUp(PopUpHandler::PopUpType::KeyWarning, "LOC_BSELECT_KEYS_TITLE",
                                               "LOC_BSELECT_KEYS_WARNING", "50", ZXObjectType::HardCurrency));
    ASSERT_TRUE(question);
    question->SetExtraDetails(5, "ChestBaseCommon", false, "LOC_BSELECT_BATTLE_ANYWAY");
    Pass(1);
    EXPECT_EQ(TextOf("Offer"), "5 keys on a ring");
    TakePicture("key_warning");
    question->SetExtraDetails(5, engine::FindSprite("common_currency_atlas/key"), "LOC_MORE_KEYS_ARENA_REDIRECT");
    Pass(1);
    TakePicture("key_refill");
    int answer = 0;
    // The answer stays 0 unless a callback runs, so 2 proves that closing the window calls the
    // second one, and not just that the window went away.
    question->WhenAnswered(question, [&] { answer = 1; }, [&] { answer = 2; });
    Press("Close");
    EXPECT_EQ(answer, 2);
    EXPECT_FALSE(PopUpHandler::Instance()->HasActivePopup());
}
