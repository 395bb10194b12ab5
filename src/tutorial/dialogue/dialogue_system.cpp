/*
 * Takes one dialogue at a time from request to end. StartDialogueCoroutine() claims the system
 * with is_busy_, starts Play() as a separate task and waits on over_. Play() loads the figures,
 * sets is_running_ and runs the statements. A normal end and a skip both go through End(), which
 * clears the flags, returns the figures, tells the listeners and completes over_.
 */
#include "tutorial/dialogue/dialogue_system.h"

#include <algorithm>

#include "content/catalogue/monsters.h"
#include "content/loader/data_loader.h"
#include "content/util/object_extensions.h"
#include "core/input_gate.h"
#include "core/optional_parts.h"
#include "navigation/busy.h"
#include "navigation/screen_transition.h"
#include "navigation/state_manager.h"
#include "shop/bundle_offers.h"
#include "start/splash_screen.h"
#include "tutorial/dialogue/character.h"
#include "tutorial/dialogue/dialogue_data_table.h"
#include "tutorial/dialogue/statement.h"
#include "tutorial/dialogue/statement_box.h"
#include "tutorial/tutorial_system.h"
#include "ui/controls/small_controls.h"

namespace game {

SYSTEM(DialogueSystem)

[[maybe_unused]] static const bool kDialogueFilterIsSet = EventSystemSingleton::SetFilter(
    EventSystemSingleton::InputFilter::Dialogue, {[](std::string_view) { return DialogueSystem::PermitInput(); }});

namespace {

void HideHighlights() {
    for (const HighlightComponent* highlight : engine::Object::FindAll<HighlightComponent>())
        highlight->GetObject()->SetActive(false);
}

}  // namespace

bool IsDialogueRunning() {
    return !DialogueSystem::IsNull() && DialogueSystem::Instance()->IsRunning();
}

bool IsTutorialRunning() {
    return !TutorialSystem::IsNull() && TutorialSystem::Instance()->TutorialRunning();
}

bool IsDialogueOrTutorialRunning() {
    return IsDialogueRunning() || IsTutorialRunning();
}

// Null if DialogueTypes has no entry for the type. StartDialogueCoroutine() refuses such a
// dialogue, so Play() and ReturnCharacters() use the result without a test.
const DialogueTypeData* DialogueSystem::FindType(DialogueType type) const {
    const auto found = std::ranges::find(DialogueTypes, type, &DialogueTypeData::Type);
    return found == DialogueTypes.end() ? nullptr : &*found;
}

engine::Async<void> DialogueSystem::LoadCharacter(const ContentCharacterData* character, std::string postfix) {
    if (character->PrefabToInstantiate) co_return;
    const std::string path = character->PrefabResourcePath + postfix;
    character->PrefabToInstantiate =
        co_await DataLoader::LoadAsync<engine::Object>(path, "Character" + path, AssetBundleLoadType::Cached);
}

void DialogueSystem::ReturnCharacters() {
    const DialogueTypeData* type = FindType(current_->Type);
    // The path must be put together as in LoadCharacter(). The pointer is cleared first, so a
    // speaker listed twice is returned only once.
    for (const ContentCharacterData* character : current_->DialogueCharacters) {
        if (!character->PrefabToInstantiate) continue;
        character->PrefabToInstantiate = nullptr;
        DataLoader::ReturnAsset(character->PrefabResourcePath + type->CharacterPrefabPostfix, true, true, false);
    }
}

// The dialogue itself runs on this object. Otherwise it would stop halfway when the caller's screen is destroyed.
engine::Routine DialogueSystem::StartDialogueCoroutine(std::string DialogueID) {
    const engine::Ref<DialogueSystem> self = this;
    co_await engine::Until([] {
        return DialogueDataTable::Instance()->Initialised && !SplashScreen::IsShown() &&
               (PAUConversionSystem::IsNull() || !PAUConversionSystem::Instance()->IsRunning());
    });
    // This object may be gone after the wait, so `self` is tested before any member is read.
    // Several calls can wait at once: the first to get here sets is_busy_, with no co_await in
    // between, and the others leave.
    if (!self || DialogueID.empty() || DialogueID == "None" || is_busy_) co_return;
    current_ = DialogueDataTable::Instance()->GetDialogue(DialogueID);
    if (!current_ || !FindType(current_->Type)) co_return;
    is_busy_ = true;
    over_ = {};
    // Kept in a local, so that it stays tied to this dialogue even if a later one replaces over_.
    const engine::Async<void> over = over_.Get();
    Start(Play());
    co_await over;
}

engine::Routine DialogueSystem::Play() {
    ShowInputBlocker(!IsTutorialRunning());
    const engine::Ref<engine::Object>& skip = IsInFight() && SkipInFight ? SkipInFight : SkipDialogueButton;
    if (skip) ExtensionMethods::LocaliseAllTexts(skip.Get());
    SetShown(skip, current_->AllowSkipAll);
    for (const ContentCharacterData* character : current_->DialogueCharacters) {
        co_await LoadCharacter(character, FindType(current_->Type)->CharacterPrefabPostfix);
        const engine::Ref<engine::Object>& figure = character->PrefabToInstantiate;
        if (const auto* face = figure ? figure->Get<Character>() : nullptr)
            face->IsPainted({});  // asking starts the painting
    }
    // Set after loading but before the event, so listeners already see IsRunning() as true.
    is_running_ = true;
    DialogueStartedEvent.Raise({current_->ID});
    co_await current_->StartDialogue();
    End();
}

void DialogueSystem::End() {
    // Cleared before the event below, so that a listener can start the next dialogue.
    is_running_ = is_busy_ = false;
    ShowInputBlocker(false);
    SetShown(EndDialogueButton, false);
    SetShown(SkipDialogueButton, false);
    SetShown(SkipInFight, false);
    ReturnCharacters();
    // A listener that starts the next dialogue may replace over_. This copy still completes the
    // wait for the one that has ended.
    const engine::Completion<void> over = over_;
    DialogueCompleteEvent.Raise({current_->ID});
    over.Complete();
}

void DialogueSystem::StartDialogue(std::string DialogueID) {
    IsHidingStatement = false;
    Start(StartDialogueCoroutine(std::move(DialogueID)));
}

void DialogueSystem::ForceEndDialogue() {
    // is_busy_ also covers loading, so a skip works then too. is_ending_ drops further requests
    // while the transition closes.
    if (is_busy_ && !is_ending_) Start(ForceEndCoroutine());
}

engine::Routine DialogueSystem::ForceEndCoroutine() {
    is_ending_ = true;
    if (current_->AllowSkipAll) HideHighlights();
    const bool is_covered = current_->AllowSkipAll && current_->RequireTransitionAfterSkip;
    if (is_covered) co_await ScreenTransition::Instance()->StartIntro();
    // Reset before the early return below, which would otherwise leave it set and block later
    // skips.
    is_ending_ = false;
    StopAllTasks();  // including this one, which still runs to its end, because it doesn't wait again
    // Started after StopAllTasks(), which would stop it too, and before the test below, so that
    // the screen is uncovered even if the dialogue has already ended.
    if (is_covered) Start(LiftCurtain());
    if (!is_busy_) co_return;  // the dialogue has ended by itself meanwhile
    current_->ForceEndDialogue();
    if (IsTutorialRunning()) TutorialSystem::Instance()->Start(TutorialSystem::Instance()->CompleteTutorial());
    End();
}

// Ends the screen transition, unless another screen is about to open and will do that itself.
engine::Routine DialogueSystem::LiftCurtain() {
    // Gives End() and its listeners time to begin a change of state, which the test then sees.
    co_await engine::NextFrame();
    if (!StateManager::IsChangingState()) co_await ScreenTransition::Instance()->StartOutro();
}

void DialogueSystem::BackButtonPressed() {
    const Statement* statement = CurrentStatement();
    if (statement && statement->StatementBox) statement->StatementBox->InputReceived();
}

// A dialogue alone blocks input, but one within a tutorial doesn't. Play() applies the same rule
// to the input blocker.
bool DialogueSystem::PermitInput() {
    return !IsDialogueRunning() || IsTutorialRunning();
}

void DialogueSystem::CacheUI() {
    if (DialogueCanvas) ExtensionMethods::LocaliseAllTexts(DialogueCanvas.Get());
}

bool DialogueSystem::IsInFight() {
    return StateManager::IsState<State::Battle>() || StateManager::IsState<State::BattlePvP>();
}

void DialogueSystem::ShowInputBlocker(bool shows) {
    SetShown(InputBlocker, shows);
}

void DialogueSystem::Update() {
    constexpr float kFadeTime = 0.25f;
    if (!Veil) return;
    // current_ stays set after the end, so is_running_ decides whether its statement still counts.
    const Statement* statement = is_running_ ? CurrentStatement() : nullptr;
    const bool talks = statement && statement->StatementBox && statement->StatementBox->IsShown() &&
                       !StateManager::IsState<State::Battle>();
    // A frame of 0.05 s moves the alpha by 0.05 / 0.25 = 0.2, so a full fade takes five such
    // frames.
    Veil->SetAlpha(engine::MoveTowards(Veil->Alpha(), talks ? 1.0f : 0.0f, engine::Clock::Delta() / kFadeTime));
}

}  // namespace game
