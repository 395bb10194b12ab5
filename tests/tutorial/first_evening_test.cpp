// A new player's first evening on the content that ships, by pressing what he would press.

#include "board/system/drop_collection_system.h"
#include "combat/system/combat_system_base.h"
#include "engine/ui/finger.h"
#include "game_test.h"
#include "start/kernel.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/dialogue/statement.h"
#include "tutorial/tutorial_system.h"

namespace game {
namespace {

class FirstEveningTest : public GameTest {
protected:
    void StartAsNewPlayer() {
        ASSERT_TRUE(Kernel::Boot());
        Press("AcceptTerms");
        Press("PlayAsGuest");
    }

    // Taps through a conversation, up to one that asks for something else.
    static void Listen(const std::string& talk) {
        ASSERT_TRUE(Run([&] { return Talk() == talk; })) << talk << " never begins; there is " << Talk();
        ASSERT_TRUE(Run([&] {
            if (Talk() != talk) return true;
            const Statement* line = DialogueSystem::Instance()->CurrentStatement();
            if (!line || !line->WaitingForInput) return Phase() != "";
            if (line->WaitingForInput) engine::Finger::Tap("StatementButton");
            return false;
        })) << talk
            << " never ends";
    }
    static std::string Talk() {
        const DialogueSystem* dialogues = DialogueSystem::IsNull() ? nullptr : DialogueSystem::Instance();
        return dialogues && dialogues->IsRunning() ? dialogues->CurrentDialogue()->ID : "";
    }
    static std::string Phase() { return TutorialSystem::Instance()->CurrentPhaseID(); }

    static bool IsHisMove() {
        const auto* board = DropCollectionSystem::TypedInstance();
        return board && board->InputController && board->InputController->IsEnabled() && !board->IsFilling();
    }
    static void PressColumn(const std::string& phase, const char* column) {
        ASSERT_TRUE(Run([&] { return Phase() == phase && IsHisMove(); })) << phase << " never comes";
        TakePicture("evening_" + phase);
        Press(column);
    }
    static void Fight() {
        ASSERT_TRUE(Run([] { return IsHisMove() && DropCollectionSystem::TypedInstance()->ToggleAutoPlay(); }));
    }
    // Whatever lies between him and the next screen.
    static void PressOn(State::Type screen) {
        ASSERT_TRUE(Run([&] {
            if (StateManager::CurrentState() == screen && !StateManager::IsChangingState()) return true;
            for (const char* button : {"Onwards", "OpenChestButton", "SkipAllButton", "SkipChestButton"})
                if (engine::Finger::Tap(button)) break;
            return false;
        })) << "He never gets to "
            << screen.Name();
        if (HasFailure()) TakePicture("evening_stuck");
    }
};

}  // namespace

TEST_F(FirstEveningTest, ANewPlayerIsLedFromTheFirstWordToHisFirstFriend) {
    StartAsNewPlayer();
    Listen("greeting");
    Listen("careful");
    PressColumn("first_lift", "Column3");
    PressColumn("first_drop", "Column5");
    PressColumn("second_move", "Column1");
    PressColumn("second_move", "Column2");
    PressColumn("second_move", "Column7");
    Fight();
    ASSERT_TRUE(Run([] { return Talk() == "first_chest"; }));
    engine::Loop::RunFrames(100);
    TakePicture("evening_won");
    PressOn(State::Map());
    Listen("who_are_you");
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::UserSelect>() && !StateManager::IsChangingState(); }));
    TakePicture("evening_person");
    engine::Loop::RunFrames(100);
    Press("She");
    Press("Confirm");
    Listen("company");
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::UserSelect>() && !StateManager::IsChangingState(); }));
    TakePicture("evening_company");
    Press("Thistlewig");
    Press("Confirm");
    PressOn(State::Map());
    Listen("packed");
    TakePicture("evening_packed");
}

}  // namespace game
