// Tests of the land in scenes/path.json, which has parts that no chapter uses yet.

#include "devtools/console/debug_console.h"
#include "engine/base/text.h"
#include "engine/view/renderer.h"
#include "frame/nav_bar_view.h"
#include "game_test.h"
#include "map/camera/map_camera_controller.h"
#include "map/chapter_map.h"
#include "map/fx/cavern_preview.h"
#include "map/fx/map_section_reveal_controller.h"
#include "map/land/map_lens.h"
#include "map/map_manager.h"
#include "map/path/automated_path_controller.h"
#include "map/path/path_manager.h"
#include "map/path/scrollable_path_controller.h"
#include "map/props/interactive_controller.h"
#include "map/props/path_blockers.h"

namespace game {
namespace {

// Each test begins with an experienced player in the land that the console command opens, once the
// map is calm. A failed assertion in SetUp keeps the test body from running.
class PathLandTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        StartGame();
        DebugConsole::Instance()->Run("land path");
        ASSERT_TRUE(RunUntil([] { return engine::Object::Find("PathDesk") && MapManager::Instance()->IsCalm(); }));
        RunUntilCalm();
        TakePicture("path");
    }
    // Finds an object of the land, or of the buttons in front of it.
    static engine::Object& Thing(const char* path) {
        // The land is searched first and the desk of buttons second, so a name that occurs in both
        // means the one in the land. The path must exist in one of them, because the second result
        // is dereferenced without a check.
        engine::Object* thing = MapManager::Instance()->LoadedChapter()->GetObject()->Child(path);
        return thing ? *thing : *engine::Object::Find("PathDesk")->Child(path);
    }
    static std::string StateOf(const char* path) { return Thing(path).Get<engine::Animator>()->StateName(); }

    static void Touch(const char* path) {
        // Aims one unit above the object's origin, and converts that point to the screen with the
        // lens as it is now. The step between down and up puts press and release in different
        // frames.
        const engine::Vec3 at = MapLens::Now()->ToScreen(Thing(path).Position() + engine::Vec3(0, 1, 0));
        engine::Gestures::TouchDown({at.x, at.y});
        engine::Loop::Step();
        engine::Gestures::TouchUp({at.x, at.y});
        engine::Loop::Step();
    }
};

TEST_F(PathLandTest, LanternObstacleAndFogReactToTheirButtons) {
    EXPECT_EQ(StateOf("Lantern/Flame"), "Burns") << "the first node is open";
    Press("BlowItOut");
    EXPECT_TRUE(RunUntil([] { return StateOf("Lantern/Flame") == "Dark"; }));
    Press("LightIt");
    EXPECT_TRUE(RunUntil([] { return StateOf("Lantern/Flame") == "Burns"; }));
    Press("BreakIt");
    EXPECT_TRUE(RunUntil([] { return StateOf("Obstacle") == "Broken"; }));

    const auto& lantern = *Thing("Lantern/Picture").Get<engine::Renderer>();
    // A function rather than a stored value, so that every poll by RunUntil reads the tint as it
    // is in that frame.
    const auto red = [&] { return lantern.Overrides().GetColor("_TintColor").r; };
    EXPECT_FLOAT_EQ(red(), 1);
    Press("ChangeLight");
    EXPECT_TRUE(RunUntil([&] { return red() < 0.4f; })) << "the lantern should take on blue light";
    Press("ChangeLight");
    EXPECT_TRUE(RunUntil([&] { return red() > 0.98f; }));

    const auto& cavern = *Thing("Cavern").Get<CavernPreviewCapController>();
    for (const char* lid : {"LayFog", "LayHaze"}) {
        Press(lid);
        // One side is made a std::string so that the characters are compared and not the two
        // pointers.
        EXPECT_TRUE((lid == std::string("LayFog") ? cavern.FoggedPreviewCap : cavern.UnfoggedPreviewCap)->ActiveSelf());
        Press("LiftLid");
        // The lid goes away over some frames, so the test waits for the status first and only then
        // checks that neither cover is still active.
        EXPECT_TRUE(RunUntil([&] { return cavern.CapStatus == CavernPreviewCapController::DisplayStatus::Disabled; }));
        EXPECT_FALSE(cavern.FoggedPreviewCap->ActiveSelf() || cavern.UnfoggedPreviewCap->ActiveSelf());
    }
    Press("LayHaze");
    Press("LiftLid");
    // The end of the haze's fade must not switch off the fog that was laid in the meantime, nor
    // leave the cavern without a cover.
    Press("LayFog");  // while the previous cover still fades
    RunUntilCalm();
    EXPECT_TRUE(cavern.FoggedPreviewCap->ActiveSelf());
    EXPECT_TRUE(Thing("Cavern/Near").ActiveSelf());
    Thing("Cavern").Get<CavernOpaqueVisibilityController>()->DistanceOffset = 90;  // as if the camera were lower
    engine::Loop::Step();
    EXPECT_FALSE(Thing("Cavern/Near").ActiveSelf());
    EXPECT_NE(Thing("Way/Third/Node/UI").Rotation().y, 0) << "signs should face the camera";
    Press("SendIt");
    EXPECT_TRUE(Thing("Cavern/Busy").ActiveSelf());
    Press("ItIsThere");
    EXPECT_FALSE(Thing("Cavern/Busy").ActiveSelf());

    Press("ToVillage");
    // Both animators have to be in their end states in the same frame. The curtain's state has the
    // same name for both directions, so the village's "in" or "out" tells which trip has ended.
    EXPECT_TRUE(RunUntil([] { return StateOf("Curtain") == "EndTransition" && StateOf("TheVillage") == "in"; }));
    Press("ToMap");
    EXPECT_TRUE(RunUntil([] { return StateOf("Curtain") == "EndTransition" && StateOf("TheVillage") == "out"; }));
}

// Two flights belong together. The bars come back after the second one, or when the player leaves the map.
TEST_F(PathLandTest, TheCameraReturnsFromAFlightAndTheBarsComeBack) {
    // The eye is a reference and follows the flight, while home is a copy of the position before
    // it. The distance between them therefore shows how far the camera has flown.
    const auto& eye = *MapCameraController::Instance()->Camera->GetObject();
    const auto& path = *MapCameraController::Instance()->ActivePathController;
    const auto& bars = *NavBarView::Instance();
    const engine::Vec3 home = eye.Position();
    Press("FlyAway");
    // Waiting for a distance above 10 proves that the flight has really begun. Without it, the
    // wait for the bars below could succeed before they were ever hidden.
    ASSERT_TRUE(RunUntil([&] { return Distance(eye.Position(), home) > 10; }));
    EXPECT_FALSE(bars.NavBarActive || path.AllowUpdate);
    ASSERT_TRUE(RunUntil([&] { return bars.NavBarActive; }));
    EXPECT_TRUE(path.AllowUpdate);
    EXPECT_LT(Distance(eye.Position(), home), 1);

    Press("FlyAway");
    // This flight is left as soon as the bars are hidden, so here it is the change to the hub that
    // has to bring them back.
    ASSERT_TRUE(RunUntil([&] { return !bars.NavBarActive; }));
    Open<State::Hub>();
    EXPECT_TRUE(RunUntil([&] { return bars.NavBarActive; }));
}

TEST_F(PathLandTest, TheMainPathScrollsWhenTheProgressChanges) {
    auto& way = dynamic_cast<ScrollablePathController&>(*PathManager::Instance()->GetPathController(0));
    // Compares distances along the spline: the follower has to come within 1 of the given point
    // before RunUntil gives up.
    const auto rests_at = [&](int point) {
        return RunUntil(
            [&] { return std::abs(way.Follower->Distance() - way.Spline->Points()[size_t(point)]->Distance) < 1; });
    };
    way.IncrementProgression(2);
    EXPECT_TRUE(rests_at(2));
    way.DecrementProgression(1);
    EXPECT_TRUE(rests_at(1));
    // Nine steps back from point 1 would lead to -8. The progress has to stop at the first point
    // instead.
    way.DecrementProgression(9);
    EXPECT_TRUE(rests_at(0));
}

// A tap on the sheep leads to a side path. There the camera waits until the sheep has hopped, and then goes on to a
// second side path. A tap on the swan leads back.
TEST_F(PathLandTest, TheSheepLeadsToTheSidePathsAndTheSwanBack) {
    const auto active = [] { return MapCameraController::Instance()->ActivePathController.Get(); };
    const auto& paths = *PathManager::Instance();
    const auto& sheep = *Thing("Sheep").Get<InteractiveController>();
    // The second ride shows that RideAgain really resets the sheep and the paths, and that nothing
    // is left over from the first.
    for (int ride = 0; ride < 2; ++ride) {
        Touch("Sheep");
        ASSERT_EQ(active(), paths.GetPathController(1));
        const auto& there = dynamic_cast<const AutomatedPath&>(*active());
        // The pause has to be seen before the sheep is done. Once the sheep is Deployed, the pause
        // must already be lifted in that same frame.
        ASSERT_TRUE(RunUntil([&] { return there.PauseMovement; }));
        TakePicture("path_sheep");
        EXPECT_TRUE(RunUntil([&] { return sheep.CurrentState == InteractiveController::InteractiveState::Deployed; }));
        EXPECT_FALSE(there.PauseMovement);
        // No touch happens here: path 1 has to hand the camera on to path 2 by itself.
        ASSERT_TRUE(RunUntil([&] { return active() == paths.GetPathController(2); }));
        ASSERT_TRUE(RunUntil([&] { return active()->Follower->Fraction() > 0.99f; }));
        engine::Loop::RunFrames(60);
        TakePicture("path_swan");
        Touch("Swan");
        // There is no wait before this check, so the main path has to take over within the two
        // steps that Touch runs.
        ASSERT_EQ(active(), paths.GetPathController(0));
        Press("RideAgain");
        RunUntilCalm();
    }
}

}  // namespace
}  // namespace game
