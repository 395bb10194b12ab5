// How the text of a statement is cut into actions.

#include "tutorial/dialogue/statement.h"

#include "engine/base/text.h"
#include "engine/core/engine_test.h"
#include "tutorial/actions/box_actions.h"
#include "tutorial/actions/text_actions.h"
#include "tutorial/dialogue/statement_tags.h"

namespace game {
namespace {

// Checks only which actions a text is turned into, and their flags. No action is performed, so no
// game has to be started.
class StatementTest : public EngineTest {
protected:
    // Returns a text's actions: for "Hello", "create 'Hello'00 (input) hide close". The digits are the page and the
    // placeholder, and "(input)" is only for players who skip the text.
    std::string Build(std::string_view text) {
        // Needed before each build, because CreateActions leaves a statement that already has its
        // actions as it is.
        line.ClearActions();
        line.CreateActions(text);
        std::string actions;
        for (const auto& action : line.Actions) {
            if (!actions.empty()) actions += ' ';
            const StatementActionBase& step = *action;
            if (const auto* words = dynamic_cast<const DisplayTextAction*>(&step))
                actions += "'" + words->TextToDisplay + "'" + std::to_string(words->PageIndex) +
                           std::to_string(words->FormatIndex);
            else if (dynamic_cast<const CreateStatementBoxAction*>(&step))
                actions += "create";
            else if (dynamic_cast<const WaitForInputAction*>(&step))
                actions += step.Skip ? "(input)" : "input";
            else if (dynamic_cast<const HideStatementBoxAction*>(&step))
                actions += "hide";
            else if (dynamic_cast<const CloseAction*>(&step))
                actions += "close";
            else if (dynamic_cast<const BlockingCloseAction*>(&step))
                actions += "end";
            else if (const auto* wait = dynamic_cast<const WaitAction*>(&step))
                actions += "wait" + engine::ToText(wait->WaitTime);
            else if (const auto* speed = dynamic_cast<const SpeedTextAction*>(&step))
                actions += "speed" + engine::ToText(speed->Speed);
            else if (dynamic_cast<const NewPageAction*>(&step))
                actions += "page";
            else
                actions += "other";
        }
        return actions;
    }

    DialogueData data;
    Dialogue dialogue{data};
    Statement line{&dialogue};
};

TEST_F(StatementTest, TextIsCutAtItsTags) {
    // A cut starts a new placeholder, and a new page starts again at placeholder 0, so B after
    // <new_page> is 10. A wait that isn't a number becomes 0, and such a speed becomes 0.02, the
    // value that </speed> also restores. Tags are case-sensitive: <Speed=1> stays text, though as
    // a piece of its own. An empty text gives no actions at all, not even a box.
    const std::pair<const char*, const char*> cases[] = {
        {"Hello<input>world", "create 'Hello'00 input 'world'01 (input) hide close"},
        {"A<new_page>B", "create 'A'00 page 'B'10 (input) hide close"},
        {"<wait=0.25f><wait=soon><speed=quick>", "create wait0.25 wait0 speed0.02 (input) hide close"},
        {"<speed=0.1>slow</speed>", "create speed0.1 'slow'00 speed0.02 (input) hide close"},
        {"<Speed=1> 1 < 2", "create '<Speed=1>'00 ' 1 < 2'01 (input) hide close"},
        {"<wa\nit=1>", "create '<wa\nit=1>'00 (input) hide close"},
        {"", ""},
    };
    for (const auto& [text, actions] : cases) EXPECT_EQ(Build(text), actions) << text;

    Build("<b>Hi</b> there");
    // Tags for style stay in the format, and only the words become placeholders: {0} is Hi and {1}
    // is " there".
    EXPECT_EQ(line.StatementPages.at(0).FormatString, "<b>{0}</b>{1}");
    line.CreateActions("Something else");
    EXPECT_EQ(line.StatementPages.at(0).FormatString, "<b>{0}</b>{1}") << "a second build changes nothing";
}

TEST_F(StatementTest, TheFlagsOfAStatementDecideHowItStartsAndEnds) {
    // The last statement finishes with one blocking close in place of hide and close.
    line.LastStatement = true;
    EXPECT_EQ(Build("A"), "create 'A'00 (input) end");
    // The statement's own PreventSkipping isn't enough to remove the input for skippers. Only
    // together with the flag of the dialogue, set below, is SkipInputAction null.
    line.SuppressCreate = line.PreventSkipping = true;
    EXPECT_EQ(Build("A"), "'A'00 (input) end");

    data.PreventSkipping = true;
    Dialogue strict(data);
    Statement held(&strict);
    held.PreventSkipping = true;
    held.CreateActions("A");
    EXPECT_EQ(held.SkipInputAction, nullptr);
}

TEST_F(StatementTest, ATapSkipsTheTextOrEndsTheWait) {
    Build("A<wait=1>B");
    line.StatementBoxInputReceived();
    // The tap turns the flags round: SkipInputAction, which is passed over in normal play, becomes
    // the only action that isn't skipped, so the player can still read the whole text.
    for (const auto& action : line.Actions) EXPECT_EQ(action->Skip, action.get() != line.SkipInputAction);
    line.ClearActions();
    Build("A<wait=1>B");
    // During a wait for input the same tap only ends the wait, and the text that follows isn't
    // skipped.
    line.WaitingForInput = true;
    line.StatementBoxInputReceived();
    EXPECT_FALSE(line.WaitingForInput);
    EXPECT_FALSE(line.Actions.at(1)->Skip);
    // Now nothing is waiting, so this tap would skip the text if the flag didn't forbid it.
    line.PreventSkipping = true;
    line.StatementBoxInputReceived();
    EXPECT_FALSE(line.Actions.at(1)->Skip);
}

// Compares addresses, so the very same entry must be found. If the text of one tag were the
// beginning of another's, the wrong entry could answer.
TEST_F(StatementTest, NoTagIsMistakenForAnother) {
    for (const auto tags : {GameTags(), BaseTags()})
        for (const StatementTag& tag : tags) EXPECT_EQ(FindTag(tags, std::string(tag.text) + "1|1>"), &tag) << tag.text;
}

}  // namespace
}  // namespace game
