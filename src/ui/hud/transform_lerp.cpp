/*
 * Moves an object frame by frame in a coroutine, then raises an event and hides the object.
 */
#include "ui/hud/transform_lerp.h"

namespace game {

REGISTER(TransformLerp)

engine::Routine TransformLerp::LerpToDestination() {
    if (!AnimatedObject || !DestinationTransform) co_return;
    AnimatedObject->SetActive(true);
    const engine::Vec3 start = AnimatedObject->Position();
    // The starting distance fixes the duration, even if the destination moves later. Without a
    // positive speed, the object jumps there in one pass.
    const float seconds = Speed > 0 ? engine::Distance(start, DestinationTransform->Position()) / Speed : 0;
    for (float time = 0; time <= seconds; time += engine::Clock::Delta()) {
        // Either object may have disappeared while the routine waited for the frame.
        if (!AnimatedObject || !DestinationTransform) co_return;
        const float way = seconds > 0 ? time / seconds : 1;
        AnimatedObject->SetPosition(engine::Lerp(start, DestinationTransform->Position(), ProgressCurve.At(way)) +
                                    engine::Vec3(XOffsetCurve.At(way), YOffsetCurve.At(way)));
        co_await engine::NextFrame();
    }
    ObjectAtDestinationEvent.Raise(this);
    if (AnimatedObject) AnimatedObject->SetActive(false);
}

}  // namespace game
