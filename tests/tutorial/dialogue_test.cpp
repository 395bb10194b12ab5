// People of the story talk, on the content that ships.

#include "game_test.h"
#include "tutorial/dialogue/dialogue_data_table.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/dialogue/statement.h"
#include "tutorial/dialogue/statement_box.h"

namespace game {
namespace {

class DialogueTest : public GameTest {
protected:
    static DialogueSystem& Talks() { return *DialogueSystem::Instance(); }
    static StatementBox* Box() {
        Statement* statement = Talks().CurrentStatement();
        return Talks().IsRunning() && statement ? statement->StatementBox.Get() : nullptr;
    }
    static bool WaitsForTap() { return Talks().CurrentStatement() && Talks().CurrentStatement()->WaitingForInput; }
};

TEST_F(DialogueTest, PeopleTalkAndThePlayerTapsOn) {
    StartGame();
    Open<State::Map>();
    Talks().StartDialogue("shallows");
    ASSERT_TRUE(Run([] { return Box() && Box()->TextComponent->MaxVisibleCharacters() > 5; }));
    TakePicture("talk_1");
    ASSERT_TRUE(Run(WaitsForTap));
    TakePicture("talk_2");
    Press("StatementButton");
    ASSERT_TRUE(Run(WaitsForTap));
    TakePicture("talk_3");
    Talks().BackButtonPressed();
    ASSERT_TRUE(Run(WaitsForTap));
    Press("StatementButton");
    EXPECT_TRUE(Run([] { return !Talks().IsRunning(); }));
}

}  // namespace
}  // namespace game
