#include "tutorial/tutorial_system_base.h"

#include <algorithm>

#include "battle/battle_loader.h"
#include "board/system/drop_collection_system.h"
#include "combat/system/combat_system_base.h"
#include "content/global.h"
#include "content/tables/table_file.h"
#include "content/util/extension_methods.h"
#include "core/input_gate.h"
#include "data/layer/data_layer.h"
#include "engine/anim/animator.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/draw/paint_queue.h"
#include "engine/platform/http.h"
#include "engine/ui/control.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "shop/bundle_offers.h"
#include "start/splash_screen.h"
#include "tutorial/dialogue/dialogue_data_table.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/dialogue/statement.h"
#include "tutorial/dialogue/statement_box.h"
#include "tutorial/tutorial_system.h"
#include "ui/controls/small_controls.h"
#include "ui/zx_audio_manager.h"

using engine::NextFrame;
using engine::Routine;
using engine::Until;

namespace game {
namespace {

constexpr float kGraceTime = 1;           // seconds after a tap during which a refused tap gets no reaction
constexpr double kStuckTimeout = 15;      // seconds without anything to do; then the tutorial gives up
constexpr double kMaxWait = 120;          // like kStuckTimeout, but painting and slow frames count in full
constexpr float kUsualFrame = 1.0f / 30;  // most that a frame counts for kStuckTimeout: slow frames get no more done

bool IsOfferShown() {
    return PAUConversionSystem::Instance()->IsRunning();
}

// Whether the player would see the tutorial's dialogue now. A screen transition, the splash screen, an offer or the
// banner of a round would hide it, and any other dialogue must end first.
bool IsStageFree(const TutorialData& tutorial) {
    const bool in_battle = tutorial.TriggerType() == TutorialTriggerType::BattleStart;
    const bool is_talking = !DialogueSystem::IsNull() && DialogueSystem::Instance()->IsBusy();
    return !is_talking && !IsOfferShown() && !SplashScreen::IsShown() && !StateManager::IsChangingState() &&
           (!in_battle || CombatSystemBase::IsNull() || BattleLoader::Instance()->IsPostBattleInitialized);
}

bool CanBePressed(const std::string& name) {
    const engine::Object* object = engine::Object::Find(name);
    const auto* control = object ? object->Get<engine::Control>() : nullptr;
    return object && (!control || control->IsInteractable());
}

// Whether the tutorial's dialogue has been started, but its speakers are still being loaded.
bool IsAboutToTalk(const TutorialData& tutorial) {
    const DialogueSystem* dialogues = DialogueSystem::IsNull() ? nullptr : DialogueSystem::Instance();
    return dialogues && dialogues->IsBusy() && !dialogues->IsRunning() &&
           dialogues->CurrentDialogue()->ID == tutorial.DialogueID;
}

// Whether the splash screen is shown, or pictures are still being painted. This time doesn't count for kStuckTimeout.
bool IsStillArriving() {
    return SplashScreen::IsShown() || engine::PaintQueue::Unfinished() > 0;
}

bool IsWaitingForTap() {
    const Statement* statement = IsDialogueRunning() ? DialogueSystem::Instance()->CurrentStatement() : nullptr;
    return statement && statement->WaitingForInput;
}

std::vector<std::string> AllowedObjects(const TutorialPhaseData& phase) {
    return ExtensionMethods::SplitToStrings(phase.InputAllowedObjectName + '|' + phase.InjectedObjectNames, '|');
}

}  // namespace

UserData& TutorialSystemBase::Player() {
    return *DataLayer::Instance()->UserGameData;
}

// ---- The table ----

Routine TutorialSystemBase::LoadTutorialData() {
    co_await Until([] { return DialogueDataTable::Instance()->Initialised; });
    const std::string path = "client/tutorial_data.json";
    if (auto data = engine::FromJson<TutorialsData>(co_await ReadTableFile(path), path))
        SetTutorials(std::move(*data));
    else
        engine::LogError("There are no tutorials: " + path + " can't be read");  // the game works without them
    co_await OnLoaded();
    Initialised = true;
}

void TutorialSystemBase::SetTutorials(TutorialsData data) {
    std::ranges::stable_sort(data.Tutorials, {}, &TutorialData::Index);
    for (TutorialData& tutorial : data.Tutorials) {
        const std::string id = tutorial.ID;
        if (!Tutorials.TryAdd(id, std::move(tutorial))) engine::LogError("There are two tutorials " + id);
    }
    for (auto& [id, tutorial] : Tutorials) {
        int index = 0;
        for (TutorialPhaseData& phase : tutorial.Phases) {
            phase.Index = ++index;
            phase.StartingCompletionCount = phase.CompletionCount;
            phase.FinalPhase = &phase == &tutorial.Phases.back();
            if (!Phases.TryAdd(phase.ID, &phase)) engine::LogError("There are two phases " + phase.ID);
        }
    }
}

TutorialPhaseData* TutorialSystemBase::GetPhaseData(const std::string& PhaseID) const {
    TutorialPhaseData* const* phase = Phases.Find(PhaseID);
    return phase ? *phase : nullptr;
}

// ---- Starting a tutorial ----

bool TutorialSystemBase::CheckNodeRequirement(const std::string& TutorialID) const {
    const TutorialData* tutorial = Tutorials.Find(TutorialID);
    return tutorial && (tutorial->NodeCompleteRequirement < 1 ||
                        Player().GetBattleProgressBit(tutorial->NodeCompleteRequirement, BattleTier::Normal, true));
}

bool TutorialSystemBase::SuitsPlayer(const TutorialData& tutorial) const {
    if (!CheckCondition(tutorial.ID)) return false;
    if (tutorial.PrerequisiteIndex >= 0 && !Player().IsTutorialComplete(tutorial.PrerequisiteIndex)) return false;
    return tutorial.RequiredNotComplete <= 0 || !Player().IsTutorialComplete(tutorial.RequiredNotComplete);
}

bool TutorialSystemBase::LoadTutorial(const std::string& TutorialID, bool AutoStart) {
    TutorialData* tutorial = Tutorials.Find(TutorialID);
    if (TutorialsProhibited || !tutorial || engine::Contains(given_up_, TutorialID)) return false;
    if (!SuitsPlayer(*tutorial) || !CheckNodeRequirement(TutorialID)) return false;

    CurrentTutorial = tutorial;
    CurrentPhase = nullptr;  // otherwise the first phase couldn't start
    TutorialLoadedEvent.Raise(tutorial->ID);
    if (AutoStart) StartTutorial();
    return true;
}

Routine TutorialSystemBase::QueueTutorial(std::string tutorialID, bool autoStart) {
    if (!QueuedTutorial.empty()) co_return;
    QueuedTutorial = tutorialID;
    co_await Until([this] { return !TutorialRunning() && !StateManager::IsChangingState(); });
    const TutorialData* tutorial = Tutorials.Find(tutorialID);
    const bool is_there = tutorial && (tutorial->TriggerType() != TutorialTriggerType::StateEnter ||
                                       tutorial->TriggerParameter == StateManager::CurrentState().Name());
    if (is_there && !Player().IsTutorialComplete(tutorial->Index)) LoadTutorial(tutorialID, autoStart);
    QueuedTutorial.clear();
}

void TutorialSystemBase::StartTutorial() {
    screen_ = StateManager::NextState();
    if (IsOfferShown()) {
        if (!start_after_offer_) start_after_offer_ = Start(StartAfterOffer());
        return;
    }
    if (!CurrentTutorial) return;
    std::erase(FlaggedAsRunnable, CurrentTutorial->ID);
    if (CurrentTutorial->DialogueID.empty()) return;
    is_running_ = true;
    dialogue_.Stop();
    dialogue_ = Start(RunTutorialDialogue());
    if (!is_running_) return;  // the tutorial has ended at once
    TutorialStartedEvent.Raise(CurrentTutorial->ID);
    RegisterObservers();
    Start(Watch());
}

Routine TutorialSystemBase::StartAfterOffer() {
    co_await Until([] { return !IsOfferShown(); });
    if (!HasLeftItsScreen()) StartTutorial();
}

Routine TutorialSystemBase::RunTutorialDialogue() {
    const TutorialData* tutorial = CurrentTutorial;
    co_await Until([tutorial] { return IsStageFree(*tutorial); });
    if (HasLeftItsScreen()) co_return EndTutorialWithoutCompletion();
    co_await DialogueSystem::Instance()->StartDialogueCoroutine(tutorial->DialogueID);
    if (CurrentTutorial == tutorial && tutorial->CompleteOnDialogueEnd) Start(CompleteTutorial());
}

// Whether the player has left the screen where the tutorial was to start. Only called before its first statement:
// from then on, the tutorial itself may lead to other screens.
bool TutorialSystemBase::HasLeftItsScreen() const {
    return StateManager::NextState() != screen_;
}

// ---- Phases ----

void TutorialSystemBase::StartTutorialPhase(const std::string& PhaseID) {
    if (!CurrentTutorial) return;
    auto& phases = CurrentTutorial->Phases;
    const auto phase = std::ranges::find(phases, PhaseID, &TutorialPhaseData::ID);
    if (phase == phases.end()) return;
    if (CurrentPhase && (!CurrentPhase->Complete || phase->Index != CurrentPhase->Index + 1)) return;
    CurrentPhase = &*phase;
    PhaseStartedEvent.Raise(CurrentPhase->ID);
    OnPhaseStarted(*CurrentPhase);
}

void TutorialSystemBase::CompleteTutorialPhase(const std::string& PhaseID) {
    if (!CurrentPhase || PhaseID.empty() || PhaseID != CurrentPhase->ID) return;
    if (--CurrentPhase->CompletionCount > 0) return;
    CurrentPhase->Complete = true;
    PhaseCompletedEvent.Raise(std::string(PhaseID));
    if (!CurrentPhase) return;  // a listener has ended the tutorial
    OnPhaseEnded(*CurrentPhase);
    const TutorialPhaseData& phase = *CurrentPhase;
    if (phase.FinalPhase || !phase.AutoStartNextPhase || !CurrentTutorial) return;
    if (phase.Index < int(CurrentTutorial->Phases.size())) StartTutorialPhase(CurrentTutorial->Phases[phase.Index]);
}

// ---- The end of a tutorial ----

void TutorialSystemBase::SendCompletion(const TutorialData& tutorial) {
    DataLayer::Instance()->UserGameData->SetTutorialComplete(tutorial.Index);
    ++completions_sent_;
    Dispatcher::Send(MTutorialComplete::CMsg{.UserID = OrvaneAccounts::UserID(), .TutorialIndex = tutorial.Index});
}

Routine TutorialSystemBase::Handle(MTutorialComplete::SMsg) {
    ++completions_answered_;
    co_return;
}

// Returns false if the server doesn't reply in time.
engine::Task<bool> TutorialSystemBase::Record(const TutorialData* tutorial) {
    SendCompletion(*tutorial);
    const int number = completions_sent_;
    WaitForServerResponse answer([this, number] { return completions_answered_ >= number; }, "MTutorialComplete",
                                 Global::NetworkTimeOut);
    co_await answer;
    co_return !answer.TimedOut;
}

Routine TutorialSystemBase::CompleteTutorial() {
    const TutorialData* tutorial = CurrentTutorial;
    if (!tutorial || completing_ == tutorial) co_return;  // can be called twice if the player skips the dialogue
    completing_ = tutorial;
    const bool is_recorded = co_await Record(tutorial);
    if (CurrentTutorial != tutorial) co_return;  // the tutorial has ended in another way meanwhile
    if (is_recorded) TutorialCompletedEvent.Raise(tutorial->ID);
    EndTutorialWithoutCompletion();  // even without a reply: the player must not stay locked in
}

Routine TutorialSystemBase::MarkTutorialCompleted() {
    if (CurrentTutorial) co_await Record(CurrentTutorial);
}

Routine TutorialSystemBase::MarkTutorialCompleted(std::string target) {
    const TutorialData* tutorial = Tutorials.Find(target);
    if (CurrentTutorial && tutorial) co_await Record(tutorial);
}

void TutorialSystemBase::EndTutorialWithoutCompletion() {
    DeregisterObservers();
    dialogue_.Stop();  // otherwise a dialogue that hasn't started yet would still do so
    if (CurrentTutorial)
        for (TutorialPhaseData& phase : CurrentTutorial->Phases) phase.Reset();
    CurrentTutorial = nullptr;
    completing_ = nullptr;
    CurrentPhase = nullptr;
    is_running_ = false;
    // Highlights on hidden objects must go off, too: they would shine when these are shown again. Only a hint on the
    // board keeps its highlight.
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    const engine::Object* hint = board && !board->HintTiles.empty() ? board->ActiveHighlight.Get() : nullptr;
    for (const HighlightComponent* light : engine::Object::FindAll<HighlightComponent>(true))
        if (light->GetObject() != hint) light->GetObject()->SetActive(false);
}

// ---- What the player may touch ----

[[maybe_unused]] static const bool kTutorialFilterIsSet = EventSystemSingleton::SetFilter(
    EventSystemSingleton::InputFilter::Tutorial, {&TutorialSystemBase::PermitInput, &TutorialSystemBase::PermitDrag});

bool TutorialSystemBase::PermitInput(std::string_view objectName) {
    if (IsNull() || objectName.empty() || !Instance()->TutorialRunning()) return true;
    TutorialSystemBase& tutorials = *Instance();
    if (!tutorials.CurrentPhase || tutorials.CurrentPhase->Complete) return false;

    const double now = TimerManager::GetTime();
    const double since = now - tutorials.TimeOfLastSuccessfulInput;
    tutorials.TimeOfLastSuccessfulInput = now;
    // With "All", the other names are those that may not be touched.
    const std::vector<std::string> names = AllowedObjects(*tutorials.CurrentPhase);
    if (engine::Contains(names, "All") != engine::Contains(names, objectName)) return true;
    if (since > kGraceTime) tutorials.InvalidInput();
    return false;
}

bool TutorialSystemBase::PermitDrag() {
    if (IsNull() || !Instance()->TutorialRunning()) return true;
    const TutorialPhaseData* phase = Instance()->CurrentPhase;
    return phase && !phase->Complete && engine::Contains(AllowedObjects(*phase), "Drag");
}

bool TutorialSystemBase::IsPlayingOn() {
    if (IsNull() || !Instance()->TutorialRunning()) return false;
    const TutorialPhaseData* phase = Instance()->CurrentPhase;
    return phase && !phase->Complete && engine::Contains(AllowedObjects(*phase), "All") &&
           StateManager::IsState<State::Battle>();
}

void TutorialSystemBase::InjectPermittedObjects(const std::string& objects) {
    if (CurrentPhase) CurrentPhase->InjectedObjectNames += objects + '|';
}

// Reacts to a refused tap: the dialogue box shakes, and the highlight points once more to what can be tapped.
void TutorialSystemBase::InvalidInput() {
    for (const HighlightComponent* light : engine::Object::FindAll<HighlightComponent>())
        if (auto* animator = light->Get<engine::Animator>()) animator->Trigger("arrive");
    const Statement* statement = DialogueSystem::IsNull() ? nullptr : DialogueSystem::Instance()->CurrentStatement();
    if (!statement || !statement->StatementBox) return;
    statement->StatementBox->Shake();
    ZXAudioManager::PlayOneShot(SoundEvent::GemInvalid);
}

void TutorialSystemBase::PurchaseComplete(unsigned objectTID) {
    if (IsNull() || !Instance()->TutorialRunning()) return;
    const TutorialPhaseData* phase = Instance()->CurrentPhase;
    if (!phase || phase->CompletionType() != TutorialCompletionType::PurchaseComplete) return;
    if (phase->CompletionParameter.empty() || phase->CompletionParameter == std::to_string(objectTID))
        Instance()->CompleteTutorialPhase(phase->ID);
}

// ---- Release of a player who is stuck ----

// Ends the tutorial when CanGoOn() returns false, when the player leaves its screen before the first statement, or when
// they haven't been able to do anything for too long.
Routine TutorialSystemBase::Watch() {
    const TutorialData* tutorial = CurrentTutorial;
    double free_until = engine::Clock::RealNow(), waited = 0;
    while (TutorialRunning() && CurrentTutorial == tutorial) {
        if (!CanGoOn() && !StateManager::IsChangingState()) co_return Leave();
        if (IsAboutToTalk(*tutorial) && HasLeftItsScreen()) co_return Leave();
        const double now = engine::Clock::RealNow();
        if (!IsPlayerStuck() || !engine::NetworkReachable()) {
            free_until = now;
            waited = 0;
        } else if (!IsStillArriving()) {
            waited += double(std::min(engine::Clock::RealDelta(), kUsualFrame));
        }
        const double patience = ServerWait::Showing() ? double(Global::NetworkTimeOut) : kStuckTimeout;
        if (waited > patience || now - free_until > kMaxWait) co_return GiveUp();
        co_await NextFrame();
    }
}

bool TutorialSystemBase::IsPlayerStuck() const {
    if (StateManager::IsChangingState() || IsWaitingForTap()) return false;
    if (!CurrentPhase || CurrentPhase->Complete) return true;
    return std::ranges::none_of(AllowedObjects(*CurrentPhase), [](const std::string& name) {
        return name == "All" || name == "Drag" || CanBePressed(name);
    });
}

void TutorialSystemBase::GiveUp() {
    const TutorialData& tutorial = *CurrentTutorial;
    engine::LogError("Tutorial " + tutorial.ID + " ends, because nothing happens in phase \"" + CurrentPhaseID() + '"');
    given_up_.push_back(tutorial.ID);
    Leave();
    ServerWait::Hide();
    EventSystemSingleton::AllowInput();
}

void TutorialSystemBase::Leave() {
    EndTutorialWithoutCompletion();
    DialogueSystem::Instance()->ForceEndDialogue();
}

}  // namespace game
