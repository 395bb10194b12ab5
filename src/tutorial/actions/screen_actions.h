#pragma once
// A conversation goes from screen to screen, and arranges what stands around it.

#include <string>

#include "content/types/state_type.h"
#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// "<state=Hub>": there, as soon as no other screen is on its way.
class ChangeStateAction final : public StatementActionBase {
public:
    ChangeStateAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), State(ActionUtilities::ActionStringToString(tag, "")) {}
    engine::Routine PerformAction() override;

    const std::string State;
};

// "<waitstate=Hub>": until the player is there.
class WaitForStateAction final : public StatementActionBase {
public:
    WaitForStateAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), State(ActionUtilities::ActionStringToString(tag, "")) {}
    engine::Routine PerformAction() override;

    const std::string State;
};

// "<trans_in>" lets the curtain down, "<trans_out>" lifts it.
class TransitionAction final : public StatementActionBase {
public:
    TransitionAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), In(tag == "<trans_in>") {}
    engine::Routine PerformAction() override;

    const bool In;
};

// The bars at the top and at the bottom, now.
class ShowNavBarViewAction final : public StatementActionBase {
public:
    ShowNavBarViewAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Show(ActionUtilities::ActionStringToBool(tag)) {}
    engine::Routine PerformAction() override;

    const bool Show;
};

// The same, for when everything is said.
class SetNavBarActiveForPostDialogueAction final : public StatementActionBase {
public:
    SetNavBarActiveForPostDialogueAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Active(ActionUtilities::ActionStringToBool(tag)) {}
    engine::Routine PerformAction() override;

    const bool Active;
};

class HideObjectAction final : public StatementActionBase {
public:
    HideObjectAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), ObjectName(ActionUtilities::ActionStringToString(tag, "")) {}
    engine::Routine PerformAction() override;

    const std::string ObjectName;
};

// "<ssp=List|340>": moves the object to that height, as to scroll a list.
class SetScrollPositionAction final : public StatementActionBase {
public:
    SetScrollPositionAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    std::string ObjectName;
    int Position = 0;
};

// The player has agreed to download the rest of the game.
class ShowAdditionalContentAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// May the game send him reminders?
class ShowNotificationPopupAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

}  // namespace game
