#pragma once
// Beside a button that costs something, throws something away, or leads away from what has just come. Fingers that go on
// tapping after the button below them has changed haven't read what is there now: such taps don't count for this one
// until the finger has rested for `Input::double_tap_time`.

#include "engine/core/object.h"

namespace engine {

class Deliberate final : public Component {
    DESCRIBE(Deliberate, base(Component))
};

}  // namespace engine
