#pragma once
// Actions with which a dialogue controls the tutorial that it belongs to. "Lift it.<psw=lift>" starts the phase `lift`
// after the text, and continues when the player has completed it.

#include "engine/core/event.h"
#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// "<ps=lift>": starts the phase.
class TutorialPhaseStartAction final : public StatementActionBase {
public:
    TutorialPhaseStartAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    const std::string PhaseID;
};

// "<pc=lift>": calls CompleteTutorialPhase("lift").
class TutorialPhaseCompleteAction final : public StatementActionBase {
public:
    TutorialPhaseCompleteAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    const std::string PhaseID;
};

// "<pw=lift>": waits until the phase is complete, or the tutorial has ended.
class TutorialPhaseWaitAction : public StatementActionBase {
public:
    TutorialPhaseWaitAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    const std::string PhaseID;

protected:
    engine::Routine WaitForPhase();

private:
    bool WaitingOnPhase = false;
    engine::SubscriptionOwner subscription_;
};

// "<psw=lift>": starts the phase, then waits like "<pw=lift>". If the phase can't start now, doesn't wait.
class TutorialPhaseStartAndWaitAction final : public TutorialPhaseWaitAction {
public:
    using TutorialPhaseWaitAction::TutorialPhaseWaitAction;
    engine::Routine PerformAction() override;
};

// "<tut_complete>" completes the tutorial; "<tut_end>" ends it as incomplete, so that it can start again.
class TutorialCompleteAction final : public StatementActionBase {
public:
    TutorialCompleteAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    const bool Complete;
};

// "<flag_complete>": marks the tutorial as complete, but lets it continue.
class TutorialFlagCompleteAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<flag_complete_other=market>": marks another tutorial as complete. Only works in a tutorial.
class TutorialFlagCompleteOtherAction final : public StatementActionBase {
public:
    TutorialFlagCompleteOtherAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    const std::string TargetID;
};

// "<queue_tut=market>": until the game restarts, a tutorial with the condition FlaggedAsRunnable may start once.
class QueueTutorialAction final : public StatementActionBase {
public:
    QueueTutorialAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    const std::string TutorialID;
};

// "<track=first_win>": records for the analytics that the player has come this far.
class TrackingAction final : public StatementActionBase {
public:
    TrackingAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    const std::string Name;
};

}  // namespace game
