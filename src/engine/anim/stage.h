#pragma once
// A place whose picture shakes, comes nearer and turns to what matters. The stage stands on the object of the whole
// screen, a layer on each part that takes part in it, more or less:
//
//   { "name": "Battle", "Stage": {}, "children": [
//       { "name": "Field", "StageLayer": {} },                              all of it
//       { "name": "Board", "StageLayer": { "shake": 0.35, "zoom": 0 } },
//       { "name": "Display", "StageLayer": { "shake": 0.25, "zoom": 0 } } ] }
//
//   stage->Shake(0.4f);                                         // a blow; 1 is as much as there is
//   co_await stage->Focus(creature, 1.14f, 0.3f);
//   stage->Release(0.35f);
//
// It shakes in real time: the blow that makes it shake stops the game for a moment (Clock::Slow).

#include "engine/anim/motion.h"
#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace engine {

class Stage final : public Component {
public:
    void Shake(float amount);  // several add up, to 1
    // The layers grow about a point of the stage, given in its own space, or about the middle of a thing on it.
    Async<void> Focus(Vec2 at, float zoom, Motion::Timing timing);
    Async<void> Focus(Ref<Object> on, float zoom, Motion::Timing timing);
    Async<void> Release(Motion::Timing timing) { return Focus(focus_, 1, timing); }

    float reach = 46;   // units that it shakes to each side at most
    float calm = 1.9f;  // how much of it ends in a second

    void Update() override;

private:
    friend class StageLayer;
    float amount_ = 0, zoom_ = 1;
    Vec2 focus_;

    DESCRIBE(Stage, base(Component), fields(reach, calm))
};

// On the stage's own object or on one below it.
class StageLayer final : public Component {
public:
    float shake = 1, zoom = 1;  // its share of each

    void OnEnable() override { stage_ = GetObject()->GetInParents<Stage>(); }
    void OnDisable() override { GetObject()->SetPose(this, {}); }
    void LateUpdate() override;

private:
    Ref<Stage> stage_;

    DESCRIBE(StageLayer, base(Component), fields(shake, zoom))
};

}  // namespace engine
