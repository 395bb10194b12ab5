// Boosters in the whole game: using them, buying them, and how they end.
#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "data/layer/reward_receiver.h"
#include "data/layer/stash.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_booster_data.h"
#include "data/rules/shop_rules.h"
#include "game_test.h"
#include "online/clock/internal_manager.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "rewards/boosters/booster_button.h"
#include "rewards/boosters/booster_collection_view.h"
#include "rewards/boosters/booster_content.h"
#include "server/core/dev_server_rewards.h"

using namespace game;

namespace {

// The tests compare short strings: List describes a section of the boosters' screen, and heard
// records the view's events in order, "+1" when booster 1 starts and "-3" when booster 3 ends.
class BoostersTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // Set before Enter starts the game, so that the game begins with it. It is enough for one
        // purchase: EndlessKeys costs 80, which leaves 20.
        player.purse->HardCurrency = 100;
    }
    // The boosters are given twice, first to the server's records and then to the game's own data,
    // because both sides keep their own count and ExpectServerInSync compares them. The events are
    // connected before the screen opens so that none is missed.
    void Enter(BoosterType type, int count) {  // the player owns `count` of them
        StartGame();
        const std::vector<RewardData> gifts = {
            {.RewardType = ZXObjectType::Booster, .Quantity = count, .ObjectId = Pid(type)}};
        const PlayerRecords server(OrvaneAccounts::UserID());
        const auto given = DevServerRewards::ApplyRewards(server, gifts);
        ASSERT_TRUE(RunUntil([&] { return given.IsDone(); }));
        const auto saved = server.PushData();
        ASSERT_TRUE(RunUntil([&] { return saved.IsDone(); }));
        RewardReceiver::ApplyRewards(gifts);
        BoosterCollectionView& view = *BoosterCollectionView::Instance();
        view.OnBoosterActivated.Add(&view, [this](BoosterType type) { heard += "+" + std::to_string(int(type)); });
        view.OnBoosterDeactivated.Add(&view, [this](BoosterType type) { heard += "-" + std::to_string(int(type)); });
        Open<State::BoosterCollection>();
    }
    // Waits in real time and then until no request is under way, so that the effects of a server
    // reply can be checked right afterwards.
    static void Wait(double seconds) {
        const double until = engine::Clock::RealNow() + seconds;
        while (engine::Clock::RealNow() < until) engine::Loop::Step();
        RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); });
    }
    static unsigned Pid(BoosterType type) { return UtilityMethods::GetBoosterPID(type); }
    static BoosterContent& Content() { return *BoosterCollectionView::Instance()->ContentComponent; }
    static std::string List(const BoosterSection& section) {  // "3a": type 3, active; u: owned; B: for sale
        std::string list;
        // The state is used as an index into "auB": 0 is active, 1 owned, 2 for sale. The items
        // keep their order on the screen, so comparing the string checks the sorting, too.
        for (const auto& item : section.Items)
            list += std::to_string(int(UtilityMethods::GetBoosterType(item->BoosterPId))) +
                    std::string(1, "auB"[int(item->CurrentBoosterState)]);
        return list;
    }
    // The booster must be in the section; the result of the search is used without a check.
    static BoosterItem& Item(const BoosterSection& section, BoosterType type) {
        return **std::ranges::find_if(section.Items, [&](auto& item) { return item->BoosterPId == Pid(type); });
    }

    std::string heard;
};

}  // namespace

TEST_F(BoostersTest, OwnedAndBoughtBoostersStartAndEnd) {
    Enter(BoosterType::GoldFromBattle, 2);
    EXPECT_EQ(List(*Content().ActiveSection), "");
    // The owned booster comes first, and those for sale follow in the order of their types.
    EXPECT_EQ(List(*Content().AvailableSection), "1u0B2B3B4B");

    Item(*Content().AvailableSection, BoosterType::GoldFromBattle).OnClickBooster();
    Wait(0.5);
    TakePicture("booster_question");
    Press("Confirm");
    Wait(0.5);
    EXPECT_EQ(heard, "+1");
    // The player owns none of these, so the same click and the same confirmation buy the booster
    // and start it in one go.
    Item(*Content().AvailableSection, BoosterType::EndlessKeys).OnClickBooster();
    Wait(0.5);
    Press("Confirm");
    Wait(0.5);
    EXPECT_EQ(heard, "+1+3");
    EXPECT_EQ(DataLayer::Instance()->UserCurrencyData->HardCurrency, 20);
    // Booster 3 was started last but ends first, so it stands before booster 1.
    EXPECT_EQ(List(*Content().ActiveSection), "3a1a") << "the active boosters must be sorted by remaining time";
    EXPECT_EQ(List(*Content().AvailableSection), "1a0B2B4B") << "the player owns another one, but it must wait";
    TakePicture("boosters");
    ExpectServerInSync();

    // Boosters end when their time has run out, even while the player is on another screen.
    Open<State::Map>();
    TakePicture("booster_way");
    const auto signs = [] {
        return BoosterButton::Instance()->GetObject()->GetAllInChildren<BoosterIcon>(true).size();
    };
    EXPECT_EQ(signs(), 2u);
    // 1900 seconds are more than booster 3 lasts and less than booster 1 does, so exactly one of
    // the two icons has to go.
    TimerManager::InternalManager::Instance()->CurrentTime += 1900;
    Wait(3);
    EXPECT_EQ(signs(), 1u) << "the map's button shows only active boosters";
    Open<State::BoosterCollection>();
    Wait(3);
    EXPECT_EQ(heard, "+1+3-3");
    EXPECT_EQ(List(*Content().ActiveSection), "1a");
    EXPECT_EQ(List(*Content().AvailableSection), "1a0B2B3B4B") << "the booster is for sale again, in its old place";
}

// The connection was lost, and the reply arrives when the booster has nearly run out.
TEST_F(BoostersTest, LateReplyDoesNotExtendABooster) {
    Enter(BoosterType::GoldFromBattle, 1);
    const unsigned pid = Pid(BoosterType::GoldFromBattle);
    // The reply leaves the booster 60 seconds, though a fresh one of this type lasts more than
    // 1900. The exact comparison at the end shows that the game takes over the server's time
    // unchanged instead of adding the full duration to its own clock.
    const double end = TimerManager::GetTime() + 60;
    ReplyWith(MUserActivateBooster::SMsg{
        .BoosterRewardData = {.RewardType = ZXObjectType::Booster, .Quantity = -1, .ObjectId = pid},
        .Success = true,
        .ExpirationTime = end});
    Item(*Content().AvailableSection, BoosterType::GoldFromBattle).OnClickBooster();
    Wait(0.5);
    Press("Confirm");
    Wait(0.5);
    EXPECT_EQ(DataLayer::Instance()->UserBoosterData->GetExpiryTimeOfActiveBooster(pid), end);
}

// The inbox can be opened on top of the boosters' screen, and may contain boosters.
TEST_F(BoostersTest, BoosterFromTheInboxIsNotForSale) {
    Enter(BoosterType::GoldFromBattle, 1);
    DataLayer::Instance()->PendingRewards.Add("present", std::make_shared<PendingRewardsData>());
    RewardReceiver::ApplyReward(
        {.RewardType = ZXObjectType::Booster, .Quantity = 2, .ObjectId = Pid(BoosterType::EndlessKeys)});
    // The screen isn't opened again between the gift and the check, so its lists have to be
    // renewed by what happens here. Booster 3 turns from "3B" into "3u" and moves up behind the
    // other owned one.
    RemoveFromStash({"present"});
    EXPECT_EQ(List(*Content().AvailableSection), "1u3u0B2B4B");
}

// New content has removed a booster while it was active.
TEST_F(BoostersTest, RemovedBoosterDoesNotHideTheOthers) {
    StartGame();
    constexpr unsigned kUnknownBooster = 77;
    UserBoosterData& boosters = *DataLayer::Instance()->UserBoosterData;
    // The unknown booster ends first, after 5 seconds against 900, so it comes before the known
    // one when they are sorted by remaining time. That is where it could keep the other from being
    // shown.
    boosters.ActiveBoosters[kUnknownBooster] = {kUnknownBooster, TimerManager::GetTime() + 5};
    boosters.AddActiveBooster(Pid(BoosterType::GoldFromBattle));
    boosters.ActiveBoosters[Pid(BoosterType::GoldFromBattle)].ExpirationTime = TimerManager::GetTime() + 900;
    const auto signs = [] {
        std::vector<BoosterType> types;
        for (const auto* sign : BoosterButton::Instance()->GetObject()->GetAllInChildren<BoosterIcon>(true))
            types.push_back(sign->Type);
        return types;
    };
    // Passing through the hub makes sure that the map is entered after the boosters were changed.
    Open<State::Hub>();
    Open<State::Map>();
    EXPECT_EQ(signs(), std::vector{BoosterType::GoldFromBattle});
    // Ten seconds later the unknown booster has run out, while the known one still has about 890
    // seconds left. The end of the former must not take the latter's icon along.
    TimerManager::InternalManager::Instance()->CurrentTime += 10;
    Wait(3);
    EXPECT_EQ(signs(), std::vector{BoosterType::GoldFromBattle});
}
