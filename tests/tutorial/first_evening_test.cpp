// A new player's first evening, from the first word to the tenth battle, on the content that ships: he presses what he
// is shown, and is killed twice on the way. With PICTURES=/tmp there is one of every moment.

#include <set>

#include "board/system/drop_collection_system.h"
#include "core/input_gate.h"
#include "engine/ui/button.h"
#include "engine/ui/finger.h"
#include "game_test.h"
#include "map/map_manager.h"
#include "start/kernel.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/tutorial_system.h"

namespace game {
namespace {

// Plays the game through its own buttons: PlayUntil polls a condition, and between polls Act
// chooses a tap from the current screen, dialogue and tutorial phase. The helpers answer with an
// empty string or false while their singletons or the user data aren't there, so a condition can
// be polled from the moment of booting.
class FirstEveningTest : public GameTest {
protected:
    static std::string Talk() {
        const DialogueSystem* dialogues = DialogueSystem::IsNull() ? nullptr : DialogueSystem::Instance();
        return dialogues && dialogues->IsRunning() ? dialogues->CurrentDialogue()->ID : "";
    }
    static std::string Phase() { return TutorialSystem::IsNull() ? "" : TutorialSystem::Instance()->CurrentPhaseID(); }
    // The order of the operands matters: UserGameData is read only once the data layer reports it
    // as initialised. Until then no battle counts as won.
    static bool HasWon(int battle) {
        return DataLayer::UserDataInitialised &&
               DataLayer::Instance()->UserGameData->GetBattleProgressBit(battle, BattleTier::Normal, true);
    }

    // Plays until it holds: answers what he is asked, and otherwise looks for the way on.
    void PlayUntil(const std::string& what, const std::function<bool()>& condition) {
        // The condition comes first, so it can hold even during a change of state. Taps are held
        // back until the change is over and 0.3 seconds of real time have passed since the last
        // move.
        const bool came = Run([&] {
            if (condition()) return true;
            if (StateManager::IsChangingState() || engine::Clock::RealNow() < next_) return false;
            next_ = engine::Clock::RealNow() + 0.3;
            const std::string moment = Talk() + "_" + Phase();
            // insert() reports true only for a new pair of dialogue and phase, so each moment is
            // pictured once, numbered by how many have been seen so far.
            if (seen_.insert(moment).second) TakePicture("evening_" + std::to_string(seen_.size()) + "_" + moment);
            Act();
            return false;
        });
        if (!came) TakePicture("evening_stuck");
        ASSERT_TRUE(came) << what << " never comes. Last: " << Talk() << " " << Phase() << " on "
                          << StateManager::CurrentState().Name();
    }

    std::set<std::string> seen_;

private:
    // Makes at most one successful tap per call. The order is the priority: phases that need a
    // certain button come before the general list, which would otherwise tap something else.
    static void Act() {
        if (StateManager::IsState<State::Battle>() && Argue()) return;
        // The result of the tap is dropped on purpose: in this phase nothing else is tried, and
        // the next call simply taps again.
        if (Phase() == "team_opened") return void(engine::Finger::Tap("ChooseTeam"));
        if (Phase() == "team_second" || Phase() == "team_third") return AddToTeam();
        if (Phase() == "drawn" && StateManager::IsState<State::Gacha>()) {
            if (engine::Finger::Tap("Single")) return;
            for (const engine::Button* button : engine::Object::FindAll<engine::Button>())
                if (button->Name().starts_with("PanelButton_") && engine::Finger::Tap(button->GetObject())) return;
        }
        // Leaving waits until no dialogue is running, since Talk() is empty only then.
        if (StateManager::IsState<State::Gacha>() && Talk().empty() && engine::Finger::Tap("Back")) return;
        if (StateManager::IsState<State::Hub>() && Talk().empty()) return void(engine::Finger::Tap("Map"));
        // The first name that accepts a tap wins, so the order is a preference: if both Cancel and
        // Confirm can be tapped, it is Cancel.
        for (const char* button :
             {"AcceptTerms", "PlayAsGuest", "StatementButton", "Cancel", "Close", "Onwards", "OpenChestButton",
              "SkipAllButton", "SkipChestButton", "Confirm", "She", "Thistlewig", "Wintermoth", "Fight", "Go", "Leave"})
            if (engine::Finger::Tap(button)) return;
        // The place on the map is no button.
        if (StateManager::IsState<State::Map>() && EventSystemSingleton::PermitInput("Node"))
            MapManager::Instance()->TravelToUnlockedNode();
    }

    // The first moves by hand, then the game plays for him.
    static bool Argue() {
        DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
        // False sends Act on to its other buttons, so dialogues are still answered while the board
        // takes no input or plays by itself.
        if (!board || board->AutoPlay || !board->InputController || !board->InputController->IsEnabled()) return false;
        if (Phase() == "first_lift") return engine::Finger::Tap("Column3");
        if (Phase() == "first_drop") return engine::Finger::Tap("Column5");
        if (Phase() == "special_used") return engine::Finger::Tap("SpecialButton");
        // The condition groups as (other dialogue or second_move) ? toggle : false. While
        // first_argument is running, auto play therefore stays off until the phase second_move.
        return Talk() != "first_argument" || Phase() == "second_move" ? board->ToggleAutoPlay() : false;
    }

    // Needs two calls for each place: one taps a creature, and a later one finds Use and taps it.
    // Creatures already in the team are passed over, or he would choose the same one again.
    static void AddToTeam() {
        if (engine::Finger::Tap("Use")) return;
        const UserTeamData& team = *DataLayer::Instance()->UserGameData->UserTeamData.GetCurrentTeamData();
        for (const auto& [id, creature] : DataLayer::Instance()->PlayerMonsterInitData)
            if (std::ranges::find(team.Members, id) == team.Members.end() &&
                engine::Finger::Tap("Monster" + std::to_string(id) + "Button"))
                return;
    }

    // The RealNow() before which no move is made. At 0 the first move needs no wait.
    double next_ = 0;
};

// Boots a second time within the same process. Whatever the test expects afterwards, such as
// HasWon(0), must have outlasted the restart.
void KillAndStartAgain() {
    engine::Loop::Restart();
    ASSERT_TRUE(Kernel::Boot());
}

}  // namespace

TEST_F(FirstEveningTest, ANewPlayerIsLedByTheHandToTheTenthBattle) {
    ASSERT_TRUE(Kernel::Boot());
    PlayUntil("the question who he is", [] { return Talk() == "who_are_you"; });
    EXPECT_TRUE(HasWon(0));

    KillAndStartAgain();
    PlayUntil("the same question", [] { return Talk() == "who_are_you"; });
    EXPECT_TRUE(HasWon(0)) << "he goes on where he was";

    PlayUntil("the choice of a house", [] { return Phase() == "house_chosen"; });
    EXPECT_TRUE(HasWon(2));
    PlayUntil("the town", [] { return StateManager::IsState<State::Hub>() && !StateManager::IsChangingState(); });
    EXPECT_TRUE(HasWon(5));

    KillAndStartAgain();
    // Battles count from 0, so number 9 is the tenth.
    for (int battle = 6; battle <= 9; ++battle)
        PlayUntil("victory " + std::to_string(battle), [battle] { return HasWon(battle); });
    const UserData& user = *DataLayer::Instance()->UserGameData;
    EXPECT_EQ(user.gender, Gender::Female);
    EXPECT_EQ(user.faction, 1126841000u);
    const std::vector<int>& team = user.UserTeamData.GetCurrentTeamData()->Members;
    // A free place in a team holds -1, so finding none means that all places are taken.
    EXPECT_EQ(std::ranges::find(team, -1), team.end()) << "three go with him";
    for (const char* lesson : {"greeting", "first_argument", "who_are_you", "company", "packed", "first_special",
                               "choose_house", "welcome_home", "three_of_you", "keys", "presents", "to_town"})
        EXPECT_TRUE(user.IsTutorialComplete(TutorialSystem::Instance()->Tutorials.at(lesson).Index)) << lesson;
}

TEST_F(FirstEveningTest, TheFerryHasBroughtSomebodyForHim) {
    for (int battle = 0; battle <= 8; ++battle)
        player.user->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Bronze);
    // These lessons are opened again, while the battles above are already won, so the test can
    // begin right at the Gacha screen.
    for (const int lesson : {20, 21, 22}) player.user->SetTutorialIncomplete(lesson);
    player.AddCreature(1);
    StartGame();
    Open<State::Gacha>();
    // One creature was added above, so the second must come from the draw.
    PlayUntil("somebody", [] { return DataLayer::Instance()->PlayerMonsterInitData.Count() == 2; });
    PlayUntil("a change of subject", [] { return Talk() == "which_hour"; });
}

}  // namespace game
