/*
 * Checks that a trail whose burning is cut short by deactivating its object can be started again,
 * then burns to its end and reports completion once.
 */
#include "map/fx/node_trail.h"

#include "engine/core/engine_test.h"

using namespace engine;

namespace game {
namespace {

class NodeTrailTest : public EngineTest {};

TEST_F(NodeTrailTest, OneThatWasHiddenWhileItBurntBurnsAgain) {
    Object* object = Object::CreateInactive("Trail");
    Object* points = Object::Create("Points", object);
    for (const float z : {0.0f, 4.0f}) Object::Create("Point", points)->SetLocalPosition({0, 0, z});
    Object::Create("FX", object);
    auto* trail = object->Add<NodeTrail>();
    int burnt = 0;
    trail->TrailCompletedEvent.Add(trail, [&burnt] { ++burnt; });
    object->SetActive(true);

    trail->StartCompletionTransitionExternal();
    Loop::RunFrames(3);
    // Three frames are meant to leave the first burn unfinished. The final count of 1 therefore
    // also rules out an event from the interrupted run.
    object->SetActive(false);
    object->SetActive(true);
    trail->StartCompletionTransitionExternal();
    Loop::RunFrames(600);
    EXPECT_EQ(burnt, 1);
    EXPECT_EQ(trail->State, NodeTrail::PathState::CompletedFade);
}

}  // namespace
}  // namespace game
