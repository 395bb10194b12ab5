#pragma once
// Easing curves for movements, and a routine that follows one. To animate an object, use the functions in motion.h.
//
//   co_await Tween(0.3f, Ease::OutBack, [=](float way) { rope->SetLength(way * 200); });

#include <functional>

#include "engine/core/task.h"
#include "engine/data/enums.h"

namespace engine {

enum class Ease {
    Linear,
    In,         // starts slowly
    Out,        // ends slowly
    InOut,      // starts and ends slowly
    InBack,     // pulls back first
    OutBack,    // overshoots and returns
    Bounce,     // falls and bounces
    Elastic,    // swings into place
    Step,       // stays, then jumps at the end
    InOutBack,  // pulls back, overshoots and returns
    Settle,     // arrives early, overshoots by half, and swings until it rests
};
DESCRIBE_ENUM(Ease, Linear, In, Out, InOut, InBack, OutBack, Bounce, Elastic, Step, InOutBack, Settle)

// Maps linear progress to eased progress. 0 gives 0 and 1 gives 1; in between, some curves leave that range.
float Apply(Ease ease, float t);

// Calls `step` once a frame with the eased progress: first, at once, with 0, and finally with exactly 1.
Routine Tween(float seconds, Ease ease, std::function<void(float)> step);

}  // namespace engine
