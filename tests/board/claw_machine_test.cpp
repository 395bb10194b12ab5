// The machine with the claw, as a player uses it.
#include "board/claw/claw_collector.h"
#include "board/claw/collection_system.h"
#include "engine/core/scene.h"
#include "engine/ui/finger.h"
#include "game_test.h"

using namespace game;

TEST_F(GameTest, TheClawBringsThingsUpAndTheMachineIsReadyAgain) {
    const engine::Async<engine::Scene*> scene = engine::Scene::Load("claw");
    ASSERT_TRUE(Run([&] { return scene.IsDone(); }));
    int taken = 0;
    auto* claw = engine::Object::Find("Claw")->Get<ClawCollector>();
    claw->ProcessingCollectablesEvent.Add(claw, [&](int count) { taken += count; });
    for (int run = 0; run < 20 && taken == 0; ++run) {
        ASSERT_TRUE(Run([] { return engine::Finger::Tap("Grab"); })) << "run " << run;
        engine::Loop::RunFrames(2);
        EXPECT_FALSE(engine::Finger::CanTap(engine::Object::Find("Grab"))) << "one run at a time";
    }
    EXPECT_GT(taken, 0);
}
