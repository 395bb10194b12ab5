#pragma once
// What types the words of a conversation, and at which pace.

#include <string>
#include <vector>

#include "tutorial/dialogue/statement_action_base.h"

namespace game {

// Types a piece of text, letter by letter. At once where the player has hurried it, and in tutorials.
class TypeTextAction : public StatementActionBase {
public:
    TypeTextAction(StatementBase* statement, int place, int page)
        : StatementActionBase(statement), FormatIndex(place), PageIndex(page) {}

    const int FormatIndex, PageIndex;  // its place on the page, and which page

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

// "<speed=0.1>" until "</speed>".
class SpeedTextAction final : public StatementActionBase {
public:
    SpeedTextAction(StatementBase* statement, std::string_view tag);
    engine::Routine PerformAction() override;

    const float Speed;  // seconds a character
};

// While somebody strikes, no time passes for what is said.
class WaitAction final : public StatementActionBase {
public:
    WaitAction(StatementBase* statement, std::string_view tag)
        : StatementActionBase(statement), WaitTime(ActionUtilities::ActionStringToFloat(tag, 0)) {}
    engine::Routine PerformAction() override;

    const float WaitTime;  // seconds
};

// Until the player taps on.
class WaitForInputAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

// An empty box, for the text that follows.
class NewPageAction final : public StatementActionBase {
public:
    using StatementActionBase::StatementActionBase;
    engine::Routine PerformAction() override;
};

}  // namespace game
