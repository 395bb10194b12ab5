/*
 * Checks how tutorials are triggered, led through their phases, completed and given up. The
 * tutorials are written as JSON into the shared TutorialSystem, which is then driven by direct
 * calls, by changes of the screen or by changes of the user's data. A tutorial has to be loaded
 * before its phases can start, and CompleteTutorial waits for a reply of the server, which the
 * tests send through Dispatcher. Results are read from the current tutorial and phase, from what
 * may be touched, and from the story that the event listeners tell.
 */
#include "tutorial/tutorial_system.h"

#include "content/tables/nodes_data_table.h"
#include "devtools/fake_handler.h"
#include "engine/ui/button.h"
#include "game_test.h"
#include "navigation/state_test.h"
#include "tutorial/dialogue/dialogue_data_table.h"
#include "ui/controls/small_controls.h"

namespace {

// Signs a user in and writes each start and end of a tutorial, and each start of a phase, into the
// story as a line such as "now left".
class TutorialSystemTest : public StateTest {
protected:
    void SetUp() override {
        StateTest::SetUp();
        DialogueDataTable::Instance()->Initialised = true;
        user = &SignIn();
        tutorials = TutorialSystem::Instance();
        tutorials->TutorialStartedEvent.Add(tutorials, [](const std::string& id) { Tell(id + " starts"); });
        tutorials->TutorialCompletedEvent.Add(tutorials, [](const std::string& id) { Tell(id + " is done"); });
        tutorials->PhaseStartedEvent.Add(tutorials, [](const std::string& id) { Tell("now " + id); });
    }
    void Write(const std::string& json) {
        tutorials->SetTutorials(*engine::FromJson<TutorialsData>(json, "tutorials"));
        // The system watches the user from here on. This is how a new level can start a tutorial
        // without any call to the system.
        user->RegisterObserver(tutorials);
    }

    UserData* user = nullptr;
    TutorialSystem* tutorials = nullptr;
};

}  // namespace

TEST_F(TutorialSystemTest, PhasesStartOnlyInTheirOrder) {
    Write(R"({"Tutorials": [{"ID": "walk", "DialogueID": "None", "Phases": [
        {"ID": "left", "CompletionCount": 2, "Index": 9}, {"ID": "right", "AutoStartNextPhase": true}, {"ID": "sit"}]}]})");
    ASSERT_TRUE(tutorials->LoadTutorial("walk", true));
    // Only left starts. The other two are refused, because the phases before them aren't complete.
    for (const char* phase : {"left", "right", "sit"}) tutorials->StartTutorialPhase(phase);
    // Completing right has no effect, as it isn't the current phase. For left this is the first of
    // the two completions it needs.
    for (const char* phase : {"right", "left"}) tutorials->CompleteTutorialPhase(phase);
    tutorials->StartTutorialPhase("right");
    EXPECT_EQ(tutorials->CurrentPhaseID(), "left") << "this phase must be completed twice";
    tutorials->CompleteTutorialPhase("left");
    tutorials->StartTutorialPhase("sit");
    EXPECT_EQ(tutorials->CurrentPhaseID(), "left") << "no phase can be skipped";
    tutorials->StartTutorialPhase("right");
    // AutoStartNextPhase makes this completion start sit by itself, so "now sit" is in the story
    // without a call for it.
    tutorials->CompleteTutorialPhase("right");
    tutorials->CompleteTutorialPhase("sit");
    // The story has no "walk is done": completing the last phase doesn't complete the tutorial.
    EXPECT_EQ(std::exchange(story, {}), "walk starts\nnow left\nnow right\nnow sit\n");
    EXPECT_TRUE(tutorials->GetPhaseData("sit")->FinalPhase);

    tutorials->EndTutorialWithoutCompletion();
    EXPECT_FALSE(tutorials->TutorialRunning());
    // The count must be back at the 2 from the JSON, although two completions have been reported.
    EXPECT_EQ(tutorials->GetPhaseData("left")->CompletionCount, 2) << "the next run starts counting again";
    EXPECT_FALSE(user->IsTutorialComplete(0));
}

TEST_F(TutorialSystemTest, OnlyWhatAPhaseAllowsCanBeTouched) {
    Write(R"({"Tutorials": [{"ID": "touch", "DialogueID": "None", "Phases": [{"ID": "phase"}]}]})");
    EXPECT_TRUE(TutorialSystem::PermitInput("Shop") && TutorialSystem::PermitDrag()) << "no tutorial is running";
    tutorials->LoadTutorial("touch", true);
    EXPECT_FALSE(TutorialSystem::PermitInput("Shop") || TutorialSystem::PermitDrag()) << "no phase has started";
    tutorials->StartTutorialPhase("phase");

    // Names are separated by bars. All counts only at the beginning: "Map|All" permits Map but not
    // Shop. Dragging is a permission of its own, which All doesn't include.
    struct {
        const char* allowed;
        bool shop, map, drag;
    } const cases[] = {{"", false, false, false},     {"Shop", true, false, false},    {"Shop|Map", true, true, false},
                       {"All", true, true, false},    {"Map|All", true, false, false}, {"Drag", false, false, true},
                       {"All|Drag", true, true, true}};
    for (const auto& c : cases) {
        tutorials->CurrentPhase->InputAllowedObjectName = c.allowed;
        EXPECT_EQ(TutorialSystem::PermitInput("Shop"), c.shop) << c.allowed;
        EXPECT_EQ(TutorialSystem::PermitInput("Map"), c.map) << c.allowed;
        EXPECT_EQ(TutorialSystem::PermitDrag(), c.drag) << c.allowed;
    }
    tutorials->CurrentPhase->InputAllowedObjectName = "Shop";
    // Injected names are added to those of the phase and last until the tutorial ends. Shop was
    // written into the phase itself, so it is still permitted in the second run.
    tutorials->InjectPermittedObjects("Map|Hub");
    EXPECT_TRUE(TutorialSystem::PermitInput("Hub"));
    tutorials->EndTutorialWithoutCompletion();
    tutorials->LoadTutorial("touch", true);
    tutorials->StartTutorialPhase("phase");
    EXPECT_TRUE(TutorialSystem::PermitInput("Shop"));
    EXPECT_FALSE(TutorialSystem::PermitInput("Hub")) << "injected names are forgotten at the end";
}

TEST_F(TutorialSystemTest, ATriggerStartsTheFirstTutorialThatFits) {
    Write(R"({"Tutorials": [
        {"ID": "later", "Index": 3, "TriggerTypeString": "StateEnter", "TriggerParameter": "Map", "DialogueID": "None"},
        {"ID": "member", "Index": 1, "TriggerTypeString": "StateEnter", "TriggerParameter": "Map", "DialogueID": "None",
         "ConditionRequired": "HasFaction"},
        {"ID": "grown", "Index": 4, "TriggerTypeString": "LevelUp", "TriggerParameter": "3", "DialogueID": "None"},
        {"ID": "queued", "Index": 5, "TriggerTypeString": "StateEnter", "TriggerParameter": "Hub", "DialogueID": "None",
         "WaitUntilActiveTutCompletion": true}]})");
    auto* server = Object::Create("Server")->Add<FakeHandler<MTutorialComplete>>();
    // Both later and member are triggered by the map, but member requires a faction, and this user
    // has none.
    Change<State::Map>();
    EXPECT_EQ(tutorials->CurrentTutorial->ID, "later") << "the player has no house yet";
    // The tutorial later is still running, so queued is remembered instead of started, as
    // WaitUntilActiveTutCompletion asks.
    Change<State::Hub>();
    EXPECT_EQ(tutorials->QueuedTutorial, "queued");
    // Started as a task, since it waits for the reply. The request has already been sent when the
    // next lines look at it.
    tutorials->Start(tutorials->CompleteTutorial());
    EXPECT_TRUE(tutorials->TutorialRunning()) << "the server hasn't replied";
    EXPECT_EQ(server->Requests.at(0).TutorialIndex, 3);
    Dispatcher::Send(MTutorialComplete::SMsg());
    ASSERT_TRUE(RunUntil([&] { return tutorials->QueuedTutorial.empty(); }));
    EXPECT_EQ(tutorials->CurrentTutorial->ID, "queued");
    tutorials->EndTutorialWithoutCompletion();

    user->faction = 1u;
    // Setting the level is enough: the system observes the user and starts the tutorial whose
    // parameter is 3, with no frame in between.
    user->lvl = 3;
    EXPECT_EQ(tutorials->CurrentTutorial->ID, "grown");
    EXPECT_TRUE(user->IsTutorialComplete(4)) << "tutorials about a new level are marked as complete when they start";
    tutorials->EndTutorialWithoutCompletion();
    // The tutorial later is complete by now and the user has a faction, so the same trigger leads
    // to member.
    Change<State::Map>();
    EXPECT_EQ(tutorials->CurrentTutorial->ID, "member");
}

TEST_F(TutorialSystemTest, AQueuedTutorialWaitsForTheNextVisitIfThePlayerHasLeftItsScreen) {
    Write(R"({"Tutorials": [
        {"ID": "long", "Index": 1, "TriggerTypeString": "StateEnter", "TriggerParameter": "Map", "DialogueID": "None"},
        {"ID": "town", "Index": 2, "TriggerTypeString": "StateEnter", "TriggerParameter": "Hub", "DialogueID": "None",
         "WaitUntilActiveTutCompletion": true}]})");
    Change<State::Map>();
    Change<State::Hub>();
    EXPECT_EQ(tutorials->QueuedTutorial, "town");
    // The player goes back to the map before long has ended, so town no longer fits the screen
    // when its turn comes.
    Change<State::Map>();
    tutorials->SendCompletion(*tutorials->CurrentTutorial);
    tutorials->EndTutorialWithoutCompletion();
    ASSERT_TRUE(RunUntil([&] { return tutorials->QueuedTutorial.empty(); }));
    // The queue was emptied without starting town. It wasn't marked as complete either, so the
    // next visit to the hub can start it.
    EXPECT_FALSE(tutorials->CurrentTutorial);
    Change<State::Hub>();
    EXPECT_EQ(tutorials->CurrentTutorial->ID, "town");
}

TEST_F(TutorialSystemTest, ConditionsDecideWhichTutorialsMayStart) {
    Write(R"({"Tutorials": [
        {"ID": "second", "Index": 2, "PrerequisiteIndex": 1}, {"ID": "never mind", "Index": 4, "RequiredNotComplete": 3},
        {"ID": "after a battle", "Index": 5, "NodeCompleteRequirement": 6}]})");
    // LoadTutorial returns whether the conditions allow the tutorial, which makes it usable as a
    // question here.
    const auto may_begin = [&](const char* id) { return tutorials->LoadTutorial(id, false); };
    EXPECT_FALSE(may_begin("second")) << "tutorial 1 isn't complete";
    EXPECT_TRUE(may_begin("never mind"));
    EXPECT_FALSE(may_begin("after a battle"));
    // Completing 1 and 3 works in opposite directions: it opens second, which needs 1, and closes
    // never mind, which needs 3 to be incomplete. The battle set below opens the third.
    for (const int index : {1, 3}) user->SetTutorialComplete(index);
    user->SetBattleProgressBit(6, BattleTier::Normal, true, MedalQuality::Bronze);
    EXPECT_TRUE(may_begin("second"));
    EXPECT_FALSE(may_begin("never mind")) << "tutorial 3 is complete";
    EXPECT_TRUE(may_begin("after a battle"));
}

TEST_F(TutorialSystemTest, AWonBattleCompletesTheTutorialOfItsNode) {
    Write(
        R"({"Tutorials": [{"ID": "keys", "Index": 5, "TriggerTypeString": "NodeSelected", "TriggerParameter": "1|1|4"}]})");
    // Links node 4, the last number in the trigger's parameter, to battle 4. Battle 3 belongs to
    // no node in the table, so skipping its tutorial changes nothing.
    NodesDataTable::Instance()->Fill(R"({"DataList": [{"PID": 4, "BattlePID": 4}]})");
    tutorials->SkipTutorialOfBattle(3);
    EXPECT_FALSE(user->IsTutorialComplete(5));
    tutorials->SkipTutorialOfBattle(4);
    EXPECT_TRUE(user->IsTutorialComplete(5));
}

// The server replies in the order of the requests, so the first reply belongs to the first request.
TEST_F(TutorialSystemTest, EachCompletionWaitsForItsOwnReply) {
    Write(R"({"Tutorials": [{"ID": "a", "Index": 1, "DialogueID": "None"}, {"ID": "b", "Index": 2}]})");
    tutorials->LoadTutorial("a", true);
    // The request for b goes out first, so the first reply is for b and must leave a running. Only
    // the second reply ends a.
    tutorials->SendCompletion(*tutorials->Tutorials.Find("b"));
    tutorials->Start(tutorials->CompleteTutorial());
    for (const bool is_running : {true, false}) {
        Dispatcher::Send(MTutorialComplete::SMsg());
        Step();
        EXPECT_EQ(tutorials->TutorialRunning(), is_running);
    }
}

TEST_F(TutorialSystemTest, TheEndOfATutorialSwitchesOffHiddenHighlightsToo) {
    Object *screen = Object::Create("Screen"), *light = Object::Create("Light", screen);
    light->Add<HighlightComponent>();
    // The light's own flag is still on, but it isn't active within its hidden parent. A search
    // among active objects alone would pass it over, and it would shine again when the screen
    // returns.
    screen->SetActive(false);  // the player has left it
    tutorials->EndTutorialWithoutCompletion();
    EXPECT_FALSE(light->ActiveSelf());
}

TEST_F(TutorialSystemTest, EveryTutorialThatCantContinueEnds) {
    // Each of the first three is stuck in its own way: silent has neither dialogue nor phase, gone
    // allows only a button that doesn't exist, and battle waits for a victory outside any battle.
    Write(R"({"Tutorials": [
        {"ID": "silent", "Index": 1, "DialogueID": "None"},
        {"ID": "gone", "Index": 2, "DialogueID": "None", "Phases": [{"ID": "gone", "InputAllowedObjectName": "Button"}]},
        {"ID": "battle", "Index": 3, "DialogueID": "None", "Phases": [
            {"ID": "battle", "InputAllowedObjectName": "All", "CompletionTypeString": "OpponentDefeated"}]},
        {"ID": "patient", "Index": 4, "DialogueID": "None", "Phases": [{"ID": "patient", "InputAllowedObjectName": "Here"}]}
        ]})");
    // The limit of 3000 has to be longer than the system's patience. The same limit also shows
    // that patient isn't given up.
    const auto ends = [&] { return RunUntil([&] { return !tutorials->TutorialRunning(); }, 3000); };
    for (const char* name : {"silent", "gone", "battle"}) {
        EXPECT_TRUE(tutorials->LoadTutorial(name, true));
        // Each phase has the name of its tutorial, so one name serves for both. For silent there
        // is no phase to start.
        tutorials->StartTutorialPhase(name);
        EXPECT_TRUE(ends()) << name;
        // A tutorial that got stuck doesn't start any more. One that missed its battle may start in the next battle.
        EXPECT_EQ(tutorials->LoadTutorial(name, false), name == std::string("battle"));
    }
    // As long as the object has no Button component, its existence alone keeps the tutorial going.
    // Once it has one that can't be pressed, the player has no way on, and the tutorial ends.
    Object* button = Object::Create("Here");
    tutorials->LoadTutorial("patient", true);
    tutorials->StartTutorialPhase("patient");
    EXPECT_FALSE(ends()) << "the player can press the button";
    button->Add<engine::Button>()->SetInteractable(false);
    EXPECT_TRUE(ends());
}

TEST_F(TutorialSystemTest, SlowFramesDontMakeATutorialGiveUp) {
    Write(R"({"Tutorials": [{"ID": "silent", "DialogueID": "None"}]})");
    ASSERT_TRUE(tutorials->LoadTutorial("silent", true));
    // A hundred steps of 0.25 seconds are 25 seconds, as on a device that stutters. Elapsed time
    // alone must not end the tutorial, which would otherwise be lost while the game is still
    // loading; many more frames then do end it.
    for (int frame = 0; frame < 100; ++frame) engine::Loop::Step(0.25);
    EXPECT_TRUE(tutorials->TutorialRunning()) << "these were 25 seconds, but only 100 frames";
    EXPECT_TRUE(RunUntil([&] { return !tutorials->TutorialRunning(); }, 3000));
}
