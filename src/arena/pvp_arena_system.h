#pragma once
// Fights against the teams of other players.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class PvPArenaSystem final : public MonoSingleton<PvPArenaSystem> {
public:
    void Initialise() { NOT_BUILT("the arena"); }

    DESCRIBE(PvPArenaSystem)
};

}  // namespace game
