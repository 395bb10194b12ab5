/*
 * Plays turns on drop boards and checks that no block is lost or doubled and that a turn ends
 * once, whatever interrupts it. The TurnTest fixture loads the tables and builds a bare board in
 * MakeBoard; Begin starts that board, notes how many blocks it owns and counts finished player
 * turns. PlayTurn and LetOpponentPlay then drive the board to rest, which CheckBlocks needs before
 * it compares the blocks with the board's lists. Options such as the timer or the preview are set
 * between MakeBoard and Begin. The GameTest cases use a small TextBoard or enter a battle instead.
 */
#include <map>

#include "battle/battle_loader.h"
#include "board/ai/drop_opponent_collector.h"
#include "board/core/drop_game_board.h"
#include "board/drop_collection_spawn_table.h"
#include "board/fx/bucket_place.h"
#include "board/fx/combat_effect_vfx_controller.h"
#include "board/fx/procedural_anim_pool.h"
#include "board/system/drop_board_item_spawner.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "board/system/drop_danger_zone_collector.h"
#include "board/text_board.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/effects/sparring.h"
#include "combat/system/tag_team_combat_flow.h"
#include "content/loader/data_loader.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "content/tables/opponent_collector_config.h"
#include "data/monsters/monster_data.h"
#include "engine/platform/preferences.h"
#include "engine/scene/template.h"
#include "game_test.h"
#include "loot/loot_tables.h"

namespace game {

// Boards as in real battles, with the configurations and the blocks of the game.
class TurnTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        // The fixed seed comes before anything is loaded or spawned, so that a failure among the
        // random turns can be repeated.
        engine::SeedSharedRandom(7);
        const engine::Async<void> loader = DataLoader::Instance()->Initialise();
        ASSERT_TRUE(RunUntil([&] { return loader.IsDone(); }));
        DropCollectionConfigDataTable::Instance()->LoadTableAsync();
        CollectionRollTables::Instance()->LoadTableAsync();
        CombatEffectsDataTable::Instance()->Initialise();
        // The board is built only when the three tables have reported that they are loaded,
        // because Begin picks a configuration by its number. If this assertion fails, GoogleTest
        // skips the test body.
        ASSERT_TRUE(RunUntil([] {
            return CombatEffectsDataTable::Instance()->IsLoaded &&
                   DropCollectionConfigDataTable::Instance()->IsLoaded && CollectionRollTables::Instance()->IsLoaded;
        }));
        MakeBoard();
    }
    // Replaces the board, so a test can call it again to start afresh. The counters go back to 0
    // and the new system has its default options, so options must be set after this call and Begin
    // must follow.
    void MakeBoard() {
        if (system) system->GetObject()->Destroy();
        engine::Loop::Step();
        blocks = turns = 0;
        // BareBoard holds only pointers and declares no destructor, so the board outlives this
        // local. The fixture's copies are good until the next MakeBoard destroys the object.
        const BareBoard bare;
        system = bare.system, controller = bare.controller, board = bare.board;
        engine::Object* object = system->GetObject();
        // The bare board has no danger zone collector, opponent or tray for held blocks.
        // LetOpponentPlay needs the opponent, and PlayTurn taps the tray.
        system->DangerZone = object->Add<DropDangerZoneCollector>();
        system->OpponentCollector = object->Add<DropOpponentCollector>();
        board->BlockBucket = engine::Object::Create("Bucket", object)->Add<DropBlockBucket>();
    }
    // Starts the current board and waits until it is initialised. Call it once for each MakeBoard:
    // a second call would add to the block count and subscribe another turn counter. A failed
    // assertion leaves only this helper, not the test that called it.
    void Begin(int config, const std::string& spawn_table = "") {
        system->Start(system->Initialise(config, false, spawn_table));
        ASSERT_TRUE(RunUntil([&] { return system->Initialised; }));
        // The sum covers every type list, including the one for Inactive blocks, so it is the
        // number of blocks the board owns and not just those in view. CheckBlocks expects the same
        // number after any turn.
        for (const auto& items : board->BoardItems) blocks += int(items.size());
        system->PlayerCollectionCompleteEvent.Add(board, [&](auto, const auto&) { ++turns; });
    }
    void Tap(int column) { board->Columns[size_t(column)]->InvokeTappedEvent(); }

    // Checks that every block is in exactly one place, and that nothing is moving or pending.
    void CheckBlocks() const {
        // One map counts the places where a block is found (a tile, a spawn queue or the inactive
        // list), the other counts its entries in the lists by type. Both use the block's address
        // as the key, so they can be compared directly.
        std::map<const DropBlock*, int> places, listed;
        for (const DropColumnContainer* column : board->Columns) {
            EXPECT_EQ(column->TransitionTile()->OccupyingItem(), nullptr);
            // Row 1 is at the top, so once a block is found, each row below it must be filled too.
            // Empty, empty, block, block passes; block, empty, block fails at the second row.
            bool is_stack = false;
            for (int row = 1; row <= column->TotalRows; ++row) {
                const GameBoardTile* tile = (*column)[row];
                const DropBlock* block = tile->OccupyingItem();
                EXPECT_TRUE(block || !is_stack) << "there is a gap in " << column->Name();
                if (!block) continue;
                is_stack = true;
                ++places[block];
                EXPECT_EQ(block->OwningTile(), tile);
                EXPECT_EQ(block->GetObject()->LocalPosition(), engine::Vec3());
                EXPECT_EQ(block->GetObject()->Parent(), tile->GetObject());
                EXPECT_TRUE(block->ActiveCollectable &&
                            block->ActiveCollectable->CurrentState == BoardItemState::Default);
                // Inactive blocks get their place from the inactive list further down, so one that
                // was still on a tile would count twice.
                EXPECT_NE(block->CurrentType(), BlockType::Inactive);
                EXPECT_NE(block->CurrentType(), BlockType::DangerZone);
            }
            // Blocks waiting in a column's spawn queue are on no tile, so the queue counts as
            // their place.
            for (const DropBlock* block : column->SpawnQueue) ++places[block];
        }
        // The index into BoardItems is the numeric value of the BlockType, which is why a block's
        // own type must equal the index of the list it is in.
        for (size_t type = 0; type < board->BoardItems.size(); ++type) {
            for (const DropBlock* block : board->BoardItems[type]) {
                EXPECT_EQ(size_t(block->CurrentType()), type);
                ++listed[block];
                if (BlockType(type) == BlockType::Inactive) ++places[block];
            }
        }
        // The size of the map is the number of different blocks, so a lost or an extra block shows
        // here even when the two maps agree.
        EXPECT_EQ(int(listed.size()), blocks);
        EXPECT_EQ(places, listed);
        // Equal maps aren't enough. A block on one tile that is listed both under its colour and
        // as inactive counts 2 in each map, and the comparison above would pass.
        for (const auto& [block, count] : places) EXPECT_EQ(count, 1);
        EXPECT_TRUE(board->TransitionItems.empty());
        EXPECT_TRUE(board->MatchedItems.empty());
        EXPECT_FALSE(board->IsInTransition());
    }
    // Plays a turn at random: taps anywhere, swaps and returns held blocks, and uses consumables, specials, auto-play.
    void PlayTurn() {
        system->ReadyPlayerCollect();
        const int before = turns;
        // The limit of 500 keeps a turn that can't end from hanging the test; the last assertion
        // of this method then reports it.
        for (int taps = 0; turns == before && taps < 500; ++taps) {
            // Of the 100 values, 0 to 22 choose something special and the other 77 tap a column.
            // The upper bound must be exclusive, as the column count passed to Tap's draw is no
            // valid index.
            switch (engine::RandomInt(0, 100)) {
                case 0:
                    system->ConsumableBoardClear();
                    break;
                case 1:
                    system->ConsumableNewBoard(3);
                    break;
                case 2:
                    system->ForceCollect();
                    break;
                case 3:
                    system->ConsumableSwapElements();
                    break;
                case 4 ... 6:
                    // Auto-play needs a fight. In tests without one, such as those that create no
                    // Sparring, this draw does nothing but use up a try.
                    if (!CombatSystemBase::IsNull()) system->ToggleAutoPlay();
                    break;
                case 7 ... 12:
                    controller->OnBlockBucketTapped(board->BlockBucket);
                    break;
                case 13 ... 22:
                    controller->OnBlockBucketTappedCancel(board->BlockBucket);
                    break;
                default:
                    Tap(engine::RandomInt(0, int(board->Columns.size())));
            }
            // A wait of 0 to 11 frames lets the next action arrive in the middle of a pick-up, a
            // fall or a refill as well as at rest.
            engine::Loop::RunFrames(engine::RandomInt(0, 12));
        }
        engine::Loop::RunFrames(2);  // a consumable that was used just now begins to work
        ASSERT_TRUE(RunUntil([&] { return system->IsAtRest() && !board->IsInConsumable(); }));
        // The comparison is made after the board has come to rest, so it also catches a turn that
        // was reported a second time while the last blocks were settling.
        ASSERT_EQ(turns, before + 1);
    }

    // Runs one opponent move with a randomly chosen configuration and waits until it is reported
    // and the board rests. The system must clear IsEnemyMove by itself, which the last line
    // checks.
    void LetOpponentPlay() {
        bool is_done = false;
        system->OpponentCollectionCompleteEvent.Add(board, [&](auto, const auto&) { is_done = true; });
        system->IsEnemyMove = true;
        const auto* config = OpponentCollectorConfig::Instance()->GetValue(engine::RandomInt(0, 6));
        system->OpponentCollector->Start(system->OpponentCollector->AdvancedAI(config));
        const bool ends = RunUntil([&] { return is_done && system->IsAtRest(); });
        // The handler refers to a local variable, so it has to be removed before the assertion,
        // which may leave the method early. Otherwise the next opponent move would write to a
        // variable that no longer exists.
        system->OpponentCollectionCompleteEvent.RemoveAll(board);
        ASSERT_TRUE(ends);
        EXPECT_FALSE(system->IsEnemyMove);
    }

    // The number of blocks the board owns, inactive ones included. Begin sets it and MakeBoard
    // clears it.
    int blocks = 0;
    DropCollectionSystem* system = nullptr;
    DropController* controller = nullptr;
    DropGameBoard* board = nullptr;
    // Counts player turns only: opponent moves are reported by a different event.
    int turns = 0;
};

TEST_F(TurnTest, ATurnCollectsBlocksAndRefillsTheBoard) {
    Begin(1);
    EXPECT_EQ(system->CurrentState, CollectionSystemState::Idle);
    EXPECT_FALSE(controller->IsEnabled());
    for (const DropColumnContainer* column : board->Columns) {
        EXPECT_GE(column->GetOccupiedCount(), system->DropCollectionConfig->InitialMinSpawnRowValues[0]);
        EXPECT_LE(column->GetOccupiedCount(), system->DropCollectionConfig->InitialMaxSpawnRowValues[0]);
    }
    system->ReadyPlayerCollect();
    EXPECT_TRUE(controller->IsEnabled());
    const int before = board->BoardItemCount();
    // A move picks up two blocks, so the first two taps lift one block each and the third drops
    // both.
    Tap(0);
    Tap(1);
    Tap(2);
    ASSERT_TRUE(RunUntil([&] { return turns == 1 && system->CurrentState == CollectionSystemState::Idle; }));
    EXPECT_FALSE(controller->IsEnabled());
    EXPECT_FALSE(controller->IsMoveInProgress());
    // The refill has to make up for all but three of the collected blocks: with 30 before the
    // turn, at least 27 must be there afterwards.
    EXPECT_GE(board->BoardItemCount(), before - 3);
}

// The fixed blocks of the first battle contain a sure match for the player's first move.
TEST_F(TurnTest, TheFirstBattleHasFixedBlocksUntilItIsWon) {
    UserData& user = SignIn();
    const auto snail = std::make_shared<MonsterData>();
    // The fixed blocks follow the element of the player's creature, so this Earth creature is the
    // reason why the first match below is expected to be Earth.
    snail->Element = ElementType::Earth;
    DataLayer::Instance()->PlayerMonsters.Add(5, snail);
    user.UserTeamData.Teams = {{{5, -1, -1}}};
    const auto battle = std::make_shared<BattleTableEntry>();
    battle->BattleType = BattleType::Normal;
    battle->DisableCascades = true;
    BattleLoader::Instance()->BattleEntry = battle;

    Begin(1, "first_argument");
    EXPECT_TRUE(system->DisableCascades);
    std::vector<DropGameBoard::BlocksDestroyedArgs> destroyed;
    board->BlocksDestroyedEvent.Add(board, [&](auto, const auto& args) { destroyed.push_back(args); });
    system->ReadyPlayerCollect();
    // Two blocks are lifted from column 2 and dropped on column 4, where they complete the group
    // of three. Only the first entry of the recorded matches is checked, so later ones don't
    // matter.
    for (const int column : {2, 2, 4}) Tap(column);
    ASSERT_TRUE(RunUntil([&] { return turns == 1 && !system->IsFilling(); }));
    ASSERT_FALSE(destroyed.empty());
    EXPECT_EQ(destroyed[0].Type, BlockType::Earth);
    EXPECT_EQ(destroyed[0].Count, 3);

    // With the battle recorded as won, the same entry and spawn table must give ordinary blocks
    // and cascades. That is decided when a board starts, so a new board is needed to see it.
    user.SetBattleProgressBit(battle->PID, BattleTier::Normal, true, MedalQuality::Bronze);
    MakeBoard();
    Begin(1, "first_argument");
    EXPECT_FALSE(system->DisableCascades);
    const auto is_fixed = [](const DropColumnContainer* column) {
        // A column has fixed blocks if the type table of its first spawner isn't empty. The cast
        // to a reference throws if the spawner is of another class, so a wrong type can't pass as
        // "not fixed".
        return !dynamic_cast<const DropBoardItemSpawner&>(*column->CollectableSpawners[0]).SpawnTypeTable.Empty();
    };
    EXPECT_TRUE(std::ranges::none_of(board->Columns, is_fixed));
}

// A tutorial tells the player to tap one of the three blocks three times: to lift two of them, and to drop them again.
TEST_F(TurnTest, ThreeOfAKindInTheSecondBattleMatchOnceOneOfThemHasLanded) {
    SignIn().UserTeamData.Teams = {{{5, -1, -1}}};
    const auto starter = std::make_shared<MonsterData>();
    DataLayer::Instance()->PlayerMonsters.Add(5, starter);
    for (const auto& [element, blocks_of_starter] :
         {std::pair(ElementType::Fire, BlockType::Fire), std::pair(ElementType::Earth, BlockType::Earth),
          std::pair(ElementType::Water, BlockType::Water)}) {
        // Each element is played with both settings of UseCollectionQueue, because the match has
        // to come about whichever of the two held blocks falls first. The creature's element is
        // set before Begin, which picks the blocks.
        for (const bool first_drops_first : {false, true}) {
            starter->Element = element;
            MakeBoard();
            Begin(4, "three_asleep");
            system->UseCollectionQueue = first_drops_first;
            int cleared = 0;
            board->BlocksDestroyedEvent.Add(board, [&, type = blocks_of_starter](auto, const auto& args) {
                if (args.Type == type) cleared += args.Count;
            });
            system->ReadyPlayerCollect();
            // The fixed blocks mustn't match before the player has done anything, or the
            // tutorial's taps would find nothing to complete.
            EXPECT_EQ(cleared, 0);
            for (const int column : {3, 3, 3}) Tap(column);
            ASSERT_TRUE(RunUntil([&] { return turns == 1 && !system->IsFilling(); }));
            // More than three is allowed, since blocks that arrive with the refill can add to the
            // count.
            EXPECT_GE(cleared, 3) << engine::ToText(int(element)) << " " << first_drops_first;
        }
    }
}

TEST_F(TurnTest, ANewBoardReturnsHeldBlocksAndDelaysTaps) {
    Begin(1);
    system->ReadyPlayerCollect();
    Tap(3);
    int gone = 0;
    // The added 1 is the block that the tap has just lifted; it must disappear with the rest. If
    // 30 blocks are counted, 31 have to become Inactive.
    const int before = board->BoardItemCount() + 1;
    for (const auto& items : board->BoardItems)
        for (DropBlock* block : items)
            block->TypeChangedEvent.Add(board, [&](auto, const auto& e) { gone += e.NewType == BlockType::Inactive; });
    // The consumable is used as a combat effect here, not through the system's method. The tap
    // that follows comes while it is still to begin, so it has to wait for the new board.
    CombatEffectResolver::Instance()->AddCombatEffect(EffectType::ConsumableNewBoard, 0, 1, -1);
    Tap(0);
    ASSERT_TRUE(RunUntil([&] { return !controller->HasStartedMove(); }));  // the held block returns
    EXPECT_TRUE(board->IsInConsumable());
    ASSERT_TRUE(RunUntil([&] { return controller->HasStartedMove(); }));  // the pending tap picks up a block
    EXPECT_GE(gone, before);
    // Exactly one block is held: the old one has gone back, and the delayed tap has lifted one
    // from the new board. None of this may use up the turn.
    EXPECT_EQ(board->TransitionItems.size(), 1u);
    EXPECT_EQ(turns, 0);
}

// The damage flies to the creature, and that can take longer than the board waits.
TEST_F(GameTest, ABlockThatWasPushedOffTheBoardIsReused) {
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    const Sparring fight;
    fight.flow->LeftTeam->ParticleDestination = engine::Object::Create("Far away");
    // The target is far away, so the flight is still going on when the sweep of the danger zone,
    // which gets at most 100 steps, has ended.
    fight.flow->LeftTeam->ParticleDestination->SetLocalPosition({0, 1000});
    const TextBoard board(R"(
        F
        -
        E)",
                          engine::Template::Load("board/block")->Get<DropBlock>());
    auto* pool = engine::Object::Create("Flights", board.board->GetObject())->Add<ProceduralAnimPool>();
    pool->AnimPoolData = {{ParticleType::DangerZone, engine::Template::Load("board/hurt")}};
    pool->Initialise(&board.config);
    board.board->AnimPool = pool;
    auto* zone = board.board->GetObject()->Add<DropDangerZoneCollector>();
    zone->Intialise(board.board);

    const DropBlock* block = board.At(0, 0);
    const engine::TaskHandle sweep = zone->Start(zone->Collect());
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return !sweep; }, 100));
    EXPECT_EQ(board.Text(), ".\n-\nE\n");
    EXPECT_EQ(pool->RequestObject(ParticleType::DangerZone), nullptr);  // the pool's only object is still flying
    // A pushed-off block may be handed out again only after its damage has arrived. The loop keeps
    // asking for an inactive block until this very one comes back, and then the pool's object must
    // be available as well.
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return board.board->RequestInactiveBlock() == block; }, 300));
    EXPECT_NE(pool->RequestObject(ParticleType::DangerZone), nullptr);
}

TEST_F(GameTest, TheFightCanRefillTheBoard) {
    player = TestPlayer::Experienced();
    StartGame();
    EnterBattle();
    const DropCollectionSystem& board = *DropCollectionSystem::TypedInstance();
    const auto rests = [&] { return board.Controller()->IsEnabled() && board.IsAtRest(); };
    ASSERT_TRUE(RunUntil(rests));
    // The spawn index rises with each fill, which makes it the evidence that a refill has taken
    // place.
    int fills = board.CurrentSpawnIndex;
    TagTeamCombatFlow& flow = *CombatSystemBase::Instance()->TypedCombatFlow;
    const engine::TaskHandle waits = flow.Start(flow.PostOppenentCollectionSpawn());
    ASSERT_TRUE(RunUntil([&] { return !waits && rests(); }));
    EXPECT_GT(board.CurrentSpawnIndex, fills);

    fills = board.CurrentSpawnIndex;
    CombatSystemBase::Instance()->InvokeRoundStartEvent(0);  // no refill: the board was filled before the first round
    EXPECT_TRUE(rests());
    CombatSystemBase::Instance()->InvokeRoundStartEvent(1);
    // Waiting for rest alone would succeed at once, before the refill has begun, so the condition
    // asks for a higher spawn index too.
    EXPECT_TRUE(RunUntil([&] { return rests() && board.CurrentSpawnIndex > fills; }));
}

// The turn can't end before the banner has disappeared.
TEST_F(GameTest, TheBannerOfAnEmptyBoardDisappears) {
    player = TestPlayer::Experienced();
    StartGame();
    EnterBattle();
    engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
    DropGameBoard& board = *DropCollectionSystem::TypedInstance()->GameBoardInstance;
    // The handler is called directly, so the banner appears without the board having to be emptied
    // first.
    board.OnBoardClear(nullptr, {});
    EXPECT_TRUE(board.IsBoardClearBannerActive);
    engine::Loop::RunFrames(15);
    TakePicture("board_cleared");
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return !board.IsBoardClearBannerActive; }, 90));
}

// The order must be right however often the blocks are swapped in the tray, and however soon they are dropped.
TEST_F(GameTest, TheHeldBlockThatLandsLowerFallsFirst) {
    player = TestPlayer::Experienced();
    player.user->UserTeamData.Teams = {{{0, -1, -1}}};
    StartGame();
    // Each entry holds the queue setting, the number of swaps and the frames to wait after each
    // swap. Few frames mean that the drop comes while the swap is still being shown; without
    // swaps, the last number has no effect.
    for (const auto& [queue, swaps, frames] : {std::tuple(0, 0, 1), {0, 1, 3}, {0, 2, 8}, {1, 0, 1}, {1, 1, 1}}) {
        SCOPED_TRACE(testing::Message() << queue << swaps);
        // The preference is set before the battle is entered, so that the board made for this
        // battle starts with it.
        engine::Preferences::SetInt("UseDropBoardQueue", queue);
        EnterBattle();
        engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
        const DropCollectionSystem& system = *DropCollectionSystem::TypedInstance();
        DropGameBoard& board = *system.GameBoardInstance;
        ASSERT_TRUE(RunUntil([&] { return system.Controller()->IsEnabled() && system.IsAtRest(); }));
        engine::Loop::RunFrames(10);
        for (const size_t column : {0, 1}) {
            board.Columns[column]->InvokeTappedEvent();
            // The column number doubles as the expected count: one block is held after column 0
            // and two after column 1. The second tap waits until the first pick-up has ended.
            ASSERT_TRUE(RunUntil([&] { return board.TransitionItems.size() == column + 1 && !board.IsPickingUp(); }));
            engine::Loop::RunFrames(3);
        }
        for (int i = 0; i < swaps; ++i) {
            board.BlockBucket->BlockBucketTapped();
            engine::Loop::RunFrames(frames);
        }
        // This is a copy, because the drop empties the board's own list. It is taken after the
        // swaps, so it has the order in which the blocks should fall.
        const std::vector<DropBlock*> held = board.TransitionItems;
        const auto has_room = [](const DropColumnContainer* column) { return column->CanReceiveItems(); };
        const auto free = std::ranges::find_if(board.Columns, has_room);
        ASSERT_NE(free, board.Columns.end());
        (*free)->InvokeTappedEvent();
        const auto places = engine::Object::FindAll<BucketPlace>();
        const auto is_in_tray = [&](const DropBlock* block) {
            return std::ranges::any_of(places, [&](const BucketPlace* place) { return place->Held() == block; });
        };
        // Both blocks must still be in the tray right after the tap. Only then does the wait below
        // stop at the moment when the first of them leaves.
        ASSERT_TRUE(is_in_tray(held[0]) && is_in_tray(held[1]));
        ASSERT_TRUE(RunUntil([&] { return !is_in_tray(held[0]) || !is_in_tray(held[1]); }));
        EXPECT_TRUE(!is_in_tray(held[0]) && is_in_tray(held[1]));
        // Rows are counted from the top, so the larger y is the lower tile. The tiles are assigned
        // before the blocks arrive: the second block is still in the tray here.
        EXPECT_GT(held[0]->OwningTile()->y, held[1]->OwningTile()->y);
        Open<State::Map>();
    }
}

// The very first move of a new player drops a single block. The test also covers a long frame while the block falls.
TEST_F(GameTest, ADroppedSingleBlockLeavesTheTrayEmpty) {
    player = TestPlayer::Experienced();
    player.user->UserTeamData.Teams = {{{0, -1, -1}}};
    StartGame();
    // The long frame comes after 4 to 10 normal ones, so it hits the fall at a different point in
    // each pass.
    for (int frames = 4; frames < 11; ++frames) {
        SCOPED_TRACE(frames);
        EnterBattle();
        engine::Animated::SetHurry(engine::Animated::Hurry::Nothing);
        const DropCollectionSystem& system = *DropCollectionSystem::TypedInstance();
        DropGameBoard& board = *system.GameBoardInstance;
        ASSERT_TRUE(RunUntil([&] { return system.Controller()->IsEnabled() && system.IsAtRest(); }));
        // With a bank of one, a single block makes a complete move, so the next tap drops it
        // instead of lifting another.
        system.Controller()->ItemBankCount = 1;
        const auto has_single = [](const auto* candidate) { return candidate->GetTransitionItems().size() == 1; };
        DropColumnContainer* column = *std::ranges::find_if(board.Columns, has_single);
        column->InvokeTappedEvent();
        ASSERT_TRUE(RunUntil([&] { return board.TransitionItems.size() == 1 && !board.IsPickingUp(); }));
        engine::Loop::RunFrames(10);
        column->InvokeTappedEvent();
        for (int i = 0; i < frames; ++i) engine::Loop::Step(1.0 / 60);
        // A single step of a quarter of a second is as long as 15 normal frames and can jump over
        // the end of an animation. The block must still be released from its tray place.
        engine::Loop::Step(0.25);
        engine::Loop::RunFrames(30);
        for (const BucketPlace* place : engine::Object::FindAll<BucketPlace>()) EXPECT_EQ(place->Held(), nullptr);
        Open<State::Map>();
    }
}

TEST_F(GameTest, ABlockDoesntWaitForAnObjectThatCantFly) {
    const Sparring fight;
    const TextBoard board("F");
    auto* pool = engine::Object::Create("Flights", board.board->GetObject())->Add<ProceduralAnimPool>();
    // The pool gets one object, and it is bare, without anything that could make it fly.
    pool->AnimPoolData = {{ParticleType::Healing, engine::Object::Create("Nothing"), 1}};
    pool->Initialise(&board.config);
    board.board->AnimPool = pool;
    BoardCollectableBase* heart = board.At(0, 0)->ActiveCollectable;
    auto* visual = heart->GetObject()->Add<HealBlockVFXController>();
    heart->VFXController = visual;
    visual->Start(visual->PlayProcessVFX(heart));
    // The loop hasn't run since the effect was started, so it must have given up at once. The
    // request below then shows that the only object went back to the pool.
    EXPECT_FALSE(visual->IsCollectionVFXActive());
    EXPECT_NE(pool->RequestObject(ParticleType::Healing), nullptr);
}

TEST_F(GameTest, ADisabledBlockStillChangesItsColour) {
    const TextBoard board("F", engine::Template::Load("board/block")->Get<DropBlock>());
    DropBlock* block = board.At(0, 0);
    block->SetBlockType(BlockType::Water);
    ASSERT_TRUE(block->IsChangingColour);
    // Disabling the object cuts the colour change short. The change must then count as finished,
    // and the block must carry the effect of its new colour, not stay between two colours.
    block->GetObject()->SetActive(false);
    EXPECT_FALSE(block->IsChangingColour);
    block->GetObject()->SetActive(true);
    EXPECT_EQ(block->ActiveCollectable->CombatEffectReference->EffectType, EffectType::Orb_Water);
}

// Plays 200 turns for each of four set-ups: two configurations, each with and without the preview.
TEST_F(TurnTest, NoBlockIsEverLostAndThereIsAlwaysAMove) {
    for (const int config : {1, 2}) {
        for (const bool preview : {true, false}) {
            SCOPED_TRACE("board " + std::to_string(config) + (preview ? ", with a preview" : ""));
            MakeBoard();
            system->UseSpawnPreviewSystem = preview;
            Begin(config);
            for (int turn = 0; turn < 200; ++turn) {
                SCOPED_TRACE("turn " + std::to_string(turn));
                PlayTurn();
                if (turn % 10 == 0) LetOpponentPlay();
                CheckBlocks();
                // There must be enough movable blocks for a full pick-up, and a column that has
                // room for at least one, or the player would be stuck.
                EXPECT_GE(board->GetMovableItemCount(), controller->ItemBankCount);
                const auto has_room = [](const DropColumnContainer* column) { return column->CanReceiveItems(1); };
                EXPECT_TRUE(std::ranges::any_of(board->Columns, has_room));
                // A failed assertion in a helper returns only from that helper, so the loop has to
                // stop here. Otherwise each later turn would report the same broken board again.
                if (HasFailure()) return;
            }
        }
    }
}

TEST_F(TurnTest, AHintDoesntTakeHeldBlocks) {
    Begin(1);
    system->ReadyPlayerCollect();
    Tap(0);
    ASSERT_EQ(board->TransitionItems.size(), 1u);
    const DropBlock* held = board->TransitionItems[0];
    // The search for the best move must leave the player's held block alone: the list has to
    // contain the same block before and after.
    system->OpponentCollector->HighlightBestMove();
    ASSERT_EQ(board->TransitionItems.size(), 1u);
    EXPECT_EQ(board->TransitionItems[0], held);
}

TEST_F(TurnTest, ASpecialEndsTheMoveThatAutoPlayHasBegun) {
    Begin(1);
    system->ReadyPlayerCollect();
    const auto* config = OpponentCollectorConfig::Instance()->GetValue(6);
    system->OpponentCollector->Start(system->OpponentCollector->AdvancedAI(config));
    ASSERT_TRUE(RunUntil([&] { return controller->HasStartedMove(); }));
    system->ForceCollect();
    // A fixed number of frames is used instead of a wait for the first finished turn. That gives
    // the interrupted auto-play time to end the turn a second time, which the count would show.
    engine::Loop::RunFrames(300);
    EXPECT_EQ(turns, 1);
    EXPECT_FALSE(controller->HasStartedMove());
    CheckBlocks();
}

TEST_F(TurnTest, AutoPlayCanBeSwitchedOnAndOffAtAnyMoment) {
    // The fight must exist for PlayTurn to switch auto-play; without a combat system that branch
    // is skipped.
    const Sparring fight;
    fight.friends[0]->CombatantElement = ElementType::Water;
    Begin(1);
    for (int turn = 0; turn < 300; ++turn) {
        SCOPED_TRACE("turn " + std::to_string(turn));
        PlayTurn();
        if (turn % 3 == 0) LetOpponentPlay();
        CheckBlocks();
        if (HasFailure()) return;
    }
}

TEST_F(TurnTest, AutoPlayCanBeginDuringARefill) {
    const Sparring fight;
    Begin(1);
    system->ConsumableBoardClear();
    ASSERT_TRUE(RunUntil([&] { return system->IsFilling(); }));
    system->ReadyPlayerCollect();
    system->ToggleAutoPlay();
    // Confirms that auto-play was switched on while the board was still busy, which is the case
    // under test.
    EXPECT_FALSE(system->IsAtRest());
    EXPECT_TRUE(RunUntil([&] { return turns == 1; }));
}

// The move that starts the timer can always be finished, however short the time is.
TEST_F(TurnTest, ATurnWithoutTimeStillHasOneMove) {
    system->UseTimer = true;
    system->TurnTimeLimit = 0;
    Begin(1);
    system->ReadyPlayerCollect();
    Tap(0);
    ASSERT_TRUE(RunUntil([&] { return system->TurnOver; }));
    engine::Loop::RunFrames(60);
    // The time is over, but one of two blocks is held, so the turn must stay open. The 60 frames
    // give it the chance to end too early.
    EXPECT_EQ(turns, 0);
    Tap(1);
    Tap(2);
    ASSERT_TRUE(RunUntil([&] { return turns == 1 && system->IsAtRest(); }));
    CheckBlocks();
}

// Turns are limited by moves, by time, or by both. Matches are collected after each move, or all at the end.
TEST_F(TurnTest, ALimitedTurnEndsOnceWhateverThePlayerDoes) {
    struct Case {
        bool timer, limit, defer;
    };
    // Each combination is played for 3 rounds of 40 turns, 600 turns in total. PlayTurn itself
    // checks that each turn ends exactly once.
    for (const auto& [timer, limit, defer] : {Case{true, false, false},
                                              {false, true, false},
                                              {true, true, false},
                                              {true, false, true},
                                              {false, true, true}}) {
        for (int round = 0; round < 3; ++round) {
            SCOPED_TRACE(testing::Message() << "timer " << timer << ", limit " << limit << ", collected at the end "
                                            << defer << ", round " << round);
            MakeBoard();
            system->UseTimer = timer;
            system->UseTurnLimit = limit;
            system->DeferCollection = defer;
            // Both limits get a value in each case; the flags above decide which of them count.
            system->TurnTimeLimit = system->TurnLimit = 3;
            system->DeferredCollectionConfig = 1;
            Begin(1);
            for (int turn = 0; turn < 40; ++turn) {
                PlayTurn();
                if (turn % 7 == 0) LetOpponentPlay();
                CheckBlocks();
                if (HasFailure()) return;
            }
        }
    }
}

}  // namespace game
