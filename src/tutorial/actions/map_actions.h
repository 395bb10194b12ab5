#pragma once
// Actions with which a dialogue leads the player to a map node, and shows how it opens.

#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// "<goto_battleselect=3>": scrolls to node 3 of the chapter on the screen, and opens its battle selection.
class GoToBattleSelectAction final : public StatementActionBase {
public:
    GoToBattleSelectAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), BattleID(ActionUtilities::ActionStringToInt(tag, -1)) {}
    engine::Routine PerformAction() override;

    const int BattleID;
};

// "<goto_node=3>": takes the player to node 3, even in another chapter.
class GoToNodeAction final : public StatementActionBase {
public:
    GoToNodeAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), NodeID(ActionUtilities::ActionStringToInt(tag, -1)) {}
    engine::Routine PerformAction() override;

    const int NodeID;
};

// "<map_reset_node>": when the map opens next, it shows the player's latest node. Only works while the map is closed.
class ResetMapNodeAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<wait4nodes>": waits until the map has shown how all pending nodes open.
class WaitForNodePassAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<set_unlock_pending_node=1|3>": locks node 3 of chapter 1 again. When that chapter is loaded next, the map shows how
// the node opens.
class SetUnlockPendingNodeAction final : public StatementActionBase {
public:
    SetUnlockPendingNodeAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    int ChapterPID = -1, NodePID = -1;
};

// "<unlock_pending_node=3>": unlocks the node without showing that. Works only in the chapter on the screen.
class UnlockPendingNodeAction final : public StatementActionBase {
public:
    UnlockPendingNodeAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), NodePID(ActionUtilities::ActionStringToInt(tag, -1)) {}
    engine::Routine PerformAction() override;

    const int NodePID;
};

}  // namespace game
