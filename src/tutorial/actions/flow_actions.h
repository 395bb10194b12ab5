#pragma once
// What a conversation does with the tutorial that it belongs to. "<psw=lift>Lift it." starts the phase `lift`, and goes
// on when the player has done what it asks.

#include "engine/core/event.h"
#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// "<ps=lift>"
class TutorialPhaseStartAction final : public StatementActionBase {
public:
    TutorialPhaseStartAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    const std::string PhaseID;
};

// "<pc=lift>"
class TutorialPhaseCompleteAction final : public StatementActionBase {
public:
    TutorialPhaseCompleteAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    const std::string PhaseID;
};

// "<pw=lift>": until it is complete, or can't be any more.
class TutorialPhaseWaitAction : public StatementActionBase {
public:
    TutorialPhaseWaitAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    const std::string PhaseID;

protected:
    engine::Routine WaitForPhase();

private:
    bool WaitingOnPhase = false;
    engine::Guard ears_;
};

// "<psw=lift>"
class TutorialPhaseStartAndWaitAction final : public TutorialPhaseWaitAction {
public:
    using TutorialPhaseWaitAction::TutorialPhaseWaitAction;
    engine::Routine PerformAction() override;
};

// "<tut_complete>", when the player has learned it; "<tut_end>", when he hasn't.
class TutorialCompleteAction final : public StatementActionBase {
public:
    TutorialCompleteAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    const bool Complete;
};

// "<flag_complete>": it counts as known, and goes on.
class TutorialFlagCompleteAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<flag_complete_other=market>": another one counts as known.
class TutorialFlagCompleteOtherAction final : public StatementActionBase {
public:
    TutorialFlagCompleteOtherAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    const std::string TargetID;
};

// "<queue_tut=market>": another one may begin from now on, where its condition asks for that.
class QueueTutorialAction final : public StatementActionBase {
public:
    QueueTutorialAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    const std::string TutorialID;
};

// "<track=first_win>": the player has come so far.
class TrackingAction final : public StatementActionBase {
public:
    TrackingAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    const std::string Name;
};

}  // namespace game
