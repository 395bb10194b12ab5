#pragma once
// Tutorials: they wait for a moment in the game, then lead the player by the hand.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class TutorialSystem final : public MonoSingleton<TutorialSystem> {
public:
    bool TutorialRunning() const {
        NOT_BUILT("tutorials");
        return false;
    }

    DESCRIBE(TutorialSystem)
};

}  // namespace game
