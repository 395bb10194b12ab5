#pragma once
// The curtain that falls before and after a fight in the arena.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class ArenaScreenTransition final : public MonoSingleton<ArenaScreenTransition> {
public:
    engine::Routine StartIntro() {
        NOT_BUILT("the arena's curtain");
        co_return;
    }
    engine::Routine StartOutro() { co_return; }
    bool IsTransitionActive() const { return false; }

    DESCRIBE(ArenaScreenTransition)
};

}  // namespace game
