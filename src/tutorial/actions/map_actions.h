#pragma once
// What a conversation does on the map: it leads the player to a place, and has the way there opened before his eyes.

#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// "<goto_battleselect=3>": to node 3, to choose the battle there.
class GoToBattleSelectAction final : public StatementActionBase {
public:
    GoToBattleSelectAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), BattleID(ActionUtilities::ActionStringToInt(tag, -1)) {}
    engine::Routine PerformAction() override;

    const int BattleID;
};

// "<goto_node=3>", also in another chapter.
class GoToNodeAction final : public StatementActionBase {
public:
    GoToNodeAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), NodeID(ActionUtilities::ActionStringToInt(tag, -1)) {}
    engine::Routine PerformAction() override;

    const int NodeID;
};

// "<map_reset_node>": next time, the map shows where the player is.
class ResetMapNodeAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<wait4nodes>": until the map has shown everything that has opened.
class WaitForNodePassAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<set_unlock_pending_node=1|3>": node 3 of chapter 1 is closed again, and the map shows how it opens.
class SetUnlockPendingNodeAction final : public StatementActionBase {
public:
    SetUnlockPendingNodeAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    int ChapterPID = -1, NodePID = -1;
};

// "<unlock_pending_node=3>": it is open at once. Only in the chapter that is shown.
class UnlockPendingNodeAction final : public StatementActionBase {
public:
    UnlockPendingNodeAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), NodePID(ActionUtilities::ActionStringToInt(tag, -1)) {}
    engine::Routine PerformAction() override;

    const int NodePID;
};

}  // namespace game
