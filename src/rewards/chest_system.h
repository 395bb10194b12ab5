#pragma once
// Chests: what they look like, and how they open.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class ChestSystem final : public MonoSingleton<ChestSystem> {
public:
    void Initialise() { NOT_BUILT("chests"); }

    DESCRIBE(ChestSystem)
};

}  // namespace game
