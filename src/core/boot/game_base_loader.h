#pragma once
// Loads the game, step by step, while the loading screen shows how far it is.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class GameBaseLoader final : public MonoSingleton<GameBaseLoader> {
public:
    void Progress(float progress, bool force) {}  // of the loading bar, from 0 to 1
    void ReloadGame() { NOT_BUILT("starting the game afresh"); }

    DESCRIBE(GameBaseLoader)
};

}  // namespace game
