// Gradual changes to the look of the map, and code that waits for their end.

#include "engine/core/engine_test.h"
#include "engine/view/material_values.h"
#include "map/fx/area_fog_controller.h"
#include "map/fx/node_trail.h"
#include "map/hub/hub_building_lighting_controller.h"

using namespace engine;

namespace game {
namespace {

// Trail() builds a finished trail in code, without a scene file. It returns a reference to a
// component that its object owns, so the tests never delete it.
class MapEffectsTest : public EngineTest {
protected:
    // Creates a trail that is four units long.
    static NodeTrail& Trail(NodeTrail::PathState state) {
        // The object stays inactive until its points, its FX child and its State are set. Whatever
        // the trail does on activation therefore finds them complete.
        Object* object = Object::CreateInactive("Trail");
        Object* points = Object::Create("Points", object);
        for (const float z : {0.0f, 4.0f}) Object::Create("Point", points)->SetLocalPosition({0, 0, z});
        Object::Create("FX", object);
        auto* trail = object->Add<NodeTrail>();
        trail->State = state;
        object->SetActive(true);
        return *trail;
    }
};

TEST_F(MapEffectsTest, WaitingForFogEndsWithItsTransition) {
    auto* fog = Object::Create("Fog")->Add<AreaFogController>();
    fog->blendMaterials = {"bank"};
    // Reads the shared material of the same name as the entry in blendMaterials, so the test sees
    // what the controller writes and not a field of the controller.
    const auto darkness = [] { return MaterialValues::Shared("bank").GetFloat("_Darken"); };
    fog->Initialise();
    EXPECT_EQ(darkness(), 1);
    const TaskHandle lifts = fog->Start(fog->WaitForFogDisable());
    // Five frames are enough for the fog to start lifting but not to finish: the task still runs
    // and the value is already below 1.
    Loop::RunFrames(5);
    EXPECT_TRUE(lifts && darkness() < 1);
    EXPECT_TRUE(Loop::RunUntil([&] { return !lifts; }, 600));
    EXPECT_EQ(darkness(), 0);
    const TaskHandle comes = fog->Start(fog->WaitForFogEnable());
    EXPECT_TRUE(Loop::RunUntil([&] { return !comes; }, 600));
    EXPECT_EQ(darkness(), 1);
}

TEST_F(MapEffectsTest, ATrailFadesInAsAHintUntilItIsCompleted) {
    NodeTrail& trail = Trail(NodeTrail::PathState::Hidden);
    ASSERT_TRUE(trail.IsDataPreProcessed());
    const auto seen = [&] { return trail.Overrides().GetFloat("_BaseFade"); };
    EXPECT_EQ(seen(), 0);
    trail.Start(trail.StartFadeIn());
    EXPECT_TRUE(trail.FadingIn());
    EXPECT_TRUE(Loop::RunUntil([&] { return !trail.FadingIn(); }, 600));
    EXPECT_EQ(seen(), 1);
    EXPECT_EQ(trail.State, NodeTrail::PathState::Hint);

    // The second fade is interrupted after three frames. When it would have ended it must not set
    // the state back to Hint, and FadingIn() must not stay true.
    trail.Start(trail.StartFadeIn());
    Loop::RunFrames(3);
    trail.StartCompletionTransitionExternal();
    Loop::RunFrames(600);
    EXPECT_EQ(trail.State, NodeTrail::PathState::CompletedFade);
    EXPECT_FALSE(trail.FadingIn());
}

TEST_F(MapEffectsTest, ATrailThatWasDisabledWhileBurningCanBurnAgain) {
    NodeTrail& trail = Trail(NodeTrail::PathState::Hint);
    int burnt = 0;
    trail.TrailCompletedEvent.Add(&trail, [&burnt] { ++burnt; });
    trail.StartCompletionTransitionExternal();
    Loop::RunFrames(3);
    // Deactivation cuts the first burn short, so that burn never raises the event. Only the second
    // one runs to its end, which gives a count of 1 and not 2.
    trail.GetObject()->SetActive(false);
    trail.GetObject()->SetActive(true);
    trail.StartCompletionTransitionExternal();
    Loop::RunFrames(600);
    EXPECT_EQ(burnt, 1);
    EXPECT_EQ(trail.State, NodeTrail::PathState::CompletedFade);
}

TEST_F(MapEffectsTest, ObjectsAreTintedByTheBlendOfTwoProbeSets) {
    LightProbe dark, red;
    red.values[0][0] = 1;
    auto* group = Object::Create("Probes")->Add<CustomLightProbeGroup>();
    Object* house = Object::Create("House");
    auto* picture = house->Add<SpriteRenderer>();
    house->Add<HubBuildingLightingController>();
    group->ReceiverObjects = {house};
    group->GrabLightProbesA({dark, dark});
    group->GrabLightProbesB({red, dark});
    group->LightBlend = 0.5f;
    group->AssignProbeCoefficients(0);
    // The first probe blends from 0 to 1 at 0.5, which gives 0.5. The second is dark in both sets,
    // so the mean of the two is 0.25.
    EXPECT_FLOAT_EQ(picture->Overrides().GetColor("_TintColor").r, 0.25f) << "half the light of one of two probes";
}

}  // namespace
}  // namespace game
