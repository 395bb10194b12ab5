/*
 * Runs the life of a speech box, from its creation for a statement to its destruction, and plays
 * the sounds and pictures around it. The statement's StatementBox links the actions:
 * CreateStatementBoxAction sets it, and the later ones leave the box alone if it is missing.
 * Closing triggers an animation and leaves the destruction to DestroyWhenClosed. A box kept by
 * DeferredCloseAction goes when a following statement sets ReadyToClose through ReleasePrevious.
 */
#include "tutorial/actions/box_actions.h"

#include "content/catalogue/monsters.h"
#include "core/input_gate.h"
#include "engine/base/colors.h"
#include "engine/base/log.h"
#include "engine/scene/template.h"
#include "tutorial/dialogue/animation_state.h"
#include "tutorial/dialogue/character.h"
#include "tutorial/dialogue/dialogue_cinematic.h"
#include "tutorial/dialogue/dialogue_data_table.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/dialogue/statement.h"
#include "tutorial/dialogue/statement_box.h"
#include "ui/zx_audio_manager.h"

namespace game {

STATEMENT_ACTIONS(CreateStatementBoxAction, HideStatementBoxAction, ShowStatementBoxAction, ChangeEmotionAction,
                  ShakeAction, CloseAction, BlockingCloseAction, DeferredCloseAction, MoveUpAction, SoundAction,
                  SoundLoopAction, CinematicNextAction, AllowInputAction)

namespace {

// The content writes colors as "0xA5DBF2".
engine::Color NameColor(const ContentCharacterData& character) {
    std::string text = character.Color;
    // "0xA5DBF2" becomes "#A5DBF2". Other text goes to ParseColor unchanged, and what it can't
    // read gives the default color.
    if (text.starts_with("0x")) text.replace(0, 2, "#");
    return engine::ParseColor(text).value_or(engine::Color());
}

// The parts of the box are optional. Name and color are set even for a speaker without a prefab,
// but the figure needs both a prefab and a CharacterTransform.
void PutIntoBox(const ContentCharacterData& speaker, StatementBase& statement, StatementBox& box) {
    if (box.NameText) box.NameText->SetContent(speaker.InterfaceName);
    if (box.NameBG) box.NameBG->SetColor(NameColor(speaker));
    if (!speaker.PrefabToInstantiate || !box.CharacterTransform) return;
    const engine::Object* figure = engine::Copy(speaker.PrefabToInstantiate, box.CharacterTransform.Get());
    statement.SetCharacter(figure->Get<Character>());
}

// The first time a speaker appears, painting takes a moment. Without this wait, the box would open without a face.
auto UntilPainted(const ContentCharacterData* speaker, std::string emotion) {
    constexpr float kPaintTimeout = 2;  // seconds
    // Asks the prefab's Character, because the copy for the box is made later, in PutIntoBox.
    // Without a prefab or a Character there is nothing to wait for. The emotion moves into the
    // lambda, which is still called after this function has returned.
    return engine::UntilOrTimeout(kPaintTimeout, [speaker, emotion = std::move(emotion)] {
        const auto* figure = speaker->PrefabToInstantiate ? speaker->PrefabToInstantiate->Get<Character>() : nullptr;
        return !figure || figure->IsPainted(emotion);
    });
}

// Whether the previous statement has the same speaker in the same place. The new box then takes the place of the old
// one without an animation.
bool ReplacesPreviousBox(const StatementBase& statement) {
    // A previous statement whose box is gone doesn't count. If the same speaker changes from one
    // side to the other, the orientation differs and the box opens with its animation.
    const Statement* previous = statement.OwningDialogue->PreviousStatment;
    return previous && previous->StatementBox && previous->CharacterName == statement.CharacterName &&
           previous->Orientation == statement.Orientation && previous->VerticalOffset == statement.VerticalOffset;
}

}  // namespace

engine::Routine CreateStatementBoxAction::PerformAction() {
    StatementBase& statement = *OwningStatement;
    const DialogueTypeData* type = DialogueSystem::Instance()->FindType(statement.OwningDialogue->Type);
    // For an unknown type no box is made, and the statement goes on without one.
    if (!type) co_return;
    DialogueDataTable::HandleSpecialCharacterName(statement);
    const ContentCharacterData* speaker = DialogueDataTable::FindSpeaker(statement.CharacterName);
    if (speaker) {
        co_await DialogueSystem::LoadCharacter(speaker, type->CharacterPrefabPostfix);
        statement.OwningDialogue->AddCharacter(speaker);
        co_await UntilPainted(speaker, statement.StartingEmotion);
    } else {
        // The box is still made, but without a name, a color or a face.
        engine::LogError("There is no speaker named " + statement.CharacterName);
    }

    // A type without a BattlePrefab uses its StatementPrefab in a fight too.
    const bool is_small = DialogueSystem::IsInFight() && !type->BattlePrefab.empty();
    const std::string& look = is_small ? type->BattlePrefab : type->StatementPrefab;
    const engine::Object* made = engine::Copy(engine::Template::Load("dialogue/" + look));
    const engine::Ref<StatementBox> box = made ? made->Get<StatementBox>() : nullptr;
    if (!box) co_return;
    statement.SetStatementBox(box.Get());
    if (speaker) PutIntoBox(*speaker, statement, *box);
    ZXAudioManager::PlayOneShot(SoundEvent::PopupTalk);
    // Keeps the text out of sight while the box opens.
    if (box->TextComponent) box->TextComponent->SetMaxVisibleCharacters(0);
    if (ReplacesPreviousBox(statement) && box->AnimatorComponent) {
        // Jumping straight to the still state skips the opening, so the wait for that state below
        // has no animation to sit through. The face only gets its trigger if the emotion differs,
        // such as "default" followed by "startled".
        box->AnimatorComponent->Play(IAnimationStateAction::StillState);
        const StatementBase& previous = *statement.OwningDialogue->PreviousStatment;
        if (box->CharacterComponent && statement.StartingEmotion != previous.StartingEmotion)
            box->CharacterComponent->AnimatorComponent->Trigger("emotion_change");
    }
    co_await UntilInState(box->AnimatorComponent, IAnimationStateAction::StillState);
    // The box is checked again, because it may have gone during the wait.
    if (box && box->CanvasGroup) box->CanvasGroup->SetAlpha(1);
}

engine::Routine HideStatementBoxAction::PerformAction() {
    if (OwningStatement->StatementBox) {
        // Set even if the box stays in sight, so the dialogue counts as hiding the statement in
        // both cases.
        DialogueSystem::Instance()->IsHidingStatement = true;
        if (!StaysInSight) OwningStatement->StatementBox->Hide();
    }
    co_await engine::NextFrame();
}

engine::Routine ShowStatementBoxAction::PerformAction() {
    // Cleared even without a box, so that an earlier hide doesn't stay in force after its box has
    // gone.
    DialogueSystem::Instance()->IsHidingStatement = false;
    if (OwningStatement->StatementBox) OwningStatement->StatementBox->Show();
    co_await engine::NextFrame();
}

engine::Routine ChangeEmotionAction::PerformAction() {
    const engine::Ref<StatementBox>& box = OwningStatement->StatementBox;
    if (Skip || !box || !box->CharacterComponent) co_return;
    // The dialogue goes on only when the change of face has finished.
    co_await box->CharacterComponent->ChangeEmotion(EmotionName);
    co_await engine::NextFrame();
}

// ---- Moving the box ----

StatementBox* IAnimationStateAction::AnimatedBox() const {
    StatementBox* box = OwningStatement->StatementBox.Get();
    return box && box->AnimatorComponent ? box : nullptr;
}

void IAnimationStateAction::ReleasePrevious() const {
    // CloseWhenReady waits for this flag. Without it, a box kept by DeferredCloseAction would stay
    // on the screen.
    if (Statement* previous = OwningStatement->OwningDialogue->PreviousStatment) previous->ReadyToClose = true;
}

// The callers fetch the box before this and pass it on to DestroyWhenClosed themselves, so its
// destruction doesn't depend on what the statement holds after Reset().
void IAnimationStateAction::BeginClosing(StatementBox& box) const {
    ReleasePrevious();
    box.AnimatorComponent->Trigger(CloseTrigger);
    ZXAudioManager::PlayOneShot(SoundEvent::TalkSkip);
    OwningStatement->Reset();
}

// Static, with the box passed by value, so that it can run on in the DialogueSystem without using
// the action that started it. The box is checked before and after the wait, as it may disappear in
// between.
engine::Routine IAnimationStateAction::DestroyWhenClosed(StatementBase* statement, engine::Ref<StatementBox> box) {
    if (box) co_await UntilInState(box->AnimatorComponent, SafeToDeleteState);
    if (box) box->GetObject()->Destroy();
}

engine::Routine ShakeAction::PerformAction() {
    if (Skip || !AnimatedBox()) co_return;
    AnimatedBox()->Shake();
    co_await engine::NextFrame();
}

engine::Routine CloseAction::PerformAction() {
    StatementBox* box = AnimatedBox();
    if (!box) co_return;
    BeginClosing(*box);
    // Runs beside the dialogue, so this action is done after one frame, whereas
    // BlockingCloseAction awaits the same routine.
    DialogueSystem::Instance()->Start(DestroyWhenClosed(OwningStatement, box));
    co_await engine::NextFrame();
}

engine::Routine BlockingCloseAction::PerformAction() {
    StatementBox* box = AnimatedBox();
    if (!box) co_return;
    BeginClosing(*box);
    co_await DestroyWhenClosed(OwningStatement, box);
}

engine::Routine DeferredCloseAction::PerformAction() {
    // Only starts the waiting routine. If statement A does this and B then closes its own box, B's
    // ReleasePrevious() sets A's flag, and A's box begins to close too.
    if (AnimatedBox()) DialogueSystem::Instance()->Start(CloseWhenReady(OwningStatement, AnimatedBox()));
    co_await engine::NextFrame();
}

engine::Routine DeferredCloseAction::CloseWhenReady(StatementBase* statement, engine::Ref<StatementBox> box) {
    // A box that is destroyed in another way also ends the wait. Otherwise the routine would stay
    // until the flag is set, with nothing left to close.
    co_await engine::Until([statement, box] { return !box || statement->ReadyToClose; });
    if (!box) co_return;
    // Unlike BeginClosing, this plays no sound and releases no previous box.
    box->AnimatorComponent->Trigger(CloseTrigger);
    statement->Reset();
    co_await DestroyWhenClosed(statement, box);
}

engine::Routine MoveUpAction::PerformAction() {
    StatementBox* box = AnimatedBox();
    if (!box) co_return;
    // An earlier box that was kept on the screen is released first, so that it leaves as this one
    // moves up.
    ReleasePrevious();
    box->AnimatorComponent->Trigger(box->Orientation() == StatementOrientation::Left ? MoveUpLeftTrigger
                                                                                     : MoveUpTrigger);
    // The parent changes its place among its siblings, not the box within the parent.
    if (engine::Object* parent = box->GetObject()->Parent()) parent->SetSiblingIndex(0);
    co_await engine::NextFrame();
}

// ---- Sounds, pictures and touches ----

engine::Routine SoundAction::PerformAction() {
    if (Ev != SoundEvent::Invalid) ZXAudioManager::PlayOneShot(Ev);
    // With nothing to await, co_return is what makes this function a coroutine.
    co_return;
}

// The start and stop tags must name the same sound, because Ev is all that tells Stop which loop
// to end. A name that isn't a sound does nothing.
engine::Routine SoundLoopAction::PerformAction() {
    if (Ev == SoundEvent::Invalid) co_return;
    if (IsStart)
        ZXAudioManager::PlayLooping(Ev, 0.25f);
    else
        ZXAudioManager::Stop(Ev, 1);
}

engine::Routine CinematicNextAction::PerformAction() {
    if (DialogueCinematic* cinematic = OwningStatement->OwningDialogue->CinematicComponent.Get())
        cinematic->MoveToNext();
    co_await engine::NextFrame();
}

engine::Routine AllowInputAction::PerformAction() {
    EventSystemSingleton::AllowInput();
    co_return;
}

}  // namespace game
