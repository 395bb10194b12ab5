// The tutorials that ship, when what they wait for doesn't happen: the player must not get stuck in them.

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "core/input_gate.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_currency_data.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "monsters/view/monster_info_panel.h"
#include "start/user_selection.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/tutorial_system.h"

namespace game {
namespace {

// Puts players into tutorials that can't go as planned, because they leave, objects aren't there
// or the server doesn't reply, and checks that they get out again. Each test of this class starts
// with an experienced player on the map. It either starts a tutorial itself with Begin or lets the
// game do so, and then waits with a time limit, often for IsFree, which says that nothing holds
// the player any more. Replies of the server are replaced before the step that asks for them. The
// test at the end has a fixture of its own, as it needs a different player before the game starts.
class BrokenLessonsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // Must come after the base class has set up, and before StartGame, which starts the game
        // for this player.
        player = TestPlayer::Experienced();
        StartGame();
        Open<State::Map>();
    }
    static bool IsFree() {
        // The name passed to PermitInput is arbitrary, so a tutorial that lets the player tap only
        // certain objects doesn't count as free.
        return !TutorialSystem::Instance()->TutorialRunning() && !DialogueSystem::Instance()->IsRunning() &&
               !StateManager::IsChangingState() && EventSystemSingleton::PermitInput("Anything");
    }
    static bool RunSeconds(double seconds, const std::function<bool()>& condition) {
        // The limit is in real time. The condition is asked once more at the end, so the result
        // says whether it holds, not whether the time ran out. A condition that taps something
        // does so once more as well.
        const double end = engine::Clock::RealNow() + seconds;
        RunUntil([&] { return condition() || engine::Clock::RealNow() > end; });
        return condition();
    }
    // Uses only the buttons on the screen.
    static bool GoesBackToMap() {
        // Tries all three buttons in each round, because the way back can lead over several
        // screens.
        return RunSeconds(20, [] {
            for (const char* way : {"Later", "Back", "Map"}) engine::Finger::Tap(way);
            return StateManager::IsState<State::Map>();
        });
    }
    static void Begin(TutorialData& tutorial) {
        // Starts the tutorial without asking CheckCondition here, so it can begin on any screen.
        // The address is kept, so the argument must be the entry in Tutorials itself and not a
        // copy.
        TutorialSystem::Instance()->CurrentTutorial = &tutorial;
        TutorialSystem::Instance()->StartTutorial();
    }
};

// Runs beside the test, which doesn't await it. It leaves as soon as the change to the map is
// over, before the tutorial says anything.
engine::Async<void> LeaveMapAtOnce() {
    co_await engine::Until([] { return StateManager::IsState<State::Map>() && !StateManager::IsChangingState(); });
    StateManager::ChangeState<State::Enhance>();
}

}  // namespace

// Otherwise a tutorial about the map would play on another screen.
TEST_F(BrokenLessonsTest, ATutorialWaitsForThePlayersReturnIfTheyLeaveBeforeItsFirstStatement) {
    const auto& tutorial = TutorialSystem::Instance()->Tutorials.at("to_town");
    Open<State::Hub>();
    DataLayer::Instance()->UserGameData->SetTutorialIncomplete(tutorial.Index);
    // Called before the change to the map, so it is already waiting when the map opens.
    LeaveMapAtOnce();
    StateManager::ChangeState<State::Map>();
    ASSERT_TRUE(RunUntil([] { return TutorialSystem::Instance()->TutorialRunning(); }));
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::Enhance>() && !StateManager::IsChangingState(); }));
    // The tutorial must stay silent for five seconds on the other screen. IsFree then requires
    // that it has stopped altogether, not just paused, and the return to the map has to start it
    // again.
    EXPECT_FALSE(RunSeconds(5, [] { return DialogueSystem::Instance()->IsRunning(); }));
    EXPECT_TRUE(IsFree());
    StateManager::ChangeState<State::Map>();
    EXPECT_TRUE(RunSeconds(20, [] { return DialogueSystem::Instance()->IsRunning(); }));
    EXPECT_EQ(DialogueSystem::Instance()->CurrentDialogue()->ID, tutorial.DialogueID);
}

// A player who closes the game before "to_town" is complete starts in the town the next time.
TEST_F(BrokenLessonsTest, InTheTownAnotherTutorialReplacesTheOneThatLeadsThere) {
    const auto& tutorial = TutorialSystem::Instance()->Tutorials.at("to_town");
    UserData& user = *DataLayer::Instance()->UserGameData;
    user.SetTutorialIncomplete(tutorial.Index);
    StateManager::ChangeState<State::Hub>();
    ASSERT_TRUE(RunSeconds(20, [] { return DialogueSystem::Instance()->IsRunning(); }));
    EXPECT_EQ(DialogueSystem::Instance()->CurrentDialogue()->ID, "in_town");
    ASSERT_TRUE(RunSeconds(20, IsFree));
    // The tutorial counts as complete because the player is where it leads, though its own
    // dialogue wasn't the one that played.
    EXPECT_TRUE(user.IsTutorialComplete(tutorial.Index));
}

// Each tutorial starts on the map, wherever it belongs. The player does nothing it asks for, and goes back to the map.
TEST_F(BrokenLessonsTest, EveryTutorialEndsIfItsObjectsAreMissingOrThePlayerLeaves) {
    for (auto& [id, tutorial] : TutorialSystem::Instance()->Tutorials) {
        Begin(tutorial);
        // The result is ignored on purpose: a tutorial may go on waiting for something the player
        // doesn't do. It must let go at the latest when the player is back on the map, which is
        // checked below.
        RunSeconds(60, IsFree);
        if (StateManager::IsState<State::UserSelect>())  // has no way back without a choice
            Open<State::Map>();
        EXPECT_TRUE(GoesBackToMap()) << id << " leaves no button that leads back";
        // ASSERT, because a tutorial that is stuck would get in the way of the next ones in the
        // loop.
        ASSERT_TRUE(RunSeconds(60, IsFree)) << id << " is stuck in " << TutorialSystem::Instance()->CurrentPhaseID();
    }
}

TEST_F(BrokenLessonsTest, TheTutorialInTheHatcheryShowsTheGemsAndCanBeLeft) {
    Open<State::Gacha>();
    Begin(*TutorialSystem::Instance()->Tutorials.Find("one_ticket"));
    ASSERT_TRUE(RunSeconds(30, [] { return TutorialSystem::Instance()->CurrentPhaseID() == "drawn"; }));
    RunUntilCalm();
    EXPECT_TRUE(engine::Object::Find("Gems"));
    const auto escape = [] {
        engine::Input::KeyDown(engine::Input::Key::Escape);
        RunUntilCalm();
    };
    // Any creature will do, so this takes the first one of the catalogue.
    GlobalMonsterInfo::Panel()->ShowDex(*(*ContentLayer::GetTableContents<ContentMonsterData>().begin()).second);
    RunUntilCalm();
    // The first Escape must close the panel and nothing else; the second one leaves the screen.
    escape();
    EXPECT_FALSE(GlobalMonsterInfo::Panel()->InfoShowing);
    EXPECT_TRUE(StateManager::IsState<State::Gacha>());
    escape();
    EXPECT_TRUE(RunSeconds(20, [] { return StateManager::IsState<State::Map>() && IsFree(); }));
}

TEST_F(BrokenLessonsTest, ATutorialEndsEvenIfTheServerDoesntReply) {
    // With an empty Reply the request stays unanswered. It has to be set before the tutorial
    // begins.
    ReplyWith<MTutorialComplete>({}).Reply = {};
    Begin(*TutorialSystem::Instance()->Tutorials.Find("keys"));
    EXPECT_TRUE(RunSeconds(60, [] { return !TutorialSystem::Instance()->TutorialRunning(); }));
}

TEST_F(BrokenLessonsTest, ASkippedTutorialIsReportedOnce) {
    auto& server = ReplyWith<MTutorialComplete>({});
    Begin(*TutorialSystem::Instance()->Tutorials.Find("keys"));
    ASSERT_TRUE(RunUntil([] { return DialogueSystem::Instance()->IsRunning(); }));
    DialogueSystem::Instance()->ForceEndDialogue();
    ASSERT_TRUE(RunUntil([] { return !TutorialSystem::Instance()->TutorialRunning(); }));
    // A skipped tutorial must be reported like one that was played to its end, but not a second
    // time when the tutorial itself ends.
    EXPECT_EQ(server.Requests.size(), 1u);
}

TEST_F(BrokenLessonsTest, ATutorialThatEndsBeforeItsFirstStatementStaysSilent) {
    DialogueSystem& dialogues = *DialogueSystem::Instance();
    dialogues.StartDialogue("shallows");  // the tutorial must wait until this has ended
    Begin(*TutorialSystem::Instance()->Tutorials.Find("keys"));
    // Ends the tutorial while it is still waiting for the other dialogue. Once that is over, the
    // 60 frames below give a start that was left behind the chance to show itself.
    TutorialSystem::Instance()->EndTutorialWithoutCompletion();
    ASSERT_TRUE(RunUntil([&] { return !dialogues.IsRunning(); }));
    engine::Loop::RunFrames(60);
    EXPECT_FALSE(dialogues.IsRunning());
}

// The player is told to restart the game, which asks for the choice again.
TEST_F(BrokenLessonsTest, AChoiceThatTheServerDoesntAnswerEndsTheGame) {
    ReplyWith<MFactionSelection>({}).Reply = {};
    UserSelection::Instance()->QueuedSelection = UserSelection::Mode::Faction;
    Open<State::UserSelect>();
    Press("Wintermoth");
    ASSERT_TRUE(RunUntil([] { return engine::Finger::Tap("Confirm"); }));
    // The two waits together set the bounds: the message must not come in the first 25 seconds,
    // when a reply could still arrive, but within the 10 after them.
    EXPECT_FALSE(RunSeconds(25, [] { return engine::Object::Find("End"); }));
    EXPECT_TRUE(RunSeconds(10, [] { return engine::Object::Find("End"); }));
}

// The tutorial "presents" asks the player to level up a creature, which takes mana stones.
class PresentsTest : public GameTest {};

TEST_F(PresentsTest, TheTutorialAboutLevellingUpWaitsForStones) {
    for (int won = 0; won < 5; ++won) player.user->BattleProgressT1.SetBattleMedal(won, MedalQuality::Gold);
    player.user->lvl = 5;
    player.AddMonster(1);
    StartGame();
    const TutorialSystem& tutorials = *TutorialSystem::Instance();
    // Between this check and the last one only the purse changes, so the battles, the level and
    // the creature can't be what was lacking. That "keys" may start already shows that the player
    // has come far enough for tutorials.
    EXPECT_FALSE(tutorials.CheckCondition("presents"));
    EXPECT_TRUE(tutorials.CheckCondition("keys"));
    UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    purse.SoftCurrency = 500;
    const ElementType element = MonsterCollection::Instance()->GetMonsterDataByIndex(0)->Element;
    // Each element has its own stones, so the PID is worked out from the element of the player's
    // first creature.
    purse.AddSubCurrency<ContentManaStoneData>(ContentManaStoneData::GetManaStonePID(element), 20);
    EXPECT_TRUE(tutorials.CheckCondition("presents"));
}

}  // namespace game
