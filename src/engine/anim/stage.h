#pragma once
// Shakes a screen, and zooms in on what matters. The Stage belongs on the object of the whole screen, and a StageLayer
// on each part that moves with it, to a greater or lesser degree:
//
//   { "name": "Battle", "Stage": {}, "children": [
//       { "name": "Field", "StageLayer": {} },                              moves fully
//       { "name": "Board", "StageLayer": { "shake": 0.35, "zoom": 0 } },
//       { "name": "Display", "StageLayer": { "shake": 0.25, "zoom": 0 } } ] }
//
//   stage->Shake(0.4f);                                         // for a hit; 1 is the maximum
//   co_await stage->Focus(creature, 1.14f, 0.3f);
//   stage->Release(0.35f);
//
// It shakes in real time, because the hit that causes the shaking also stops the game for a moment (Clock::Slow).

#include "engine/anim/motion.h"
#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace engine {

class Stage final : public Component {
public:
    void Shake(float amount);  // calls add up to at most 1
    // Scales the layers by `zoom`, about a point in the stage's own space or about the middle of an object.
    Async<void> Focus(Vec2 at, float zoom, Motion::Timing timing);
    Async<void> Focus(Ref<Object> on, float zoom, Motion::Timing timing);
    Async<void> Release(Motion::Timing timing) { return Focus(focus_, 1, timing); }

    float reach = 46;   // maximum offset while shaking, in units
    float calm = 1.9f;  // how much the shaking decreases per second

    void Update() override;

private:
    friend class StageLayer;
    float amount_ = 0, zoom_ = 1;
    Vec2 focus_;

    DESCRIBE(Stage, base(Component), fields(reach, calm))
};

// Belongs on the stage's own object or on a direct child of it. Deeper objects may zoom about a wrong point.
class StageLayer final : public Component {
public:
    float shake = 1, zoom = 1;  // factors for the stage's effects

    void OnEnable() override { stage_ = GetObject()->GetInParents<Stage>(); }
    void OnDisable() override { GetObject()->SetPose(this, {}); }
    void LateUpdate() override;

private:
    Ref<Stage> stage_;

    DESCRIBE(StageLayer, base(Component), fields(shake, zoom))
};

}  // namespace engine
