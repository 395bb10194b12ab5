#pragma once
// Actions with which a tutorial changes the board, and waits for the player's moves.

#include <string>

#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// "<carry=1>": sets how many times the player picks up blocks before dropping them. Waits while blocks are held.
class CarryAction final : public StatementActionBase {
public:
    CarryAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Count(ActionUtilities::ActionStringToInt(tag, 2)) {}
    engine::Routine PerformAction() override;

    const int Count;
};

// "<next_move>": waits until the player may make their next move.
class NextMoveAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<moved=turn_taken>": waits until the player has made a move, or has completed the phase "turn_taken".
class MovedAction final : public StatementActionBase {
public:
    MovedAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), PhaseID(ActionUtilities::ActionStringToString(tag, "")) {}
    engine::Routine PerformAction() override;

    const std::string PhaseID;
};

}  // namespace game
