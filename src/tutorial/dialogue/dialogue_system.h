#pragma once
// Plays the conversations of the story: people talk, and the player taps on. One at a time; whoever wants another one
// waits until IsRunning is false.
//
//   co_await DialogueSystem::Instance()->StartDialogueCoroutine("first_bridge");      // until the last word is said

#include <memory>
#include <string>
#include <vector>

#include "core/base/singleton.h"
#include "engine/core/event.h"
#include "engine/scene/reference.h"
#include "engine/ui/canvas.h"
#include "tutorial/dialogue/dialogue.h"

namespace game {

struct DialogueCompleteArgs {
    std::string DialogueID;
};

// How the boxes of a kind of dialogue look: templates in assets/templates/dialogue/.
struct DialogueTypeData {
    DialogueType Type = DialogueType::Standard;
    std::string StatementPrefab;
    std::string BattlePrefab;            // in a fight, where there is less room; empty: the same
    std::string CharacterPrefabPostfix;  // which template of a speaker is meant

    DESCRIBE(DialogueTypeData, fields(Type, StatementPrefab, BattlePrefab, CharacterPrefabPostfix))
};

class DialogueSystem final : public MonoSingleton<DialogueSystem> {
public:
    // The first one when the speakers are ready, before the first box; the second one also after an early end.
    engine::Event<const DialogueCompleteArgs&> DialogueStartedEvent, DialogueCompleteEvent;

    // Over when the dialogue is, also when the player leaves it early. At once for "None", no name, an unknown one, and
    // while another dialogue runs.
    engine::Routine StartDialogueCoroutine(std::string DialogueID);
    void StartDialogue(std::string DialogueID);
    void ForceEndDialogue();  // in its middle; a tutorial that it belongs to counts as done

    bool IsRunning() const { return is_running_; }  // others ask IsTalkRunning(): navigation/busy.h
    bool IsBusy() const { return is_busy_; }  // also while the speakers are still on their way
    const std::shared_ptr<Dialogue>& CurrentDialogue() const { return current_; }  // also the one that has just ended
    Statement* CurrentStatement() const { return current_ ? current_->CurrentStatement : nullptr; }

    void BackButtonPressed();   // on with the text, or past it
    static bool PermitInput();  // for anything but the dialogue
    void CacheUI();             // fills its texts in

    // One may be about to begin, because something happens on the map: until that is known, no screen opens there.
    bool PendingPossibleDialogue = false;
    void SetPendingPossibleDialogue(bool pending) { PendingPossibleDialogue = pending; }

    // Where nobody sits before the game, it taps on by itself after so many seconds; below 0: never.
    static inline float TapsOnAfter = -1;

    // ---- For its parts ----
    bool IsHidingStatement = false;
    bool IsOutshone() const { return is_outshone_; }     // a chest is open: nobody waits for the end of a sentence now
    bool IsBlowStruck() const { return calm_ < kCalm; }  // words step aside, and wait until they can be read again
    const DialogueTypeData* FindType(DialogueType type) const;
    static engine::Async<void> LoadCharacter(const ContentCharacterData* character, std::string postfix);
    static bool IsInFight();  // there is less room
    void ShowInputBlocker(bool shows);
    void Update() override;  // the rest of the screen steps back while somebody talks

    engine::Ref<engine::Object> DialogueCanvas, DialogueBoxAnchor, CinematicAnchor;
    engine::Ref<engine::Object> InputBlocker, EndDialogueButton, SkipDialogueButton;
    engine::Ref<engine::Object> SkipInFight;  // where the other one would cover somebody's health
    engine::Ref<engine::CanvasGroup> Veil, Words;
    std::vector<DialogueTypeData> DialogueTypes;

    DESCRIBE(DialogueSystem, base(engine::Component),
             fields(DialogueCanvas, DialogueBoxAnchor, CinematicAnchor, InputBlocker, EndDialogueButton,
                    SkipDialogueButton, SkipInFight, Veil, Words),
             stored(DialogueTypes, "DialogueTypeData"), method(ForceEndDialogue, BackButtonPressed))

private:
    static constexpr float kCalm = 0.9f;  // longer than from a blow to its answer
    float calm_ = kCalm;                  // seconds since the last blow of a fight
    bool is_outshone_ = false;

    engine::Routine Play();
    void End();
    engine::Routine ForceEndCoroutine();
    engine::Routine LiftCurtain();
    void ReturnCharacters();

    std::shared_ptr<Dialogue> current_;
    bool is_busy_ = false;
    bool is_running_ = false, is_ending_ = false;
    engine::Completion<void> over_;
};

}  // namespace game
