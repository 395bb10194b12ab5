// The feedback form, the question whether the player likes the game, and the one whether to quit.
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/types/states.h"
#include "data/messages/player.h"
#include "engine/platform/preferences.h"
#include "engine/ui/input.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"
#include "frame/pop_up_handler.h"
#include "frame/settings/feedback_popup.h"
#include "frame/settings/rate_app.h"
#include "game_test.h"
#include "map/chapter_map.h"
#include "map/map_manager.h"
#include "map/node.h"
#include "navigation/busy.h"
#include "tutorial/dialogue/dialogue_system.h"

using namespace game;
namespace Loop = engine::Loop;
namespace Preferences = engine::Preferences;
using engine::Object;

// Runs the game's questions to the player in a fully started game. SetUp leaves the game on the
// map; a test then opens a pop-up through PopUpHandler or with Escape, waits until the game is
// calm, presses buttons by their object names and checks what is open, sent or stored. The tests
// about ratings revolve around two pieces of state: the saved count NumRateAppDisplays and the
// flag QueuePopup, which a win can set and the map uses up.
class QuestionsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        StartGame();
        ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); }));
    }

    static PopUpHandler& PopUps() { return *PopUpHandler::Instance(); }
    // Returns after more than five calm frames in a row, so the next check sees the outcome and
    // not a pop-up that is still closing.
    static void PressEscape() {
        engine::Input::KeyDown(engine::Input::Key::Escape);
        RunUntilCalm();
    }
};

TEST_F(QuestionsTest, FeedbackCanBeSentOnceItHasText) {
    // Keep this a reference: the requests are read through it after they have been sent.
    auto& post = ReplyWith(MUserFeedback::SMsg{});
    PopUps().ShowFeedbackPopup(FeedbackPopupSource::Inbox);
    RunUntilCalm();
    EXPECT_EQ(TextOf("Count"), "0/300");
    EXPECT_FALSE(Object::Find("Send")->Get<engine::Button>()->IsInteractable());
    // These are 86 characters, hence 86/300 below. No tap on the field comes first, so the form
    // must accept typing as soon as it is open.
    engine::Input::Text("The lake is wet. I have checked twice, and so has the hedgehog, who sends his regards.");
    Loop::RunFrames(10);
    EXPECT_EQ(TextOf("Count"), "86/300");
    TakePicture("feedback");
    Press("Send");
    RunUntilCalm();
    TakePicture("thanks");
    EXPECT_EQ(post.Requests.at(0).Source, "Inbox");
    EXPECT_EQ(post.Requests.at(0).FeedbackMessage.substr(0, 8), "The lake");
    Press("Done");
    // Press runs just two frames after the tap, so the pop-up must stop counting as active almost
    // at once.
    EXPECT_FALSE(PopUps().HasActivePopup());
    // Counted after Done, so this also shows that closing the thanks sends nothing more.
    EXPECT_EQ(post.Requests.size(), 1u);

    PopUps().ShowFeedbackPopup(FeedbackPopupSource::Settings);  // the form is empty again
    RunUntilCalm();
    EXPECT_EQ(TextOf("Count"), "0/300");
    PressEscape();
    EXPECT_FALSE(PopUps().HasActivePopup());
}

TEST_F(QuestionsTest, PlayersWhoLikeTheGameAreAskedForStarsAndOthersForFeedback) {
    const auto displays = [] { return Preferences::GetInt("NumRateAppDisplays"); };
    PopUps().ShowRateApp();
    RunUntilCalm();
    TakePicture("rate");
    Press("Yes");
    RunUntilCalm();
    TakePicture("stars");
    EXPECT_EQ(displays(), 1);
    Press("Later");
    EXPECT_FALSE(PopUps().HasActivePopup());

    PopUps().ShowRateApp();
    RunUntilCalm();
    Press("No");
    RunUntilCalm();
    EXPECT_TRUE(Object::Find("Letter"));
    // The feedback form is still open here and has to go before the question is shown again.
    PopUps().CloseAllPopUps();
    RunUntilCalm();

    PopUps().ShowRateApp();
    RunUntilCalm();
    Press("Yes");
    RunUntilCalm();
    Press("Go");
    // Go raises the count straight to the maximum. At that count a win no longer queues the
    // question, as the next test shows.
    EXPECT_EQ(displays(), Global::CConfig->RateAppMaxDisplays);
    Loop::RunFrames(20);
    TakePicture("rate_thanks");
    const Object* banner = Object::Find("(singleton) InformationPopUp");
    ASSERT_TRUE(banner) << "without a store, the game must still say thanks";
    EXPECT_EQ(banner->Child("Group/Root/Title")->Get<engine::Text>()->Content(), "Five, thank you");
}

TEST_F(QuestionsTest, OnlyTheFirstWinOfCertainBattlesLeadsToTheQuestionForARating) {
    UserData& user = *DataLayer::Instance()->UserGameData;
    const int battle = Global::CConfig->RateAppBattles.at(0);
    // Clears the flag before the win, so the result belongs to this win alone and not to an
    // earlier one.
    const auto wins = [&](int which, MedalQuality medal) {
        RateAppManager::Instance()->QueuePopup = false;
        user.SetBattleProgressBit(which, BattleTier::Normal, true, medal);
        return RateAppManager::Instance()->QueuePopup;
    };
    // Holds as long as the battle before the first listed one isn't in RateAppBattles itself.
    EXPECT_FALSE(wins(battle - 1, MedalQuality::Bronze));
    EXPECT_TRUE(wins(battle, MedalQuality::Bronze));
    // A better medal still changes the progress, but the battle was already won with bronze, so it
    // isn't a first win.
    EXPECT_FALSE(wins(battle, MedalQuality::Gold));
    // The next battle is listed and not yet won, so the count is what keeps the flag false.
    Preferences::SetInt("NumRateAppDisplays", Global::CConfig->RateAppMaxDisplays);
    EXPECT_FALSE(wins(Global::CConfig->RateAppBattles.at(1), MedalQuality::Bronze));
}

TEST_F(QuestionsTest, TheQuestionForARatingWaitsUntilTheMapHasShownTheNextNode) {
    ASSERT_TRUE(RunUntil([] { return MapManager::Instance()->IsCalm(); }));
    // The win is recorded away from the map, so that the map has a newly opened node to show when
    // it is entered again.
    Open<State::Hub>();
    DataLayer::Instance()->UserGameData->SetBattleProgressBit(0, BattleTier::Normal, true, MedalQuality::Gold);
    // Set by hand, so the test doesn't depend on battle 0 being in RateAppBattles.
    RateAppManager::Instance()->QueuePopup = true;
    Open<State::Map>();
    // Stops in the first frame with a pop-up. Waiting for calm instead would let the node finish
    // opening behind a question that came too early.
    EXPECT_TRUE(RunUntil([] { return PopUps().HasActivePopup(); }));
    EXPECT_EQ(MapManager::Instance()->LoadedChapter()->FindNode(1)->PersistentData->State, NodeState::Unlocked)
        << "the question must not hide how the node opens";
    EXPECT_FALSE(RateAppManager::Instance()->QueuePopup);
}

TEST_F(QuestionsTest, TheQuestionForARatingIsDroppedWhenTheNextBattleBegins) {
    RateAppManager& manager = *RateAppManager::Instance();
    manager.QueuePopup = true;
    manager.OnEnterState(State::Battle(), State::Map());  // after a win, the player starts the next battle at once
    // The map is already the current screen. Leaving it and coming back makes it open again, which
    // is when a queued question would appear.
    Open<State::MonsterCollection>();
    Open<State::Map>();
    RunUntilCalm();
    EXPECT_FALSE(PopUps().HasActivePopup());
}

TEST_F(QuestionsTest, EscapeAsksWhetherToQuitWhenNothingElseIsOpen) {
    PressEscape();
    EXPECT_TRUE(Object::Find("Leaving"));
    TakePicture("exit");
    PressEscape();
    EXPECT_FALSE(Object::Find("Leaving"));
    EXPECT_FALSE(Loop::IsQuitting());
    PressEscape();
    Press("Cancel");  // here, this button quits the game
    Loop::RunFrames(2);
    EXPECT_TRUE(Loop::IsQuitting());
}

// Another screen can open while the question is shown, for example when the player taps a reminder.
TEST_F(QuestionsTest, EscapeClosesTheQuestionWhetherToQuitBeforeTheScreenBelowIt) {
    PressEscape();
    ASSERT_TRUE(Object::Find("Leaving"));
    Open<State::MonsterCollection>();
    ASSERT_TRUE(Object::Find("Leaving"));
    // One press must close one thing: first the question, while the collection stays, then the
    // collection.
    PressEscape();
    EXPECT_FALSE(Object::Find("Leaving"));
    EXPECT_TRUE(StateManager::IsState<State::MonsterCollection>());
    PressEscape();
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::Map>(); }));
}

// The player may press Escape just before a battle, or anything else that begins with a conversation.
TEST_F(QuestionsTest, AConversationClosesTheQuestionWhetherToQuit) {
    PressEscape();
    ASSERT_TRUE(Object::Find("Leaving"));
    DialogueSystem::Instance()->StartDialogue("shallows");
    ASSERT_TRUE(RunUntil([] { return IsDialogueRunning(); }));
    EXPECT_TRUE(RunUntil([] { return !Object::Find("Leaving"); }));
    EXPECT_FALSE(Loop::IsQuitting());
}
