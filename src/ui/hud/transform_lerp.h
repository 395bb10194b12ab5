#pragma once
// Carries an object to a place along curves, at an even speed, wherever that place moves meanwhile.

#include "engine/core/event.h"
#include "engine/scene/fields.h"

namespace game {

class TransformLerp final : public engine::Component {
public:
    engine::Event<TransformLerp*> ObjectAtDestinationEvent;
    engine::Ref<engine::Object> AnimatedObject, DestinationTransform;
    float Speed = 10;  // units a second, in the world

    engine::Routine LerpToDestination();  // shows the object, and hides it when it has arrived

    DESCRIBE(TransformLerp, base(engine::Component),
             fields(AnimatedObject, DestinationTransform, Speed, ProgressCurve, XOffsetCurve, YOffsetCurve))

private:
    engine::Curve ProgressCurve = engine::Curve::Line(0, 0, 1, 1), XOffsetCurve, YOffsetCurve;
};

}  // namespace game
