#pragma once
// People of the story talk, and the player taps on.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class DialogueSystem final : public MonoSingleton<DialogueSystem> {
public:
    void CacheUI() {}  // fills its texts in

    bool IsRunning() const {
        NOT_BUILT("dialogues");
        return false;
    }
    static bool PermitInput() { return IsNull() || !Instance()->IsRunning(); }  // for anything but the dialogue

    DESCRIBE(DialogueSystem)
};

}  // namespace game
