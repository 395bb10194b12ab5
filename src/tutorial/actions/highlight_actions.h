#pragma once
// Actions that show the player what to tap, and allow it.

#include <string>
#include <vector>

#include "content/types/vocabulary.h"
#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// "<hl=Fight|true>" waits for an object and highlights it, "<hl=Fight|true|false>" doesn't wait. "<hl=Fight|false>"
// ends the highlight, "<hl=Fight|false|true|true>" waits for the object first. The waits can time out: see patience.h.
class HighlightAction final : public StatementActionBase {
public:
    HighlightAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    std::string ObjectName;
    bool Highlight = false, WaitIfNotFound = true, AllowWaitForUnhighlight = false;
};

// "<hlvtid=7,12|true>": highlights the player's first creature of species 7; if it is in the team or not on the screen,
// that of species 12. "false" ends the highlights of both.
class HighlightActionViaMonsterTID final : public StatementActionBase {
public:
    HighlightActionViaMonsterTID(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    std::vector<int> TIDs;
    bool Highlight = false;
};

// "<hlvta=7,30|true>": highlights species 7 in the register if the player has 30 tokens of it.
class HighlightActionViaTokenAmount final : public StatementActionBase {
public:
    HighlightActionViaTokenAmount(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    int PID = 0, Amount = 0;
    bool Highlight = false;
};

// "<ebita=7,30|true>": the button of species 7 works only if the player has 30 tokens of it; "false": only if not.
class EnableButtonIfTokenAmount final : public StatementActionBase {
public:
    EnableButtonIfTokenAmount(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    int PID = 0, Amount = 0;
    bool ToSet = false;
};

// "<column=Column3>" highlights a column of the board, "<column=Column3|false>" ends that.
class HighlightColumnAction final : public StatementActionBase {
public:
    HighlightColumnAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    std::string ColumnName;
    bool Show = true;
};

// "<hl_first_team_monster>": in the collection, highlights the first place of the team, and allows taps on it. Not for
// phases with "All" in their InputAllowedObjectName: there, it would forbid the taps.
class HighlightFirstMonsterAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<hl_right_of_team_monster=Fire>": like "<hl_first_team_monster>", but for the place after the team's first creature
// with this element. After the last place comes the first.
class HighlightRightofMonsterAction final : public StatementActionBase {
public:
    HighlightRightofMonsterAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Element(ActionUtilities::ActionStringToEnum(tag, ElementType::All)) {}
    engine::Routine PerformAction() override;

    const ElementType Element;
};

// "<pam>": allows taps on all of the player's creatures. Not for phases with "All" in their InputAllowedObjectName:
// there, it would forbid the taps.
class PermitAllMonsterInputAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

}  // namespace game
