#pragma once
// Actions with which a dialogue leads the player to a map node, and shows how it opens.

#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// "<goto_battleselect=3>": scrolls to node 3, and opens its battle selection.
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

// "<map_reset_node>": the next time that the map opens, it shows the player's latest node.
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

// "<set_unlock_pending_node=1|3>": locks node 3 of chapter 1 again, so that the map shows how it opens.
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
