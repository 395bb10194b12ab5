#pragma once
// Fights against the teams of other players.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "engine/core/event.h"

namespace game {

enum class TutorialCompletionType;

class PvPArenaSystem final : public MonoSingleton<PvPArenaSystem> {
public:
    void Initialise() { NOT_BUILT("the arena"); }

    engine::Event<TutorialCompletionType> OnArenaButtonsTapped;  // for tutorials

    DESCRIBE(PvPArenaSystem)
};

}  // namespace game
