// The map as the player has it: with the chapters that ship, from battle to battle.

#include "battle/select/battle_select_view.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "core/input_gate.h"
#include "data/rules/lookup.h"
#include "engine/base/text.h"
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

class MapTest : public GameTest {
protected:
    MapManager& map() { return *MapManager::Instance(); }
    ChapterMap& chapter() { return *map().LoadedChapter(); }
    Node& node(int pid) { return *chapter().FindNode(pid); }

    // Has won everything before that battle.
    void HasComeTo(int battle) {
        for (int won = 0; won < battle; ++won)
            player.user->BattleProgressT1.SetBattleMedal(won, MedalQuality(1 + won % 3));
        player.user->InferMedalCounts();
    }

    // The map will open the next place once he is there.
    void HasJustWon(int battle) {
        HasComeTo(battle);
        StartGame();
        Open<State::Map>();
        ASSERT_TRUE(Run([&] { return !chapter().IsNodeUnlockRunning(); }));
        Open<State::Hub>();
        DataLayer::Instance()->UserGameData->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
    }

    // It shows him a gate that his medals open, far away.
    void SeesTheCameraCut() {
        for (int battle = 0; battle < 28; ++battle)
            player.user->BattleProgressT1.SetBattleMedal(battle, MedalQuality::Bronze);
        player.user->InferMedalCounts();
        StartGame();
        Open<State::Map>();
        UserData& user = *DataLayer::Instance()->UserGameData;
        for (int battle = 0; battle < 12; ++battle)
            user.SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
        Open<State::Hub>();
        Open<State::Map>();
        ASSERT_TRUE(Run(IsDark));
    }
    static bool IsDark() {
        const engine::Image& dark = *CavernProgress::Instance()->FullScreenBlocker;
        return dark.Color().a > 0 && dark.GetObject()->ActiveInHierarchy();
    }
};

TEST_F(MapTest, EveryChapterHasItsPlaces) {
    HasComeTo(84);
    StartGame();
    const auto& chapters = map().PersistentChapterData;
    for (size_t i = 0; i < chapters.Size(); ++i) {
        const auto& [pid, data] = chapters.At(i);
        SCOPED_TRACE("chapter " + std::to_string(pid));
        map().TravelToNode(data->PersistentNodeData.At(std::min<size_t>(data->PersistentNodeData.Size() - 1, 4)).first);
        ASSERT_TRUE(Run([&, pid = pid] {
            return map().LoadedChapter() && map().Initialised && chapter().ChapterData()->PID == pid;
        }));
        ASSERT_TRUE(Run([] { return !ScreenTransition::Instance()->IsTransitionActive(); }));
        for (const auto& [node_pid, node] : data->PersistentNodeData)
            EXPECT_TRUE(chapter().FindNode(node_pid)) << "node " << node_pid;
        EXPECT_EQ(chapter().Nodes.size(), data->PersistentNodeData.Size());
        engine::Loop::RunFrames(40);
        TakePicture("chapter_" + std::to_string(pid));
    }
}

TEST_F(MapTest, ANewPlayerSeesTheFirstPlaceOpen) {
    StartGame();
    ASSERT_EQ(StateManager::CurrentState(), State::Map());
    for (int i = 0; i < 16; ++i) {
        TakePicture("new_" + std::to_string(10 + i));
        engine::Loop::RunFrames(8);
    }
    ASSERT_TRUE(Run([&] { return !node(0).IsUnlockPending(); }));
    EXPECT_EQ(node(0).PersistentData->State, NodeState::Unlocked);
    EXPECT_EQ(node(1).PersistentData->State, NodeState::Locked);
}

// The place before it reaches up to them.
TEST_F(MapTest, TheSwordsOnItsSignLeadToTheBattle) {
    HasComeTo(2);
    StartGame();
    ASSERT_TRUE(Run([&] { return engine::Object::Find("Swords") && !chapter().IsNodeUnlockRunning(); }));
    engine::Loop::RunFrames(60);
    const auto& swords = *engine::Object::Find("Swords")->Get<engine::RectTransform>();
    const engine::Rect area = swords.Area();
    const engine::Vec2 at = swords.OnScreen() * engine::Vec2{area.x + area.width / 2, area.y + area.height / 2};
    engine::Gestures::TouchDown(at);
    engine::Loop::Step();
    engine::Gestures::TouchUp(at);
    EXPECT_TRUE(Run([] { return StateManager::IsState<State::BattleSelect>(); }));
}

// Else the music of another part would be made first.
TEST_F(MapTest, ItOpensInThePartOfTheNextBattle) {
    HasComeTo(24);
    StartGame();
    std::vector<int> parts;
    map().SubchapterChangedEvent.Add(&map(), [&](const MapTransitionEventArgs& e) {
        if (e.CurrentSubchapterId >= 0) parts.push_back(e.CurrentSubchapterId);
    });
    map().SetTargetNode(-1, false);
    map().Start(map().Reload());
    ASSERT_TRUE(Run([&] { return !parts.empty(); }));
    engine::Loop::RunFrames(60);
    EXPECT_GT(map().CurrentSubchapterPID(), chapter().ChapterData()->SubchapterPIDs[0]);
    EXPECT_EQ(std::ranges::count(parts, map().CurrentSubchapterPID()), long(parts.size()));
    map().SubchapterChangedEvent.RemoveAll(&map());
}

TEST_F(MapTest, AWonBattleOpensTheNextPlace) {
    HasComeTo(5);
    StartGame();
    engine::Loop::RunFrames(30);
    EXPECT_EQ(map().CurrentNodeIndex, 5);
    const std::string medals = CavernProgress::Instance()->MedalCount->Content();
    DataLayer::Instance()->UserGameData->SetBattleProgressBit(5, BattleTier::Normal, true, MedalQuality::Gold);
    EXPECT_NE(CavernProgress::Instance()->MedalCount->Content(), medals);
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
    EXPECT_EQ(node(6).LightingRevealController->CurrentLightmapBlend, 1) << "the mist goes back";
}

// The way on leads into another chapter there.
TEST_F(MapTest, WhoHurriesOnBehindABossFirstHearsWhatIsSaidThere) {
    ASSERT_NO_FATAL_FAILURE(HasJustWon(14));
    std::vector<std::string> talks;
    DialogueSystem& system = *DialogueSystem::Instance();
    system.DialogueStartedEvent.Add(&system, [&](const auto& e) { talks.push_back(e.DialogueID); });
    Open<State::Map>();
    Press("Latest");
    EXPECT_TRUE(Run([] { return StateManager::IsState<State::BattleSelect>(); }));
    EXPECT_EQ(talks, (std::vector<std::string>{"back_of_the_stone", "filing_hills"}));
    EXPECT_EQ(Node::SelectedNode->PID(), 15);
}

// Clouds stand behind somebody large until he is beaten: not again when the gold comes later.
TEST_F(MapTest, TheCloudsBehindABeatenBossStayAway) {
    HasComeTo(3);
    player.user->BattleProgressT1.SetBattleMedal(2, MedalQuality::Bronze);
    StartGame();
    Open<State::Map>();
    ASSERT_TRUE(Run([&] { return map().IsCalm(); }));
    Open<State::Hub>();
    DataLayer::Instance()->UserGameData->SetBattleProgressBit(2, BattleTier::Normal, true, MedalQuality::Gold);
    map().TargetNodeID = 2;
    Open<State::Map>();
    const auto* clouds = node(2).GetObject()->Parent()->GetInChildren<AreaFogController>();
    ASSERT_TRUE(clouds);
    EXPECT_TRUE(Run([&] {
        EXPECT_EQ(clouds->darken, 0);
        return node(2).PersistentData->State == NodeState::Cleared || HasFailure();
    }));
}

TEST_F(MapTest, WhoLacksASingleMedalIsToldSo) {
    for (int won = 0; won < 28; ++won)
        player.user->BattleProgressT1.SetBattleMedal(won, won < 5 ? MedalQuality::Gold : MedalQuality::Bronze);
    player.user->BattleProgressT1.SetBattleMedal(5, MedalQuality::Silver);
    player.user->InferMedalCounts();
    ASSERT_EQ(player.user->medals(), 39);
    StartGame();
    Open<State::Map>();
    node(1005).TryShowBattleSelect(true);
    const auto is_told = [] { return ToolTipManager::Instance()->IsShowing; };
    EXPECT_TRUE(Run(is_told));
    EXPECT_TRUE(StateManager::IsState<State::Map>());

    // In the window a double click asks once.
    ToolTipManager::Instance()->CloseIfShowing();
    chapter().ScrollToNode(1005, false, {});
    ASSERT_TRUE(Run([&] { return !is_told() && map().IsCalm() && node(1005).IsSelected; }));
    engine::Loop::RunFrames(60);
    engine::Input::double_tap_time = 0.4;
    for (int half = 0; half < 2; ++half) {
        const engine::Vec2 place = MapLens::Now()->ToScreen(node(1005).GetObject()->Position()).XY();
        engine::Input::Press(place);
        engine::Input::Release(place);
        engine::Loop::RunFrames(half ? 60 : 8);
    }
    engine::Input::double_tap_time = 0;
    EXPECT_TRUE(is_told());
}

TEST_F(MapTest, AHarderRoadBeginsWhereThePlayerIsOnIt) {
    HasComeTo(20);
    StartGame();
    Open<State::Map>();
    EXPECT_EQ(map().CurrentNodeIndex, 20);
    Open<State::Hub>();
    DataLayer::Instance()->UserGameData->SetCurrentBattleTier(BattleTier::Hard);
    Open<State::Map>();
    EXPECT_EQ(map().CurrentNodeIndex, 0);
}

// As when a new player has just chosen who comes along: until then somebody else was lent to him.
TEST_F(MapTest, WhoeverLeadsTheTeamStandsAtThePlayersPlace) {
    player = MadeUpPlayer::Experienced();
    StartGame();
    Open<State::Map>();
    const auto* traveller = chapter().GetObject()->GetInChildren<Traveller>(true);
    ASSERT_TRUE(traveller);
    ASSERT_TRUE(Run([&] { return traveller->stage->ActiveInHierarchy(); }));
    const std::string before = traveller->body->Creature();
    Open<State::MonsterCollection>();
    UtilityMethods::User()->UserTeamData.Teams.at(0).Members = {1, 0, -1};
    Open<State::Map>();
    engine::Loop::RunFrames(2);
    EXPECT_NE(traveller->body->Creature(), before);
}

// What lies beside the way opens, too, and waits.
TEST_F(MapTest, TheNextBattleOfTheStoryOffersItself) {
    ASSERT_NO_FATAL_FAILURE(HasJustWon(7));
    Node::OffersItsBattle = true;
    StateManager::ChangeState<State::Map>();
    bool was_calm = false;  // then a question to the player would meet the battle that is offered
    const bool is_offered = Run([&] {
        was_calm = was_calm || (StateManager::IsState<State::Map>() && map().IsCalm());
        return StateManager::IsState<State::BattleSelect>();
    });
    Node::OffersItsBattle = false;
    ASSERT_TRUE(is_offered);
    EXPECT_FALSE(was_calm);
    EXPECT_EQ(Node::SelectedNode->PID(), 8);
    EXPECT_EQ(map().PersistentChapterData[1]->FindNode(1000)->State, NodeState::Unlocked);
}

TEST_F(MapTest, WhileTheNextPlaceOpensThePlayerMayGoElsewhere) {
    ASSERT_NO_FATAL_FAILURE(HasJustWon(7));
    Open<State::Map>();
    ASSERT_TRUE(Run([] { return EventSystemSingleton::Instance()->InputLimited; }));
    EXPECT_TRUE(EventSystemSingleton::PermitInput("Hub"));
    EXPECT_TRUE(chapter().IsAnyNodePlaying()) << "no place opens its battle meanwhile";
    Open<State::Hub>();
    Open<State::Map>();
    EXPECT_TRUE(Run([&] { return node(8).PersistentData->State == NodeState::Unlocked; }));
}

TEST_F(MapTest, NoBattleIsOfferedToWhoHasOpenedSomethingElse) {
    ASSERT_NO_FATAL_FAILURE(HasJustWon(7));
    for (const std::string what : {"", "Bag", "Letters"}) {
        SCOPED_TRACE("Menu " + what);
        Open<State::Hub>();
        NodeMetaData& place = *map().PersistentChapterData[1]->FindNode(8);
        place.State = NodeState::Locked;
        place.UnlockNodePending = true;
        Node::OffersItsBattle = true;
        Open<State::Map>();
        Press("Menu");
        if (!what.empty()) Press(what);
        EXPECT_TRUE(Run([&] { return !place.UnlockNodePending && map().IsCalm(); }));
        engine::Loop::RunFrames(30);
        Node::OffersItsBattle = false;
        EXPECT_EQ(StateManager::NextState(), State::Map());
    }
}

// Else the camera would turn round there, and look back.
TEST_F(MapTest, OnASlowMachineNobodyWalksPastThePlaceThatOpens) {
    ASSERT_NO_FATAL_FAILURE(HasJustWon(6));
    Open<State::Map>();
    const PathController& path = *MapCameraController::Instance()->ActivePathController;
    const float place = node(7).GetObject()->Parent()->Get<SplinePoint>()->Distance;
    float furthest = 0;
    for (int frame = 0; frame < 40; ++frame) {
        engine::Loop::Step(0.15);
        furthest = std::max(furthest, path.Follower->Distance());
    }
    EXPECT_EQ(map().CurrentNodeIndex, 7);
    EXPECT_NEAR(furthest, place, 0.01f);
}

TEST_F(MapTest, WhoIsSentToWhereHeIsSeesNothingMove) {
    HasComeTo(8);
    StartGame();
    Open<State::Map>();
    ASSERT_TRUE(Run([&] { return map().IsCalm() && map().CurrentNodeIndex == 8; }));
    engine::Loop::RunFrames(150);
    const engine::Object& eye = *engine::Object::FindWithTag("map_camera");
    const engine::Vec3 before = eye.Position();
    map().TravelToNode(8);
    for (int frame = 0; frame < 20; ++frame) {
        engine::Loop::Step();
        EXPECT_LT(Length(eye.Position() - before), 0.1f) << frame;
    }
}

// He can be far away when he has the medals for it.
TEST_F(MapTest, WhoHasEnoughMedalsIsShownWhatTheyOpen) {
    for (int battle = 0; battle < 28; ++battle)
        player.user->BattleProgressT1.SetBattleMedal(battle, MedalQuality::Bronze);
    player.user->InferMedalCounts();
    StartGame();
    Open<State::Map>();
    const engine::Object& gate = *node(1005).GetObject()->Parent()->Child("Gate");
    EXPECT_EQ(gate.Child("Toll/Count")->Get<engine::Text>()->Content(), "28/40");
    EXPECT_EQ(gate.Get<engine::Animator>()->StateName(), "Closed");
    Open<State::Hub>();
    UserData& user = *DataLayer::Instance()->UserGameData;
    for (int battle = 0; battle < 12; ++battle)
        user.SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
    Open<State::Map>();
    const engine::Object& eye = *engine::Object::FindWithTag("map_camera");
    const float here = eye.Position().z;
    EXPECT_TRUE(Run([&] { return eye.Position().z < here - 20; }));
    EXPECT_FALSE(map().IsCalm());
    const auto depth = [](const engine::Object* thing) {
        return std::ranges::find(engine::Canvas::InOrder(), engine::Canvas::Of(thing)) -
               engine::Canvas::InOrder().begin();
    };
    EXPECT_GT(depth(CavernProgress::Instance()->FullScreenBlocker->GetObject()),
              depth(engine::Object::FindFirst<DailySubscriptionButtonController>()->GetObject()))
        << "the dark of the cut covers everything";
    for (int i = 0; i < 4; ++i) {
        TakePicture("gate_" + std::to_string(i));
        engine::Loop::RunFrames(4);
    }
    ASSERT_TRUE(Run([&] { return map().IsCalm(); }));
    EXPECT_NEAR(eye.Position().z, here, 1);
    EXPECT_EQ(node(1005).PersistentData->State, NodeState::Unlocked);
    const auto& opened = *node(1005).GetObject()->Parent()->Child("Gate")->Get<engine::Animator>();
    EXPECT_EQ(opened.StateName(), "Open");
    EXPECT_TRUE(EventSystemSingleton::PermitInput("Anything"));
}

// Meanwhile he can look at the whole land. The camera cuts back without him.
TEST_F(MapTest, NobodysScreenGetsDarkButTheMaps) {
    ASSERT_NO_FATAL_FAILURE(SeesTheCameraCut());
    Press("World");
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::WorldMap>(); }));
    EXPECT_TRUE(Run([&] {
        EXPECT_FALSE(IsDark());
        return node(1005).PersistentData->State == NodeState::Unlocked && map().IsCalm();
    }));
}

TEST_F(MapTest, TheDarkOfACutGoesWithTheMap) {
    ASSERT_NO_FATAL_FAILURE(SeesTheCameraCut());
    map().Start(map().Reload());
    engine::Loop::RunFrames(60);
    EXPECT_FALSE(IsDark());
}

TEST_F(MapTest, TokensFromBesideTheWayAreFound) {
    HasComeTo(8);
    StartGame();
    Open<State::Map>();
    ASSERT_TRUE(Run([&] { return !chapter().IsNodeUnlockRunning() && map().CurrentNodeIndex == 8; }));
    const unsigned grumblemoss = [&] {
        for (const auto& [pid, places] : map().ResourceToNode)
            if (const auto* nodes = places.NodeIDsByBattleTier.Find(BattleTier::Normal))
                if (nodes->front().NodePID == 1000) return pid;
        return 0u;
    }();
    const auto place = UtilityMethods::NodeAvailableForResource(grumblemoss, BattleTier::Normal);
    ASSERT_TRUE(place && place->Node);
    EXPECT_EQ(place->Node->NodeDisplayName, "The Picnic Spot");
    Open<State::MonsterCollection>();
    UtilityMethods::SetTier(place->Tier, *place->Node, [] { FAIL() << "it is open"; });
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::BattleSelect>(); }));
    EXPECT_EQ(Node::SelectedNode->PID(), 1000);
}

TEST_F(MapTest, TheServerKnowsWhoGoesForTokensOnAHarderRoad) {
    player = MadeUpPlayer::Experienced();
    player.user->SetBattleProgressBit(3, BattleTier::Hard, true, MedalQuality::Gold);
    StartGame();
    Open<State::MonsterCollection>();
    UtilityMethods::SetTier(BattleTier::Hard, {.NodePID = 3, .BattlePID = 3}, [] { FAIL() << "he has been there"; });
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::BattleSelect>(); }));
    ExpectSameOnServer();
}

TEST_F(MapTest, TheWheelLeadsAlongTheWay) {
    HasComeTo(8);
    StartGame();
    Open<State::Map>();
    ASSERT_TRUE(Run([&] { return !chapter().IsNodeUnlockRunning() && map().CurrentNodeIndex == 8; }));
    const engine::Vec2 sky = engine::Device().screen_size * engine::Vec2{0.5f, 0.75f};
    engine::Input::Wheel(sky, {0, -1});
    EXPECT_TRUE(Run([&] { return map().CurrentNodeIndex < 8; }));
    engine::Loop::RunFrames(90);
    const int place = map().CurrentNodeIndex;
    engine::Input::Wheel(sky, {0, 1});
    EXPECT_TRUE(Run([&] { return map().CurrentNodeIndex > place; }));
}

// Where a side way begins, to the right. No hand pulls quite level or upright.
TEST_F(MapTest, APullSidewaysLeadsBesideTheWayAndTheWheelBack) {
    HasComeTo(8);
    StartGame();
    Open<State::Map>();
    const auto is_beside = [] {
        return MapCameraController::Instance()->ActivePathController != PathManager::Instance()->GetPathController(0);
    };
    const std::pair<engine::Vec2, bool> pulls[] = {{{-10, 30}, false}, {{-10, -30}, false}, {{-30, 3}, true}};
    for (const auto& [step, leads_in] : pulls) {
        chapter().ScrollToNode(5, true, {});
        ASSERT_TRUE(Run([&] { return map().IsCalm(); }));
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
    for (const bool counts : {false, true}) {  // at first his hand may still be turning it
        engine::Input::Wheel(engine::Device().screen_size * 0.5f, {0, 1});
        engine::Loop::RunFrames(120);
        EXPECT_EQ(is_beside(), !counts);
    }
}

// The map is loaded below the barn then, and nobody has seen it yet.
TEST_F(MapTest, WhoGoesForTokensRightAfterADefeatFindsThePlacesOpen) {
    HasComeTo(8);
    StartGame();
    Open<State::Hub>();
    StateManager::ChangeState(State::MonsterCollection(), State::Map());
    ASSERT_TRUE(
        Run([] { return StateManager::IsState<State::MonsterCollection>() && !StateManager::IsChangingState(); }));
    UtilityMethods::SetTier(BattleTier::Normal, {.NodePID = 3, .BattlePID = 3}, [] { FAIL() << "he has been there"; });
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::BattleSelect>(); }));
    EXPECT_EQ(Node::SelectedNode->PID(), 3);
    EXPECT_GE(node(7).NodeUI->CurrentState, NodeState::Passed);
}

TEST_F(MapTest, WhoLeavesWhileAPlaceOpensSeesItWhenHeComesBack) {
    HasComeTo(5);
    StartGame();
    Open<State::Map>();
    for (const int frames : {1, 15, 28, 60}) {
        const int battle = BattlesDataTable::GetLatestBattlePID(BattleTier::TierCount);
        SCOPED_TRACE("after " + std::to_string(frames) + " frames, battle " + std::to_string(battle));
        Open<State::Hub>();
        DataLayer::Instance()->UserGameData->SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
        Open<State::Map>();
        engine::Loop::RunFrames(frames);
        Open<State::Hub>();
        Open<State::Map>();
        ASSERT_TRUE(Run([&] { return !chapter().IsNodeUnlockRunning() && !chapter().IsNodePassRunning(); }));
        ASSERT_TRUE(Run([] { return EventSystemSingleton::PermitInput("Anything"); }));
        EXPECT_TRUE(Run([&] { return map().CurrentNodeIndex == battle + 1; }));
    }
}

TEST_F(MapTest, WhoIsKilledBeforeAPlaceOpensHearsWhatIsSaidThereAfterwards) {
    HasComeTo(3);
    player.user->faction = 1126841000u;
    engine::Preferences::SetInt("LastNodeOpened", 2);
    const engine::Async<bool> start = player.StartGame();
    EXPECT_TRUE(Run([] {
        const DialogueSystem* talks = DialogueSystem::IsNull() ? nullptr : DialogueSystem::Instance();
        return talks && talks->IsRunning() && talks->CurrentDialogue()->ID == "shallows";
    }));
    ASSERT_TRUE(Run([&] { return !chapter().IsNodeUnlockRunning(); }));
    EXPECT_EQ(node(3).PersistentData->State, NodeState::Unlocked);
    EXPECT_EQ(engine::Preferences::GetInt("LastNodeOpened"), 3) << "once is enough";
}

TEST_F(MapTest, WhoBeginsAnewIsNotTakenForWhoeverPlayedHereBefore) {
    HasComeTo(3);
    engine::Preferences::SetInt("LastNodeOpened", 80);
    engine::Preferences::SetInt("LastNodePassed", 79);
    StartGame();
    Open<State::Map>();
    EXPECT_EQ(engine::Preferences::GetInt("LastNodeOpened"), 3);
    EXPECT_EQ(engine::Preferences::GetInt("LastNodePassed"), 2);
}

// Also when the first battle of that chapter was already fought, without the map.
class OpeningTalkTest : public MapTest, public testing::WithParamInterface<int> {};

TEST_P(OpeningTalkTest, ComesAfterALookAtAHarderRoad) {
    HasComeTo(14);
    player.user->faction = 1126841000u;
    StartGame();
    Open<State::Map>();
    Open<State::Hub>();
    UserData& user = *DataLayer::Instance()->UserGameData;
    for (int battle = 14; battle <= GetParam(); ++battle)
        user.SetBattleProgressBit(battle, BattleTier::Normal, true, MedalQuality::Gold);
    user.SetCurrentBattleTier(BattleTier::Hard);
    Open<State::Map>();
    Open<State::Hub>();
    user.SetCurrentBattleTier(BattleTier::Normal);
    Open<State::Map>();
    EXPECT_TRUE(Run([this] {
        const DialogueSystem& talks = *DialogueSystem::Instance();
        if (talks.IsRunning() && talks.CurrentDialogue()->ID == "filing_hills") return true;
        engine::Finger::Tap("StatementButton");
        if (map().IsCalm() && !talks.IsRunning()) map().TravelToUnlockedNode();
        return false;
    }));
}

INSTANTIATE_TEST_SUITE_P(LastBattle, OpeningTalkTest, testing::Values(14, 15));

// Behind a boss the way goes on in another chapter, and behind the last one nowhere.
class KilledInAChestTest : public MapTest, public testing::WithParamInterface<std::pair<int, std::string>> {};

TEST_P(KilledInAChestTest, TheTalkThatFollowsIsHeardAtTheNextStart) {
    const auto& [boss, talk] = GetParam();
    HasComeTo(boss + 1);
    player.user->faction = 1126841000u;
    engine::Preferences::SetInt("LastNodeOpened", boss);
    engine::Preferences::SetInt("LastNodePassed", boss - 1);
    StartGame();
    Open<State::Map>();
    EXPECT_TRUE(Run([&talk] {
        const DialogueSystem* talks = DialogueSystem::IsNull() ? nullptr : DialogueSystem::Instance();
        return talks && talks->IsRunning() && talks->CurrentDialogue()->ID == talk;
    }));
    ASSERT_TRUE(Run([&] {
        engine::Finger::Tap("StatementButton");
        return !DialogueSystem::Instance()->IsRunning();
    }));
    engine::Loop::RunFrames(5);
    EXPECT_EQ(engine::Preferences::GetInt("LastNodePassed"), boss) << "once is enough";
}

INSTANTIATE_TEST_SUITE_P(Bosses, KilledInAChestTest,
                         testing::Values(std::pair(28, "one_pen"), std::pair(84, "nightfall")));

// A tap on what lies in the way.
void ClearTheWay() {
    for (const auto* obstacle : engine::Object::FindAll<InteractablePathBlocker>()) {
        if (!obstacle->Hint || !obstacle->Hint->ActiveInHierarchy()) continue;
        const engine::Vec3 at = MapLens::Now()->ToScreen(obstacle->GetObject()->Position() + engine::Vec3(0, 2, 0));
        engine::Gestures::TouchDown({at.x, at.y});
        engine::Loop::Step();
        engine::Gestures::TouchUp({at.x, at.y});
    }
}

// What the ferryman has kept to himself comes out piece by piece, behind each boss and on the first steps beyond.
TEST_F(MapTest, TheStoryIsToldToItsEnd) {
    HasComeTo(14);
    player.user->faction = 1126841000u;
    StartGame();
    Open<State::Map>();
    std::string told;
    const auto listen = [&told, this] {
        for (int quiet = 0; quiet < 120; ++quiet) {
            const DialogueSystem& talks = *DialogueSystem::Instance();
            const ChapterMap* land = map().LoadedChapter();
            if (!land || talks.IsRunning() || land->IsNodePassRunning() || land->IsNodeUnlockRunning()) quiet = 0;
            if (talks.IsRunning() && !told.ends_with(talks.CurrentDialogue()->ID)) {
                told += " " + talks.CurrentDialogue()->ID;
                engine::Loop::RunFrames(60);
                TakePicture("story_" + talks.CurrentDialogue()->ID);
            }
            engine::Finger::Tap("StatementButton");
            if (StateManager::IsState<State::FullScreenPopup>()) Open<State::Map>();  // news of the ferry
            if (land) ClearTheWay();
            ASSERT_TRUE(Run([] { return !StateManager::IsChangingState(); }));
            engine::Loop::Step();
        }
    };
    UserData& user = *DataLayer::Instance()->UserGameData;
    int next = 14;
    for (const int boss : {14, 28, 42, 55, 56, 70, 84}) {
        Open<State::Hub>();
        for (; next <= boss; ++next) user.SetBattleProgressBit(next, BattleTier::Normal, true, MedalQuality::Gold);
        Open<State::Map>();
        listen();
        map().TravelToUnlockedNode();  // a tap on the compass leads on
        listen();
        if (StateManager::IsState<State::BattleSelect>()) Open<State::Map>();
    }
    EXPECT_EQ(told,
              " back_of_the_stone filing_hills one_pen chimney_row table_for_three low_water the_logbook"
              " forty_minutes early_heights please_see_reverse small_hours nightfall");
}

// Or the place behind it, which is what the player wants.
class ObstacleTest : public MapTest, public testing::WithParamInterface<bool> {};

TEST_P(ObstacleTest, WhatStandsInTheWayMovesWhenItIsTapped) {
    HasComeTo(21);
    StartGame();
    Open<State::Map>();
    DataLayer::Instance()->UserGameData->SetBattleProgressBit(21, BattleTier::Normal, true, MedalQuality::Gold);
    Open<State::Hub>();
    Open<State::Map>();
    INodeBlocker& obstacle = *node(22).BlockingObstacle;
    ASSERT_TRUE(Run([&] { return obstacle.CurrentState == UnlockableState::Active; }));
    ASSERT_TRUE(Run([] { return EventSystemSingleton::PermitInput("Anything"); })) << "he can also go home";
    engine::Loop::RunFrames(60);
    TakePicture("obstacle");
    EXPECT_TRUE(node(22).IsUnlockPending());

    EXPECT_TRUE(map().IsCalm()) << "it can wait for days";

    const auto tap = [](const engine::Object& object, float height) {
        const engine::Vec3 at = MapLens::Now()->ToScreen(object.Position() + engine::Vec3(0, height, 0));
        engine::Gestures::TouchDown({at.x, at.y});
        engine::Loop::Step();
        engine::Gestures::TouchUp({at.x, at.y});
    };
    tap(*node(21).GetObject(), 0);
    const auto is_choosing = [] { return StateManager::IsState<State::BattleSelect>(); };
    EXPECT_TRUE(Run([&] { return is_choosing() && !StateManager::IsChangingState(); })) << "elsewhere he can fight";
    Open<State::Map>();
    ASSERT_TRUE(Run([&] { return obstacle.CurrentState == UnlockableState::Active; }));
    engine::Loop::RunFrames(60);
    tap(GetParam() ? *node(22).GetObject() : *obstacle.GetObject(), 0);  // at its foot, beside the place before it
    EXPECT_FALSE(map().IsCalm());
    engine::Loop::RunFrames(20);
    TakePicture("obstacle_moves");
    ASSERT_TRUE(Run([&] { return !node(22).IsUnlockPending(); }));
    EXPECT_TRUE(Run([&] { return map().CurrentNodeIndex == 22; }));
    EXPECT_TRUE(EventSystemSingleton::PermitInput("Anything"));
    engine::Loop::RunFrames(60);
    TakePicture("obstacle_passed");
    EXPECT_FALSE(obstacle.Get<MapTapArea>()->Enabled()) << "the place behind it can be tapped now";
}

INSTANTIATE_TEST_SUITE_P(ItOrThePlace, ObstacleTest, testing::Bool());

TEST_F(MapTest, WhatLiesInTheWayKeepsNobodyFromTheChapterBefore) {
    HasComeTo(22);
    engine::Preferences::SetInt("LastNodeOpened", 21);  // he sees the next place for the first time
    StartGame();
    Open<State::Map>();
    ASSERT_TRUE(Run([&] { return map().IsBarred(22); }));
    map().TravelToNode(15);
    EXPECT_TRUE(Run(
        [] { return CavernProgress::Instance()->PreviousChapter->GetObject()->Child("Button")->ActiveInHierarchy(); }));
}

TEST_F(MapTest, WhateverLeadsToTheNextBattleClearsTheWayToIt) {
    HasComeTo(22);
    StartGame();
    Node::OffersItsBattle = true;
    const auto from = [this](int place) {
        map().TravelToNode(place);
        ASSERT_TRUE(Run([&] { return map().IsCalm() && map().CurrentNodeIndex == place; }));
    };
    const auto paper = [] { BattleSelectView::Instance()->QuickBattleSelect(-1); };
    const struct {
        const char* way;
        std::function<void()> go;
    } cases[] = {
        {"the pin", [] { Press("Latest"); }},
        {"the tab", [] { Press("Map"); }},
        {"the pin, seen from elsewhere", [&] { from(17), Press("Latest"); }},
        {"the pin, seen from beside the way", [&] { from(1003), Press("Latest"); }},
        {"the pin, in another chapter", [&] { from(5), Press("Latest"); }},
        {"the paper", paper},
        {"the paper, in the town", [&] { Open<State::Hub>(), paper(); }},
        {"an errand",
         [this] {
             Open<State::Hub>();
             map().SetTargetNode(22, true);
             StateManager::ChangeState<State::Map>();
         }},
    };
    for (const auto& [way, go] : cases) {
        SCOPED_TRACE(way);
        Open<State::Hub>();
        NodeMetaData& place = *map().PersistentChapterData[2]->FindNode(22);
        place.State = NodeState::Locked;
        place.UnlockNodePending = true;
        Open<State::Map>();
        ASSERT_TRUE(Run([&] { return map().IsBarred(22) && map().IsCalm(); }));
        go();
        ASSERT_TRUE(
            Run([] { return StateManager::IsState<State::BattleSelect>() && !StateManager::IsChangingState(); }));
        EXPECT_EQ(Node::SelectedNode->PID(), 22);
        EXPECT_EQ(place.State, NodeState::Unlocked);
    }
}

TEST_F(MapTest, WhoLivesBesideTheWayHopsWhenHeIsTapped) {
    HasComeTo(2);
    StartGame();
    Open<State::Map>();
    ASSERT_TRUE(Run([&] { return !chapter().IsNodeUnlockRunning() && map().CurrentNodeIndex == 2; }));
    engine::Loop::RunFrames(60);
    auto* neighbour = engine::Object::FindFirst<InteractiveController>();
    const engine::Vec3 at = MapLens::Now()->ToScreen(neighbour->GetObject()->Position() + engine::Vec3(0, 1, 0));
    for (int tap = 0; tap < 2; ++tap) {
        engine::Gestures::TouchDown({at.x, at.y});
        engine::Loop::Step();
        engine::Gestures::TouchUp({at.x, at.y});
        engine::Loop::RunFrames(12);
        TakePicture("neighbour_" + std::to_string(tap));
        EXPECT_NE(neighbour->CurrentState, InteractiveController::InteractiveState::Undeployed);
        ASSERT_TRUE(Run([&] { return neighbour->CurrentState == InteractiveController::InteractiveState::Deployed; }));
        EXPECT_TRUE(StateManager::IsState<State::Map>());
    }
}

TEST_F(MapTest, AfterTheLastPlaceAnArrowLeadsToTheNextChapter) {
    HasComeTo(14);
    StartGame();
    Open<State::Map>();
    UserData& user = *DataLayer::Instance()->UserGameData;
    const auto after_the_talk = [](const auto& holds) {
        return Run([&] {
            if (DialogueSystem::Instance()->IsRunning()) DialogueSystem::Instance()->BackButtonPressed();
            return holds();
        });
    };
    for (const bool won : {false, true}) {
        if (won) user.SetBattleProgressBit(14, BattleTier::Normal, true, MedalQuality::Gold);
        if (won) user.CurrentChapterIndex = 2;
        Open<State::Hub>();
        Open<State::Map>();
        ASSERT_TRUE(after_the_talk([&] { return !chapter().IsNodePassRunning(); }));
        const auto shows_arrow = [] {
            return CavernProgress::Instance()->NextChapter->GetObject()->Child("Button")->ActiveInHierarchy();
        };
        if (won) EXPECT_TRUE(after_the_talk(shows_arrow));
        engine::Loop::RunFrames(100);
        TakePicture(won ? "arrow" : "no_arrow");
        EXPECT_EQ(shows_arrow(), won);
        EXPECT_EQ(chapter().ChapterData()->PID, 1);
    }
    // So does the signpost at the road.
    auto* signpost = engine::Object::FindFirst<CaveCrawler>();
    ASSERT_TRUE(signpost);
    for (const BattleTier road : {BattleTier::Hard, BattleTier::Normal}) {
        user.SetCurrentBattleTier(road);
        const engine::Vec3 at = MapLens::Now()->ToScreen(signpost->GetObject()->Position() + engine::Vec3(0, 2, 0));
        engine::Gestures::TouchDown({at.x, at.y});
        engine::Loop::Step();
        engine::Gestures::TouchUp({at.x, at.y});
        engine::Loop::RunFrames(30);
        const engine::Object* question = engine::Object::Find("Confirm");
        EXPECT_EQ(question && question->ActiveInHierarchy(), road == BattleTier::Normal) << "he has come so far there";
    }
    TakePicture("signpost");
    Press("Confirm");
    ASSERT_TRUE(Run([&] { return map().LoadedChapter() && chapter().ChapterData()->PID == 2; }));
    EXPECT_TRUE(after_the_talk([&] { return map().CurrentNodeIndex == 15; }));
    user.SetBattleProgressBit(15, BattleTier::Normal, true, MedalQuality::Gold);
    map().TravelToNode(15);
    engine::Loop::RunFrames(100);
    EXPECT_TRUE(after_the_talk(
        [] { return CavernProgress::Instance()->PreviousChapter->GetObject()->Child("Button")->ActiveInHierarchy(); }));
    TakePicture("arrow_back");
}

TEST_F(MapTest, WhatLiesBehindTheCameraIsntDrawn) {
    HasComeTo(22);
    StartGame();
    Open<State::Map>();
    engine::Loop::RunFrames(60);
    EXPECT_EQ(node(15).NodeUI->Get<engine::CanvasGroup>()->Alpha(), 0);
    EXPECT_EQ(node(22).NodeUI->Get<engine::CanvasGroup>()->Alpha(), 1);
}

TEST_F(MapTest, AChapterThatCantBeShownLeadsBackToWhereThePlayerWas) {
    HasComeTo(20);
    StartGame();
    Open<State::Map>();
    ASSERT_TRUE(Run([&] { return map().CurrentNodeIndex == 20; }));
    const_cast<ChapterData&>(*ChaptersDataTable::Instance()->GetValue(1)).SceneName = "nowhere";
    map().TravelToNode(5);
    ASSERT_TRUE(Run([] { return ScreenTransition::Instance()->IsTransitionActive(); }));
    ASSERT_TRUE(Run([] { return !ScreenTransition::Instance()->IsTransitionActive(); }));
    EXPECT_EQ(chapter().ChapterData()->PID, 2);
    EXPECT_TRUE(Run([&] { return map().CurrentNodeIndex == 20; }));
}

}  // namespace
}  // namespace game
