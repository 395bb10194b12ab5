#pragma once
// Show the player what to press, and let him.

#include <string>
#include <vector>

#include "content/types/vocabulary.h"
#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// "<hl=Fight|true>" lights an object up, as soon as it is there; "<hl=Fight|false>" puts the light out.
class HighlightAction final : public StatementActionBase {
public:
    HighlightAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    std::string ObjectName;
    bool Highlight = false, WaitIfNotFound = true, AllowWaitForUnhighlight = false;
};

// "<hlvtid=7,12|true>": the first of these creatures that the player has and sees, and who isn't in his team; with
// "false" none of them any more.
class HighlightActionViaMonsterTID final : public StatementActionBase {
public:
    HighlightActionViaMonsterTID(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    std::vector<int> TIDs;
    bool Highlight = false;
};

// "<hlvta=7,30|true>": a creature that the player could summon with so many tokens, if he has them.
class HighlightActionViaTokenAmount final : public StatementActionBase {
public:
    HighlightActionViaTokenAmount(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    int PID = 0, Amount = 0;
    bool Highlight = false;
};

// "<ebita=7,30|true>": its button works only with so many tokens; with "false" only without them.
class EnableButtonIfTokenAmount final : public StatementActionBase {
public:
    EnableButtonIfTokenAmount(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    int PID = 0, Amount = 0;
    bool ToSet = false;
};

// "<column=Column3>", and "<column=Column3|false>": of the puzzle board.
class HighlightColumnAction final : public StatementActionBase {
public:
    HighlightColumnAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    std::string ColumnName;
    bool Show = true;
};

// "<hl_friend=true>": in a fight, whoever is best sent in against the enemy who stands there; with "false" nobody any
// more.
class HighlightFriendAction final : public StatementActionBase {
public:
    HighlightFriendAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Highlight(ActionUtilities::ActionStringToBool(tag)) {}
    engine::Routine PerformAction() override;

    const bool Highlight;
};

// The first place of the team, in the collection. It may be touched, too.
class HighlightFirstMonsterAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<hl_right_of_team_monster=Fire>": the place beside the one with that element.
class HighlightRightofMonsterAction final : public StatementActionBase {
public:
    HighlightRightofMonsterAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Element(ActionUtilities::ActionStringToEnum(tag, ElementType::All)) {}
    engine::Routine PerformAction() override;

    const ElementType Element;
};

// The pictures of all creatures may be touched.
class PermitAllMonsterInputAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

}  // namespace game
