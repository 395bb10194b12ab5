#pragma once
// Keys open battles, and come back with time.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class KeySystem final : public MonoSingleton<KeySystem> {
public:
    engine::Routine Initialise() {  // once the player's keys are known
        NOT_BUILT("keys don't come back");
        co_return;
    }

    DESCRIBE(KeySystem)
};

}  // namespace game
