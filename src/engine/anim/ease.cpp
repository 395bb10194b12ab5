/*
 * Computes the easing curves, and plays one over time in a coroutine. Apply settles both ends
 * before it picks a curve, so the formulas needn't be exact there. Tween feeds it the share of the
 * time that has passed, frame by frame.
 */
#include "engine/anim/ease.h"

#include <cmath>

#include "engine/base/math.h"

namespace engine {
namespace {

constexpr float kOvershoot = 1.70158f;  // overshoots by a tenth of the distance

// Four parabolas of equal steepness that touch 1 where they meet. The first is the fall, and the
// rebounds swing back to 0.75, 0.9375 and 0.984375.
float BounceWay(float t) {
    constexpr float kFall = 7.5625f, kPart = 2.75f;
    if (t < 1 / kPart) return kFall * t * t;
    if (t < 2 / kPart) return t -= 1.5f / kPart, kFall * t * t + 0.75f;
    if (t < 2.5f / kPart) return t -= 2.25f / kPart, kFall * t * t + 0.9375f;
    return t -= 2.625f / kPart, kFall * t * t + 0.984375f;
}

// Two mirrored halves, which both give 0.5 at the middle.
float InOutBackWay(float t) {
    constexpr float kInOutOvershoot = kOvershoot * 1.525f;  // by a fifth of each half, a tenth of the whole distance
    const float back = 2 - 2 * t;
    if (t < 0.5f) return 2 * t * t * ((kInOutOvershoot + 1) * 2 * t - kInOutOvershoot);
    return 1 - back * back * ((kInOutOvershoot + 1) * back - kInOutOvershoot) / 2;
}

float SettleWay(float t) {
    return 1 - std::cos(t * 11) * (1 - t) * (1 - t);
}

// One swing takes 0.3 of the way, and its size halves with every 0.1.
float ElasticWay(float t) {
    return std::exp2(-10 * t) * std::sin((t - 0.075f) * 20.943951f) + 1;
}

}  // namespace

float Apply(Ease ease, float t) {
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    const float back = 1 - t;
    switch (ease) {
        case Ease::Linear:
            return t;
        case Ease::In:
            return t * t * t;
        case Ease::Out:
            return 1 - back * back * back;
        case Ease::InOut:
            return t * t * (3 - 2 * t);
        case Ease::InBack:
            return t * t * ((kOvershoot + 1) * t - kOvershoot);
        case Ease::OutBack:
            return 1 - back * back * ((kOvershoot + 1) * back - kOvershoot);
        case Ease::Bounce:
            return BounceWay(t);
        case Ease::Elastic:
            return ElasticWay(t);
        case Ease::Step:
            return 0;
        case Ease::InOutBack:
            return InOutBackWay(t);
        case Ease::Settle:
            return SettleWay(t);
    }
    return t;
}

Routine Tween(float seconds, Ease ease, std::function<void(float)> step) {
    const double start = Clock::Now();
    for (float t = 0; t < 1;) {
        step(Apply(ease, t));
        co_await NextFrame();
        const bool hurry = task::IsHurried(task::running_sequence);
        // A hurried sequence or a length of 0 ends the loop after one frame.
        t = seconds > 0 && !hurry ? float(Clock::Now() - start) / seconds : 1;
    }
    // The loop stops before it would step with 1 or more, so the final value comes from here, and
    // once.
    step(1);
}

}  // namespace engine
