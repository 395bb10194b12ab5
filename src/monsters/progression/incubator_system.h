#pragma once
// The screen where eggs rest until they hatch.

#include "core/base/singleton.h"
#include "engine/core/event.h"

namespace game {

class IncubatorSystem final : public MonoSingleton<IncubatorSystem> {
public:
    struct EggArgs {
        unsigned EggPID = 0;
    };
    engine::Event<const EggArgs&> EggSelectedEvent;
    engine::Event<> SkipIncubationTappedEvent;

    DESCRIBE(IncubatorSystem)
};

}  // namespace game
