/*
 * Hands a dialogue's tags on to TutorialSystem, which holds the phases and the running tutorial.
 * The actions keep little more than the parameter of their tag, and look phases up when they run.
 * Waiting for a phase combines its Complete flag, for what has already happened, with
 * PhaseCompletedEvent, for what is still to come.
 */
#include "tutorial/actions/flow_actions.h"

#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "notify/push_notification_stat_listener.h"
#include "online/analytics_system.h"
#include "tutorial/tutorial_system.h"

using engine::Routine;

namespace game {

STATEMENT_ACTIONS(TutorialPhaseStartAction, TutorialPhaseCompleteAction, TutorialPhaseWaitAction,
                  TutorialPhaseStartAndWaitAction, TutorialCompleteAction, TutorialFlagCompleteAction,
                  TutorialFlagCompleteOtherAction, QueueTutorialAction, TrackingAction)

namespace {

// Makes a string of its own, because the actions keep it while the tag is only a view.
std::string Parameter(std::string_view tag) {
    return std::string(ActionUtilities::ActionStringToString(tag, ""));
}

TutorialSystem& Tutorials() {
    return *TutorialSystem::Instance();
}

}  // namespace

// ---- Phases ----

TutorialPhaseStartAction::TutorialPhaseStartAction(StatementBase* statement, std::string_view tag)
    : StatementActionBase(statement), PhaseID(Parameter(tag)) {}

Routine TutorialPhaseStartAction::PerformAction() {
    if (!PhaseID.empty()) Tutorials().StartTutorialPhase(PhaseID);
    co_await engine::NextFrame();
}

TutorialPhaseCompleteAction::TutorialPhaseCompleteAction(StatementBase* statement, std::string_view tag)
    : StatementActionBase(statement), PhaseID(Parameter(tag)) {}

Routine TutorialPhaseCompleteAction::PerformAction() {
    if (!PhaseID.empty()) Tutorials().CompleteTutorialPhase(PhaseID);
    co_await engine::NextFrame();
}

TutorialPhaseWaitAction::TutorialPhaseWaitAction(StatementBase* statement, std::string_view tag)
    : StatementActionBase(statement), PhaseID(Parameter(tag)) {
    // Subscribed from the start, but an event before WaitForPhase leaves no trace, since that sets
    // WaitingOnPhase to true. PerformAction therefore has to check Complete first. The lambda uses
    // this, so the subscription belongs to the action.
    Tutorials().PhaseCompletedEvent.Add(&subscription_, [this](const std::string& phase) {
        if (phase == PhaseID) WaitingOnPhase = false;
    });
}

Routine TutorialPhaseWaitAction::PerformAction() {
    const TutorialPhaseData* phase = Tutorials().GetPhaseData(PhaseID);
    // A missing phase also goes to WaitForPhase, which logs it and returns.
    if (!phase || !phase->Complete) co_await WaitForPhase();
}

// Doesn't wait for a phase that nothing can complete, because it doesn't exist or no tutorial is running.
Routine TutorialPhaseWaitAction::WaitForPhase() {
    if (!Tutorials().GetPhaseData(PhaseID) || !Tutorials().TutorialRunning()) {
        engine::LogError("A conversation waits for phase \"" + PhaseID + "\", which isn't running");
        co_return;
    }
    // Must be set before the wait, which ends as soon as it is false. The end of the tutorial is
    // the second way out, as the phase may then never complete.
    WaitingOnPhase = true;
    co_await engine::Until([this] { return !WaitingOnPhase || !Tutorials().TutorialRunning(); });
}

Routine TutorialPhaseStartAndWaitAction::PerformAction() {
    if (PhaseID.empty()) co_return;
    Tutorials().StartTutorialPhase(PhaseID);
    // Looked up after the start, so that the checks below see its outcome.
    const TutorialPhaseData* phase = Tutorials().GetPhaseData(PhaseID);
    if (phase && phase->Complete) co_return;  // the player had already done what it asks for
    // Starting may have had no effect. Waiting for a phase that isn't the current one could hold
    // up the conversation until the tutorial ends.
    if (phase && phase == Tutorials().CurrentPhase)
        co_await WaitForPhase();
    else
        engine::LogError("Phase \"" + PhaseID + "\" can't start now: the conversation continues without it");
}

// ---- The tutorial ----

TutorialCompleteAction::TutorialCompleteAction(StatementBase* statement, std::string_view tag)
    : StatementActionBase(statement), Complete(tag.starts_with("<tut_complete")) {}

Routine TutorialCompleteAction::PerformAction() {
    // The dialogue waits for the completion to finish, whereas ending without completion is a
    // plain call.
    if (Complete)
        co_await Tutorials().CompleteTutorial();
    else
        Tutorials().EndTutorialWithoutCompletion();
}

Routine TutorialFlagCompleteAction::PerformAction() {
    // Passes on the routine of TutorialSystem instead of wrapping it in another coroutine.
    return Tutorials().MarkTutorialCompleted();
}

TutorialFlagCompleteOtherAction::TutorialFlagCompleteOtherAction(StatementBase* statement, std::string_view tag)
    : StatementActionBase(statement), TargetID(Parameter(tag)) {}

Routine TutorialFlagCompleteOtherAction::PerformAction() {
    return Tutorials().MarkTutorialCompleted(TargetID);
}

QueueTutorialAction::QueueTutorialAction(StatementBase* statement, std::string_view tag)
    : StatementActionBase(statement), TutorialID(Parameter(tag)) {}

Routine QueueTutorialAction::PerformAction() {
    auto& runnable = Tutorials().FlaggedAsRunnable;
    // Queuing "market" twice leaves one entry.
    if (!engine::Contains(runnable, TutorialID)) runnable.push_back(TutorialID);
    // Done even if the tutorial was already in the list.
    if (TutorialID == "tutorial_push_notifications")
        PushNotificationStatListener::Instance()->ShownNotificaionPopUpOnTutorial = true;
    co_return;
}

// ---- Analytics ----

TrackingAction::TrackingAction(StatementBase* statement, std::string_view tag)
    : StatementActionBase(statement), Name(Parameter(tag)) {}

Routine TrackingAction::PerformAction() {
    // A step may be reached before the analytics exist. It is then recorded late instead of being
    // lost, but the dialogue waits for it without a time limit.
    co_await engine::Until([] { return !AnalyticsSystem::IsNull(); });
    AnalyticsSystem::TrackTutorialStep(Name);
}

}  // namespace game
