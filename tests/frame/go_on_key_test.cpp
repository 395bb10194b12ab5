// Enter and Space continue dialogues and press golden buttons.
#include "combat/system/combat_system_base.h"
#include "content/types/object_type.h"
#include "engine/ui/input.h"
#include "frame/pop_up_handler.h"
#include "game_test.h"
#include "navigation/busy.h"
#include "shop/purchase_confirmation.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/dialogue/statement.h"

using namespace game;
using engine::Input::Key;

// Sends Enter and Space through the engine's input and checks what they do to a dialogue, to a
// confirmation with a price, to the pause of a battle and to a note about missing gems. PressKey
// lets the game settle after each key, so a test can read the resulting state at once. Tests that
// need an experienced player replace it before StartGame.
class GoOnKeyTest : public GameTest {
protected:
    static void PressKey(Key key) {
        engine::Input::KeyDown(key);
        RunUntilCalm();
    }
};

TEST_F(GoOnKeyTest, ContinuesADialogue) {
    StartGame();
    DialogueSystem::AutoContinueDelay = -1;
    DialogueSystem& dialogues = *DialogueSystem::Instance();
    dialogues.StartDialogue("shallows");
    ASSERT_TRUE(
        RunUntil([&] { return dialogues.CurrentStatement() && dialogues.CurrentStatement()->WaitingForInput; }));
    // Space is sent on even rounds and Return on odd ones, so a dialogue of several statements
    // meets both keys. The limit of 50 presses keeps a dialogue that never ends from hanging the
    // test; the check below then fails instead.
    for (int i = 0; i < 50 && dialogues.IsRunning(); ++i) PressKey(i % 2 ? Key::Return : Key::Space);
    EXPECT_FALSE(dialogues.IsRunning());
}

TEST_F(GoOnKeyTest, PressesNoButtonThatCostsSomething) {
    player = TestPlayer::Experienced();
    StartGame();
    PopUpHandler& pop_ups = *PopUpHandler::Instance();
    pop_ups
        .RequestPopUp(PopUpHandler::PopUpType::BasicConfirmation, "Sell the lake?", "All of it", "CONFIRM_BUTTON",
                      int(ZXObjectType::HardCurrency), true)
        ->WhenAnswered(&pop_ups, {});
    RunUntilCalm();
    PressKey(Key::Return);
    PressKey(Key::Space);
    EXPECT_TRUE(pop_ups.HasActivePopup());
}

TEST_F(GoOnKeyTest, PressesTheGoldenButtonThatCostsNothing) {
    player = TestPlayer::Experienced();
    StartGame();
    EnterBattle();
    const CombatSystemBase& battle = *CombatSystemBase::Instance();
    ASSERT_TRUE(RunUntil([&] { return battle.CanPause() && !IsDialogueRunning(); }));
    // Return has to open the pause here, hence the wait for CanPause. A running dialogue would
    // take the key for itself, as the first test shows.
    PressKey(Key::Return);
    EXPECT_TRUE(battle.Paused);
    PressKey(Key::Space);  // presses "Go on"
    EXPECT_FALSE(battle.Paused);
}

TEST_F(GoOnKeyTest, ClosesANoteAboutMissingGems) {
    StartGame();
    PopUpHandler& pop_ups = *PopUpHandler::Instance();
    pop_ups.ShowNEC(ZXObjectType::HardCurrency, 200);
    RunUntilCalm();
    ASSERT_TRUE(pop_ups.HasActivePopup());
    PressKey(Key::Return);
    EXPECT_FALSE(pop_ups.HasActivePopup());
}
