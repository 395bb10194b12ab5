#pragma once
// Moves an object along curves to a destination, which may move meanwhile.

#include "engine/core/event.h"
#include "engine/scene/fields.h"

namespace game {

class TransformLerp final : public engine::Component {
public:
    engine::Event<TransformLerp*> ObjectAtDestinationEvent;
    engine::Ref<engine::Object> AnimatedObject, DestinationTransform;
    float Speed = 10;  // world units per second

    engine::Routine LerpToDestination();  // shows AnimatedObject, and hides it when it has arrived

    DESCRIBE(TransformLerp, base(engine::Component),
             fields(AnimatedObject, DestinationTransform, Speed, ProgressCurve, XOffsetCurve, YOffsetCurve))

private:
    engine::Curve ProgressCurve = engine::Curve::Line(0, 0, 1, 1), XOffsetCurve, YOffsetCurve;
};

}  // namespace game
