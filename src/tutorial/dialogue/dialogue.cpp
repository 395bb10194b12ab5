/*
 * Plays the statements of a dialogue one after the other at an anchor that all their boxes share.
 * CreateStatements() gives them their actions; StartDialogue() then saves the anchor's position,
 * shifts it, awaits each statement and ends in CleanUp(). ForceEndDialogue() goes through the same
 * cleanup after removing the boxes.
 */
#include "tutorial/dialogue/dialogue.h"

#include "content/localisation/localisation_manager.h"
#include "engine/base/contains.h"
#include "engine/scene/template.h"
#include "engine/ui/rect_transform.h"
#include "tutorial/dialogue/dialogue_cinematic.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/dialogue/statement.h"
#include "tutorial/dialogue/statement_box.h"
#include "ui/zx_audio_manager.h"

namespace game {

Dialogue::Dialogue(const DialogueData& data)
    : ID(data.ID),
      Cinematic(data.Cinematic),
      LoadGroup(data.LoadGroup),
      Type(engine::ParseEnum(data.DialogueType, DialogueType::Standard)),
      VerticalOffset(data.VerticalOffset),
      PreventSkipping(data.PreventSkipping),
      AllowSkipAll(data.AllowSkipAll),
      RequireTransitionAfterSkip(data.RequireTransitionAfterSkip) {
    for (const StatementData& line : data.Statements) {
        auto statement = std::make_unique<Statement>(this);
        // CharacterName may later be replaced by the id of the actual speaker. The written name is
        // kept so that a role such as "protagonist" can be resolved again.
        statement->CharacterName = statement->WrittenCharacterName = line.CharacterName;
        statement->StringID = line.StringID;
        statement->StartingEmotion = line.StartingEmotion;
        statement->Orientation = line.Orientation;
        statement->VerticalOffset = line.VerticalOffset;
        statement->SuppressCreate = line.SuppressCreate;
        statement->PreventSkipping = line.PreventSkipping;
        statement->AutoFill = line.AutoFill;
        Statements.push_back(std::move(statement));
    }
    if (!Statements.empty()) Statements.back()->LastStatement = true;
}

// Defined here because the header only declares Statement, and destroying the unique_ptrs needs
// the complete type.
Dialogue::~Dialogue() = default;

void Dialogue::AddCharacter(const ContentCharacterData* character) {
    if (character && !engine::Contains(DialogueCharacters, character)) DialogueCharacters.push_back(character);
}

void Dialogue::CreateStatements() {
    // Cancels a clearing that was put off during a run, which would otherwise remove the new
    // actions when the dialogue ends.
    clears_at_end_ = false;
    for (const auto& statement : Statements)
        statement->CreateActions(LocalisationManager::Instance()->LocaliseTextFromId(statement->StringID).value_or(""));
}

void Dialogue::ClearStatements() {
    clears_at_end_ = is_running_;
    if (is_running_) return;
    for (const auto& statement : Statements) statement->ClearActions();
}

engine::Routine Dialogue::StartDialogue() {
    if (DialogueSystem::IsNull()) co_return;
    is_running_ = true;
    ShowCinematic();
    // Saved before the first offset is applied, because offsets are added to this position and
    // CleanUp() returns the anchor to it.
    if (const engine::Object* anchor = DialogueSystem::Instance()->DialogueBoxAnchor.Get())
        DialogueOriginalPosition = anchor->LocalPosition();
    ApplyOffset({0, float(VerticalOffset), 0});
    for (const auto& statement : Statements) {
        CurrentStatement = statement.get();
        co_await statement->StartStatement();
        // Set only after the statement has ended. While one plays, this is therefore the one
        // before it, or null during the first.
        PreviousStatment = statement.get();
    }
    CleanUp();
}

void Dialogue::ShowCinematic() {
    const std::string path = "dialogue/cinematics/" + Cinematic;
    // A cinematic without a template is treated like none, and the dialogue plays without
    // pictures.
    if (Cinematic.empty() || !engine::Template::Exists(path)) return;
    CinematicObject = engine::Copy(engine::Template::Load(path), DialogueSystem::Instance()->CinematicAnchor.Get());
    if (!CinematicObject) return;
    CinematicComponent = CinematicObject->Get<DialogueCinematic>();
    ZXAudioManager::MuteGroup(SoundGroup::Amb);
}

void Dialogue::ForceEndDialogue() {
    // Without a run, DialogueOriginalPosition may be unset or outdated, and CleanUp() would move
    // the anchor there.
    if (!is_running_) return;
    for (const auto& statement : Statements)  // the previous statement's box may still be closing
        if (statement->StatementBox) statement->StatementBox->GetObject()->Destroy();
    CleanUp();
}

void Dialogue::CleanUp() {
    if (CinematicObject) {
        CinematicObject->Destroy();
        ZXAudioManager::StopCinematicMusic();
        ZXAudioManager::ReturnToMap();
        ZXAudioManager::UnmuteGroup(SoundGroup::Amb);
    }
    if (!DialogueSystem::IsNull() && DialogueSystem::Instance()->DialogueBoxAnchor)
        DialogueSystem::Instance()->DialogueBoxAnchor->SetLocalPosition(DialogueOriginalPosition);
    PreviousStatment = nullptr;
    // Must be false before ClearStatements() is called, or that would put the clearing off once
    // more.
    is_running_ = false;
    if (clears_at_end_) ClearStatements();
}

void Dialogue::ApplyOffset(engine::Vec3 offset) {
    engine::Object* anchor = DialogueSystem::Instance()->DialogueBoxAnchor.Get();
    if (!anchor) return;
    // Added to the saved position and not to the current one, so offsets replace each other. With
    // a saved height of 100, offsets of 20 and then 30 give 130, not 150.
    if (Type == DialogueType::Standard) anchor->SetLocalPosition(DialogueOriginalPosition + offset);
    if (Type == DialogueType::LargeAnchored) anchor->Get<engine::RectTransform>()->SetAnchoredPosition({0, 0});
}

}  // namespace game
