#pragma once
// Tutorials: they wait for a moment in the game, then lead the player by the hand.

#include <string_view>

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class TutorialSystem final : public MonoSingleton<TutorialSystem> {
public:
    bool Initialised = false;
    bool TutorialsProhibited = false;  // none begins meanwhile
    engine::Routine LoadTutorialData() {
        NOT_BUILT("tutorials");
        Initialised = true;
        co_return;
    }

    bool TutorialRunning() const {
        NOT_BUILT("tutorials");
        return false;
    }

    // What the running tutorial lets the player touch: everything without one. A refusal shows in the tutorial.
    static bool PermitInput(std::string_view objectName) { return IsNull() || !Instance()->TutorialRunning(); }
    static bool PermitDrag() { return IsNull() || !Instance()->TutorialRunning(); }

    DESCRIBE(TutorialSystem)
};

}  // namespace game
