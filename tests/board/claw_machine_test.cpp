// The claw machine of the scene "claw", as a player would use it. The story doesn't have one.
#include "board/claw/claw_collector.h"
#include "board/claw/claw_items.h"
#include "board/claw/collection_system.h"
#include "engine/base/random.h"
#include "engine/core/scene.h"
#include "engine/scene/template.h"
#include "engine/ui/finger.h"
#include "game_test.h"

using namespace game;

// Plays up to twenty grabs and stops once something has been caught. The tap is repeated until the
// button accepts it, so every run after the first also proves that the claw became ready again.
TEST_F(GameTest, TheClawCatchesThingsAndIsReadyAgain) {
    engine::SeedSharedRandom(7);  // with other seeds the claw may come up empty twenty times
    const engine::Async<engine::Scene*> scene = engine::Scene::Load("claw");
    ASSERT_TRUE(RunUntil([&] { return scene.IsDone(); }));
    int taken = 0;
    auto* claw = engine::Object::Find("Claw")->Get<ClawCollector>();
    // The catch is reported some time after the tap, usually while the next run is waiting for its
    // button.
    claw->ProcessingCollectablesEvent.Add(claw, [&](int count) { taken += count; });
    for (int run = 0; run < 20 && taken == 0; ++run) {
        ASSERT_TRUE(RunUntil([] { return engine::Finger::Tap("Grab"); }))
            << "the button for a grab can't be pressed in run " << run;
        engine::Loop::RunFrames(2);
        EXPECT_FALSE(engine::Finger::CanTap(engine::Object::Find("Grab"))) << "the button is disabled during a grab";
    }
    EXPECT_GT(taken, 0);
}

TEST_F(GameTest, AFullStarMeterSpawnsAPowerup) {
    const engine::Async<engine::Scene*> scene = engine::Scene::Load("claw");
    // IsDone comes first in the condition, so the button is looked up only in a loaded scene.
    ASSERT_TRUE(RunUntil([&] { return scene.IsDone() && engine::Finger::CanTap(engine::Object::Find("Grab")); }));
    auto* claw = engine::Object::Find("Claw")->Get<ClawCollector>();
    // A count of 1000 fills the meter, but the powerup appears only with the next grab. The count
    // then goes back to 0 without keeping the surplus, so one powerup is in play and not several.
    claw->IncrementItemSpawnCount(1000);
    ASSERT_TRUE(engine::Finger::Tap("Grab"));
    const engine::Object* things = engine::Object::Find("Things");
    EXPECT_TRUE(RunUntil([&] { return !things->GetAllInChildren<PowerupCollectable>().empty(); }));
    EXPECT_EQ(claw->ItemSpawnCount, 0);
    EXPECT_EQ(CollectionSystemBase::Instance()->PowerupsInPlay, 1);
}

TEST_F(GameTest, TheClawFollowsTheSliderUntilItIsReleased) {
    const engine::Async<engine::Scene*> scene = engine::Scene::Load("claw");
    ASSERT_TRUE(RunUntil([&] { return scene.IsDone() && engine::Finger::CanTap(engine::Object::Find("Grab")); }));
    const auto* claw = engine::Object::Find("Claw")->Get<ClawCollector>();
    RailControl* rail = claw->RailController;
    const auto place = [claw] { return claw->GetObject()->Position().x; };
    // The slider keeps its value without a finger on it, so the claw goes on moving until the
    // release is reported.
    rail->RailSliderControl->SetValue(1);
    engine::Loop::RunFrames(15);
    EXPECT_GT(place(), 1);
    rail->SliderControlReleased();
    // The claw may need a moment to come to a stop, so its resting place is read only after ten
    // frames. In the next thirty it may drift by no more than 0.05.
    engine::Loop::RunFrames(10);
    const float stopped = place();
    engine::Loop::RunFrames(30);
    EXPECT_NEAR(place(), stopped, 0.05f);
}

TEST_F(GameTest, ThingsOnAStringAreCollectedTogether) {
    const engine::Async<engine::Scene*> scene = engine::Scene::Load("claw");
    ASSERT_TRUE(RunUntil([&] { return scene.IsDone() && engine::Finger::CanTap(engine::Object::Find("Grab")); }));
    auto* claw = engine::Object::Find("Claw")->Get<ClawCollector>();
    const engine::Object* string =
        engine::CopyAt(engine::Template::Load("Prefabs/claw/string"), claw->GetObject()->Position());
    // A Ref becomes null when its object is destroyed, which the last check relies on; plain
    // pointers would dangle.
    const engine::Ref<engine::Object> sun = string->Child("Sun"), moon = string->Child("Moon");
    engine::Loop::RunFrames(2);
    // Only the sun is handed to the claw. The moon has to be processed through the string they
    // share, and before the next frame, since none runs until the checks below.
    claw->Collection = {sun->Get<ICollectable>()};
    claw->Start(claw->ProcessCollectables());
    EXPECT_TRUE(moon->Get<ICollectable>()->Processed);
    EXPECT_FALSE(moon->Get<engine::SpriteRenderer>()->Enabled());
    EXPECT_TRUE(RunUntil([&] { return !sun && !moon; }));
}

TEST_F(GameTest, AFingerPushesThingsAsideAndASpecialHidesThem) {
    const engine::Async<engine::Scene*> scene = engine::Scene::Load("claw");
    ASSERT_TRUE(RunUntil([&] { return scene.IsDone() && engine::Finger::CanTap(engine::Object::Find("Grab")); }));
    // The things need time to fall and settle, or their own movement would hide the effect of the
    // finger.
    engine::Loop::RunFrames(90);
    auto& machine = *engine::Object::FindFirst<CollectionSystem>();
    const auto orbs = engine::Object::FindAll<OrbCollectable>();
    // Calls drag before each of ten frames and adds up how far each orb ends from where it
    // started. An orb that moves away and comes back therefore counts little.
    const auto way_of_all = [&](auto drag) {
        std::vector<engine::Vec3> before;
        for (const OrbCollectable* orb : orbs) before.push_back(orb->GetObject()->Position());
        for (int i = 0; i < 10; ++i) {
            drag();
            engine::Loop::RunFrames(1);
        }
        float way = 0;
        for (size_t i = 0; i < orbs.size(); ++i) way += engine::Distance(orbs[i]->GetObject()->Position(), before[i]);
        return way;
    };
    // The orbs may still move a little by themselves, so the way without a finger serves as the
    // baseline that the drag must exceed by 0.5.
    const float alone = way_of_all([] {});
    // The finger's position is expected in screen coordinates, so the point on the floor is
    // converted by the camera first.
    const engine::Vec3 floor = machine.CollectionCamera->WorldToScreen({0, -5, 0});
    EXPECT_GT(way_of_all([&] { machine.OnFingerDrag({.position = floor.XY()}); }), alone + 0.5f);

    const auto* picture = orbs.front()->Get<engine::SpriteRenderer>();
    machine.OnSpecialActivated();
    // Both parts must be false: the orb is invisible, and the claw can't be found by name while it
    // is hidden. After the special ends, both must be back.
    EXPECT_FALSE(picture->Enabled() || engine::Object::Find("Claw"));
    machine.OnSpecialComplete();
    EXPECT_TRUE(picture->Enabled() && engine::Object::Find("Claw"));
}
