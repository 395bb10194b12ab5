// What the tags in a dialogue do.

#include "arena/pvp_team_combat_system.h"
#include "battle/pvp_battle_loader.h"
#include "board/core/drop_column_container.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/system/tag_team_combat_flow.h"
#include "content/global.h"
#include "data/monsters/monster_data.h"
#include "engine/ui/button.h"
#include "game_test.h"
#include "map/chapter_map.h"
#include "map/hub/hub_camera.h"
#include "map/hub/hub_controller.h"
#include "map/map_manager.h"
#include "map/node.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/view/monster_dex.h"
#include "navigation/state_manager.h"
#include "teams/team_panels.h"
#include "tutorial/dialogue/statement.h"
#include "tutorial/dialogue/statement_action_base.h"
#include "tutorial/dialogue/statement_tags.h"
#include "tutorial/tutorial_system.h"
#include "ui/controls/small_controls.h"

namespace game {
namespace {

// Runs single tags without a whole dialogue: Run looks the tag up, makes its action and starts it
// as a task. An action that needs no waiting has ended when Run returns, which is why many tests
// check the handle at once and others run some frames first.
class StatementActionsTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // The Graphic is here only as a component that can start tasks.
        runner = engine::Object::Create("Runner")->Add<engine::Graphic>();
    }
    // Runs the action of a tag. The returned handle is false once the action has ended.
    engine::TaskHandle Run(std::string tag) {
        // The game's tags are searched before the base tags. The result is dereferenced without a
        // check, so a tag must be in one of the two tables.
        const StatementTag* known = FindTag(GameTags(), tag);
        if (!known) known = FindTag(BaseTags(), tag);
        // The fixture owns the action, because its task may go on for many frames after Run has
        // returned.
        actions.push_back(MakeAction(*known, &line, tag));
        return runner->Start(actions.back()->PerformAction());
    }
    // Creates a button with a highlight of its own, which is off.
    static engine::Object* MakeLamp(const std::string& name) {
        engine::Object* object = engine::Object::Create(name);
        object->Add<engine::Button>();
        engine::Object* light = engine::Object::CreateInactive("Light", object);
        light->Add<HighlightComponent>();
        return object;
    }
    // Reads the light's own flag and not whether it can be seen, so the answer also holds while
    // the lamp itself is hidden.
    static bool IsLit(const engine::Object* object) { return object->Child("Light")->ActiveSelf(); }

    engine::Component* runner = nullptr;
    // The order of these members matters: line is given the address of dialogue, and the actions
    // that of line. Members are destroyed in reverse, so the actions go first.
    const DialogueData data;
    Dialogue dialogue{data};
    Statement line{&dialogue};
    std::vector<std::unique_ptr<StatementActionBase>> actions;
};

TEST_F(StatementActionsTest, AHighlightWaitsForItsObject) {
    const engine::TaskHandle waiting = Run("<hl=Lamp|true>");
    engine::Loop::RunFrames(5);
    EXPECT_TRUE(waiting);
    engine::Object* lamp = MakeLamp("Lamp");
    engine::Loop::RunFrames(3);
    EXPECT_FALSE(waiting);
    EXPECT_TRUE(IsLit(lamp));
    // Switching off is done within the call, so no frames are run before the light is checked.
    EXPECT_FALSE(Run("<hl=Lamp|false>"));
    EXPECT_FALSE(IsLit(lamp));

    Run("<hl=Lamp|true>");
    engine::Loop::RunFrames(3);
    // The lamp is hidden while lit. Switching off must still reach it, or the old highlight would
    // come back with the lamp.
    lamp->SetActive(false);
    Run("<hl=Lamp|false>");
    EXPECT_FALSE(IsLit(lamp)) << "the lamp must stay dark when it is shown again";

    EXPECT_FALSE(Run("<hl=Nothing|false>")) << "there is nothing to switch off";
    EXPECT_FALSE(Run("<hl=Nothing|true|false>")) << "the tag says not to wait";
    const engine::TaskHandle in_vain = Run("<hl=Nothing|true>");
    // Forty turns of one 0.25-second step and 60 frames make 10 seconds in long steps plus 2400
    // frames, by which the wait must have given up.
    for (int second = 0; second < 40; ++second) engine::Loop::Step(0.25), engine::Loop::RunFrames(60);
    EXPECT_FALSE(in_vain) << "the wait has a time limit";
}

TEST_F(StatementActionsTest, TokensDecideWhetherACreatureIsHighlightedAndCanBeTapped) {
    SignIn();
    // The player gets 3 tokens for creature 7. A tag that asks for 5 isn't met, while one that
    // asks for exactly 3 is.
    DataLayer::Instance()->UserCurrencyData->AddMonsterToken(7, 3);
    const engine::Object* monster = MakeLamp("Monster7");
    EXPECT_FALSE(Run("<hlvta=7,5|true>"));
    EXPECT_FALSE(IsLit(monster));
    Run("<hlvta=7,3|true>");
    engine::Loop::RunFrames(3);
    EXPECT_TRUE(IsLit(monster));

    const auto* button = monster->Get<engine::Button>();
    // With enough tokens the button takes the value after the bar, otherwise the opposite. So
    // 7,5|false gives true: 3 is less than 5, and the opposite of false is true.
    const std::pair<const char*, bool> cases[] = {{"<ebita=7,5|true>", false},
                                                  {"<ebita=7,3|true>", true},
                                                  {"<ebita=7,5|false>", true},
                                                  {"<ebita=7,3|false>", false}};
    for (const auto& [tag, works] : cases) {
        Run(tag);
        engine::Loop::RunFrames(3);
        EXPECT_EQ(button->Interactable(), works) << tag;
    }
}

TEST_F(StatementActionsTest, AColumnOfTheBoardIsHighlighted) {
    engine::Object* column = engine::Object::Create("Column3");
    engine::Object* light = engine::Object::CreateInactive("Look", column);
    // The light is called Look and not Light, so it can only be found through this field.
    column->Add<DropColumnContainer>()->TutorialHighlight = light;
    Run("<column=Column3>");
    EXPECT_TRUE(light->ActiveSelf());
    // Without a value the tag switches on, and False may be written with a capital. A column that
    // doesn't exist ends the action at once, whereas a highlight would wait for its object.
    Run("<column=Column3|False>");
    EXPECT_FALSE(light->ActiveSelf());
    EXPECT_FALSE(Run("<column=Column9>"));
}

TEST_F(StatementActionsTest, ADialogueChangesTheScreenAndWaitsForIt) {
    StartGame();
    // This wait starts before the change, so it has to last through it. Waiting for the state that
    // is already current ends at once.
    const engine::TaskHandle there = Run("<waitstate=MonsterCollection>");
    EXPECT_FALSE(Run("<waitstate=" + std::string(StateManager::CurrentState().Name()) + ">"));
    // An unknown state must do no harm: the change on the next line still has to work.
    Run("<state=Nowhere>");
    Run("<state=MonsterCollection>");
    EXPECT_TRUE(GameTest::RunUntil([&] { return !there; }));
    EXPECT_TRUE(StateManager::IsState<State::MonsterCollection>());
}

TEST_F(StatementActionsTest, ADialogueShowsABuildingOfTheTown) {
    StartGame();
    Open<State::Hub>();
    const engine::Object& camera = *HubController::Instance()->HubCamera->CameraHandle;
    // A copy, because camera is a reference whose position changes during the look.
    const engine::Vec3 before = camera.LocalPosition();
    const engine::TaskHandle look = Run("<hub_cam=GeneratorFuel>");
    ASSERT_TRUE(GameTest::RunUntil([&] { return !look; }));
    EXPECT_GT(Length(camera.LocalPosition() - before), 5) << "the camera should have moved to the building";
}

TEST_F(StatementActionsTest, ABattleSelectionOpensAlsoForANodeOffScreen) {
    player = TestPlayer::Experienced();
    StartGame();
    Open<State::Map>();
    RunUntilCalm();
    const Node& node = *MapManager::Instance()->LoadedChapter()->Nodes.at(2);
    // Makes sure that the tag does the selecting, and that the node wasn't selected beforehand.
    ASSERT_FALSE(node.IsSelected);
    Run("<goto_battleselect=" + std::to_string(node.PID()) + ">");
    EXPECT_TRUE(GameTest::RunUntil([] { return StateManager::IsState<State::BattleSelect>(); }));
}

TEST_F(StatementActionsTest, AButtonOfTheRegisterCanBeDisabled) {
    StartGame();
    Open<State::MonsterCollection>();
    MonsterCollectionSystem::Instance()->SetState(CollectionState::MonsterDex, true);
    ASSERT_TRUE(GameTest::RunUntil([] { return engine::Object::FindFirst<MonsterDexItem>() != nullptr; }));
    const engine::Object* kind = engine::Object::FindFirst<MonsterDexItem>()->GetObject();
    // The ID is cut out of the object's name: Monster13 gives 13. The tag then asks for 100000
    // tokens, more than this player has, so the button goes off.
    const std::string pid = kind->Name().substr(std::string("Monster").size());
    Run("<ebita=" + pid + ",100000|true>");
    engine::Loop::RunFrames(3);
    EXPECT_FALSE(kind->Get<engine::Button>()->Interactable());
}

TEST_F(StatementActionsTest, AClearedTeamKeepsTheFirstCreature) {
    player = TestPlayer::Experienced();
    StartGame();
    Open<State::MonsterCollection>();
    EXPECT_FALSE(Run("<clear_team>"));
    engine::Loop::RunFrames(2);
    const auto& places = MonsterCollectionSystem::Instance()->TeamsPanelComponent->TeamPanel->TeamMemberPanels;
    ASSERT_TRUE(places.at(0)->MemberMonsterData);
    EXPECT_EQ(places[0]->MemberMonsterData->MUID, 0);
    EXPECT_FALSE(places.at(1)->MemberMonsterData);
}

TEST_F(StatementActionsTest, ACreatureThatJoinsTakesAFreePlace) {
    for (const unsigned kind : {1u, 13u, 13u}) player.AddMonster(kind);
    // The bars separate three teams and the commas their places, and -1 is a free place. Only
    // creature 0 is in the first team.
    player.user->teams = "0,-1,-1|-1,-1,-1|-1,-1,-1";
    StartGame();
    // Returns a copy of the members, read anew at each call, so every check sees the team as it is
    // then.
    const auto team = [] { return DataLayer::Instance()->UserGameData->UserTeamData.GetCurrentTeamData()->Members; };
    // Two creatures of kind 13 are owned, but only number 1 joins. The second time changes
    // nothing, although a place and another creature of that kind are free.
    for (int time = 0; time < 2; ++time) {
        EXPECT_FALSE(Run("<join=13>"));
        EXPECT_EQ(team(), std::vector({0, 1, -1}));
    }
    EXPECT_FALSE(Run("<join=4>")) << "the player has no such creature";
    EXPECT_EQ(team(), std::vector({0, 1, -1}));
}

TEST_F(StatementActionsTest, TutorialsWorkInTheArenaToo) {
    player = TestPlayer::Experienced();
    StartGame();
    player.ChooseRival();
    StateManager::ChangeState<State::BattlePvP>();
    ASSERT_TRUE(GameTest::RunUntil(
        [] { return !PvPBattleLoader::IsNull() && PvPBattleLoader::Instance()->IsPostBattleInitialized; }));
    // The tags are tried on the arena's combat system through its base class.
    CombatSystemBase& fight = *PvPTeamCombatSystem::TypedInstance();
    const CombatantBase& first = *fight.PlayerTeam->Combatants[0];
    const int health = first.CurrentHealth();
    EXPECT_FALSE(Run("<mon_damage=5|0>"));
    EXPECT_LT(first.CurrentHealth(), health);

    ASSERT_TRUE(GameTest::RunUntil([&] { return fight.TypedCombatFlow->HasTurnBegun; }));
    // The wait for a switch can end in two ways: the helper's tab becomes usable, or the helper is
    // defeated. Without the second, a dialogue would wait for a tab that can't be tapped any more.
    for (const bool is_defeated : {false, true}) {
        CombatantBase& helper = *fight.PlayerTeam->Combatants[is_defeated ? 2 : 1];
        helper.TagTab->Button->SetInteractable(false);
        const engine::TaskHandle switching = Run(is_defeated ? "<tag=2>" : "<tag=1>");
        // The turn goes to 1 and back to 0 while the tab is still off. Neither may end the wait,
        // and the release below happens with the index at 0.
        for (const int turn : {1, 0}) {
            fight.TypedCombatFlow->ActiveTeamIndex = turn;
            engine::Loop::RunFrames(2);
        }
        EXPECT_TRUE(switching) << "a tap couldn't switch yet, either";
        is_defeated ? helper.SetCurrentHealth(0) : helper.TagTab->Button->SetInteractable(true);
        engine::Loop::RunFrames(2);
        EXPECT_FALSE(switching) << is_defeated;
    }
    Run("<hidetabs>");
    EXPECT_FALSE(fight.PlayerTeam->TagTabsBottomAnchor->ActiveSelf());

    TutorialSystem& tutorials = *TutorialSystem::Instance();
    // The shipped tutorials are cleared away, which leaves tea and its single phase drink as the
    // only ones.
    tutorials.Phases = {};
    tutorials.Tutorials = {};
    tutorials.SetTutorials(*engine::FromJson<TutorialsData>(R"({"Tutorials": [{"ID": "tea", "Index": 99,
        "DialogueID": "None", "Phases": [{"ID": "drink", "CompletionTypeString": "BattleBoosterUsed"}]}]})",
                                                            "lessons"));
    ASSERT_TRUE(tutorials.LoadTutorial("tea", true));
    tutorials.StartTutorialPhase("drink");
    // The event is raised on the arena's system, and must complete the phase whose
    // CompletionTypeString has the same name.
    fight.BattleBoosterUsed.Raise();
    EXPECT_TRUE(tutorials.GetPhaseData("drink")->Complete);
    // The mode is global and would carry over into the tests that follow.
    Global::BattleMode = BattleModeType::Regular;
}

}  // namespace
}  // namespace game
