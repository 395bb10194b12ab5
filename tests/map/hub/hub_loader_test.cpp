/*
 * Checks the order in which HubLoader drives its two animators: the cover starts first, the camera
 * moves behind it, and the cover opens last.
 */
#include "map/hub/hub_loader.h"

#include "engine/core/engine_test.h"

namespace game {

class HubLoaderTest : public EngineTest {};

TEST_F(HubLoaderTest, TheScreenIsCoveredWhileTheCameraMoves) {
    // The clips are empty because the test compares only the names of the states.
    engine::ClipSet::Define("cover", R"({"clips": {"Idle": {}, "PlayTransition": {}, "EndTransition": {}}})");
    engine::ClipSet::Define("eye", R"({"clips": {"Idle": {}, "in": {}, "out": {}}})");
    auto* loader = engine::Object::Create("Loader")->Add<HubLoader>();
    auto* cover = engine::Object::Create("Cover")->Add<engine::Animator>();
    auto* eye = engine::Object::Create("Eye")->Add<engine::Animator>();
    cover->SetClips("cover"), eye->SetClips("eye");
    loader->TransitionAnim = cover, loader->CameraAnim = eye;
    loader->WaitFor = 0.5f;
    const auto after = [&](int frames) {
        engine::Loop::RunFrames(frames);
        return cover->StateName() + " " + eye->StateName();
    };
    loader->GoToHub();
    // The checks fall at frames 3, 23 and 43 of one transition, with a WaitFor of half a second.
    EXPECT_EQ(after(3), "PlayTransition Idle");
    EXPECT_EQ(after(20), "PlayTransition in");
    EXPECT_EQ(after(20), "EndTransition in");
    loader->GoToMap();
    EXPECT_EQ(after(40), "EndTransition out");
}

}  // namespace game
