#pragma once
// The first steps of a new player: as soon as the first battle is loaded, the map opens and the tutorials take over.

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
