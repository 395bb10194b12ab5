#pragma once
// Actions with which a dialogue changes the screen, and arranges the bars and objects on it.

#include <string>

#include "content/types/state_type.h"
#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// "<state=Hub>": goes to this screen, after any other change of the screen has finished.
class ChangeStateAction final : public StatementActionBase {
public:
    ChangeStateAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), State(ActionUtilities::ActionStringToString(tag, "")) {}
    engine::Routine PerformAction() override;

    const std::string State;
};

// "<waitstate=Hub>": waits until the player is on this screen. The wait can time out: see patience.h.
class WaitForStateAction final : public StatementActionBase {
public:
    WaitForStateAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), State(ActionUtilities::ActionStringToString(tag, "")) {}
    engine::Routine PerformAction() override;

    const std::string State;
};

// "<trans_in>" closes the curtain that hides a change of the screen, "<trans_out>" opens it.
class TransitionAction final : public StatementActionBase {
public:
    TransitionAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), In(tag == "<trans_in>") {}
    engine::Routine PerformAction() override;

    const bool In;
};

// "<show_navbarview=true>": shows or hides the bars at the top and the bottom now.
class ShowNavBarViewAction final : public StatementActionBase {
public:
    ShowNavBarViewAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), Show(ActionUtilities::ActionStringToBool(tag)) {}
    engine::Routine PerformAction() override;

    const bool Show;
};

// "<nav=true>": whether the bars at the top and the bottom are shown after the dialogue.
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

// "<ssp=List|340>": sets the local y position of the object, for example to scroll a list.
class SetScrollPositionAction final : public StatementActionBase {
public:
    SetScrollPositionAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    std::string ObjectName;
    int Position = 0;
};

// "<show_additional_content>": notes that the player has agreed to download more content, and downloads the bundles
// that they will need next. Before their first victory, it downloads nothing.
class ShowAdditionalContentAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<show_notification_popup>": asks the player whether the game may send reminders.
class ShowNotificationPopupAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

}  // namespace game
