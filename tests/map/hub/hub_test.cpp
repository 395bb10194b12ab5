// The town as the player uses it: looking around, entering buildings, and collecting what generators have produced.

#include <set>

#include "content/types/states.h"
#include "core/input_gate.h"
#include "data/layer/data_layer.h"
#include "data/records/player_generator_data.h"
#include "data/records/player_incubator_data.h"
#include "engine/platform/device.h"
#include "game_test.h"
#include "map/hub/hub_building.h"
#include "map/hub/hub_camera.h"
#include "map/hub/hub_controller.h"
#include "map/hub/hub_special_buildings.h"
#include "map/land/map_lens.h"
#include "map/land/sign_in_sight.h"
#include "map/map_tap_area.h"
#include "notify/ig_notification_badge.h"
#include "notify/ig_notification_system.h"
#include "online/clock/timer_manager.h"
#include "rewards/hud/currency_fly_up.h"
#include "services/ads.h"
#include "services/injected_fault.h"
#include "shop/ads.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {
namespace {

class HubTest : public GameTest {
protected:
    HubController& hub() { return *HubController::Instance(); }
    // Entries are checked for null before their type is compared. A type without a building
    // throws, so a test stops there with a message instead of using a bad reference.
    HubBuilding& building(BuildingType type) {
        for (const auto& building : hub().HubBuildings)
            if (building && building->Type == type) return *building;
        throw std::runtime_error("There is no such building");
    }

    // Wins battles 0 to battles - 1, so ComeHome(30) leaves battle 30 as the next one. The record
    // has to be filled before StartGame(); tests that change progress later go through DataLayer.
    void ComeHome(int battles) {
        for (int won = 0; won < battles; ++won)
            player.user->SetBattleProgressBit(won, BattleTier::Normal, true, MedalQuality::Bronze);
        player.user->ccb = battles;
        player.user->CurrentSubchapterIndex = 2;
        StartGame();
        // The game can start on another screen than the town, depending on the progress in the
        // record.
        if (!StateManager::IsState<State::Hub>()) Open<State::Hub>();
    }

    // Taps the middle of a building.
    void Knock(BuildingType type) {
        // The point lies four units above the focus point and is converted with the current view,
        // so the tap only hits if the building is on the screen at that moment.
        const engine::Vec3 at = MapLens::Now()->ToScreen(building(type).GetCameraFocusPoint() + engine::Vec3(0, 4, 0));
        engine::Gestures::TouchDown({at.x, at.y});
        // The frame between the two calls gives the touch a duration, as a real tap has.
        engine::Loop::Step();
        engine::Gestures::TouchUp({at.x, at.y});
        engine::Loop::RunFrames(3);
    }
};

TEST_F(HubTest, BuildingsOpenTheirScreenOrSayThatTheyAreClosed) {
    ComeHome(20);
    TakePicture("hub");
    ASSERT_EQ(hub().HubBuildings.size(), 11u);
    std::vector<BuildingType> tapped;
    // Records which buildings report a tap. The list is cleared before the real touch further
    // down, so that the calls of OnTapBuilding() don't count there.
    hub().HubBuildingTappedEvent.Add(&hub(), [&](BuildingType type) { tapped.push_back(type); });
    const auto has_tip = [] { return ToolTipManager::Instance()->IsShowing; };
    const auto is_still = [&] { return !has_tip() && !ToolTipManager::Instance()->IsTransitioning(); };

    using enum BuildingType;
    // Both outcomes are right for these buildings: a tip that says the building is closed, or a
    // change to its screen. The test only demands that one of them happens, and then checks what
    // belongs to it.
    for (const BuildingType type : {Shop, Hatchery, Faction, Upgrade, RuneCrafting, TeamDrafts, Collection}) {
        SCOPED_TRACE(engine::EnumName(type));
        hub().OnTapBuilding(type);
        ASSERT_TRUE(RunUntil([&] { return has_tip() || !StateManager::IsState<State::Hub>(); }));
        if (has_tip()) {
            EXPECT_TRUE(StateManager::IsState<State::Hub>());
            ToolTipManager::Instance()->CloseIfShowing();
            // A tip that is still closing would be taken for the answer of the next building.
            ASSERT_TRUE(RunUntil(is_still));
            continue;
        }
        // The screen must have content of its own.
        ASSERT_TRUE(RunUntil([] { return !StateManager::IsChangingState(); }));
        EXPECT_TRUE(StateManager::Instance()->GetRoot(StateManager::CurrentState()));
        Open<State::Hub>();
    }
    // With 20 victories the smithy is still being built; it becomes selectable after battle 30.
    EXPECT_EQ(building(RuneCrafting).SelectionState, HubBuilding::BuildingSelectionState::InConstruction);
    tapped.clear();
    Knock(Collection);
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::MonsterCollection>(); }));
    // One touch must raise the event exactly once, and for the building that was touched.
    EXPECT_EQ(tapped, std::vector{Collection});
}

TEST_F(HubTest, DuringALessonOnlyTheAllowedBuildingOpens) {
    ComeHome(20);
    // The limit goes by name, and the name of a building is the name of its type. Taps on the
    // other three buildings must therefore have no effect.
    EventSystemSingleton::LimitInput({"Collection"});
    for (const BuildingType other : {BuildingType::Upgrade, BuildingType::Shop, BuildingType::Hatchery}) Knock(other);
    // Gives a wrongly accepted tap time to start a change of screen, which the next line would
    // then notice.
    engine::Loop::RunFrames(60);
    EXPECT_TRUE(StateManager::IsState<State::Hub>() && !StateManager::IsChangingState());
    Knock(BuildingType::Collection);
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::MonsterCollection>(); }));
}

TEST_F(HubTest, TheTownLoadsForAnyPartOfTheStoryInTheRecord) {
    for (const int part : {0, 13, 99}) {  // records can be old or damaged
        player.user->CurrentSubchapterIndex = part;
        StartGame();
        Open<State::Hub>();
        EXPECT_EQ(hub().HubBuildings.size(), 11u) << part;
        // Each round needs a fresh game. The final SetUp() is needed too, because the test
        // framework calls TearDown() once more after the test.
        TearDown();
        SetUp();
    }
}

TEST_F(HubTest, BadgesOnBuildingsAreAsLargeAsOnButtons) {
    ComeHome(40);
    // Forces a badge onto each building, whatever the player's news are, so that there is
    // something to measure.
    for (const auto& house : hub().HubBuildings)
        house->CurrentBuildingStage->Notifications->SetState(IGNType::Tutorial);
    engine::Loop::RunFrames(3);
    for (const auto& house : hub().HubBuildings) {
        const auto& badge =
            house->CurrentBuildingStage->Notifications->GetObject()->Part<engine::RectTransform>("Sign");
        // The length of the sign's x axis on the screen is its scale in pixels per unit. The
        // interface is 1080 units wide, so the scale must be 1 on a screen of 1080 pixels and 0.5
        // on one of 540.
        EXPECT_NEAR(badge.OnScreen().right.x, engine::Device().screen_size.x / 1080, 0.01f)
            << engine::EnumName(house->Type);
    }
}

TEST_F(HubTest, TheCameraStaysOverTheTown) {
    ComeHome(10);
    PannableHubCameraController& camera = *hub().HubCamera;
    const auto place = [&] { return camera.CameraHandle->LocalPosition(); };
    const engine::Vec2 middle = engine::Device().screen_size * 0.5f;
    engine::Gestures::TouchDown(middle);
    // Forty steps of 20 pixels drag the town 800 pixels to the right, which is enough to reach the
    // left edge and pull against it.
    for (int i = 1; i <= 40; ++i) {
        engine::Gestures::TouchMoved(middle + engine::Vec2{float(i) * 20, 0});
        engine::Loop::Step();
    }
    EXPECT_LT(place().x, camera.LeftBounds) << "the player should be able to pull the camera a little past the edge";
    EXPECT_GE(place().x, camera.LeftBounds - camera.OvershootAllowance.x);
    // The finger is lifted where it last was, so the release itself adds no movement.
    engine::Gestures::TouchUp(middle + engine::Vec2{800, 0});
    engine::Loop::RunFrames(120);
    EXPECT_NEAR(place().x, camera.LeftBounds, 0.05f) << "the camera should return to the edge after the release";

    // The asker stands for an object that starts a camera move and vanishes before its end. Its
    // task ends when it is deactivated, and the camera must not stay in the focussing state
    // because of that.
    auto* asker = engine::Object::Create("Asker")->Add<BuildingStage>();
    asker->Start(hub().FocusCameraOnBuilding(BuildingType::Hatchery, 1));
    EXPECT_EQ(camera.CurrentState, PannableHubCameraController::HubCameraState::FocussingOnPoint);
    asker->GetObject()->SetActive(false);
    EXPECT_EQ(camera.CurrentState, PannableHubCameraController::HubCameraState::Idle)
        << "the player must be able to drag the camera again";

    const auto look = hub().Start(hub().FocusCameraOnBuilding(BuildingType::RuneCrafting, 1));
    // The handle becomes false when the task has ended, so this waits for the complete move.
    ASSERT_TRUE(RunUntil([&] { return !look; }));
    EXPECT_NEAR(place().z, building(BuildingType::RuneCrafting).GetCameraFocusPoint().z, 1);
}

// Input can be limited while the player drags, or still be limited when they start.
TEST_F(HubTest, OnlyAPermittedDragMovesTheTown) {
    ComeHome(10);
    const PannableHubCameraController& camera = *hub().HubCamera;
    const auto drag = [&](float way) {
        const engine::Vec2 middle = engine::Device().screen_size * 0.5f;
        engine::Gestures::TouchDown(middle);
        for (int i = 1; i <= 40; ++i) {
            engine::Gestures::TouchMoved(middle + engine::Vec2{0, way * float(i) / 40});
            engine::Loop::Step();
        }
        // Nothing is permitted from here on, while the finger is still down. The first drag thus
        // begins freely and ends under the limit; the second begins under it, because the limit
        // isn't lifted in between.
        EventSystemSingleton::LimitInput({});
        engine::Gestures::TouchUp(middle + engine::Vec2{0, way});
        engine::Loop::RunFrames(120);
        return camera.CameraHandle->LocalPosition().z;
    };
    EXPECT_NEAR(drag(800), camera.LowerBounds, 0.05f) << "the camera should return to the edge";
    // This drag goes the opposite way, away from the edge. Had it moved the camera, the position
    // would differ from LowerBounds.
    EXPECT_NEAR(drag(-800), camera.LowerBounds, 0.05f) << "a drag without permission moves nothing";
    // Lifts the limit that the drags have left behind.
    EventSystemSingleton::AllowInput();
}

TEST_F(HubTest, AGeneratorIsCollectedOnce) {
    ComeHome(10);
    // The generators aren't there right after the start, so the test waits for the first record
    // before it takes one.
    ASSERT_TRUE(RunUntil([] { return DataLayer::Instance()->PlayerGenerators.Count() > 0; }))
        << "a new player has generators";
    const std::shared_ptr<PlayerGeneratorData> pit = DataLayer::Instance()->PlayerGenerators.begin()->second;
    std::vector<RewardData> got;
    // Keeps the rewards as the event reports them, so that the panels can be compared with the
    // same numbers.
    hub().HubGeneratorCollected.Add(&hub(), [&](const HubGeneratorCollectedEventArgs& e) { got = e.MergedRewards; });
    hub().OnTapBuilding(BuildingType::GeneratorFuel);
    RunUntilCalm();
    TakePicture("hub_generator");
    if (engine::Object::Find("Confirm")) Press("Confirm");  // plays an advertisement first
    ASSERT_TRUE(RunUntil([&] { return !got.empty(); }));
    // Returns the first text of the first panel, or an empty text while there is no panel yet, so
    // it can be polled from the start.
    const auto shown = [] {
        const auto* panel = engine::Object::FindFirst<HubRewardPanel>();
        return panel ? panel->GetObject()->GetAllInChildren<engine::Text>().front()->Content() : "";
    };
    EXPECT_TRUE(RunUntil([&] { return shown() == "+" + std::to_string(got[0].Quantity); }))
        << "the panel shows the gain, not the player's total";
    EXPECT_EQ(engine::Object::FindAll<HubRewardPanel>().size(), got.size()) << "one panel for each reward";
    engine::Loop::RunFrames(20);
    TakePicture("hub_gain");
    engine::Loop::RunFrames(130);
    // Collecting has started the generator again, with more than an hour to go. The second tap
    // must therefore find nothing to collect.
    EXPECT_GT(pit->TimeRemaining(), 3600);
    got.clear();
    hub().OnTapBuilding(BuildingType::GeneratorFuel);
    RunUntilCalm();
    EXPECT_TRUE(got.empty());
    EXPECT_FALSE(engine::Object::Find("Confirm")) << "nothing may be offered before the generator is ready";
}

TEST_F(HubTest, AfterAFailedAdvertisementTheGeneratorCanBeTappedAgain) {
    ComeHome(10);
    // Waits for the advertisement as well as for the generator, because the test needs the offer
    // behind "Confirm".
    ASSERT_TRUE(RunUntil([] {
        return DataLayer::Instance()->PlayerGenerators.Count() > 0 &&
               Ads::Instance()->IsReady(AdPlacementID::RuneGenerator);
    }));
    int collected = 0;
    hub().HubGeneratorCollected.Add(&hub(), [&](const HubGeneratorCollectedEventArgs&) { ++collected; });
    {
        // The fault lasts until the end of this block. The test waits inside the block until the
        // game is calm, so that the failure is handled completely before advertisements work
        // again.
        const services::InjectedFault torn(services::Ads::Instance(), {.failure = "the film is torn"});
        hub().OnTapBuilding(BuildingType::GeneratorFuel);
        RunUntilCalm();
        Press("Confirm");
        RunUntilCalm();
    }
    EXPECT_EQ(collected, 0);
    // This tap must lead to the collection without another press of "Confirm".
    hub().OnTapBuilding(BuildingType::GeneratorFuel);
    EXPECT_TRUE(RunUntil([&] { return collected == 1; })) << "the generator doesn't respond to taps any more";
}

TEST_F(HubTest, ABuildingHasABadgeUntilNothingIsNewThere) {
    ComeHome(10);
    IGNotificationSystem& badges = *IGNotificationSystem::Instance();
    const BuildingNotification& sign = *building(BuildingType::Inbox).CurrentBuildingStage->Notifications;
    // Both kinds of news belong to the same building, but its badge shows one type at a time. The
    // test reads which one comes first and doesn't assume an order.
    for (const IGNType news : {IGNType::NewMessage, IGNType::StashedReward}) badges.Notify(news);
    const IGNType first = sign.CurrentType;
    badges.Clear(first);
    EXPECT_NE(sign.CurrentType, first);
    EXPECT_NE(sign.CurrentType, IGNType::Invalid) << "the badge behind the first one should show";
    // Clear() changes the list of active types, so the loop runs over a copy.
    for (const IGNData& news : std::vector(badges.ActiveTypes())) badges.Clear(news.Type);
    EXPECT_EQ(sign.CurrentType, IGNType::Invalid);
}

TEST_F(HubTest, TheSmithyOpensAfterItsBattle) {
    ComeHome(30);
    EXPECT_EQ(building(BuildingType::RuneCrafting).SelectionState, HubBuilding::BuildingSelectionState::InConstruction);
    // The player leaves the town before the victory is recorded. The building is then checked
    // after a new entry, as it would be after a real battle.
    Open<State::Map>();
    DataLayer::Instance()->UserGameData->SetBattleProgressBit(30, BattleTier::Normal, true, MedalQuality::Bronze);
    Open<State::Hub>();
    EXPECT_EQ(building(BuildingType::RuneCrafting).SelectionState, HubBuilding::BuildingSelectionState::Selectable);
    // Equal pictures collapse into one entry of the set. It has as many entries as there are
    // buildings only if no two pictures have the same pixels.
    std::set<std::vector<uint32_t>> looks;
    for (const auto& house : hub().HubBuildings) {
        const auto& picture = house->CurrentBuildingStage->GetObject()->Part<engine::Image>("House");
        looks.insert(picture.Sprite().Content()->Pixels().pixels);
    }
    EXPECT_EQ(looks.size(), hub().HubBuildings.size()) << "no two buildings should look alike";
}

TEST_F(HubTest, TheHatcheryShowsTheEggThatHatchesFirst) {
    ComeHome(10);
    // The earliest egg is neither first nor last in the order of insertion. The incubators get the
    // IDs 73, 71 and 72, and the one with an hour left is 71.
    for (const int hours : {3, 1, 2}) {
        auto incubator = std::make_shared<PlayerIncubatorData>();
        incubator->ID = 70 + hours;
        incubator->EggPID = 1;
        incubator->EndTime = TimerManager::GetTime() + hours * 3600;
        DataLayer::Instance()->PlayerIncubators.Add(70 + hours, incubator);
    }
    EXPECT_EQ(HubHatcheryBuilding::GetClosestToHatching()->ID, 71);
}

// There are buttons at both sides of the lower part of the screen.
TEST_F(HubTest, ButtonsDontCoverTheNamesOfBuildings) {
    ComeHome(40);
    // Pixels per unit of an interface that is 1080 units wide.
    const float unit = engine::Device().screen_size.x / 1080;
    int low = 0;
    for (const BuildingType type : {BuildingType::Collection, BuildingType::Upgrade, BuildingType::GeneratorRunes}) {
        const engine::TaskHandle look = hub().Start(hub().FocusCameraOnBuilding(type, 20));
        ASSERT_TRUE(RunUntil([&] { return !look; }));
        engine::Loop::RunFrames(2);
        for (const auto* component : engine::Object::FindAll<SignInSight>()) {
            const engine::RectTransform& sign = *component->sign;
            const engine::Rect area = sign.Area();
            const engine::Vec2 from = sign.ScreenPoint({area.x, area.y}),
                               to = sign.ScreenPoint({area.x + area.width, area.y});
            // Only signs whose lower edge is between 200 and 480 units above the bottom share that
            // strip with the buttons.
            if (from.y < 200 * unit || from.y > 480 * unit) continue;
            ++low;
            // Leaves 148 units free at each side, so a sign in this strip must stay between 148
            // and 932.
            EXPECT_GT(from.x, 148 * unit) << engine::EnumName(type);
            EXPECT_LT(to.x, (1080 - 148) * unit) << engine::EnumName(type);
        }
    }
    // Without this, the test would also pass if no sign had ever been in the strip.
    EXPECT_GT(low, 0);
}

TEST_F(HubTest, ASignIsOnlyAsWideAsItsName) {
    ComeHome(40);
    ASSERT_FALSE(hub().HubBuildings.empty());
    for (const auto& house : hub().HubBuildings) {
        const engine::Text& name = *house->CurrentBuildingStage->BuildingTitle;
        // Both margins together: a name that is 200 units wide needs a sign of more than 240 and
        // less than 280.
        const float margins = name.GetRect()->Parent()->Size().x - name.RenderedSize().x;
        EXPECT_GT(margins, 40) << name.Content();
        EXPECT_LT(margins, 80) << name.Content() << ": the sign hides more of the next roof than it needs to";
    }
}

// The name of a building hangs over the roof of the next one, and so does its badge. "Ready" hangs over the generator.
TEST_F(HubTest, ATapOnASignCountsForItsBuilding) {
    ComeHome(40);
    for (const BuildingType type : {BuildingType::Collection, BuildingType::Upgrade, BuildingType::GeneratorRunes}) {
        const engine::TaskHandle look = hub().Start(hub().FocusCameraOnBuilding(type, 20));
        ASSERT_TRUE(RunUntil([&] { return !look; }));
        engine::Loop::RunFrames(2);
        int seen = 0;
        for (const auto& house : hub().HubBuildings) {
            BuildingStage* stage = house->CurrentBuildingStage.Get();
            // Signs that have faded out can't be seen, so nobody would aim at them.
            if (!stage || stage->Get<engine::CanvasGroup>()->Alpha() < 0.1f) continue;
            engine::Object* badge = stage->GetObject()->Child("Sign/Badge/Sign");
            // The badge is switched on by hand, because it would otherwise depend on the player's
            // news.
            badge->SetActive(true);
            for (engine::Object* sign :
                 {stage->GetObject()->Child("Sign"), badge, stage->GetObject()->Child("Progress")}) {
                // Not every building has each of these parts.
                if (!sign) continue;
                const auto& rect = *sign->Get<engine::RectTransform>();
                const engine::Rect area = rect.Area();
                // The edges matter most, since that is where a sign reaches over another building.
                for (const float x : {area.x, area.Center().x, area.Right()}) {
                    const engine::Vec2 at = rect.ScreenPoint({x, area.Center().y}), size = engine::Device().screen_size;
                    // A point outside the screen can't be tapped and is left out.
                    if (!engine::Rect{0, 0, size.x, size.y}.Contains(at)) continue;
                    const engine::Object* touched = MapTapArea::At(at);
                    ASSERT_TRUE(touched) << engine::EnumName(house->Type);
                    EXPECT_EQ(touched->Name(), engine::EnumName(house->Type)) << sign->Path() << " at " << x;
                    ++seen;
                }
            }
        }
        // A part gives at most three points, so at least four parts must have been on the screen.
        // This guards against a loop that checks nothing.
        EXPECT_GT(seen, 9);
    }
}

}  // namespace
}  // namespace game
