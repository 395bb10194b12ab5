// The map with the chapters that ship, as the player sees it from battle to battle.

#include "battle/select/battle_select_view.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "core/input_gate.h"
#include "data/rules/lookup.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "game_test.h"
#include "map/camera/map_camera_controller.h"
#include "map/chapter_map.h"
#include "map/farming.h"
#include "map/fx/area_fog_controller.h"
#include "map/fx/map_section_reveal_controller.h"
#include "map/hud/cave_crawler.h"
#include "map/hud/cavern_progress.h"
#include "map/land/map_lens.h"
#include "map/land/traveller.h"
#include "map/map_manager.h"
#include "map/map_tap_area.h"
#include "map/node.h"
#include "map/node_icons.h"
#include "map/path/path_manager.h"
#include "map/path/scrollable_path_controller.h"
#include "map/props/interactive_controller.h"
#include "map/props/path_blockers.h"
#include "navigation/screen_transition.h"
#include "shop/daily_subscription_items.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {
namespace {

// The accessors look up the map, the chapter and the node at each call, so tests can use them
// after a change of chapter. They may be called only while a chapter is loaded, and node() only
// for a PID that this chapter contains.
class MapTest : public GameTest {
protected:
    MapManager& map() { return *MapManager::Instance(); }
    ChapterMap& chapter() { return *map().LoadedChapter(); }
    Node& node(int pid) { return *chapter().FindNode(pid); }

    // Sets up a player who has won the story's battles before this one.
    void HasComeTo(int battle) {
        // Wins battles 0 to battle - 1 with medals of changing quality. After HasComeTo(5), battle
        // 5 is the next one.
        for (int won = 0; won < battle; ++won)
            player.user->BattleProgressT1.SetBattleMedal(won, MedalQuality(1 + won % 3));
        // The medals were written directly into the progress, so the totals have to be derived
        // from them again.
        player.user->InferMedalCounts();
    }

    // Starts the game and wins this battle. The player is in the town, so the map hasn't shown the victory yet.
    void HasJustWon(int battle) {
        // The first visit to the map lets earlier node openings finish. The victory is recorded
        // afterwards in the town, so the next visit has exactly this one to show.
        HasComeTo(battle);
        StartGame();
        Open<State::Map>();
        ASSERT_TRUE(RunUntil([&] { return !chapter().IsNodeUnlockRunning(); }));
        Open<State::Hub>();
        DataLayer::Instance()->UserGameData->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
    }

    // Enters the map with enough medals for a distant gate, and waits for the camera cut that shows it.
    void SeesTheCameraCut() {
        // 28 bronze medals count 28, too few for the gate at 40. The 12 battles that are raised to
        // gold later add two each, which makes 52.
        for (int battle = 0; battle < 28; ++battle)
            player.user->BattleProgressT1.SetBattleMedal(battle, MedalQuality::Bronze);
        player.user->InferMedalCounts();
        StartGame();
        Open<State::Map>();
        UserData& user = *DataLayer::Instance()->UserGameData;
        for (int battle = 0; battle < 12; ++battle)
            user.SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
        // The medals were won while the map was open. Leaving and entering it again makes it
        // compare the new total with the gate.
        Open<State::Hub>();
        Open<State::Map>();
        ASSERT_TRUE(RunUntil(IsDark));
    }
    // Both conditions are needed: the image can be active but transparent, or keep its colour
    // while a parent is inactive.
    static bool IsDark() {
        const engine::Image& dark = *CavernProgress::Instance()->FullScreenBlocker;
        return dark.Color().a > 0 && dark.GetObject()->ActiveInHierarchy();
    }
};

TEST_F(MapTest, EveryChapterHasAllItsNodes) {
    HasComeTo(84);
    StartGame();
    const auto& chapters = map().PersistentChapterData;
    for (size_t i = 0; i < chapters.Size(); ++i) {
        const auto& [pid, data] = chapters.At(i);
        SCOPED_TRACE("chapter " + std::to_string(pid));
        // Goes to the fifth node, or to the last one in a shorter chapter. Travelling there makes
        // the map load that chapter.
        map().TravelToNode(data->PersistentNodeData.At(std::min<size_t>(data->PersistentNodeData.Size() - 1, 4)).first);
        ASSERT_TRUE(RunUntil([&, pid = pid] {
            return map().LoadedChapter() && map().Initialised && chapter().ChapterData()->PID == pid;
        }));
        ASSERT_TRUE(RunUntil([] { return !ScreenTransition::Instance()->IsTransitionActive(); }));
        for (const auto& [node_pid, node] : data->PersistentNodeData)
            EXPECT_TRUE(chapter().FindNode(node_pid)) << "the map lacks node " << node_pid;
        // The loop above finds missing nodes, and the equal counts rule out additional ones.
        EXPECT_EQ(chapter().Nodes.size(), data->PersistentNodeData.Size());
        RunUntilCalm();
        TakePicture("chapter_" + std::to_string(pid));
    }
}

TEST_F(MapTest, ANewPlayerSeesTheFirstNodeOpen) {
    StartGame();
    ASSERT_EQ(StateManager::CurrentState(), State::Map());
    for (int i = 0; i < 16; ++i) {
        // The numbers start at 10 so that all names have two digits and the pictures sort in
        // order.
        TakePicture("new_" + std::to_string(10 + i));
        engine::Loop::RunFrames(8);
    }
    ASSERT_TRUE(RunUntil([&] { return !node(0).IsUnlockPending(); }));
    EXPECT_EQ(node(0).PersistentData->State, NodeState::Unlocked);
    EXPECT_EQ(node(1).PersistentData->State, NodeState::Locked);
}

// The tap area of the previous node reaches up to the swords.
TEST_F(MapTest, TheSwordsOnASignOpenTheBattleSelection) {
    HasComeTo(2);
    StartGame();
    // The sign appears before the node has finished opening, and a tap during the opening might
    // not count.
    ASSERT_TRUE(RunUntil([&] { return engine::Object::Find("Swords") && !chapter().IsNodeUnlockRunning(); }));
    RunUntilCalm();
    const auto& swords = *engine::Object::Find("Swords")->Get<engine::RectTransform>();
    const engine::Rect area = swords.Area();
    // Takes the middle of the icon's own area and converts it to the screen, so the tap hits the
    // swords and not just some part of the sign.
    const engine::Vec2 at = swords.OnScreen() * engine::Vec2{area.x + area.width / 2, area.y + area.height / 2};
    engine::Gestures::TouchDown(at);
    engine::Loop::Step();
    engine::Gestures::TouchUp(at);
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::BattleSelect>(); }));
}

// If the map began in another part of the chapter, the music of that part would be prepared first.
TEST_F(MapTest, OpensInThePartOfTheNextBattle) {
    HasComeTo(24);
    StartGame();
    std::vector<int> parts;
    map().SubchapterChangedEvent.Add(&map(), [&](const MapTransitionEventArgs& e) {
        // Negative IDs name no part of the chapter and are left out.
        if (e.CurrentSubchapterId >= 0) parts.push_back(e.CurrentSubchapterId);
    });
    // With -1 there is no target node, so the map has to choose the place by the player's progress
    // when it reloads.
    map().SetTargetNode(-1, false);
    map().Start(map().Reload());
    ASSERT_TRUE(RunUntil([&] { return !parts.empty(); }));
    engine::Loop::RunFrames(60);
    EXPECT_GT(map().CurrentSubchapterPID(), chapter().ChapterData()->SubchapterPIDs[0]);
    // Each event must name the part where the map ends up. A short stop in another part would add
    // a different ID, and the count would be smaller than the list.
    EXPECT_EQ(std::ranges::count(parts, map().CurrentSubchapterPID()), long(parts.size()));
    // The handler refers to a local list, which is gone after this test.
    map().SubchapterChangedEvent.RemoveAll(&map());
}

TEST_F(MapTest, AVictoryOpensTheNextNode) {
    HasComeTo(5);
    StartGame();
    RunUntilCalm();
    EXPECT_EQ(map().CurrentNodeIndex, 5);
    const std::string medals = CavernProgress::Instance()->MedalCount->Content();
    DataLayer::Instance()->UserGameData->SetBattleProgressBit(5, BattleTier::Normal, true, MedalQuality::Gold);
    // No frame runs between the change and this check, so the counter has to be updated by the
    // change itself.
    EXPECT_NE(CavernProgress::Instance()->MedalCount->Content(), medals);
    // These three calls do what a return from the battle does: they name the node that was just
    // won, set up the chapter again, and move the camera there.
    map().SetTargetNode(5, false);
    chapter().Reinitialise();
    chapter().UpdateNodeCamera(5, {});
    for (int i = 0; i < 24; ++i) {
        TakePicture("win_" + std::to_string(10 + i));
        engine::Loop::RunFrames(6);
    }
    EXPECT_EQ(node(5).PersistentData->State, NodeState::Cleared);
    EXPECT_EQ(node(6).PersistentData->State, NodeState::Unlocked);
    EXPECT_EQ(map().CurrentNodeIndex, 6);
    EXPECT_EQ(node(6).LightingRevealController->CurrentLightmapBlend, 1)
        << "the mist should have lifted from the new node";
}

// After this boss, the next node is in another chapter.
TEST_F(MapTest, TheConversationAfterABossComesBeforeTheNextChapter) {
    // The helper's own assertions end only the helper. This wrapper ends the test as well if the
    // preparation fails.
    ASSERT_NO_FATAL_FAILURE(HasJustWon(14));
    std::vector<std::string> dialogues;
    DialogueSystem& system = *DialogueSystem::Instance();
    system.DialogueStartedEvent.Add(&system, [&](const auto& e) { dialogues.push_back(e.DialogueID); });
    Open<State::Map>();
    Press("Latest");
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::BattleSelect>(); }));
    // The order counts: first the conversation that follows the boss, then the one that opens the
    // next chapter, and only then the battle selection for node 15.
    EXPECT_EQ(dialogues, (std::vector<std::string>{"back_of_the_stone", "filing_hills"}));
    EXPECT_EQ(Node::SelectedNode->PID(), 15);
}

// Clouds stand behind a boss until it is defeated. They must not return when the player wins gold there later.
TEST_F(MapTest, TheCloudsBehindADefeatedBossDontReturn) {
    HasComeTo(3);
    // HasComeTo() has given battle 2 the highest of its three qualities. Bronze leaves room for
    // the gold that comes later.
    player.user->BattleProgressT1.SetBattleMedal(2, MedalQuality::Bronze);
    StartGame();
    Open<State::Map>();
    ASSERT_TRUE(RunUntil([&] { return map().IsCalm(); }));
    Open<State::Hub>();
    DataLayer::Instance()->UserGameData->SetBattleProgressBit(2, BattleTier::Normal, true, MedalQuality::Gold);
    map().TargetNodeID = 2;
    Open<State::Map>();
    const auto* clouds = node(2).GetObject()->Parent()->GetInChildren<AreaFogController>();
    ASSERT_TRUE(clouds);
    // The clouds are checked each time the condition is polled, so even a brief return is noticed.
    // HasFailure() ends the wait, or the same failure would be reported again and again.
    EXPECT_TRUE(RunUntil([&] {
        EXPECT_EQ(clouds->darken, 0);
        return node(2).PersistentData->State == NodeState::Cleared || HasFailure();
    }));
}

TEST_F(MapTest, ATapOnALockedGateShowsAMessage) {
    // Five gold medals count 15, one silver 2 and the remaining 22 bronze 22. The total of 39 is
    // one short of the 40 that the gate asks for.
    for (int won = 0; won < 28; ++won)
        player.user->BattleProgressT1.SetBattleMedal(won, won < 5 ? MedalQuality::Gold : MedalQuality::Bronze);
    player.user->BattleProgressT1.SetBattleMedal(5, MedalQuality::Silver);
    player.user->InferMedalCounts();
    ASSERT_EQ(player.user->medals(), 39);
    StartGame();
    Open<State::Map>();
    node(1005).TryShowBattleSelect(true);
    const auto is_told = [] { return ToolTipManager::Instance()->IsShowing; };
    EXPECT_TRUE(RunUntil(is_told));
    EXPECT_TRUE(StateManager::IsState<State::Map>());
}

TEST_F(MapTest, AnotherDifficultyOpensAtThePlayersProgressThere) {
    HasComeTo(20);
    StartGame();
    Open<State::Map>();
    EXPECT_EQ(map().CurrentNodeIndex, 20);
    const CavernProgress& hud = *CavernProgress::Instance();
    EXPECT_FALSE(hud.DiffucultyHard->ActiveSelf() || hud.DiffucultyExtreme->ActiveSelf());
    Open<State::Hub>();
    DataLayer::Instance()->UserGameData->SetCurrentBattleTier(BattleTier::Hard);
    Open<State::Map>();
    // The player has won nothing at this difficulty, so the map opens at the first node and not at
    // 20.
    EXPECT_EQ(map().CurrentNodeIndex, 0);
    EXPECT_TRUE(hud.DiffucultyHard->ActiveSelf() && !hud.DiffucultyExtreme->ActiveSelf());
}

// The team can change while another screen is open: a new player first fights with a borrowed creature, and then
// chooses their own.
TEST_F(MapTest, TheFirstCreatureOfTheTeamStandsOnTheMap) {
    player = TestPlayer::Experienced();
    StartGame();
    Open<State::Map>();
    const auto* traveller = chapter().GetObject()->GetInChildren<Traveller>(true);
    ASSERT_TRUE(traveller);
    // The creature's name can be read once its stage is shown. Comparing before that could find a
    // difference that has nothing to do with the team.
    ASSERT_TRUE(RunUntil([&] { return traveller->stage->ActiveInHierarchy(); }));
    const std::string before = traveller->body->Creature();
    Open<State::MonsterCollection>();
    // Another creature moves to the front of the team while the map isn't shown. The map must
    // notice this when it opens, since nothing tells it here.
    UtilityMethods::User()->UserTeamData.Teams.at(0).Members = {1, 0, -1};
    Open<State::Map>();
    engine::Loop::RunFrames(2);
    EXPECT_NE(traveller->body->Creature(), before);
}

// The victory also opens a side node, whose battle is not offered: the player has to tap the node.
TEST_F(MapTest, TheNextBattleOfTheStoryIsOffered) {
    ASSERT_NO_FATAL_FAILURE(HasJustWon(7));
    // This switch is static and outlives the test. It is therefore turned off below, before the
    // first assertion that could leave the test.
    Node::OffersItsBattle = true;
    StateManager::ChangeState<State::Map>();
    // If this becomes true, a popup could open at the same time as the battle selection.
    bool was_calm = false;
    const bool is_offered = RunUntil([&] {
        // Once true, this stays true, so a single calm moment between the opening of the node and
        // the battle selection is enough to fail the test.
        was_calm = was_calm || (StateManager::IsState<State::Map>() && map().IsCalm());
        return StateManager::IsState<State::BattleSelect>();
    });
    Node::OffersItsBattle = false;
    ASSERT_TRUE(is_offered);
    EXPECT_FALSE(was_calm);
    EXPECT_EQ(Node::SelectedNode->PID(), 8);
    // The side node must be open as well, although its battle wasn't the one on offer.
    EXPECT_EQ(map().PersistentChapterData[1]->FindNode(1000)->State, NodeState::Unlocked);
}

TEST_F(MapTest, ThePlayerCanLeaveWhileANodeOpens) {
    ASSERT_NO_FATAL_FAILURE(HasJustWon(7));
    Open<State::Map>();
    // Limited input is the sign that the opening has begun. The way to the town must still be
    // permitted at that moment.
    ASSERT_TRUE(RunUntil([] { return EventSystemSingleton::Instance()->InputLimited; }));
    EXPECT_TRUE(EventSystemSingleton::PermitInput("Hub"));
    EXPECT_TRUE(chapter().IsAnyNodePlaying())
        << "the map must know that a node is opening, or another one could open its battle selection";
    // Leaving interrupts the opening. The next visit has to complete it and must not leave node 8
    // locked.
    Open<State::Hub>();
    Open<State::Map>();
    EXPECT_TRUE(RunUntil([&] { return node(8).PersistentData->State == NodeState::Unlocked; }));
}

// The player turns back while the camera is still on its way to the new node.
TEST_F(MapTest, TheMapOpensWhereThePlayerLeftItEvenAfterAVictory) {
    ASSERT_NO_FATAL_FAILURE(HasJustWon(7));
    Open<State::Map>();
    ASSERT_TRUE(RunUntil([&] {
        // Turns the wheel at each poll, against the camera's own movement towards the new node,
        // until the player is clearly behind it.
        engine::Input::Wheel(engine::Device().screen_size * engine::Vec2{0.5f, 0.75f}, {0, -1});
        return map().CurrentNodeIndex < 6;
    }));
    ASSERT_TRUE(RunUntil([&] { return map().IsCalm(); }));
    // The place is read only when the map is calm, because the index can still change while the
    // camera rolls on.
    const int place = map().CurrentNodeIndex;
    Open<State::MonsterCollection>();
    Open<State::Map>();
    engine::Loop::RunFrames(60);  // time for the camera to move on to the new node
    EXPECT_EQ(map().CurrentNodeIndex, place);
}

TEST_F(MapTest, NoBattleIsOfferedWhileAMenuIsOpen) {
    ASSERT_NO_FATAL_FAILURE(HasJustWon(7));
    for (const std::string entry : {"", "Bag", "Letters"}) {
        SCOPED_TRACE("Menu " + entry);
        Open<State::Hub>();
        NodeMetaData& place = *map().PersistentChapterData[1]->FindNode(8);
        // Puts node 8 back to the moment before its opening, so that each round plays the opening
        // again without another victory.
        place.State = NodeState::Locked;
        place.UnlockNodePending = true;
        Node::OffersItsBattle = true;
        Open<State::Map>();
        Press("Menu");
        if (!entry.empty()) Press(entry);
        EXPECT_TRUE(RunUntil([&] { return !place.UnlockNodePending && map().IsCalm(); }));
        // Leaves time for a battle selection that comes late. NextState() then also shows a change
        // that has begun but isn't complete.
        engine::Loop::RunFrames(30);
        Node::OffersItsBattle = false;
        EXPECT_EQ(StateManager::NextState(), State::Map());
    }
}

// If the camera went past the node, it would turn around there and look back.
TEST_F(MapTest, LongFramesDontMoveTheCameraPastAnOpeningNode) {
    ASSERT_NO_FATAL_FAILURE(HasJustWon(6));
    Open<State::Map>();
    const PathController& path = *MapCameraController::Instance()->ActivePathController;
    // The point on the path belongs to the node's parent. Its distance is measured along the path,
    // like that of the camera's follower, so the two can be compared.
    const float place = node(7).GetObject()->Parent()->Get<SplinePoint>()->Distance;
    float furthest = 0;
    for (int frame = 0; frame < 40; ++frame) {
        // Steps of 0.15 seconds are several times as long as usual. Forty of them make six
        // seconds, enough for the whole move.
        engine::Loop::Step(0.15);
        // The final position alone wouldn't reveal a camera that went too far and came back, so
        // the maximum is kept.
        furthest = std::max(furthest, path.Follower->Distance());
    }
    EXPECT_EQ(map().CurrentNodeIndex, 7);
    EXPECT_NEAR(furthest, place, 0.01f);
}

TEST_F(MapTest, TravellingToTheCurrentNodeDoesntMoveTheCamera) {
    HasComeTo(8);
    StartGame();
    Open<State::Map>();
    ASSERT_TRUE(RunUntil([&] { return map().IsCalm() && map().CurrentNodeIndex == 8; }));
    // The camera can still drift a little after the map is calm. It has to rest before its
    // position is taken for comparison.
    engine::Loop::RunFrames(150);
    const engine::Object& eye = *engine::Object::FindWithTag("map_camera");
    const engine::Vec3 before = eye.Position();
    map().TravelToNode(8);
    for (int frame = 0; frame < 20; ++frame) {
        engine::Loop::Step();
        // Compares with the starting point and not with the previous frame, so a slow movement
        // adds up and is found too.
        EXPECT_LT(Length(eye.Position() - before), 0.1f) << frame;
    }
}

// The player can be far away from the gate when they have enough medals for it.
TEST_F(MapTest, TheCameraShowsAGateThatOpensForEnoughMedals) {
    for (int battle = 0; battle < 28; ++battle)
        player.user->BattleProgressT1.SetBattleMedal(battle, MedalQuality::Bronze);
    player.user->InferMedalCounts();
    StartGame();
    Open<State::Map>();
    const engine::Object& gate = *node(1005).GetObject()->Parent()->Child("Gate");
    // 28 bronze medals count 28, and this gate asks for 40.
    EXPECT_EQ(gate.Child("Toll/Count")->Get<engine::Text>()->Content(), "28/40");
    EXPECT_EQ(gate.Get<engine::Animator>()->StateName(), "Closed");
    Open<State::Hub>();
    UserData& user = *DataLayer::Instance()->UserGameData;
    // Gold counts two more than bronze, so 12 battles raise the total from 28 to 52.
    for (int battle = 0; battle < 12; ++battle)
        user.SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
    Open<State::Map>();
    const engine::Object& eye = *engine::Object::FindWithTag("map_camera");
    const float here = eye.Position().z;
    // The gate lies far away in the direction of smaller z. More than 20 units of movement show
    // that the camera has really left the player's place.
    EXPECT_TRUE(RunUntil([&] { return eye.Position().z < here - 20; }));
    EXPECT_FALSE(map().IsCalm());
    // Returns the place of the object's canvas in the drawing order. A higher number is drawn
    // later and so covers the lower ones.
    const auto depth = [](const engine::Object* thing) {
        return std::ranges::find(engine::Canvas::InOrder(), engine::Canvas::Of(thing)) -
               engine::Canvas::InOrder().begin();
    };
    EXPECT_GT(depth(CavernProgress::Instance()->FullScreenBlocker->GetObject()),
              depth(engine::Object::FindFirst<DailySubscriptionButtonController>()->GetObject()))
        << "the camera cut must cover all buttons";
    for (int i = 0; i < 4; ++i) {
        TakePicture("gate_" + std::to_string(i));
        engine::Loop::RunFrames(4);
    }
    ASSERT_TRUE(RunUntil([&] { return map().IsCalm(); }));
    // After the cut the camera must be back where the player was, and not stay at the gate.
    EXPECT_NEAR(eye.Position().z, here, 1);
    EXPECT_EQ(node(1005).PersistentData->State, NodeState::Unlocked);
    const auto& opened = *node(1005).GetObject()->Parent()->Child("Gate")->Get<engine::Animator>();
    EXPECT_EQ(opened.StateName(), "Open");
    EXPECT_TRUE(CavernProgress::Instance()->MapProgressPanel->ActiveSelf()) << "the panel must come back after the cut";
    // The name is arbitrary: it is permitted only if no limit on input is left from the cut.
    EXPECT_TRUE(EventSystemSingleton::PermitInput("Anything"));
}

// The player opens the world map during the cut, and the camera returns without being seen.
TEST_F(MapTest, ACameraCutOnlyDarkensTheMap) {
    ASSERT_NO_FATAL_FAILURE(SeesTheCameraCut());
    Press("World");
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::WorldMap>(); }));
    // The world map is checked at each poll until the gate has opened and the map is calm. The cut
    // thus goes on behind the other screen without darkening it.
    EXPECT_TRUE(RunUntil([&] {
        EXPECT_FALSE(IsDark());
        return node(1005).PersistentData->State == NodeState::Unlocked && map().IsCalm();
    }));
}

TEST_F(MapTest, ReloadingTheMapEndsTheDarknessOfACameraCut) {
    ASSERT_NO_FATAL_FAILURE(SeesTheCameraCut());
    // Reloading interrupts the cut, so the step that would normally lift the darkness may not run.
    map().Start(map().Reload());
    RunUntilCalm();
    EXPECT_FALSE(IsDark());
}

TEST_F(MapTest, TokensAtSideNodesAreFound) {
    HasComeTo(8);
    StartGame();
    Open<State::Map>();
    ASSERT_TRUE(RunUntil([&] { return !chapter().IsNodeUnlockRunning() && map().CurrentNodeIndex == 8; }));
    // Finds the monster by its place: the one whose first normal node is side node 1000. If there
    // is none, the result is 0 and the next assertion should end the test.
    const unsigned grumblemoss = [&] {
        for (const auto& [pid, places] : map().ResourceToNode)
            if (const auto* nodes = places.NodeIDsByBattleTier.Find(BattleTier::Normal))
                if (nodes->front().NodePID == 1000) return pid;
        return 0u;
    }();
    const auto place = UtilityMethods::NodeAvailableForResource(grumblemoss, BattleTier::Normal);
    ASSERT_TRUE(place && place->Node);
    EXPECT_EQ(place->Node->NodeDisplayName, "The Picnic Spot");
    // Starts from a screen outside the map, so SetTier() also has to bring the player back to the
    // map and on to the battle.
    Open<State::MonsterCollection>();
    UtilityMethods::SetTier(place->Tier, *place->Node, [] { FAIL() << "the node should be open"; });
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::BattleSelect>(); }));
    EXPECT_EQ(Node::SelectedNode->PID(), 1000);
}

TEST_F(MapTest, TheServerLearnsOfADifficultyThatIsChosenForTokens) {
    player = TestPlayer::Experienced();
    // Without this victory the battle would count as out of reach, and SetTier() would refuse it
    // through the callback below.
    player.user->SetBattleProgressBit(3, BattleTier::Hard, true, MedalQuality::Gold);
    StartGame();
    Open<State::MonsterCollection>();
    UtilityMethods::SetTier(BattleTier::Hard, {.NodePID = 3, .BattlePID = 3},
                            [] { FAIL() << "the player has won this battle before"; });
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::BattleSelect>(); }));
    // The change of difficulty happened on the device. This compares the player's state there with
    // the server's.
    ExpectServerInSync();
}

TEST_F(MapTest, TheWheelScrollsAlongThePath) {
    HasComeTo(8);
    StartGame();
    Open<State::Map>();
    ASSERT_TRUE(RunUntil([&] { return !chapter().IsNodeUnlockRunning() && map().CurrentNodeIndex == 8; }));
    const engine::Vec2 sky = engine::Device().screen_size * engine::Vec2{0.5f, 0.75f};
    // A negative turn leads back along the path, a positive one forward.
    engine::Input::Wheel(sky, {0, -1});
    EXPECT_TRUE(RunUntil([&] { return map().CurrentNodeIndex < 8; }));
    // Lets the scrolling run out. Otherwise the index could still fall after it is read, and the
    // comparison below would start from a wrong place.
    engine::Loop::RunFrames(90);
    const int place = map().CurrentNodeIndex;
    engine::Input::Wheel(sky, {0, 1});
    EXPECT_TRUE(RunUntil([&] { return map().CurrentNodeIndex > place; }));
}

// A side path begins at node 5, to the right. The drags aren't quite horizontal or vertical, as with a real finger.
TEST_F(MapTest, ASidewaysDragLeadsToTheSidePathAndTheWheelBack) {
    HasComeTo(8);
    StartGame();
    Open<State::Map>();
    // Index 0 is the main path, so any other active path is a side path.
    const auto is_beside = [] {
        return MapCameraController::Instance()->ActivePathController != PathManager::Instance()->GetPathController(0);
    };
    // Fourteen steps of {-10, 30} make a drag of 140 pixels sideways and 420 along the path, which
    // must stay on the main path. The last pull is mostly sideways. It has to come last, because
    // the wheel is then tried from the side path.
    const std::pair<engine::Vec2, bool> pulls[] = {{{-10, 30}, false}, {{-10, -30}, false}, {{-30, 3}, true}};
    for (const auto& [step, leads_in] : pulls) {
        // Each pull starts at the branch again, since the previous one may have moved the camera
        // away from it.
        chapter().ScrollToNode(5, true, {});
        ASSERT_TRUE(RunUntil([&] { return map().IsCalm(); }));
        engine::Loop::RunFrames(60);
        engine::Vec2 finger = engine::Device().screen_size * engine::Vec2{0.8f, 0.5f};
        engine::Input::Press(finger);
        for (int i = 0; i < 14; ++i) {
            engine::Loop::Step(1 / 60.0);
            engine::Input::Move(finger = finger + step);
        }
        engine::Loop::Step(1 / 60.0);
        engine::Input::Release(finger);
        EXPECT_EQ(is_beside(), leads_in) << step.x << " " << step.y;
    }
    // The first turn comes too early and must change nothing. After another 120 frames the same
    // turn leads back to the main path.
    for (const bool counts : {false, true}) {  // input is ignored during the first second on a side path
        engine::Input::Wheel(engine::Device().screen_size * 0.5f, {0, 1});
        engine::Loop::RunFrames(120);
        EXPECT_EQ(is_beside(), !counts);
    }
}

// From a lost battle, the player can go straight to another screen. The map is then loaded behind that screen.
TEST_F(MapTest, TokenBattlesStayOpenAfterADefeat) {
    HasComeTo(8);
    StartGame();
    Open<State::Hub>();
    StateManager::ChangeState(State::MonsterCollection(), State::Map());
    ASSERT_TRUE(
        RunUntil([] { return StateManager::IsState<State::MonsterCollection>() && !StateManager::IsChangingState(); }));
    UtilityMethods::SetTier(BattleTier::Normal, {.NodePID = 3, .BattlePID = 3},
                            [] { FAIL() << "the player has won this battle before"; });
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::BattleSelect>(); }));
    EXPECT_EQ(Node::SelectedNode->PID(), 3);
    // The map was loaded while another screen covered it. The nodes behind the player must have
    // been marked as passed all the same.
    EXPECT_GE(node(7).NodeUI->CurrentState, NodeState::Passed);
}

TEST_F(MapTest, AnInterruptedOpeningIsCompletedAtTheNextVisit) {
    HasComeTo(5);
    StartGame();
    Open<State::Map>();
    // The opening is interrupted at four different moments, from its first frame to well into the
    // animation.
    for (const int frames : {1, 15, 28, 60}) {
        // Each round wins one more battle, so the number is read again and the rounds move on
        // along the path.
        const int battle = BattlesDataTable::GetLatestBattlePID(BattleTier::TierCount);
        SCOPED_TRACE("after " + std::to_string(frames) + " frames, battle " + std::to_string(battle));
        Open<State::Hub>();
        DataLayer::Instance()->UserGameData->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
        Open<State::Map>();
        engine::Loop::RunFrames(frames);
        Open<State::Hub>();
        Open<State::Map>();
        ASSERT_TRUE(RunUntil([&] { return !chapter().IsNodeUnlockRunning() && !chapter().IsNodePassRunning(); }));
        // Input is limited during an opening. An interrupted one must not leave the limit behind.
        ASSERT_TRUE(RunUntil([] { return EventSystemSingleton::PermitInput("Anything"); }));
        EXPECT_TRUE(RunUntil([&] { return map().CurrentNodeIndex == battle + 1; }));
    }
}

TEST_F(MapTest, AMissedNodeOpeningIsShownAtTheNextStartWithItsConversation) {
    HasComeTo(3);
    player.user->faction = 1126841000u;
    // The record has reached node 3, but this device has only shown the opening of node 2. The
    // difference is what the map has to catch up on.
    engine::Preferences::SetInt("LastNodeOpened", 2);
    // Doesn't wait for the start to finish, so that the conversation is noticed whenever it comes.
    const engine::Async<bool> start = player.StartGame();
    EXPECT_TRUE(RunUntil([] {
        // The dialogue system may not exist yet while the game is starting, so this is checked
        // before it is used.
        const DialogueSystem* dialogues = DialogueSystem::IsNull() ? nullptr : DialogueSystem::Instance();
        return dialogues && dialogues->IsRunning() && dialogues->CurrentDialogue()->ID == "shallows";
    }));
    ASSERT_TRUE(RunUntil([&] { return !chapter().IsNodeUnlockRunning(); }));
    EXPECT_EQ(node(3).PersistentData->State, NodeState::Unlocked);
    EXPECT_EQ(engine::Preferences::GetInt("LastNodeOpened"), 3) << "otherwise the conversation would come again";
}

TEST_F(MapTest, WhatAnEarlierPlayerSawOnThisDeviceDoesntCount) {
    HasComeTo(3);
    // Both values are ahead of this player's record. If they were kept, the map would treat nodes
    // 3 to 80 as already shown. They must come down to the player's own progress, 3 and 2.
    engine::Preferences::SetInt("LastNodeOpened", 80);
    engine::Preferences::SetInt("LastNodePassed", 79);
    StartGame();
    Open<State::Map>();
    EXPECT_EQ(engine::Preferences::GetInt("LastNodeOpened"), 3);
    EXPECT_EQ(engine::Preferences::GetInt("LastNodePassed"), 2);
}

// Parameter: the last battle that was won. With 15, the player has already won the first battle of the next chapter
// without entering the map.
class OpeningTalkTest : public MapTest, public testing::WithParamInterface<int> {};

TEST_P(OpeningTalkTest, ComesEvenAfterASwitchToAnotherDifficulty) {
    HasComeTo(14);
    player.user->faction = 1126841000u;
    StartGame();
    Open<State::Map>();
    Open<State::Hub>();
    UserData& user = *DataLayer::Instance()->UserGameData;
    // With the parameter 14 only the boss is won, with 15 also the battle after it.
    for (int battle = 14; battle <= GetParam(); ++battle)
        user.SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
    // The first visit after the victory takes place at another difficulty. It must not use up the
    // conversation that belongs to the normal one.
    user.SetCurrentBattleTier(BattleTier::Hard);
    Open<State::Map>();
    Open<State::Hub>();
    user.SetCurrentBattleTier(BattleTier::Normal);
    Open<State::Map>();
    // The condition also plays the game: it taps through other conversations and travels on when
    // the map is calm. It looks for the wanted conversation before it taps, because the tap could
    // close it.
    EXPECT_TRUE(RunUntil([this] {
        const DialogueSystem& dialogues = *DialogueSystem::Instance();
        if (dialogues.IsRunning() && dialogues.CurrentDialogue()->ID == "filing_hills") return true;
        engine::Finger::Tap("StatementButton");
        if (map().IsCalm() && !dialogues.IsRunning()) map().TravelToUnlockedNode();
        return false;
    }));
}

INSTANTIATE_TEST_SUITE_P(LastBattle, OpeningTalkTest, testing::Values(14, 15));

// The game was killed while the player opened the chest of a boss. Parameters: the boss and the conversation after it.
// After boss 28 the story continues in another chapter, after boss 84 it ends.
class KilledInAChestTest : public MapTest, public testing::WithParamInterface<std::pair<int, std::string>> {};

TEST_P(KilledInAChestTest, TheConversationAfterTheBossComesAtTheNextStart) {
    const auto& [boss, dialogue] = GetParam();
    // The boss itself counts as won here. The two values below say that its node was opened but
    // not yet passed: for boss 28 they are 28 and 27.
    HasComeTo(boss + 1);
    player.user->faction = 1126841000u;
    engine::Preferences::SetInt("LastNodeOpened", boss);
    engine::Preferences::SetInt("LastNodePassed", boss - 1);
    StartGame();
    Open<State::Map>();
    EXPECT_TRUE(RunUntil([&dialogue] {
        const DialogueSystem* dialogues = DialogueSystem::IsNull() ? nullptr : DialogueSystem::Instance();
        return dialogues && dialogues->IsRunning() && dialogues->CurrentDialogue()->ID == dialogue;
    }));
    // The conversation must be finished before the progress is checked, because it counts as seen
    // only then.
    ASSERT_TRUE(RunUntil([&] {
        engine::Finger::Tap("StatementButton");
        return !DialogueSystem::Instance()->IsRunning();
    }));
    engine::Loop::RunFrames(5);
    EXPECT_EQ(engine::Preferences::GetInt("LastNodePassed"), boss) << "otherwise the conversation would come again";
}

INSTANTIATE_TEST_SUITE_P(Bosses, KilledInAChestTest,
                         testing::Values(std::pair(28, "one_pen"), std::pair(84, "nightfall")));

// Taps every obstacle that waits for a tap.
void ClearTheWay() {
    for (const auto* obstacle : engine::Object::FindAll<InteractablePathBlocker>()) {
        // Obstacles whose hint isn't visible aren't ready for a tap or have already moved.
        if (!obstacle->Hint || !obstacle->Hint->ActiveInHierarchy()) continue;
        const engine::Vec3 at = MapLens::Now()->ToScreen(obstacle->GetObject()->Position() + engine::Vec3(0, 2, 0));
        engine::Gestures::TouchDown({at.x, at.y});
        engine::Loop::Step();
        engine::Gestures::TouchUp({at.x, at.y});
    }
}

// The map tells the story after some of the victories, and when a chapter begins. Here the player is at the end of one.
TEST_F(MapTest, TheConversationsOfTheStoryArePlayedInOrder) {
    HasComeTo(14);
    player.user->faction = 1126841000u;
    StartGame();
    Open<State::Map>();
    std::string told;
    const auto listen = [&told, this] {
        // Returns only after 120 quiet frames in a row. A running conversation or node animation
        // sets the count back, so a conversation that follows after a short pause isn't missed.
        for (int quiet = 0; quiet < 120; ++quiet) {
            const DialogueSystem& dialogues = *DialogueSystem::Instance();
            const ChapterMap* land = map().LoadedChapter();
            if (!land || dialogues.IsRunning() || land->IsNodePassRunning() || land->IsNodeUnlockRunning()) quiet = 0;
            // A conversation stays open for many rounds of this loop. Comparing with the end of
            // the text adds its name only once.
            if (dialogues.IsRunning() && !told.ends_with(dialogues.CurrentDialogue()->ID)) {
                told += " " + dialogues.CurrentDialogue()->ID;
                engine::Loop::RunFrames(60);
                TakePicture("story_" + dialogues.CurrentDialogue()->ID);
            }
            engine::Finger::Tap("StatementButton");
            if (StateManager::IsState<State::FullScreenPopup>()) Open<State::Map>();  // an announcement
            // An obstacle would hold up the story, because the node behind it opens only after a
            // tap.
            if (land) ClearTheWay();
            ASSERT_TRUE(RunUntil([] { return !StateManager::IsChangingState(); }));
            engine::Loop::Step();
        }
    };
    UserData& user = *DataLayer::Instance()->UserGameData;
    int next = 14;
    for (const int boss : {14, 28, 42, 55, 56, 70, 84}) {
        Open<State::Hub>();
        // The counter keeps its value from boss to boss, so each battle is won once: first 14,
        // then 15 to 28, and so on.
        for (; next <= boss; ++next) user.SetBattleProgressBit(next, BattleTier::Normal, true, MedalQuality::Gold);
        Open<State::Map>();
        listen();
        map().TravelToUnlockedNode();  // like a tap on the button that leads to the next battle
        listen();
        // The button can lead right into the battle selection. The next round has to start from
        // the map again.
        if (StateManager::IsState<State::BattleSelect>()) Open<State::Map>();
    }
    // One text holds the whole sequence, so a missing, repeated or misplaced conversation makes it
    // differ.
    EXPECT_EQ(told,
              " back_of_the_stone filing_hills one_pen chimney_row table_for_three low_water the_logbook"
              " forty_minutes early_heights please_see_reverse small_hours nightfall");
}

// Parameter: whether the player taps the node behind the obstacle, and not the obstacle.
class ObstacleTest : public MapTest, public testing::WithParamInterface<bool> {};

TEST_P(ObstacleTest, AnObstacleMovesWhenItOrItsNodeIsTapped) {
    HasComeTo(21);
    StartGame();
    Open<State::Map>();
    DataLayer::Instance()->UserGameData->SetBattleProgressBit(21, BattleTier::Normal, true, MedalQuality::Gold);
    Open<State::Hub>();
    Open<State::Map>();
    // The obstacle stands in front of node 22 and belongs to it, so the test reaches it through
    // the node.
    INodeBlocker& obstacle = *node(22).BlockingObstacle;
    ASSERT_TRUE(RunUntil([&] { return obstacle.CurrentState == UnlockableState::Active; }));
    ASSERT_TRUE(RunUntil([] { return EventSystemSingleton::PermitInput("Anything"); }))
        << "the player must be able to leave the map";
    RunUntilCalm();
    TakePicture("obstacle");
    // The victory at node 21 has been shown, but node 22 stays pending until the obstacle is gone.
    EXPECT_TRUE(node(22).IsUnlockPending());

    EXPECT_TRUE(map().IsCalm()) << "nothing may wait for the obstacle, which can stay for days";

    const auto tap = [](const engine::Object& object, float height) {
        const engine::Vec3 at = MapLens::Now()->ToScreen(object.Position() + engine::Vec3(0, height, 0));
        engine::Gestures::TouchDown({at.x, at.y});
        engine::Loop::Step();
        engine::Gestures::TouchUp({at.x, at.y});
    };
    // Node 21 lies in front of the obstacle, and its battle must still open as usual.
    tap(*node(21).GetObject(), 0);
    const auto is_choosing = [] { return StateManager::IsState<State::BattleSelect>(); };
    EXPECT_TRUE(RunUntil([&] { return is_choosing() && !StateManager::IsChangingState(); }))
        << "other battles are still open";
    Open<State::Map>();
    // The obstacle must wait for its tap again after the visit to the battle selection.
    ASSERT_TRUE(RunUntil([&] { return obstacle.CurrentState == UnlockableState::Active; }));
    RunUntilCalm();
    // The obstacle's lower edge is near node 21. Even so, a tap there must count for the obstacle.
    tap(GetParam() ? *node(22).GetObject() : *obstacle.GetObject(), 0);
    // No frame has run since the tap ended, so the map must know at once that something is in
    // progress.
    EXPECT_FALSE(map().IsCalm());
    engine::Loop::RunFrames(20);
    TakePicture("obstacle_moves");
    ASSERT_TRUE(RunUntil([&] { return !node(22).IsUnlockPending(); }));
    // Once the obstacle has moved, the camera goes on to the node without another tap.
    EXPECT_TRUE(RunUntil([&] { return map().CurrentNodeIndex == 22; }));
    EXPECT_TRUE(EventSystemSingleton::PermitInput("Anything"));
    RunUntilCalm();
    TakePicture("obstacle_passed");
    EXPECT_FALSE(obstacle.Get<MapTapArea>()->Enabled())
        << "an obstacle that has moved must not cover the node behind it";
}

INSTANTIATE_TEST_SUITE_P(ObstacleOrNode, ObstacleTest, testing::Bool());

TEST_F(MapTest, AnObstacleDoesntBlockTheWayToThePreviousChapter) {
    HasComeTo(22);
    engine::Preferences::SetInt("LastNodeOpened", 21);  // the player hasn't seen the next node open yet
    StartGame();
    Open<State::Map>();
    // The test is only meaningful while node 22 is barred, so this is made sure first.
    ASSERT_TRUE(RunUntil([&] { return map().IsBarred(22); }));
    // Node 15 is the first one of this chapter, where the arrow to the previous chapter belongs.
    map().TravelToNode(15);
    EXPECT_TRUE(RunUntil(
        [] { return CavernProgress::Instance()->PreviousChapter->GetObject()->Child("Button")->ActiveInHierarchy(); }));
}

TEST_F(MapTest, AnObstacleDoesntCallThePlayerBack) {
    HasComeTo(22);
    engine::Preferences::SetInt("LastNodeOpened", 21);  // the player hasn't seen the next node open yet
    StartGame();
    Open<State::Map>();
    // Tries one place far from the obstacle and one right in front of it. Neither visit to the
    // town may change where the player stands.
    for (const int place : {18, 21}) {
        ASSERT_TRUE(RunUntil([&] { return map().IsBarred(22); }));
        map().TravelToNode(place);
        ASSERT_TRUE(RunUntil([&] { return map().IsCalm() && map().CurrentNodeIndex == place; }));
        Open<State::Hub>();
        Open<State::Map>();
        engine::Loop::RunFrames(60);  // time for the camera to move on to the obstacle
        EXPECT_EQ(map().CurrentNodeIndex, place);
    }
    // The last round has left the player at node 21, next to the obstacle.
    node(22).BlockingObstacle->Clear();
    EXPECT_TRUE(RunUntil([&] { return map().CurrentNodeIndex == 22; }))
        << "from in front of the obstacle, the camera must follow the footprints";
}

TEST_F(MapTest, EveryButtonForTheNextBattleAlsoClearsItsObstacle) {
    HasComeTo(22);
    StartGame();
    Node::OffersItsBattle = true;
    // Travels to a starting place and checks the button's label there. Labels count from 1 and
    // PIDs from 0, so node 22 is shown as 23.
    const auto from = [this](int place) {
        map().TravelToNode(place);
        ASSERT_TRUE(RunUntil([&] { return map().IsCalm() && map().CurrentNodeIndex == place; }));
        EXPECT_EQ(TextsIn("Latest"), "23") << "the button must name the next battle";
    };
    const auto quick_battle = [] { BattleSelectView::Instance()->QuickBattleSelect(-1); };
    // The name of each case goes into the trace, so a failure says which way to the battle is
    // broken.
    const struct {
        const char* button;
        std::function<void()> press;
    } cases[] = {
        {"the map's button", [] { Press("Latest"); }},
        {"the map's tab", [] { Press("Map"); }},
        {"the map's button, from another node", [&] { from(17), Press("Latest"); }},
        {"the map's button, from a side node", [&] { from(1003), Press("Latest"); }},
        {"the map's button, from another chapter", [&] { from(5), Press("Latest"); }},
        {"the news", quick_battle},
        {"the news, in the town", [&] { Open<State::Hub>(), quick_battle(); }},
        {"a quest",
         [this] {
             Open<State::Hub>();
             map().SetTargetNode(22, true);
             StateManager::ChangeState<State::Map>();
         }},
    };
    for (const auto& [button, press] : cases) {
        SCOPED_TRACE(button);
        Open<State::Hub>();
        NodeMetaData& place = *map().PersistentChapterData[2]->FindNode(22);
        // The previous case has opened the node. Setting it back brings the obstacle into play
        // again for the next one.
        place.State = NodeState::Locked;
        place.UnlockNodePending = true;
        Open<State::Map>();
        // Each case must begin with the obstacle in place, or it would pass without clearing
        // anything.
        ASSERT_TRUE(RunUntil([&] { return map().IsBarred(22) && map().IsCalm(); }));
        press();
        ASSERT_TRUE(
            RunUntil([] { return StateManager::IsState<State::BattleSelect>() && !StateManager::IsChangingState(); }));
        EXPECT_EQ(Node::SelectedNode->PID(), 22);
        EXPECT_EQ(place.State, NodeState::Unlocked);
    }
}

TEST_F(MapTest, AnAnimalBesideThePathHopsWhenItIsTapped) {
    HasComeTo(2);
    StartGame();
    Open<State::Map>();
    ASSERT_TRUE(RunUntil([&] { return !chapter().IsNodeUnlockRunning() && map().CurrentNodeIndex == 2; }));
    RunUntilCalm();
    auto* neighbour = engine::Object::FindFirst<InteractiveController>();
    const engine::Vec3 at = MapLens::Now()->ToScreen(neighbour->GetObject()->Position() + engine::Vec3(0, 1, 0));
    // The second tap shows that the animal can hop again after it has come to rest.
    for (int tap = 0; tap < 2; ++tap) {
        engine::Gestures::TouchDown({at.x, at.y});
        engine::Loop::Step();
        engine::Gestures::TouchUp({at.x, at.y});
        engine::Loop::RunFrames(12);
        TakePicture("neighbour_" + std::to_string(tap));
        // Twelve frames after the tap the animal must have reacted. The wait that follows then
        // lets it finish before the next tap.
        EXPECT_NE(neighbour->CurrentState, InteractiveController::InteractiveState::Undeployed);
        ASSERT_TRUE(
            RunUntil([&] { return neighbour->CurrentState == InteractiveController::InteractiveState::Deployed; }));
        EXPECT_TRUE(StateManager::IsState<State::Map>());
    }
}

TEST_F(MapTest, AfterTheLastNodeAnArrowAndASignpostLeadToTheNextChapter) {
    HasComeTo(14);
    StartGame();
    Open<State::Map>();
    UserData& user = *DataLayer::Instance()->UserGameData;
    // Waits for a condition and dismisses conversations meanwhile, since they would hold up what
    // the test is waiting for.
    const auto after_the_dialogue = [](const auto& holds) {
        return RunUntil([&] {
            if (DialogueSystem::Instance()->IsRunning()) DialogueSystem::Instance()->BackButtonPressed();
            return holds();
        });
    };
    // The first round is the counter-check: before the boss is won there must be no arrow.
    for (const bool won : {false, true}) {
        if (won) user.SetBattleProgressBit(14, BattleTier::Normal, true, MedalQuality::Gold);
        if (won) user.CurrentChapterIndex = 2;
        Open<State::Hub>();
        Open<State::Map>();
        ASSERT_TRUE(after_the_dialogue([&] { return !chapter().IsNodePassRunning(); }));
        const auto shows_arrow = [] {
            return CavernProgress::Instance()->NextChapter->GetObject()->Child("Button")->ActiveInHierarchy();
        };
        if (won) EXPECT_TRUE(after_the_dialogue(shows_arrow));
        // Leaves time for an arrow that would appear late in the first round.
        engine::Loop::RunFrames(100);
        TakePicture(won ? "arrow" : "no_arrow");
        EXPECT_EQ(shows_arrow(), won);
        EXPECT_EQ(chapter().ChapterData()->PID, 1);
    }
    // The signpost leads to the next chapter, too.
    auto* signpost = engine::Object::FindFirst<CaveCrawler>();
    ASSERT_TRUE(signpost);
    // Hard comes first because it must not lead to a question. The question that Normal opens
    // stays on the screen and is confirmed after the loop.
    for (const BattleTier road : {BattleTier::Hard, BattleTier::Normal}) {
        user.SetCurrentBattleTier(road);
        const engine::Vec3 at = MapLens::Now()->ToScreen(signpost->GetObject()->Position() + engine::Vec3(0, 2, 0));
        engine::Gestures::TouchDown({at.x, at.y});
        engine::Loop::Step();
        engine::Gestures::TouchUp({at.x, at.y});
        RunUntilCalm();
        const engine::Object* question = engine::Object::Find("Confirm");
        EXPECT_EQ(question && question->ActiveInHierarchy(), road == BattleTier::Normal)
            << "the player has only reached the next chapter at normal difficulty";
    }
    TakePicture("signpost");
    Press("Confirm");
    ASSERT_TRUE(RunUntil([&] { return map().LoadedChapter() && chapter().ChapterData()->PID == 2; }));
    EXPECT_TRUE(after_the_dialogue([&] { return map().CurrentNodeIndex == 15; }));
    // With a second victory in the new chapter, the player travels back to its first node, where
    // the arrow to the previous chapter must appear.
    user.SetBattleProgressBit(15, BattleTier::Normal, true, MedalQuality::Gold);
    map().TravelToNode(15);
    RunUntilCalm();
    EXPECT_TRUE(after_the_dialogue(
        [] { return CavernProgress::Instance()->PreviousChapter->GetObject()->Child("Button")->ActiveInHierarchy(); }));
    TakePicture("arrow_back");
}

TEST_F(MapTest, SignsBehindTheCameraAreHidden) {
    HasComeTo(22);
    StartGame();
    Open<State::Map>();
    const auto alpha = [&](int index) { return node(index).NodeUI->Get<engine::CanvasGroup>()->Alpha(); };
    // The sign at the player's place must be fully visible first. Otherwise the 0 for node 15
    // could simply mean that no sign has appeared yet.
    EXPECT_TRUE(RunUntil([&] { return alpha(22) == 1; }));
    EXPECT_EQ(alpha(15), 0);
}

TEST_F(MapTest, AfterAFailedChangeOfChapterTheMapReturnsToThePreviousNode) {
    HasComeTo(20);
    StartGame();
    Open<State::Map>();
    ASSERT_TRUE(RunUntil([&] { return map().CurrentNodeIndex == 20; }));
    // Gives chapter 1 a scene that doesn't exist. Travelling from node 20 to node 5 then has to
    // load it and fails.
    const_cast<ChapterData&>(*ChaptersDataTable::Instance()->GetValue(1)).SceneName = "nowhere";
    map().TravelToNode(5);
    // Waits for the start of the transition before its end. The second condition alone would
    // already hold before anything has happened.
    ASSERT_TRUE(RunUntil([] { return ScreenTransition::Instance()->IsTransitionActive(); }));
    ASSERT_TRUE(RunUntil([] { return !ScreenTransition::Instance()->IsTransitionActive(); }));
    // The map must still show chapter 2, and the camera must go back to the node where the journey
    // began.
    EXPECT_EQ(chapter().ChapterData()->PID, 2);
    EXPECT_TRUE(RunUntil([&] { return map().CurrentNodeIndex == 20; }));
}

}  // namespace
}  // namespace game
