// The news: which panels it shows, and when it opens by itself.
#include "frame/landing/landing_view.h"

#include "content/catalogue/shop.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/types/object_type.h"
#include "content/types/states.h"
#include "data/messages/rewards.h"
#include "data/records/pending_rewards_data.h"
#include "data/rules/lookup.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "game_test.h"

using namespace game;
namespace Loop = engine::Loop;
namespace Preferences = engine::Preferences;
using engine::Object;

// Checks the news screen: the panels in its four areas, the turning of its pages, gifts and
// offers, changes by configuration, and when it opens by itself after an update. Most tests go
// through Enter, which waits until the map is settled and the panels are built; Panels then turns
// an area into text that can be compared. Tests about the start of the game skip Enter, because
// the moment at which things happen matters to them.
class LandingViewTest : public GameTest {
protected:
    void Enter() {
        StartGame();
        ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
        ASSERT_TRUE(RunUntil([] { return News().IsInitialised(); }));
    }
    static LandingView& News() { return *LandingView::Instance(); }
    // Joins the names in the order of the panels, with a space after each, so expected texts end
    // in a space and an empty area gives "". The value of the enum is the index into PanelRoots;
    // Top is 0, which is why other tests use PanelRoots[0] for it.
    static std::string Panels(PanelAreas area) {
        std::string names;
        for (const auto& panel : News().PanelRoots[size_t(area)].Panels) names += panel->Name() + " ";
        return names;
    }
    static bool IsOpen() { return Object::Find("Paper"); }
};

TEST_F(LandingViewTest, ThePlayerCanOpenTheNewsAndLeaveItForAScreen) {
    Enter();
    EXPECT_EQ(Panels(PanelAreas::Top), "WhatsNew Founders ");
    EXPECT_EQ(Panels(PanelAreas::Left), "ToMap ");
    EXPECT_EQ(Panels(PanelAreas::Right), "QuickBattle ToCreatures NoNotices ");
    EXPECT_EQ(Panels(PanelAreas::Bottom), "notice_weather notice_lost notice_snail ");
    Press("Face");
    RunUntilCalm();
    Press("News");
    RunUntilCalm();
    ASSERT_TRUE(IsOpen());
    EXPECT_TRUE(TextOf("Version").starts_with("New in "));
    TakePicture("news");
    Loop::RunFrames(30 * 8);
    TakePicture("news_later");
    engine::Input::KeyDown(engine::Input::Key::Escape);
    RunUntilCalm();
    EXPECT_FALSE(IsOpen());

    // Opens the news a second time, now to leave it through a panel. Changing the screen must
    // close the news but keep it initialised, so that it can be opened again.
    News().ShowPopup();
    RunUntilCalm();
    EXPECT_TRUE(engine::Finger::CanTap(Object::Find("QuickBattle")));
    Press("ToCreatures");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::MonsterCollection>(); }));
    EXPECT_FALSE(IsOpen());
    EXPECT_TRUE(News().IsInitialised());
}

TEST_F(LandingViewTest, TheNewsLeadsToTheNoticeBoardFromTheFirstScreenOn) {
    player = TestPlayer::Experienced();
    StartGame();
    // There is deliberately no wait for the map or for IsInitialised: the panel has to be there as
    // soon as StartGame returns.
    EXPECT_NE(Panels(PanelAreas::Right).find("ToNotices"), std::string::npos);
}

TEST_F(LandingViewTest, PagesDoNotTurnWhileThePlayerReads) {
    Enter();
    News().ShowPopup();
    RunUntilCalm();
    CarouselScrollRect& pages = *News().PanelRoots[0].CarouselScrollController;
    auto* words = Object::Find("Scroll")->Get<engine::ScrollView>();
    const engine::Vec2 middle = words->GetRect()->ScreenPoint({});
    Loop::RunFrames(30 * 12);
    EXPECT_EQ(pages.ChildIndex(), 0) << "the page must stay while the player begins to read";
    // Moves the finger in ten equal steps with a frame before each, so {0, 200} advances by 20 per
    // step. The finger then rests for 10 frames before it lifts, and 40 more frames let the
    // scrolling settle.
    const auto drag = [&](engine::Vec2 way) {
        engine::Input::Press(middle);
        for (int i = 1; i <= 10; ++i) {
            Loop::Step();
            engine::Input::Move(middle + way * (float(i) / 10));
        }
        Loop::RunFrames(10);
        engine::Input::Release(middle + way);
        Loop::RunFrames(40);
    };
    // A vertical drag must scroll the text and leave the page alone; the sideways drag further
    // down does turn the page.
    drag({0, 200});
    EXPECT_LT(words->NormalizedPosition().y, 0.8f);
    EXPECT_EQ(pages.ChildIndex(), 0);
    Loop::RunFrames(30 * 20);
    EXPECT_EQ(pages.ChildIndex(), 0) << "the page must stay while the player is in the middle of the text";
    drag({-500, 0});
    EXPECT_EQ(pages.ChildIndex(), 1);
    // These 270 frames are fewer than the 360 and 600 that left the page in place above, so the
    // turn shows that the pages move again once the player has left the text. Top has two panels,
    // so the turn from page 1 ends at page 0.
    Loop::RunFrames(30 * 9);
    EXPECT_EQ(pages.ChildIndex(), 0) << "the pages must turn again";
}

TEST_F(LandingViewTest, FoundersCanClaimTheirGiftsOnce) {
    Enter();
    // The reply names the requested IDs as the ones to remove. That is what empties
    // PendingRewards, so the count of 0 below depends on this echo.
    auto& claims = ReplyWith<MClaimPendingReward>([](const MClaimPendingReward::CMsg& request) {
        return MClaimPendingReward::SMsg{.PendingRewardPIDsToRemove = request.PendingRewardIDs};
    });
    auto gift = std::make_shared<PendingRewardsData>();
    gift->PID = "gift";
    gift->PendingReward.RewardType = ZXObjectType::HardCurrency;
    gift->PendingReward.TrackingSource = RewardSourceType::Founder;
    DataLayer::Instance()->PendingRewards.Add("gift", gift);
    News().ShowPopup();
    RunUntilCalm();
    // Founders is the second panel of Top, so one page forward brings its Claim button into view.
    // The 40 frames let the movement finish before the press.
    News().PanelRoots[0].CarouselScrollController->ScrollBy(1);
    Loop::RunFrames(40);
    TakePicture("founders");
    Press("Claim");
    Loop::RunFrames(10);
    // at(0) throws if no request was sent, so the test fails here and doesn't read past the end of
    // the list.
    EXPECT_EQ(claims.Requests.at(0).PendingRewardIDs, std::vector<std::string>{"gift"});
    EXPECT_EQ(DataLayer::Instance()->PendingRewards.Count(), 0);
    EXPECT_FALSE(Object::Find("Gifts"));
    TakePicture("founders_empty");
}

TEST_F(LandingViewTest, BoxWithTicketsIsOfferedUntilThePlayerHasIt) {
    player = TestPlayer::Experienced();
    StartGame();
    ASSERT_TRUE(RunUntil([] { return News().IsInitialised(); }));
    News().ShowPopup();
    const std::string name = TextOf("Socks");
    // The test doesn't fix which box is on offer; it finds the bundle by the name that the panel
    // shows.
    const auto* box = UtilityMethods::FirstRecord<ContentBundleData>(
        [&name](const ContentBundleData& bundle) { return bundle.InterfaceName == name; });
    ASSERT_TRUE(box) << name;
    // The purchase is recorded while the news is closed, so the check sees what the next ShowPopup
    // makes of it. The assignment replaces the whole of PurchasedBundles with this one ID.
    News().HidePopup();
    *DataLayer::Instance()->UserCurrencyData->PurchasedBundles = {box->OneTimePurchaseID};
    News().ShowPopup();
    EXPECT_FALSE(Object::Find("Socks")) << "the panel must lead to the hatcheries again";
}

TEST_F(LandingViewTest, TheConfigurationAddsAndRemovesPanels) {
    Enter();
    // Parses the groups as a ClientConfig of their own and copies only LandingPanels, so the rest
    // of the configuration stays. The old panels are unloaded before the new ones load, and the
    // check in between proves that none is left over. The configuration has to be replaced before
    // LoadData is called.
    const auto reload = [](const std::string& groups) {
        Global::CConfig->LandingPanels =
            engine::FromJson<ClientConfig>("{\"LandingPanels\": " + groups + "}")->LandingPanels;
        News().Start(News().UnloadData());
        EXPECT_EQ(Panels(PanelAreas::Top), "");
        News().Start(News().LoadData());
        ASSERT_TRUE(RunUntil([] { return News().IsInitialised(); }));
    };
    // Priority -1 moves Founders before WhatsNew and doesn't add it twice. The range of Container
    // ended in 2001, so the Remove nested in it has no effect, and neither has the one under the
    // unknown area "Nowhere". WhatsNew therefore stays.
    reload(R"({"Top": {"CarouselInterval": 3, "Panels": [
        {"TargetPanel": "Founders", "Priority": -1},
        {"TargetPanel": "Container", "AvaliabiltyRange": {"AvaliableEnd": "2001-01-01"},
         "AdditionalPanels": [{"TargetPanel": "WhatsNew", "Command": "Remove"}]}]},
        "Nowhere": {"Panels": [{"TargetPanel": "WhatsNew", "Command": "Remove"}]}})");
    EXPECT_EQ(Panels(PanelAreas::Top), "Founders WhatsNew ");
    EXPECT_EQ(News().PanelRoots[0].CarouselScrollController->Interval, 3);
    // An area can also be given by its number: "0" is Top. This time the Remove counts, and a
    // prefab that doesn't exist adds no panel and doesn't stop the loading. In Left, ToHub with
    // priority 5 comes after ToMap.
    reload(R"({"0": {"Panels": [{"TargetPanel": "WhatsNew", "Command": "Remove"}, {"Prefab": "no_such_bundle"}]},
        "Left": {"Panels": [{"TargetPanel": "ToHub", "Command": "Add", "Priority": 5}]}})");
    EXPECT_EQ(Panels(PanelAreas::Top), "Founders ");
    // With a single panel left there is nothing to scroll to.
    EXPECT_FALSE(News().PanelRoots[0].ScrollRect->Enabled());
    EXPECT_EQ(Panels(PanelAreas::Left), "ToMap ToHub ");
}

TEST_F(LandingViewTest, TheNewsOpensOnceAfterAnUpdate) {
    Enter();
    // Asking has a side effect: it stores the current version, so two calls in a row can give
    // different answers. An additional call anywhere in this test would change the results after
    // it.
    const auto opens = [] { return ShowLandingButton::Instance()->IsAnyAnnouncement(); };
    EXPECT_FALSE(opens());
    // The device is shared with other tests, so the real version is kept and put back at the end.
    // The checks in between are EXPECT and not ASSERT, so a failure doesn't skip that last line.
    const std::string version = std::exchange(engine::Device().app_version, "1.1.0");
    EXPECT_FALSE(opens()) << "beginners don't see the news";
    DataLayer::Instance()->UserGameData->ccb = Global::CConfig->LastTutorialNodeID;
    EXPECT_FALSE(opens()) << "this version has already been stored";
    engine::Device().app_version = "1.2.0";
    EXPECT_TRUE(opens());
    EXPECT_FALSE(opens());
    engine::Device().app_version = version;
}

TEST_F(LandingViewTest, AfterAnUpdateTheNewsOpensFirst) {
    player.user->ccb = 5;
    // The start is only begun here and awaited below, which leaves room to store an older version
    // in the preferences in between.
    const engine::Async<bool> start = player.StartGame();
    Preferences::SetText("PreviousLoadedVersion", "0.9.0");
    ASSERT_TRUE(RunUntil([&] { return start.IsDone(); }));
    EXPECT_TRUE(RunUntil([] { return IsOpen(); }));
    // Opening by itself must also store the current version, or the news would come up again at
    // the next start.
    EXPECT_EQ(Preferences::GetText("PreviousLoadedVersion"), engine::Device().app_version);
    RunUntilCalm();
    TakePicture("news_by_itself");
    engine::Input::KeyDown(engine::Input::Key::Escape);
    RunUntilCalm();
    EXPECT_FALSE(IsOpen());
}
