#pragma once
// Plays the dialogues of the story: characters talk, and the player taps to continue. Only one dialogue runs at a time;
// callers that want another one must wait until IsBusy() is false.
//
//   co_await DialogueSystem::Instance()->StartDialogueCoroutine("shallows");      // returns when it has ended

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

// How one type of dialogue looks: names of templates in assets/templates/dialogue/.
struct DialogueTypeData {
    DialogueType Type = DialogueType::Standard;
    std::string StatementPrefab;
    std::string BattlePrefab;            // in a battle, where there is less room; empty: StatementPrefab
    std::string CharacterPrefabPostfix;  // added to the path of a speaker's template

    DESCRIBE(DialogueTypeData, fields(Type, StatementPrefab, BattlePrefab, CharacterPrefabPostfix))
};

class DialogueSystem final : public MonoSingleton<DialogueSystem> {
public:
    // Started: just before the first statement. Complete: the dialogue has ended or was skipped.
    engine::Event<const DialogueCompleteArgs&> DialogueStartedEvent, DialogueCompleteEvent;

    // Plays a dialogue, and returns when it has ended or was skipped. Plays nothing if the id is "None", empty or
    // unknown, or if another dialogue is running.
    engine::Routine StartDialogueCoroutine(std::string DialogueID);
    void StartDialogue(std::string DialogueID);
    void ForceEndDialogue();  // skips the rest, and completes the running tutorial

    bool IsRunning() const { return is_running_; }  // see also IsDialogueRunning() in navigation/busy.h
    bool IsBusy() const { return is_busy_; }        // also while the speakers are being loaded
    const std::shared_ptr<Dialogue>& CurrentDialogue() const { return current_; }  // stays set after the dialogue
    Statement* CurrentStatement() const { return current_ ? current_->CurrentStatement : nullptr; }

    void BackButtonPressed();   // like a tap on the box
    static bool PermitInput();  // false while only the dialogue may be touched
    void CacheUI();             // fills in the texts of the buttons

    // Set while an event on the map may still start a dialogue, so that other code can wait for it.
    bool PendingPossibleDialogue = false;
    void SetPendingPossibleDialogue(bool pending) { PendingPossibleDialogue = pending; }

    // Seconds until the dialogue continues without a tap, for runs without a player; negative: never.
    static inline float AutoContinueDelay = -1;

    // ---- For the statements and their actions ----
    bool IsHidingStatement = false;
    const DialogueTypeData* FindType(DialogueType type) const;
    static engine::Async<void> LoadCharacter(const ContentCharacterData* character, std::string postfix);
    static bool IsInFight();
    void ShowInputBlocker(bool shows);
    void Update() override;  // fades the veil over the rest of the screen

    engine::Ref<engine::Object> DialogueCanvas, DialogueBoxAnchor, CinematicAnchor;
    engine::Ref<engine::Object> InputBlocker, EndDialogueButton, SkipDialogueButton;
    engine::Ref<engine::Object> SkipInFight;  // for battles, where SkipDialogueButton would cover a health bar
    engine::Ref<engine::CanvasGroup> Veil;
    std::vector<DialogueTypeData> DialogueTypes;

    DESCRIBE(DialogueSystem, base(engine::Component),
             fields(DialogueCanvas, DialogueBoxAnchor, CinematicAnchor, InputBlocker, SkipDialogueButton, SkipInFight,
                    Veil),
             optional(EndDialogueButton), stored(DialogueTypes, "DialogueTypeData"),
             method(ForceEndDialogue, BackButtonPressed))

private:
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
