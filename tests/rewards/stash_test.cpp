// The stash as the player sees it, with the server and the content that ship.
#include <set>

#include "content/config/global_config.h"
#include "content/global.h"
#include "core/input_gate.h"
#include "data/layer/reward_receiver.h"
#include "data/records/pending_rewards_data.h"
#include "data/rules/reward_strings.h"
#include "engine/anim/animated.h"
#include "engine/scene/atlas.h"
#include "engine/scene/template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/image.h"
#include "game_test.h"
#include "map/hub/building_type.h"
#include "map/hub/hub_controller.h"
#include "monsters/collection/monster_collection_system.h"
#include "notify/ig_notification_system.h"
#include "notify/message_system.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "rewards/hud/currency_fly_up.h"
#include "rewards/stash_content.h"
#include "rewards/stashed_reward.h"
#include "server/core/dev_server_pending_rewards.h"
#include "ui/popups/information_pop_up.h"

using namespace game;

namespace {

// Fixture whose rewards take the real way: Leave stores them on the server, the running client
// learns of them, and OpenStash shows them on a page of its own. Tests wait for counts to change,
// because none of this happens at once.
class StashTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // 86,400,000 milliseconds are one day. This must come before StartGame, which starts the
        // game with the player as set up so far.
        player.user->SaveCreationTime += 86'400'000;  // created tomorrow, so no letter has brought anything yet
        StartGame();
    }
    // Puts rewards into the stash that weren't claimed in time. They are removed after `stay` seconds; 0: never.
    static void Leave(const std::string& rewards, const std::string& message = "", double stay = 0) {
        auto pending = UtilityMethods::GetPendingRewards(
            UtilityMethods::GetRewardsFromString(rewards, RewardSourceType::Quest), message);
        // An expiry time one second in the past makes the reward count as not claimed in time.
        // With a `stay` of 3, removal is counted from now with a span of 3 seconds; with 0 both
        // values are zero.
        for (const auto& entry : pending) {
            RewardData& reward = entry->PendingReward;
            reward.ExpirationTime = TimerManager::GetTime() - 1;
            reward.RemovalTime = stay > 0 ? TimerManager::GetTime() : 0;
            reward.RemovalSpan = stay;
            reward.TrackingSource = RewardSourceType(1'000'000);  // unknown, as in an edited record
        }
        const PlayerRecords server(OrvaneAccounts::UserID());
        // Stashing and saving are two steps, and both are awaited. After Leave returns, the
        // rewards are stored, but the client may not know of them yet.
        const auto stashed = DevServerPendingRewards::StashIt(server, pending);
        ASSERT_TRUE(RunUntil([&] { return stashed.IsDone(); }));
        const auto saved = server.PushData();
        ASSERT_TRUE(RunUntil([&] { return saved.IsDone(); }));
    }
    // Builds the page on a canvas of its own, so no particular screen is needed. The result
    // belongs to that canvas, and destroying the page's parent removes both.
    StashContent& OpenStash() {
        engine::Object* canvas = engine::Object::Create("Letters");
        canvas->Add<engine::Canvas>()->SetSortingOrder(50);
        canvas->Add<engine::Image>()->SetSprite(engine::FindSprite("gradient:#1b2a6a..#0d1540"));
        auto* stash = engine::Copy(engine::Template::Load("rewards/stash"), canvas)->Get<StashContent>();
        // PopulateItems runs over several frames. The handle becomes false when it has finished,
        // and only then are the rows complete.
        const engine::TaskHandle filling = stash->Start(stash->PopulateItems());
        EXPECT_TRUE(RunUntil([&] { return !filling; }));
        RunUntilCalm();
        return *stash;
    }
    static DataLayer& Records() { return *DataLayer::Instance(); }
};

}  // namespace

TEST_F(StashTest, RewardsAreClaimedOneByOneOrAllAtOnce) {
    Leave("SoftCurrency,120", "LOC_FOUNDER_STASH_MESSAGE", 90'000);
    // The text is split at each "|", so this adds four rewards. With the coins above that makes
    // five.
    Leave("Monster,12,3:1|MonsterToken,5,4|HardCurrency,7|Key,2");
    StashContent& stash = OpenStash();
    EXPECT_EQ(stash.PendingRewardsCount(), 5);
    TakePicture("stash");
    EXPECT_EQ(TextOf("Note"), "You were here first. Thank you.");

    Press("Action");  // of the first row
    ASSERT_TRUE(RunUntil([&] { return stash.PendingRewardsCount() == 4; }));
    EXPECT_EQ(Records().UserCurrencyData->SoftCurrency, 120);
    stash.ClaimAllRewards();
    // The gains are checked while they are still flying, since their panels are there only for a
    // short time.
    ASSERT_TRUE(RunUntil([] { return engine::Object::FindAll<HubRewardPanel>().size() >= 3; }));
    int coins = 0;
    for (const auto* gain : engine::Object::FindAll<HubRewardPanel>()) {
        const bool is_coin = gain->GetObject()->Child("Coin")->ActiveInHierarchy();
        coins += is_coin;
        // Each panel must show either Coin or Sign, never both and never neither.
        EXPECT_NE(gain->GetObject()->Child("Sign")->ActiveInHierarchy(), is_coin) << "each gain must have a picture";
    }
    EXPECT_EQ(coins, 1) << "the tokens must not look like creatures";
    ASSERT_TRUE(RunUntil([&] { return stash.PendingRewardsCount() == 0; }));
    EXPECT_EQ(Records().PlayerMonsters.Count(), 1);
    EXPECT_EQ(Records().PendingRewards.Count(), 0);
    // After the last claim this returns false, as nothing is left to claim.
    EXPECT_FALSE(stash.UpdateVisibilities());
    RunUntilCalm();
    TakePicture("stash_empty");
}

TEST_F(StashTest, NewRewardsAppearOnceTheOthersAreClaimed) {
    Leave("SoftCurrency,120");
    StashContent& stash = OpenStash();
    Leave("Key,2");
    // The client knows of both rewards now, while the open page still has only the row it was
    // filled with.
    ASSERT_TRUE(RunUntil([] { return Records().PendingRewards.Count() == 2; }));
    stash.ClaimAllRewards();
    ASSERT_TRUE(RunUntil([] { return Records().UserCurrencyData->SoftCurrency == 120; }));
    // Claiming all takes the coins, and the key then moves up into the page, so one reward is left
    // instead of none.
    EXPECT_EQ(stash.PendingRewardsCount(), 1) << "otherwise the page would say that the stash is empty";
    RunUntilCalm();
    Press("Action");
    EXPECT_TRUE(RunUntil([&] { return stash.PendingRewardsCount() == 0; }));
}

TEST_F(StashTest, BadgeShowsThatRewardsAreWaiting) {
    const auto is_lit = [] { return IGNotificationSystem::Instance()->IsNotificationActive(IGNType::StashedReward); };
    // A reward that a quest has just given is claimed at that quest, so it lights no badge here.
    const auto earned = UtilityMethods::GetPendingRewards(
        UtilityMethods::GetRewardsFromString("Key,1", RewardSourceType::DailyQuest), "");
    // An expiry time in the future is what sets this reward apart from those made by Leave.
    earned.at(0)->PendingReward.ExpirationTime = TimerManager::GetTime() + 10'000;
    Records().PendingRewards.Add("earned", earned[0]);
    Open<State::Map>();
    // Here RunUntil is expected to give up: the badge must stay dark for 300 frames.
    EXPECT_FALSE(engine::Loop::RunUntil(is_lit, 300));
    Records().PendingRewards.Remove("earned");

    // The second round checks that the badge lights up again after it has been cleared.
    for (int times = 0; times < 2; ++times) {
        Leave("Key,1");
        ASSERT_TRUE(RunUntil(is_lit));
        Open<State::Hub>();
        HubController& hub = *HubController::Instance();
        const engine::TaskHandle walk = hub.Start(hub.FocusCameraOnBuilding(BuildingType::Stash, 30));
        ASSERT_TRUE(RunUntil([&] { return !walk; }));
        TakePicture("stash_badge");
        StashContent& stash = OpenStash();
        Press("Action");
        ASSERT_TRUE(RunUntil([&] { return stash.PendingRewardsCount() == 0; }));
        EXPECT_FALSE(is_lit());
        // Removes the canvas with the page, so that the next round doesn't find two.
        stash.GetObject()->Parent()->Destroy();
        Open<State::Map>();
        TakePicture("map_badges");
    }
}

TEST_F(StashTest, CreaturesStayInTheStashUntilThereIsRoom) {
    Global::GConfig->MonsterStorageLimit = 1;
    Leave("Monster,1,3:1");
    Leave("Monster,1,4:1");
    Leave("Monster,1,5:1");
    StashContent& stash = OpenStash();
    // True at first, as there is room for one creature; false below, when two are left and the
    // limit of 1 is reached.
    EXPECT_TRUE(stash.UpdateVisibilities());
    stash.ClaimAllRewards();
    ASSERT_TRUE(RunUntil([&] { return stash.PendingRewardsCount() == 2; }));
    EXPECT_EQ(Records().PlayerMonsters.Count(), 1);
    EXPECT_FALSE(stash.UpdateVisibilities());
    Leave("Key,1");
    Press("Action");
    RunUntilCalm();
    EXPECT_EQ(stash.PendingRewardsCount(), 2) << "there is no room for this creature";
}

TEST_F(StashTest, RewardIsRemovedWhenItsTimeIsOver) {
    // The reward stays for 3 seconds. Nothing is pressed, so the open page has to drop the row by
    // itself.
    Leave("SoftCurrency,120", "", 3);
    StashContent& stash = OpenStash();
    EXPECT_EQ(stash.PendingRewardsCount(), 1);
    ASSERT_TRUE(RunUntil([&] { return stash.PendingRewardsCount() == 0; }));
}

TEST_F(StashTest, CreaturesWithoutRoomGoToTheStashAndEachIsAnnounced) {
    Global::GConfig->MonsterStorageLimit = 0;
    Open<State::Map>();
    RewardReceiver::ApplyRewards(
        UtilityMethods::GetRewardsFromString("Monster,1,1:1|Monster,2,1:1", RewardSourceType::CalendarLogin));
    const engine::Object* banner = InformationPopUp::Instance()->GetObject();
    // The banner changes its text over time, so each one is collected as it is seen. Reading the
    // same text in many frames does no harm in a set.
    std::set<std::string> read;
    EXPECT_TRUE(RunUntil([&] {
        read.insert(banner->Part<engine::Text>("Group/Root/Message").Content());
        return read.contains("Puddlewink is waiting in Lost Property.") &&
               read.contains("Thistlewig is waiting in Lost Property.");
    }));
    EXPECT_EQ(Records().PlayerMonsters.Count(), 0);
}

TEST_F(StashTest, InboxOffersToClaimTheStash) {
    Open<State::Hub>();
    MessageSystem::Instance()->Show();
    ASSERT_TRUE(RunUntil([] { return engine::Object::Find("Nothing"); }));
    Leave("Key,1");  // while the player is looking at the inbox
    ASSERT_TRUE(RunUntil([] { return engine::Object::Find("OnlyLost"); }));
    Press("ClearAll");
    ASSERT_TRUE(RunUntil([] { return Records().PendingRewards.Count() == 0; }));
    // With no room at all, the inbox must still mention the stash but offer no button to claim
    // from it.
    Global::GConfig->MonsterStorageLimit = 0;
    Leave("Monster,1,3:1");
    ASSERT_TRUE(RunUntil([] { return engine::Object::Find("OnlyLost"); }));
    EXPECT_FALSE(engine::Object::Find("ClearAll")) << "there is no room for the creature";
}

// The stash may lie over the very screen where the player can make more room.
TEST_F(StashTest, StashClosesWhenThePlayerAsksForMoreRoom) {
    Global::GConfig->MonsterStorageLimit = 0;
    Open<State::MonsterCollection>();
    MessageSystem::Instance()->ShowStash();
    ASSERT_TRUE(RunUntil([] { return engine::Object::FindFirst<StashContent>(); }));
    RunUntilCalm();
    // With a limit of 0 there is no room for even one creature. No reward was left in this test,
    // so the Action pressed below isn't that of a row in the stash.
    EXPECT_FALSE(MonsterCollectionSystem::Instance()->CanAddMonster(true, 1));
    RunUntilCalm();
    Press("Action");
    EXPECT_TRUE(RunUntil([] { return !engine::Object::FindFirst<StashContent>(); }));
}

TEST_F(StashTest, RowsDescribeTheirRewards) {
    // Builds a row's description straight from the text of a reward, without the server or a page.
    const auto show = [](const std::string& text, const std::string& message = "", RewardSourceType source = {}) {
        const auto pending =
            UtilityMethods::GetPendingRewards(UtilityMethods::GetRewardsFromString(text, source), message);
        return StashedReward(*pending.at(0));
    };
    EXPECT_EQ(show("Monster,1,1:1").RewardTitle, "Puddlewink");
    EXPECT_EQ(show("Monster,1,1:1").RewardValue, "");
    EXPECT_EQ(show("MonsterToken,3,1").RewardTitle, "Tokens: Puddlewink");
    EXPECT_EQ(show("MonsterToken,3,4294967295").RewardTitle, "Tokens: Common");
    EXPECT_EQ(show("Key,2").RewardValue, "2");
    EXPECT_EQ(show("ManaStone,60,2502415310").RewardTitle, "Ember Stones");
    EXPECT_EQ(show("Key,2", "Sorry about the goose").Description, "Sorry about the goose");
    // The message "3/30" is read as day and total. Without a slash, as in the "3" below, it is
    // shown as it stands.
    const StashedReward delivery = show("HardCurrency,2", "3/30", RewardSourceType::DailySubscription);
    EXPECT_EQ(delivery.RewardTitle, "Today's delivery");
    EXPECT_EQ(delivery.Description, "Day 3 of 30. It won't wait.");
    EXPECT_EQ(show("HardCurrency,2", "3", RewardSourceType::DailySubscription).Description, "3");
    // A reward that isn't in the catalogue must give an empty title and no icon instead of
    // failing.
    const StashedReward gone = show("Booster,1,77");
    EXPECT_TRUE(gone.RewardTitle.empty() && !gone.RewardIcon) << "the catalogue doesn't know this booster any more";
}

TEST_F(StashTest, ClaimedRewardsFlyToTheirCounters) {
    Leave("SoftCurrency,2500|HardCurrency,7|Key,2");
    // Normal animation speed is needed here, because the test looks at the middle of the flight.
    // It is set after the game has started in SetUp.
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    const auto wait = [](double seconds) {
        const double until = engine::Clock::RealNow() + seconds;
        EXPECT_TRUE(RunUntil([=] { return engine::Clock::RealNow() >= until; }));
    };
    MessageSystem::Instance()->ShowStash();
    wait(1);
    TakePicture("lost_property");
    Press("All");
    wait(0.5);
    TakePicture("lost_property_flight");
    // Half a second after the press, input is still locked; after 1.5 seconds more it must be free
    // again and the counter must show the full amount.
    EXPECT_TRUE(EventSystemSingleton::Instance()->InputLimited) << "the rewards are still flying";
    wait(1.5);
    EXPECT_FALSE(EventSystemSingleton::Instance()->InputLimited);
    EXPECT_EQ(TextOf("Coins"), "2,500");
    TakePicture("lost_property_empty");
}
