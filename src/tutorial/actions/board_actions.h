#pragma once
// What a lesson changes about the board, and what it waits for there.

#include <string>

#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// "<carry=1>": so many blocks the player lifts before he drops them. A move that has begun is finished first.
class CarryAction final : public StatementActionBase {
public:
    CarryAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Count(ActionUtilities::ActionStringToInt(tag, 2)) {}
    engine::Routine PerformAction() override;

    const int Count;
};

// "<next_move>": until the player may make his next one.
class NextMoveAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<moved=turn_taken>": until he has made it, or has done what that phase asks.
class MovedAction final : public StatementActionBase {
public:
    MovedAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), PhaseID(ActionUtilities::ActionStringToString(tag, "")) {}
    engine::Routine PerformAction() override;

    const std::string PhaseID;
};

}  // namespace game
