#pragma once
// Opens the map for a new player, as soon as everything that the first tutorials need is loaded.

#include "core/base/singleton.h"

namespace game {

class InitialSaveHandler final : public MonoSingleton<InitialSaveHandler> {
public:
    void BeginInitialFlow();

    DESCRIBE(InitialSaveHandler)

private:
    engine::Routine DoTutorial();
};

}  // namespace game
