#pragma once
// People of the story talk, and the player taps on.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "engine/core/event.h"

namespace game {

struct DialogueCompleteArgs {
    std::string DialogueID;
};

class DialogueSystem final : public MonoSingleton<DialogueSystem> {
public:
    engine::Event<const DialogueCompleteArgs&> DialogueStartedEvent, DialogueCompleteEvent;

    void CacheUI() {}  // fills its texts in

    bool IsRunning() const {
        NOT_BUILT("dialogues");
        return false;
    }
    engine::Routine PlayDialogue(std::string id) {  // over when it is closed
        NOT_BUILT("dialogues");
        co_return;
    }
    // Over when it is. "None" and no name at all are no dialogue.
    engine::Routine StartDialogueCoroutine(std::string DialogueID) {
        NOT_BUILT("dialogues");
        co_return;
    }

    // One may be about to begin, because something happens on the map: until that is known, no screen opens there.
    bool PendingPossibleDialogue = false;
    void SetPendingPossibleDialogue(bool pending) { PendingPossibleDialogue = pending; }

    void BackButtonPressed() {}                                                 // on with the text, or past it
    static bool PermitInput() { return IsNull() || !Instance()->IsRunning(); }  // for anything but the dialogue

    DESCRIBE(DialogueSystem)
};

}  // namespace game
