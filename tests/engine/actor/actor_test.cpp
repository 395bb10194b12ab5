// Tests the template that animates the picture of a creature, the clips of the five elements, and their effects.

#include "engine/actor/effects.h"
#include "engine/actor/soft_image.h"
#include "engine/anim/particles.h"
#include "engine/anim/stage.h"
#include "engine/base/log.h"
#include "engine/core/engine_test.h"
#include "engine/platform/device.h"
#include "engine/platform/files.h"
#include "engine/scene/template.h"
#include "engine/ui/canvas.h"
#include "engine/view/view.h"

using namespace engine;

namespace {

class ActorTest : public EngineTest {
protected:
    void SetUp() override {
        ASSERT_TRUE(OpenPackage(ASSETS_FOLDER));
        EngineTest::SetUp();
        // Without hurry the clips take their full time, so that blows, effects and the slowed
        // clock can be observed between frames.
        Animated::SetHurry(Animated::Hurry::Nothing);
        // The tests that read pixels depend on this small screen: row 70 in head() lies at the
        // height of the head at this size.
        SetScreen({108, 192}, 100);
        stage = Object::Create("Stage");
        stage->Add<Canvas>();
        actor = Copy(Template::Load("creatures/actor"), stage);
        ASSERT_TRUE(actor);
        body = actor->Child("Body");
        picture = body->Get<SoftImage>();
        skeleton = body->Get<Skeleton>();
        picture->SetSprite(Sprite::Parse("emoji:🐉"));
    }
    Object *stage, *actor, *body;
    SoftImage* picture;
    Skeleton* skeleton;
};

TEST_F(ActorTest, CreaturesOfEveryElementCanAttackAndPlayEffects) {
    // Captures the messages of all five elements. The loop at the end turns each line into a
    // failure, so a clip that merely logs a complaint fails too.
    const LogCapture log;
    for (const char* element : {"fire", "water", "earth", "light", "dark"}) {
        SCOPED_TRACE(element);
        skeleton->SetClips(std::string("creature_") + element);
        int blows = 0;
        SubscriptionOwner guard;
        // The handler refers to `blows`, which lives for one round of the loop. `guard` is
        // declared after it and so is destroyed first; the next element subscribes anew.
        skeleton->event.Add(&guard, [&](ClipEvent event) { blows += event.call == "hit"; });
        for (const auto& [animation, expected] : {std::pair("att_regular", 1), {"att_critical", 3}, {"hit", 0}}) {
            blows = 0;
            const Async<void> done = skeleton->Set(animation);
            ASSERT_TRUE(Loop::RunUntil([&] { return done.IsDone(); }, 120));
            EXPECT_EQ(blows, expected) << animation;
        }
        skeleton->Set("idle", true);
        // Effects are added to the stage beside the actor, so a single child means that they are
        // all gone.
        EXPECT_TRUE(Loop::RunUntil([&] { return stage->Children().size() == 1; }, 60))
            << "the effects of the attacks must disappear";
    }
    for (const LogLine& line : log.Lines()) ADD_FAILURE() << line.text;
}

TEST_F(ActorTest, APushedHeadSwingsBack) {
    // With the skeleton off, no clip moves the picture, and the push alone accounts for a shift of
    // the head.
    skeleton->SetEnabled(false);
    // Green columns 50 to 52 would give 51. Without a green pixel the result is -1, which the
    // check of `straight` below rules out.
    const auto head = [] {  // returns the mean x of the green pixels at the height of the head
        const Bitmap shown = View::Picture();
        float sum = 0, count = 0;
        for (int x = 0; x < shown.width; ++x)
            if (shown.At(x, 70).g > 0.3f) sum += float(x), ++count;
        return count > 0 ? sum / count : -1;
    };
    Loop::RunFrames(60);
    const float straight = head();
    EXPECT_GT(straight, 0);
    picture->Push({6, 0});
    Loop::RunFrames(2);
    EXPECT_GT(head(), straight + 1);
    Loop::RunFrames(60);
    EXPECT_NEAR(head(), straight, 0.5f);
}

TEST_F(ActorTest, TheShadowStaysOnTheGround) {
    const Object* shadow = actor->Child("Shadow");
    const Vec3 before = shadow->WorldMatrix().origin;
    // The shadow must follow the raised body in x but not in y, and grow fainter.
    body->SetPose(this, {.offset = {100, 200}});
    Loop::Step();
    const Vec3 now = shadow->WorldMatrix().origin;
    EXPECT_EQ(now.y, before.y);
    EXPECT_GT(now.x, before.x);
    EXPECT_LT(shadow->PoseAlpha(), 0.9f);
}

TEST_F(ActorTest, AHitStopsTheGameForAnInstantAndShakesTheStage) {
    stage->Add<Stage>();
    stage->Add<StageLayer>();
    const Async<void> done = skeleton->Set("att_regular");
    // The blow lands somewhere within the clip, so frames run until the clock has almost stopped.
    // The shake is looked for two frames later, and at the end of the clip the clock must be back
    // at full pace.
    ASSERT_TRUE(Loop::RunUntil([] { return Clock::Pace() < 0.1f; }, 60));
    Loop::RunFrames(2);
    EXPECT_NE(stage->LocalMatrix().origin, Vec3());
    ASSERT_TRUE(Loop::RunUntil([&] { return done.IsDone(); }, 120));
    EXPECT_EQ(Clock::Pace(), 1);
}

TEST_F(ActorTest, FallenCreaturesTouchTheGround) {
    skeleton->SetEnabled(false);
    picture->SetSprite(Sprite::Parse("emoji:🕯️"));  // much narrower than high
    // lowest() can't tell the shadow from the creature, so the shadow must be hidden.
    actor->Child("Shadow")->SetActive(false);
    // Scans from the bottom row upwards for a pixel that differs from the top left one, which
    // serves as the background. An empty picture gives 0.
    const auto lowest = [] {
        const Bitmap shown = View::Picture();
        for (int y = shown.height - 1; y >= 0; --y)
            for (int x = 0; x < shown.width; ++x)
                if (shown.Row(y)[x] != shown.Row(0)[0]) return y;
        return 0;
    };
    Loop::RunFrames(60);
    const int standing = lowest();
    picture->fallen = 1;
    Loop::RunFrames(2);
    EXPECT_NEAR(lowest(), standing, 1);
}

TEST_F(ActorTest, OnlyEffectsThatFollowTheirSourceAreEmittedByIt) {
    body->SetPose(this, {.offset = {300, 0}});
    // The source is at x = 300, and 150 is half way to it. The trail is placed at 0, yet its
    // particles start near the source, while those of the burst stay near the burst's own place.
    Object* trail = PlayEffect("ember_trail", stage, {}, body);
    Object* burst = PlayEffect("fire_burst", stage, {-200, 0}, body);
    Loop::Step(0.1);
    ASSERT_FALSE(trail->Get<Particles>()->Live().empty());
    EXPECT_GT(trail->Get<Particles>()->Live()[0].position.x, 150);
    EXPECT_LT(std::abs(burst->Get<Particles>()->Live()[0].position.x), 150);
    EXPECT_EQ(PlayEffect("no such effect", stage, {}), nullptr);
}

}  // namespace
