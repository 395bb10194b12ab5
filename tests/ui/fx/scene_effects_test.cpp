/*
 * Tries out components that animate or decorate a scene, along with the debug overlays. Each test
 * builds the few objects it needs, sets the fields of the component, and then runs the loop until
 * the effect can be read from a renderer, a position, an animator or a text. Where a component
 * acts on being enabled, its object is created inactive, so that the fields are ready in time.
 * Tilt, time and time zone are set by the tests and not taken from the machine.
 */
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/platform/files.h"
#include "engine/ui/ui_test.h"
#include "ui/fx/debug_overlays.h"
#include "ui/fx/fog_controller.h"
#include "ui/fx/gyro_effects.h"
#include "ui/fx/material_lut_lookup.h"
#include "ui/fx/persistent_vfx.h"
#include "ui/fx/renderer_extensions.h"
#include "ui/fx/scene_components.h"

using namespace game;
using engine::Object;
using engine::Loop::RunUntil;
using engine::Loop::Step;

namespace {

class SceneEffectsTest : public UiTest {
protected:
    // A hidden overlay has no active text among its children, so the search finds nothing.
    static std::string Line(engine::Component* overlay) {  // its text; empty if hidden
        const auto* text = overlay->GetObject()->GetInChildren<engine::Text>();
        return text ? text->Content() : "";
    }
};

}  // namespace

TEST_F(SceneEffectsTest, FogFadesInAndOut) {
    auto* cloud = Object::Create("Cloud")->Add<engine::SpriteRenderer>();
    auto* fog = Object::Create("Fog")->Add<FogController>();
    fog->FogRenderer = cloud;
    fog->CloseFogAlpha = 0.8f;
    // The fog sets its colour as an override on the renderer, so that is the place to read it.
    const auto alpha = [&] { return cloud->Overrides().GetColor("_TintColor").a; };

    // The second argument skips the fade. The renderer is off at once, without a frame.
    fog->EnableFog(false, true);
    EXPECT_FALSE(cloud->Enabled());
    fog->EnableFog(true, false);
    EXPECT_TRUE(cloud->Enabled());
    EXPECT_LT(alpha(), 0.01f);
    // The fade must end exactly on CloseFogAlpha and not just near it.
    EXPECT_TRUE(RunUntil([&] { return alpha() == 0.8f; }));

    fog->EnableFog(false, false);
    Step(0.5);
    const float half_way = alpha();
    EXPECT_GT(half_way, 0.05f);
    // A fade that began again from zero or jumped to the end would be visible to the player. The
    // old fade must also be cancelled, or its end would switch the renderer off under the
    // returning fog.
    fog->EnableFog(true, false);  // reverses the fade from its current value
    Step(0.5);
    EXPECT_GT(alpha(), half_way / 2);
    EXPECT_TRUE(RunUntil([&] { return alpha() == 0.8f; }));
    EXPECT_TRUE(cloud->Enabled());

    // With one argument, EnableFog() is a routine, and its handle turns false when the fade is
    // over.
    const engine::TaskHandle lifting = fog->Start(fog->EnableFog(false));
    EXPECT_TRUE(RunUntil([&] { return !lifting; }));
    EXPECT_FALSE(cloud->Enabled());
}

TEST_F(SceneEffectsTest, EffectsCantBeSwitchedWhileTheirAnimatorIsDisabled) {
    Object* flame = Object::Create("Flame");
    auto* animator = flame->Add<engine::Animator>();
    auto* effect = flame->Add<PersistentVFXController>();
    effect->Animator = animator;
    auto* handler = flame->Add<VFXEventHandler>();
    // The list may have gaps, and the null entry must be skipped.
    handler->PersistentVFXControllers = {nullptr, effect};

    handler->EnablePersistentVFX();
    EXPECT_TRUE(effect->IsActive);
    // A disabled animator can't follow the switch, so the request is dropped and IsActive keeps
    // matching what is seen.
    animator->SetEnabled(false);
    handler->DisablePersistentVFX();
    EXPECT_TRUE(effect->IsActive);
    animator->SetEnabled(true);
    effect->TogglePersistentFX();
    EXPECT_FALSE(effect->IsActive);
}

TEST_F(SceneEffectsTest, AnEffectCanStartWhenItsObjectIsActivated) {
    Object* torch = Object::CreateInactive("Torch");
    auto* effect = torch->Add<PersistentVFXController>();
    effect->Animator = Object::Create("Flame", torch)->Add<engine::Animator>();
    // Read at the moment of activation, so it has to be set while the torch is still inactive. The
    // animator sits on a child and becomes active together with it.
    effect->ActivateWhenEnabled = true;
    torch->SetActive(true);
    EXPECT_TRUE(RunUntil([&] { return effect->Animator->IsIn("Activate"); }, 10));
}

TEST_F(SceneEffectsTest, AFollowerFacesItsTargetAndStopsCloseToIt) {
    Object* star = Object::Create("Star");
    star->SetPosition({3, 4, 12});
    auto* comet = Object::Create("Comet")->Add<LookAtFollow>();
    comet->mTarget = star;
    // The star is 13 units away, as 9 + 16 + 144 = 169. In 0.65 seconds the comet covers 6.5
    // units, half the way, and it looks along the same line, (3, 4, 12) / 13.
    Step(0.65);
    EXPECT_NEAR(engine::Distance(comet->GetObject()->Position(), engine::Vec3(1.5f, 2, 6)), 0, 1e-4f);
    EXPECT_NEAR(engine::Distance(comet->GetObject()->WorldMatrix().forward, engine::Vec3(3, 4, 12) / 13), 0, 1e-4f);
    engine::Loop::RunFrames(100);
    EXPECT_LT(engine::Distance(comet->GetObject()->Position(), star->Position()), 0.5f);
}

TEST_F(SceneEffectsTest, ThingsMoveWhenTheDeviceIsTilted) {
    Object *near = Object::Create("Near"), *sign = Object::Create("Sign"), *swing = Object::Create("Swing");
    near->SetLocalPosition({10, 20, 30});
    auto* parallaxer = near->Add<GyroParallaxer>();
    parallaxer->HorizontalScale = parallaxer->VerticalScale = 100;
    // Only x may change, so y stays at 20 however the device is held.
    parallaxer->ApplyVertical = false;
    auto* rotator = sign->Add<GyroRotator>();
    rotator->HorizontalScale = rotator->VerticalScale = 10;
    swing->Add<GyroRotator>()->AvoidGimbalLock = true;
    // Angles may come back as 355 instead of -5. DeltaAngle() turns them into the signed
    // difference from 0.
    const auto turned = [](const Object* object) {
        const engine::Vec3 angles = object->LocalAngles();
        return engine::Vec2{engine::DeltaAngle(0, angles.x), engine::DeltaAngle(0, angles.y)};
    };
    engine::Loop::RunFrames(3);
    EXPECT_EQ(near->LocalPosition(), engine::Vec3(10, 20, 30));
    EXPECT_EQ(turned(sign), engine::Vec2());

    // The parallaxer moves by 0.3 * 100 = 30, from 10 to 40. The rotator turns by 0.3 * 10 = 3 and
    // -0.8 * 10 = -8 degrees, the latter limited to -5. The swing ignores the attitude and follows
    // the rotation rate, which is why its x stays 0.
    engine::Device().attitude = {0.3f, -0.8f, 0, 0.52f};
    engine::Device().rotation_rate = {0, 2, 0};
    // The movement is smoothed, so many frames are needed before the values settle.
    engine::Loop::RunFrames(600);
    EXPECT_NEAR(engine::Distance(near->LocalPosition(), engine::Vec3(40, 20, 30)), 0, 0.1f);
    EXPECT_NEAR(engine::Distance(turned(sign), engine::Vec2(3, -5)), 0, 0.01f) << "at most 5 degrees";
    EXPECT_NEAR(engine::Distance(turned(swing), engine::Vec2(0, -5)), 0, 0.1f);

    engine::Device().attitude = {};
    engine::Device().rotation_rate = {};
    engine::Loop::RunFrames(1000);
    EXPECT_NEAR(engine::Distance(near->LocalPosition(), engine::Vec3(10, 20, 30)), 0, 0.1f);
    EXPECT_NEAR(engine::Distance(turned(swing), engine::Vec2()), 0, 0.1f) << "it swings back";
}

TEST_F(SceneEffectsTest, AMaterialGetsTheColoursOfALookupTable) {
    auto* lookup = Object::CreateInactive("Evening")->Add<MaterialLUTLookup>();
    lookup->Materials = {"meadow", ""};
    const auto table = [] { return engine::MaterialValues::Shared("meadow").GetTexture("_LUT").Name(); };
    // The table holds 16 squares of 16 by 16 side by side, so its width must be the square of its
    // height: 256 for 16. With 255 it is refused and logged, and the material keeps its former
    // table.
    lookup->LUT = engine::Sprite::Of(engine::Bitmap(256, 16), "evening");
    lookup->GetObject()->SetActive(true);
    EXPECT_EQ(table(), "evening");

    engine::LogCapture log;
    lookup->LUT = engine::Sprite::Of(engine::Bitmap(255, 16), "too narrow");
    lookup->ConvertAndApply();
    EXPECT_TRUE(log.Has("too narrow"));
    EXPECT_EQ(table(), "evening");
    // An empty sprite is not an error but removes the table.
    lookup->LUT = {};
    lookup->ConvertAndApply();
    EXPECT_EQ(table(), "");
}

TEST_F(SceneEffectsTest, PressingAnObjectTriggersItsAnimator) {
    Object* bush = Panel("Bush", canvas);
    auto* animator = bush->Add<engine::Animator>();
    bush->Add<OnClickPlay>();
    auto* enabler = bush->Add<AnimatorEnabler>();
    const auto press = [&] {
        engine::Input::Press({540, 960});
        Step();
        engine::Input::Release({540, 960});
        return RunUntil([&] { return animator->IsIn("Touch"); }, 10);
    };
    EXPECT_TRUE(press());
    // Leaves the state "Touch", which the second press would otherwise find already reached.
    animator->Reset();
    enabler->DisableAnimator();
    EXPECT_FALSE(press());
    enabler->EnableAnimator();
    EXPECT_TRUE(animator->Enabled());
}

TEST_F(SceneEffectsTest, ASceneStartedOnItsOwnLoadsTheGamesSystems) {
    // The scene "Root" is loaded from the package, so that must be open first.
    ASSERT_TRUE(engine::OpenPackage(ASSETS_FOLDER));
    Object::Create("Systems")->Add<SceneLoader>();
    EXPECT_TRUE(RunUntil([] { return engine::Scene::Find("Root"); }));
    // Loading and activating are separate: "Root" can already be found while the boot scene is
    // still the active one.
    EXPECT_EQ(engine::Scene::Active(), engine::Scene::Boot());
    EXPECT_TRUE(RunUntil([] { return engine::Scene::Active()->Name() == "Root"; }, 200));
}

TEST_F(SceneEffectsTest, ARectangleIsVisibleIfOneOfItsCornersIs) {
    const auto corners = [&](engine::Vec2 position, engine::Vec2 size) {
        return RendererExtensions::CountCornersVisibleFrom(*Box("Row", canvas, position, size), nullptr);
    };
    EXPECT_EQ(corners({0, 0}, {100, 100}), 4);
    // The centre lies on the right edge of the screen, so the two left corners are inside. At 700
    // the left side is at 650, beyond the edge at 540.
    EXPECT_EQ(corners({540, 0}, {100, 100}), 2);
    EXPECT_EQ(corners({700, 0}, {100, 100}), 0);
    // Only corners count. This rectangle covers the whole screen, but its corners are all outside.
    EXPECT_EQ(corners({0, 0}, {3000, 3000}), 0);
    const engine::RectTransform& half = *Box("Half", canvas, {540, 0}, {100, 100});
    EXPECT_TRUE(RendererExtensions::IsVisibleFrom(half, nullptr));
    EXPECT_FALSE(RendererExtensions::IsFullyVisibleFrom(half, nullptr));
}

TEST_F(SceneEffectsTest, OverlaysAreHiddenUntilToggled) {
    auto* frames = FPSDisplay::Instance();
    Step();
    EXPECT_EQ(Line(frames), "");
    frames->Toggle();
    // The display averages over time. After 200 equal frames it settles at 1000 / 60 = 16.7
    // milliseconds.
    for (int i = 0; i < 200; ++i) Step(1.0 / 60);
    EXPECT_EQ(Line(frames), "16.7 ms (60 fps)");
    frames->Toggle();
    EXPECT_EQ(Line(frames), "");

    // In this notation the sign is reversed: UTC-2 is two hours ahead of UTC, so 6:30 PM becomes
    // 8:30 PM local time.
    engine::TimeZoneOverride zone("UTC-2");
    engine::SetDeviceClock([] { return engine::DateTime::From(2024, 2, 3, 18, 30); });
    auto* clock = TimeDisplay::Instance();
    // Toggling goes round in a cycle of three: UTC, hidden, local time. The fourth and fifth entry
    // show that it starts over.
    for (const char* shown : {"2/3/2024 6:30:00 PM UTC", "", "2/3/2024 8:30:00 PM", "2/3/2024 6:30:00 PM UTC", ""}) {
        clock->Toggle();
        Step();
        EXPECT_EQ(Line(clock), shown);
    }
    // The replaced clock would outlive this test, so it is handed back for those that follow.
    engine::SetDeviceClock({});
}
