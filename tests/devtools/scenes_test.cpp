// The developers' scenes and small tools.
#include "board/claw/claw_collector.h"
#include "board/claw/claw_items.h"
#include "board/claw/collectable_cluster.h"
#include "board/claw/collection_system.h"
#include "board/core/drop_collection_stats.h"
#include "board/system/drop_collection_system.h"
#include "data/records/user_pvp_data.h"
#include "devtools/animation_test.h"
#include "devtools/battle_bench.h"
#include "devtools/battle_cheats.h"
#include "devtools/board_bench.h"
#include "devtools/cheats_arena.h"
#include "devtools/console/debug_console.h"
#include "devtools/development_combat.h"
#include "devtools/utilities.h"
#include "engine/anim/animated.h"
#include "engine/ui/event_system.h"
#include "engine/ui/finger.h"
#include "engine/view/renderer.h"
#include "game_test.h"
#include "online/server_wait.h"

using namespace game;
using engine::Object;

// Opens small scenes that need no running game and drives each one through its main system or its
// buttons; only the arena test and the last one start the whole game. Open returns the system as
// soon as the scene is loaded, but that system may still be setting itself up, so tests wait for
// its own signs of readiness before they touch it. Tests that look at states in the middle of an
// animation turn the hurry off first. Switches in DeveloperMode are static and have to be put back
// at the end.
class DeveloperScenesTest : public GameTest {
protected:
    // The scene must hold an object of type System, because the first one found is dereferenced.
    // The load is checked with EXPECT, as GoogleTest's ASSERT can't be used in a function that
    // returns a value. This hides GameTest::Open, which the arena test therefore names in full.
    template <class System>
    static System& Open(const char* scene) {
        const auto loading = engine::Scene::Load(scene);
        EXPECT_TRUE(RunUntil([&] { return loading.IsDone(); }));
        return *Object::FindFirst<System>();
    }
};

TEST_F(DeveloperScenesTest, AttackOnTheStageHitsTheOtherCreature) {
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);  // animations run at normal speed
    auto& stage = Open<AnimationTestSystem>("stage");
    // Asks the anchor each time, since choosing another creature replaces what hangs there. It
    // gives null while a creature is loading, and the waits below rely on that.
    const auto skeleton = [&](int team) -> engine::Skeleton* {
        const auto& anchor = team == 0 ? stage.Team1Anchor : stage.Team2Anchor;
        return anchor->GetInChildren<engine::Skeleton>();
    };
    ASSERT_TRUE(RunUntil([&] { return skeleton(0) && skeleton(1); }));
    RunUntilCalm();
    TakePicture("stage");
    stage.PlayAttack(0);
    EXPECT_TRUE(RunUntil([&] { return skeleton(1)->Playing() == "hit"; }));
    TakePicture("stage_hit");
    // Both creatures must be idle again before the special starts, or the check that the attack
    // was refused would prove nothing.
    EXPECT_TRUE(RunUntil([&] { return skeleton(1)->Playing() == "idle" && skeleton(0)->Playing() == "idle"; }));

    stage.PlaySpecial(1);
    ASSERT_TRUE(stage.IsSpecialActive);
    stage.PlayAttack(0);
    EXPECT_EQ(skeleton(0)->Playing(), "idle") << "no attack starts during a special";
    EXPECT_TRUE(RunUntil([&] { return !stage.CurrentEnemy->ActiveSelf(); })) << "the special hides the other creature";
    engine::Loop::RunFrames(8);
    TakePicture("stage_special");
    EXPECT_TRUE(RunUntil([&] { return !stage.IsSpecialActive; }));
    stage.PlayDeath(0);
    EXPECT_TRUE(RunUntil([&] { return skeleton(0)->Playing() == "ko"; }));

    stage.Team1Selecter->PrefabSelectionChanged(3);
    stage.Team1Selecter->PrefabSelectionChanged(4);  // ignored, because the previous choice is still loading
    // The old creature was left in "ko", so "idle" shows that the newly chosen one has arrived.
    EXPECT_TRUE(RunUntil([&] { return skeleton(0) && skeleton(0)->Playing() == "idle"; }));
}

TEST_F(DeveloperScenesTest, BasketTakesSixThingsPerRound) {
    auto& board = Open<DevelopmentCollectionSystem>("basket");
    auto& basket = *Object::FindFirst<DevelopmentCollector>();
    int rounds = 0;
    board.PlayerCollectionCompleteEvent.Add(&board,
                                            [&](CollectionSystemBase*, const CollectionEventArgs&) { ++rounds; });
    ASSERT_TRUE(RunUntil([&] { return board.CurrentState == CollectionSystemState::Idle; }));
    EXPECT_FALSE(Object::Find("Cheats"));
    // Drops one thing before the round has begun. With the six that follow there are seven drops,
    // yet the basket must hold exactly six.
    Press("Drop");
    Press("Begin");
    for (int thing = 0; thing < 6; ++thing) Press("Drop");
    ASSERT_TRUE(RunUntil([&] { return basket.Collection.size() == 6; }));
    TakePicture("basket");
    // Adds a thing that is in the basket already; the size must stay at six.
    basket.AddCollectable(basket.Collection.front()->GetObject());
    EXPECT_EQ(basket.Collection.size(), 6u);
    Press("End");
    // The event must come once for the round, and the board must be idle again before the basket
    // is expected to be empty.
    EXPECT_TRUE(RunUntil([&] { return rounds == 1 && board.CurrentState == CollectionSystemState::Idle; }));
    EXPECT_TRUE(basket.Collection.empty());
    EXPECT_THROW(board.LoadConfiguration(1), std::logic_error);
}

TEST_F(DeveloperScenesTest, BoardCountsMovesAndCollectedBlocks) {
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    Open<BoardBench>("board");
    const auto* counts = Object::FindFirst<DropCollectionStats>();
    const auto* system = DropCollectionSystem::TypedInstance();
    // All three have to hold before a move can be made: the board is set up, its blocks have come
    // to rest and input is allowed.
    ASSERT_TRUE(
        RunUntil([&] { return system->Initialised && system->IsAtRest() && system->InputController->IsEnabled(); }));
    TakePicture("board");
    Object::Find("Value")->Get<engine::Slider>()->SetValue(5);
    EXPECT_EQ(TextOf("Count"), "Skill 5");
    Press("Hint");
    Press("Move");
    ASSERT_TRUE(RunUntil([&] { return counts->TurnsElapsed == 1; }));
    EXPECT_EQ(TextOf("Turns"), "1");
    // How many blocks a move collects isn't fixed in the test, so the label is compared with the
    // counter itself.
    EXPECT_EQ(TextOf("Collected"), std::to_string(counts->ItemsCollect));
    Press("Anew");
    EXPECT_EQ(TextOf("Turns"), "0");

    // A block that glows in the air.
    const auto* lifted = Object::Find("Lifted")->Get<BlockTransitionMaterialController>();
    // The same button lifts the block and sets it down again, so the glow has to rise to 1 before
    // the second press.
    Press("Lift");
    EXPECT_TRUE(RunUntil([&] { return lifted->Glow == 1; }));
    Press("Lift");
    EXPECT_TRUE(RunUntil([&] { return lifted->Glow == 0; }));
    // A block that breaks after four blows.
    const auto* stone = Object::Find("Stone")->Get<DamageableBlockVFXController>();
    // Blows 1 to 3 leave the stone whole, the fourth destroys it, and the fifth finds it whole
    // again, so only 4 gives true. IsDestroyed must be right at once, while the elemental block's
    // sprite gets 30 frames to follow.
    for (int blow = 1; blow <= 5; ++blow) {
        Press("Hit");
        EXPECT_EQ(stone->IsDestroyed(), blow == 4) << blow;
        engine::Loop::RunFrames(10);
        TakePicture("board_blow_" + std::to_string(blow));
        engine::Loop::RunFrames(20);
        EXPECT_EQ(stone->ElementalBlockSprite->Enabled(), blow == 4) << blow;
    }
}

TEST_F(DeveloperScenesTest, ClawMachineCollectsBubblesOrbsAndBoxes) {
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    auto& machine = Open<CollectionSystem>("collectables");
    ASSERT_TRUE(RunUntil([&] { return machine.Initialised && engine::Finger::CanTap(Object::Find("Grab")); }));
    const auto bubbles = Object::FindAll<CollectableCluster>();
    EXPECT_GE(bubbles.size(), 8u);
    for (const CollectableCluster* bubble : bubbles) EXPECT_EQ(bubble->Collectables.size(), 3u);
    Press("DropOrb");
    Press("DropBox");
    engine::Loop::RunFrames(60);  // both fall onto the pile
    TakePicture("collectables");

    // Everything in the claw is collected, including the three gems of a bubble.
    auto* claw = Object::FindFirst<ClawCollector>();
    auto* box = Object::FindFirst<MysteryBoxCollectable>();
    // Fills the claw by hand, so its contents don't depend on what a real grab would catch. Start
    // then runs the processing over the following frames.
    claw->Collection = {bubbles.front(), box, Object::FindFirst<OrbCollectable>()};
    claw->Start(claw->ProcessCollectables());
    // Index 2 is the last of the bubble's three gems, so this shows that the bubble itself was
    // taken apart.
    EXPECT_TRUE(RunUntil([&] { return bubbles.front()->Collectables[2]->Processed && box->Processed; }));
    EXPECT_TRUE(RunUntil([] { return engine::Finger::CanTap(Object::Find("Close")); }));
    TakePicture("collectables_box");
    Press("Close");
    EXPECT_FALSE(Object::Find("Opening"));

    // Raises the count so far that the next grab has to bring a special thing.
    claw->IncrementItemSpawnCount(1000);
    Press("Grab");
    EXPECT_TRUE(RunUntil([] { return Object::FindFirst<SpecialCollectable>() != nullptr; }));
}

TEST_F(DeveloperScenesTest, ObjectOfALocalBundleIsShown) {
    // Taps need an event system, and this test makes one itself before the scene opens.
    engine::EventSystem::Make();
    Open<AssetBundleTestLoader>("bundle");
    Press("Load");
    // Nothing is awaited, so the object must be in place by the time the press returns.
    EXPECT_EQ(Object::Find("Place")->Children().size(), 1u);
    TakePicture("bundle");
}

TEST_F(DeveloperScenesTest, BattleCanBeChosenAndFought) {
    Open<BattleBench>("battle");
    ASSERT_TRUE(RunUntil([] { return engine::Finger::CanTap(Object::Find("Fight")); }));
    const std::string first = TextOf("Battle");
    Press("More");
    EXPECT_NE(TextOf("Battle"), first);
    Press("Fight");
    // The board doesn't exist until the fight has loaded, so the pointer is tested first; the
    // other conditions then tell that the player could make a move.
    const auto is_open = [] {
        const auto* board = DropCollectionSystem::TypedInstance();
        return board && board->Initialised && board->IsAtRest() && board->InputController->IsEnabled();
    };
    ASSERT_TRUE(RunUntil(is_open));
    TakePicture("any_battle");
}

TEST_F(DeveloperScenesTest, ArenaHasAButtonThatAddsTrophies) {
    // Set before the game starts, so the arena is built with its extra button.
    DeveloperMode::HasButtons = true;
    player = TestPlayer::Experienced();
    StartGame();
    GameTest::Open<State::PvPArena>();
    // Copies the number out, because the record may be replaced when the trophies change.
    const int before = *DataLayer::Instance()->PvPData->Trophies;
    RunUntilCalm();
    TakePicture("arena_cheats");
    Press("MoreTrophies");
    ASSERT_TRUE(
        RunUntil([&] { return DataLayer::Instance()->PvPData && DataLayer::Instance()->PvPData->Trophies > before; }));
    EXPECT_EQ(DataLayer::Instance()->PvPData->Trophies, before + 100);
    EXPECT_TRUE(RunUntil([] { return StateManager::IsState<State::PvPArena>() && !ServerWait::Showing(); }));
    DeveloperMode::HasButtons = false;
}

TEST_F(DeveloperScenesTest, ToggleLabelsBattleCommandAndStatisticsWork) {
    auto& label = *Object::Create("Label")->Add<engine::Text>();
    label.SetContent("Auto play");
    BattleCheats::SetToggleText(label, true);
    EXPECT_EQ(label.Content(), "Auto play (on)");
    // The same label is used twice: "(off)" must replace "(on)", not be added after it.
    BattleCheats::SetToggleText(label, false);
    EXPECT_EQ(label.Content(), "Auto play (off)");

    const std::string first = ProfilingAssistant::UniqueID("Map"), second = ProfilingAssistant::UniqueID("Map");
    // Only the step between two IDs is checked, because the counter may have been used before. If
    // the first is "4", the second must be "5".
    EXPECT_EQ(std::stoi(second), std::stoi(first) + 1);

    StartGame();
    DebugConsole::Instance()->Run("CompleteNextBattle");
    // Fetched after the command, and read without waiting, so the medals must be in the record
    // when Run returns.
    const UserData& user = *DataLayer::Instance()->UserGameData;
    for (const BattleTier tier : {BattleTier::Normal, BattleTier::Hard, BattleTier::Extreme})
        EXPECT_EQ(user.GetBattleMedalEarned(0, tier, true), MedalQuality::Gold);

    DeveloperMode::ToggleStatistics();
    // The labels may exist before they are filled, so the test waits for their contents.
    EXPECT_TRUE(RunUntil([] { return TextOf("Memory").starts_with("Mem: ") && TextOf("Frames").size() > 5; }));
    DeveloperMode::ToggleStatistics();
    EXPECT_FALSE(Object::Find("Statistics"));
}
