/*
 * Runs the steps of a dialogue text as coroutines: typing letters, changing the pace, pausing,
 * waiting for a tap and emptying the box. Both typing actions end up in Type(), which writes the
 * text into the statement's box and then raises the number of visible characters. The actions
 * share state through their owning statement, so a speed set by one of them governs the letters
 * that a later one types.
 */
#include "tutorial/actions/text_actions.h"

#include "content/localisation/localisation_manager.h"
#include "data/layer/data_layer.h"
#include "data/records/user_data.h"
#include "engine/core/clock.h"
#include "navigation/busy.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/dialogue/statement.h"
#include "tutorial/dialogue/statement_box.h"

namespace game {

STATEMENT_ACTIONS(SpeedTextAction, WaitAction, WaitForInputAction, NewPageAction)

engine::Routine TypeTextAction::Type(std::string text, bool at_once) {
    StatementBase& statement = *OwningStatement;
    if (!statement.StatementBox || !statement.StatementBox->TextComponent) co_return;
    // This reference turns null if the text is destroyed while the routine is suspended, which
    // ends the loop below.
    const engine::Ref<engine::Text> words = statement.StatementBox->TextComponent;
    statement.WriteFormatTextToTextBox(std::move(text), FormatIndex, PageIndex);
    // The rest of a long frame counts for the next letters, so that a text takes the same time at any frame rate.
    float waited = 0;
    while (words && words->MaxVisibleCharacters() < words->CharacterCount()) {
        // Tested before each letter, so a skip in the middle of typing reveals the rest at once.
        if (Skip || at_once || IsTutorialRunning()) {
            words->SetMaxVisibleCharacters(words->CharacterCount());
            co_return;
        }
        words->SetMaxVisibleCharacters(words->MaxVisibleCharacters() + 1);
        // With a TextSpeed of 0.1 and frames of 0.25 seconds, the first letter waits one frame and
        // leaves 0.15. The second then needs no wait and leaves 0.05, and the third waits again. A
        // speed of 0 types the whole text within one frame.
        for (; waited < statement.TextSpeed && !Skip; waited += engine::Clock::Delta()) co_await engine::NextFrame();
        waited -= statement.TextSpeed;
    }
}

engine::Routine DisplayTextAction::PerformAction() {
    return Type(LocalisationManager::Instance()->ParseDynamicTag(TextToDisplay), OwningStatement->AutoFill);
}

engine::Routine GenderedTextAction::PerformAction() {
    // The tag must give exactly two texts, as both indices are used below. With any other count
    // nothing is typed.
    if (GenderedStrings.size() != 2) co_return;
    const bool is_man = DataLayer::Instance()->UserGameData->gender == Gender::Male;
    co_await Type(GenderedStrings[is_man ? 0 : 1], false);
}

SpeedTextAction::SpeedTextAction(StatementBase* statement, std::string_view tag)
    : StatementActionBase(statement),
      Speed(ActionUtilities::ActionStringToFloat(tag, StatementBase::DefaultTextSpeed)) {}

engine::Routine SpeedTextAction::PerformAction() {
    if (Skip) co_return;
    OwningStatement->TextSpeed = Speed;
    co_await engine::NextFrame();
}

engine::Routine WaitAction::PerformAction() {
    // A WaitTime of 0 or less ends without giving up a frame.
    for (float waited = 0; waited < WaitTime && !Skip; waited += engine::Clock::Delta()) co_await engine::NextFrame();
}

engine::Routine WaitForInputAction::PerformAction() {
    StatementBase& statement = *OwningStatement;
    if (Skip || !statement.StatementBox || !statement.StatementBox->ButtonComponent) co_return;
    DialogueSystem::Instance()->ShowInputBlocker(true);
    // Must be set before the wait, which ends as soon as this flag is false.
    statement.WaitingForInput = true;
    statement.StatementBox->SetAwaitsTap(true);
    const float patience = DialogueSystem::AutoContinueDelay;
    const double begun = engine::Clock::Now();
    // The wait also ends when the box is destroyed, since no tap could come then. A negative
    // patience means no time limit. The captured locals live in the coroutine's frame, so the
    // references stay valid while it is suspended.
    co_await engine::Until([&] {
        const bool is_time_up = patience >= 0 && engine::Clock::Now() - begun >= double(patience);
        return !statement.WaitingForInput || !statement.StatementBox || is_time_up;
    });
    // Still true if the time ran out or the box is gone.
    statement.WaitingForInput = false;
    if (statement.StatementBox) statement.StatementBox->SetAwaitsTap(false);
    DialogueSystem::Instance()->ShowInputBlocker(!IsTutorialRunning());
}

engine::Routine NewPageAction::PerformAction() {
    OwningStatement->ClearTextBox();
    co_return;
}

}  // namespace game
