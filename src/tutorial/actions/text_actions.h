#pragma once
// Actions that type the text of a dialogue, set its pace, and wait.

#include <string>
#include <vector>

#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// Types a piece of text letter by letter. It appears at once if the player has skipped it, and in tutorials.
class TypeTextAction : public StatementActionBase {
public:
    TypeTextAction(StatementBase* statement, int place, int page)
        : StatementActionBase(statement), FormatIndex(place), PageIndex(page) {}

    const int FormatIndex, PageIndex;  // the placeholder, and its page

protected:
    engine::Routine Type(std::string text, bool at_once);
};

class DisplayTextAction final : public TypeTextAction {
public:
    DisplayTextAction(StatementBase* statement, std::string_view text, int place, int page)
        : TypeTextAction(statement, place, page), TextToDisplay(text) {}
    engine::Routine PerformAction() override;

    const std::string TextToDisplay;
};

// "<g=Keeper|Keeperess>": the first text for a man, the second one for everybody else.
class GenderedTextAction final : public TypeTextAction {
public:
    GenderedTextAction(StatementBase* statement, std::string_view tag, int place, int page)
        : TypeTextAction(statement, place, page), GenderedStrings(ActionUtilities::ActionStringToList(tag)) {}
    engine::Routine PerformAction() override;

    const std::vector<std::string> GenderedStrings;
};

// "<speed=0.1>" sets the typing speed until "</speed>".
class SpeedTextAction final : public StatementActionBase {
public:
    SpeedTextAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    const float Speed;  // seconds per character
};

// "<wait=0.5>"
class WaitAction final : public StatementActionBase {
public:
    WaitAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), WaitTime(ActionUtilities::ActionStringToFloat(tag, 0)) {}
    engine::Routine PerformAction() override;

    const float WaitTime;  // seconds
};

// "<input>": waits until the player taps, unless they have skipped the text.
class WaitForInputAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// "<new_page>": empties the box, for the text that follows.
class NewPageAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

}  // namespace game
