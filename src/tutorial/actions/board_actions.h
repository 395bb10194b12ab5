#pragma once
// What a lesson changes about the board.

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

}  // namespace game
