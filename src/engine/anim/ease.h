#pragma once
// How a movement gets from here to there. Things move with it by the lines in motion.h; this is for what has none
// there:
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
    InOut,      // both
    InBack,     // gathers: takes a run-up
    OutBack,    // overshoots and returns
    Bounce,     // falls and bounces
    Elastic,    // swings into place
    Step,       // stays, then jumps at the end
    InOutBack,  // gathers, overshoots and returns
    Settle,     // arrives soon, then comes to rest in small swings
};
DESCRIBE_ENUM(Ease, Linear, In, Out, InOut, InBack, OutBack, Bounce, Elastic, Step, InOutBack, Settle)

// 0 gives 0 and 1 gives 1; between them some leave that range.
float Apply(Ease ease, float t);

// Calls `step` once a frame with the eased way from 0 to 1: at once with the start, at last with exactly 1.
Routine Tween(float seconds, Ease ease, std::function<void(float)> step);

}  // namespace engine
