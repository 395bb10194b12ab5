/*
 * Runs spawning, taps, refills and the danger zone on small boards drawn as text. A test starts
 * the board's own routines or invokes its tap events, steps the engine loop until they have taken
 * effect, and compares the board's text, its counts or the events received. The spawner and refill
 * tests draw blocks from a roll table named "blocks" in a shared singleton, so each registers its
 * own table before a spawner is initialised. The spawners also share static lists of required and
 * spawned types, which are emptied before each of these tests.
 */
#include <set>

#include "board/drop_collection_spawn_table.h"
#include "board/match/changing_blocks.h"
#include "board/system/drop_board_item_spawner.h"
#include "board/system/drop_danger_zone_collector.h"
#include "board/text_board.h"
#include "engine/core/engine_test.h"
#include "loot/loot_tables.h"

namespace game {

namespace {

// Writes a block as the first letter of its type's name. Ice shows the type it had before it
// froze, in lower case: frozen fire is "f". Each object must have a DropBlock, as the result of
// Get is dereferenced.
std::string Letters(const std::vector<engine::Object*>& blocks) {
    std::string letters;
    for (const engine::Object* object : blocks) {
        const DropBlock& block = *object->Get<DropBlock>();
        const bool is_ice = block.CurrentType() == BlockType::Ice;
        const std::string_view name = engine::EnumName(is_ice ? block.PreviousType : block.CurrentType());
        letters += is_ice ? char(std::tolower(name[0])) : name[0];
    }
    return letters;
}

}  // namespace

class SpawnerTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        // Both lists are static and outlive a test; a required type left here would be spawned by
        // the next one.
        DropBoardItemSpawner::RequiredSpawnTypes.clear();
        DropBoardItemSpawner::ResetSpawnedTypes();
    }
    // Replaces the table registered as "blocks", the name that Config refers to. The weights of 10
    // are only a start: initialising a spawner overwrites StartingDropWeight according to the kind
    // of block.
    static std::shared_ptr<RollTableBase> Blocks(std::initializer_list<const char*> names) {
        auto table = std::make_shared<RollTableBase>("blocks");
        for (const char* name : names) {
            auto entry = std::make_shared<RollTableObjectBase>();
            entry->ObjectID = name;
            entry->DropWeight = entry->StartingDropWeight = 10;
            table->AddEntry(entry);
        }
        return CollectionRollTables::Instance()->Tables["blocks"] = table;
    }
    // The five weights all differ, so that a test can tell which of them an entry was given. The
    // limits of 100 are far above what these small boards can hold.
    static DropCollectionConfigTableEntry Config() {
        DropCollectionConfigTableEntry config;
        config.MainSpawnTableName = "blocks";
        config.PrimaryBlockWeight = 26;
        config.SecondaryBlockWeight = 22;
        config.TertiaryBlockWeight = 16;
        config.HealingSpawnWeight = 8;
        config.RemainingBlockWeight = 4;
        config.MaxRocks = config.MaxObstacles = config.MaxFrozenItems = config.MaxColourChangers = 100;
        return config;
    }
    // The cast is to a reference, so a spawner of another type throws std::bad_cast instead of
    // giving null.
    static DropBoardItemSpawner& SpawnerOf(const TextBoard& board, int column = 0) {
        return dynamic_cast<DropBoardItemSpawner&>(*board.board->Columns[size_t(column)]->CollectableSpawners[0]);
    }
    // Returns "nothing" if the callback didn't run and "" if it ran with an empty list. The result
    // is read right after Start, so this only suits spawns that call back without waiting for a
    // frame.
    static std::string Spawn(DropBoardItemSpawner& spawner, int rolls) {
        std::string made = "nothing";
        spawner.TableRollsPerSpawn = rolls;
        spawner.Start(spawner.Spawn([&](const std::vector<engine::Object*>& blocks) { made = Letters(blocks); }));
        return made;
    }
};

TEST_F(SpawnerTest, OneElementIsMoreFrequentThanTheOthers) {
    const auto table = Blocks({"Fire", "Water", "Earth", "Healing", "Rock"});
    const TextBoard board(".", Config());
    SpawnerOf(board).Initialise(&board.config, "");
    std::vector<float> elements;
    for (int i = 0; i < 3; ++i) elements.push_back(table->Contents[size_t(i)]->StartingDropWeight);
    // Which element gets the weight of 26 isn't fixed, so the three are compared in sorted order.
    // The other two share 22, and the tertiary weight of 16 goes to none of them.
    std::ranges::sort(elements);
    EXPECT_EQ(elements, (std::vector<float>{22, 22, 26}));
    EXPECT_EQ(table->Contents[3]->StartingDropWeight, 8);
    EXPECT_EQ(table->Contents[4]->StartingDropWeight, 4);
}

TEST_F(SpawnerTest, TheFirstRefillsBringNoHealingBlocksOrRocks) {
    const auto table = Blocks({"Healing", "Rock"});
    TextBoard board(". . . . . . . .", Config());
    board.config.ObstacleSpawnDelay = 3;
    DropBoardItemSpawner& spawner = SpawnerOf(board);
    spawner.Initialise(&board.config, "");
    spawner.HealthBlockSpawnTurn = 2;
    board.system->DropCollectionConfig = &board.config;

    EXPECT_EQ(Spawn(spawner, 2), "");  // the table has no element to spawn instead
    board.system->CurrentSpawnIndex = 2;
    // Index 2 reaches HealthBlockSpawnTurn but not yet the obstacle delay of 3, so both rolls can
    // only bring healing.
    EXPECT_EQ(Spawn(spawner, 2), "HH");
    board.system->CurrentSpawnIndex = 3;
    // Index 3 admits rocks, and moving the healing turn on to 9 leaves the rock as the only
    // candidate.
    spawner.HealthBlockSpawnTurn = 9;
    EXPECT_EQ(Spawn(spawner, 1), "R");
    EXPECT_EQ(spawner.ObstaclesPendingSpawn, 1);

    Blocks({"Fire", "Rock"});
    spawner.ObstacleSpawnTurn = 9;
    spawner.Initialise(&board.config, "");
    // Set again after Initialise, so that 9 holds whatever that call has put here. Rocks are
    // barred at index 3 and fire is left alone.
    spawner.ObstacleSpawnTurn = 9;
    EXPECT_EQ(Spawn(spawner, 2), "FF");
    // The board has eight cells and five blocks are already out (HH, R and FF), so nine rolls
    // yield the last three.
    EXPECT_EQ(Spawn(spawner, 9), "FFF");  // the pool is empty
}

TEST_F(SpawnerTest, RaisedChancesDontAddUpFromRollToRoll) {
    const auto table = Blocks({"Light", "Dark"});
    const TextBoard board(". . .", Config());
    DropBoardItemSpawner& spawner = SpawnerOf(board);
    spawner.Initialise(&board.config, "");
    board.system->BlockChanceModifiers[size_t(BlockType::Light)] = 0.5f;
    std::vector<float> weights;
    for (int i = 0; i < 3; ++i) {
        RollTableBase::RollTableEventArgs candidates{table->Contents};
        spawner.DropBlocksPreRoll(*table, candidates);
        // The ratio doesn't depend on the weight that Light was given: with a modifier of 0.5,
        // both 39 / 26 and 33 / 22 are 1.5. A rise that stayed in DropWeight after a roll would
        // show as a larger ratio in the next round.
        weights.push_back(table->Contents[0]->DropWeight / table->Contents[0]->StartingDropWeight);
        table->ResetObjects();
        Spawn(spawner, 1);
    }
    EXPECT_EQ(weights, (std::vector<float>{1.5f, 1.5f, 1.5f}));
}

TEST_F(SpawnerTest, EachRequiredTypeIsSpawnedOnceAcrossAllColumns) {
    Blocks({"Water"});
    const TextBoard board(". . . .", Config());
    DropBoardItemSpawner::RequiredSpawnTypes = {BlockType::Fire, BlockType::Dark};
    std::string made;
    // Each column rolls once. The first two use up the required types, in either order, and the
    // third falls back on the table, which holds only water. That makes three types for the round.
    for (int column = 0; column < 3; ++column) {
        SpawnerOf(board, column).Initialise(&board.config, "");
        made += Spawn(SpawnerOf(board, column), 1);
    }
    EXPECT_TRUE(made == "FDW" || made == "DFW") << made;
    EXPECT_EQ(DropBoardItemSpawner::TypesSpawnedThisRound.size(), 3u);
}

TEST_F(SpawnerTest, ATableCanPrescribeTheNewBlocks) {
    Blocks({"Water"});
    auto& lesson = DropCollectionSpawnTable::Instance()->Data["lesson"];
    // Adds a row for one turn, with a list separated by "|" for each of the first two columns. Two
    // rows may share a turn if their kinds differ, as rows 1 and 2 do; an empty kind prescribes
    // blocks, just like "BlockType".
    const auto add = [&](int pid, int turn, const char* kind, const char* first, const char* second) {
        auto row = std::make_unique<DropCollectionSpawnTableEntry>();
        row->Turn = turn;
        row->FixedSpawnType = kind;
        row->Column1 = first;
        row->Column2 = second;
        DropCollectionSpawnTable::ParseEntry(*row);
        lesson.Data.TryAdd(pid, std::move(row));
    };
    add(0, 0, "BlockType", "Fire|Ice|Earth", "");
    add(1, 1, "", "Ice|Fire|Snow", "Light|ColourChanger|ColourChanger");
    add(2, 1, "SpawnWeight", "7", "many");

    const TextBoard board(". . . . . . . . .", Config());
    DropBoardItemSpawner &first = SpawnerOf(board, 0), &second = SpawnerOf(board, 1), &ninth = SpawnerOf(board, 8);
    for (DropBoardItemSpawner* spawner : {&first, &second, &ninth}) spawner->Initialise(&board.config, "lesson");
    // Ice isn't a block of its own here but freezes the one before it: fire becomes "f", and earth
    // follows unfrozen.
    EXPECT_EQ(Spawn(first, 3), "fE");
    // An empty cell prescribes no blocks at all; it doesn't lead to a random one.
    EXPECT_EQ(Spawn(second, 3), "");
    EXPECT_EQ(Spawn(ninth, 1), "W");  // the table has no such column: a random block, here always water
    board.system->CurrentSpawnIndex = 1;
    EXPECT_EQ(Spawn(first, 3), "F");  // the first "Ice" has no block to freeze
    EXPECT_EQ(first.GetCurrentSpawnWeight(), 7);
    // "many" isn't a number, so the second column keeps its own SpawnWeight.
    EXPECT_EQ(second.GetCurrentSpawnWeight(), second.SpawnWeight);
    // The first ColourChanger turns the light block into a changer that keeps Light as its colour;
    // the second adds nothing.
    EXPECT_EQ(Spawn(second, 3), "C");
    const DropBlock* changer = board.board->ItemsOf(BlockType::ColourChanger)[0];
    EXPECT_EQ(changer->GetColour(), BlockType::Light);
    board.system->CurrentSpawnIndex = 2;
    EXPECT_EQ(Spawn(first, 1), "W");  // no row for this turn: again a random block
}

// ---- Taps ----

class TapTest : public EngineTest {
protected:
    // Brings the board to the point where the player may tap. The handler captures nothing and can
    // only count in a static, which is set back to 0 here for each test.
    static void Open(TextBoard& board) {
        board.system->CurrentState = CollectionSystemState::Idle;
        board.controller->Initialise();
        board.controller->SetIsEnabled(true);
        board.controller->InputCompleteEvent.Add(board.board, [](auto) { ++drops; });
        drops = 0;
    }
    static void Tap(const TextBoard& board, int column) {
        board.board->Columns[size_t(column)]->InvokeTappedEvent();
        engine::Loop::RunFrames(2);
    }
    static inline int drops = 0;
};

TEST_F(TapTest, TwoBlocksArePickedUpAndDroppedOnce) {
    TextBoard board(R"(
        . . .
        F R W
        E E E)");
    Open(board);
    Tap(board, 1);  // rocks can't be picked up
    EXPECT_FALSE(board.controller->HasStartedMove());
    Tap(board, 0);
    Tap(board, 2);
    EXPECT_EQ(board.Text(), "...\n.R.\nEEE\n");
    Tap(board, 1);  // there is no room for two blocks
    EXPECT_EQ(drops, 0);
    // Column 2 has had rows 0 and 1 free since its W was picked up, just enough for the two held
    // blocks.
    Tap(board, 2);
    EXPECT_EQ(drops, 1);
    EXPECT_EQ(board.controller->DestinationColumn, board.board->Columns[2]);
    Tap(board, 0);  // the blocks are already falling
    EXPECT_EQ(drops, 1);
    EXPECT_EQ(board.controller->DestinationColumn, board.board->Columns[2]);
}

TEST_F(TapTest, ATapWaitsUntilTheBoardIsAtRest) {
    TextBoard board("F W");
    Open(board);
    // The board doesn't count as at rest while this list has an entry, so both taps stay pending.
    // Once it is empty they are carried out, and two blocks are held.
    board.board->ConsumableActors.push_back(&board);
    Tap(board, 0);
    Tap(board, 1);
    EXPECT_FALSE(board.controller->HasStartedMove());
    board.board->ConsumableActors.clear();
    engine::Loop::RunFrames(3);
    EXPECT_EQ(board.controller->BankedItems, 2);

    board.controller->Reset();
    board.board->ClearItems();
    board.board->ConsumableActors.push_back(&board);
    Tap(board, 0);
    board.controller->SetIsEnabled(false);  // the turn ends meanwhile
    board.board->ConsumableActors.clear();
    engine::Loop::RunFrames(3);
    EXPECT_FALSE(board.controller->HasStartedMove());
}

TEST_F(TapTest, HeldBlocksCanBeSwappedOrReturnedUntilTheDrop) {
    TextBoard board(R"(
        . .
        F W
        E E)");
    Open(board);
    DropBlockBucket bucket;
    Tap(board, 0);
    Tap(board, 1);
    // This is a copy, because swapping reorders the list itself.
    const std::vector<DropBlock*> held = board.board->TransitionItems;
    board.controller->OnBlockBucketTapped(&bucket);
    EXPECT_EQ(board.board->TransitionItems, (std::vector{held[1], held[0]}));
    // A destination column means that the drop has begun: from here on neither a swap nor a return
    // may change the held blocks. Setting it back to null below makes the return possible again.
    board.controller->DestinationColumn = board.board->Columns[0];
    board.controller->OnBlockBucketTapped(&bucket);
    board.controller->OnBlockBucketTappedCancel(&bucket);
    engine::Loop::RunFrames(3);
    EXPECT_EQ(board.board->TransitionItems, (std::vector{held[1], held[0]}));
    board.controller->DestinationColumn = nullptr;
    board.controller->OnBlockBucketTappedCancel(&bucket);
    engine::Loop::RunFrames(3);
    // The swap only changed the order in the hand; each block returns to the column it came from.
    EXPECT_EQ(board.Text(), "..\nFW\nEE\n");
    EXPECT_TRUE(board.controller->IsEnabled());
}

TEST_F(TapTest, ASpecialReturnsHeldBlocks) {
    TextBoard board(R"(
        F W
        E E)");
    Open(board);
    Tap(board, 0);
    int turns = 0;
    board.system->PlayerCollectionCompleteEvent.Add(board.board, [&](auto, const auto&) { ++turns; });
    // Collecting by force during a move first puts the held F back and then ends the turn, once.
    // Input stays closed afterwards, whereas a mere return of the blocks leaves it enabled.
    board.system->ForceCollect();
    engine::Loop::RunFrames(3);
    EXPECT_EQ(turns, 1);
    EXPECT_EQ(board.Text(), "FW\nEE\n");
    EXPECT_TRUE(board.board->TransitionItems.empty());
    EXPECT_FALSE(board.controller->IsEnabled());
    EXPECT_FALSE(board.controller->IsMoveInProgress());
}

TEST_F(TapTest, AutoPlayCantBeSwitchedOnDuringAMove) {
    TextBoard board("F W");
    Open(board);
    Tap(board, 0);
    // The result is the state after the call, so false means here that the switch was refused and
    // below that auto play was switched off.
    EXPECT_FALSE(board.system->ToggleAutoPlay());
    EXPECT_FALSE(board.system->AutoPlay);
    board.system->AutoPlay = true;
    EXPECT_FALSE(board.system->ToggleAutoPlay());  // switching it off is always possible
    EXPECT_FALSE(board.system->AutoPlay);
    board.controller->Reset();
    EXPECT_TRUE(board.system->ToggleAutoPlay());
}

// ---- Refills ----

class RefillTest : public SpawnerTest {
protected:
    // This overload doesn't override the SetUp without parameters, which still runs before each
    // test and empties the spawners' static lists.
    static void SetUp(TextBoard& board, bool preview) {
        board.system->UseSpawnPreviewSystem = preview;
        board.system->ApplyCollectionConfigTableEntry(&board.config, "");
        board.system->CurrentState = CollectionSystemState::Idle;
    }
    // FillBoard may end before the refill does, so the wait is for IsFilling. A result of false
    // means that 2000 frames weren't enough.
    static bool Fill(const TextBoard& board) {
        board.system->Start(board.system->FillBoard());
        return engine::Loop::RunUntil([&] { return !board.system->IsFilling(); }, 2000);
    }
};

TEST_F(RefillTest, RefillsNeverFillAColumnCompletely) {
    Blocks({"Fire", "Water"});
    DropCollectionConfigTableEntry config = Config();
    config.MinItemsSpawned = 2;
    config.MaxItemsSpawned = 4;
    TextBoard board(R"(
        . . F
        . . F
        . . .
        . . F
        . . F
        . . F
        . F F)",
                    config);
    SetUp(board, false);
    std::array<std::set<int>, 3> counts;
    for (int i = 0; i < 300; ++i) {
        board.system->Start(board.system->DistributeSpawnedItems());
        engine::Loop::RunFrames(4);
        for (size_t column = 0; column < 3; ++column)
            counts[column].insert(board.board->Columns[column]->PendingSpawnCount);
    }
    // One cell must stay free in each column: 7 free cells allow at most 6 blocks, 6 allow 5, and
    // the single gap in the last column allows none. The sets gather the counts that occur in 300
    // random rounds.
    EXPECT_EQ(counts[0], (std::set{2, 3, 4, 5, 6}));
    EXPECT_EQ(counts[1], (std::set{1, 2, 3, 4, 5}));
    EXPECT_EQ(counts[2], (std::set{0}));
}

TEST_F(RefillTest, ABoardWithoutRoomIsClearedForNewBlocks) {
    Blocks({"Fire", "Water"});
    DropCollectionConfigTableEntry config = Config();
    config.MaxItemsSpawned = 2;
    for (const bool preview : {false, true}) {
        TextBoard board(R"(
            R f R
            F W F
            F W F)",
                        config);
        SetUp(board, preview);
        EXPECT_TRUE(Fill(board));
        EXPECT_GE(board.board->GetMovableItemCount(), 2) << board.Text();
        EXPECT_TRUE(board.board->ItemsOf(BlockType::Rock).empty());
        // The second pass, with the preview, gets a restarted loop and a new table whose weights
        // are untouched.
        engine::Loop::Restart();
        Blocks({"Fire", "Water"});
    }
}

TEST_F(RefillTest, WithAPreviewTheFightOnlyWaitsForRefillsThatReachTheDangerZone) {
    Blocks({"Fire"});
    DropCollectionConfigTableEntry config = Config();
    config.MaxItemsSpawned = 1;
    TextBoard board(R"(
        . .
        - -
        . .
        F W
        F W)",
                    config);
    board.system->DangerZone = board.board->GetObject()->Add<DropDangerZoneCollector>();
    board.system->DangerZone->Intialise(board.board);
    SetUp(board, true);
    DropColumnContainer& column = *board.board->Columns[0];
    // Tells whether FillBoard hands back control while blocks are still on their way. IsFilling is
    // read as soon as the task ends; the refill is then allowed to finish, so that the next call
    // starts from a board at rest.
    const auto returns_during_refill = [&] {
        const engine::TaskHandle filling = board.system->Start(board.system->FillBoard());
        int frames = 0;
        while (filling && ++frames < 1000) engine::Loop::Step();
        const bool is_still_filling = board.system->IsFilling();
        engine::Loop::RunUntil([&] { return !board.system->IsFilling(); }, 1000);
        return is_still_filling;
    };
    EXPECT_TRUE(returns_during_refill());
    column.ForceClearSpawnQueue();
    while (column.SpawnQueue.size() < 2) {
        DropBlock* block = board.board->RequestInactiveBlock();
        // The pool gives null when it is empty; one more block is added then, and the loop asks
        // again.
        if (!block) board.board->Start(board.board->InitialBlockSpawn(1));
        if (!block) continue;
        block->SetBlockType(BlockType::Fire);
        block->GetObject()->SetParent(column.SpawnRow->GetObject());
        column.SpawnQueue.push_back(block);
    }
    // At most rows 0 and 1 are free in this column, so one of the two queued blocks must end up in
    // row 0, the danger zone. It is swept away before the refill ends, which leaves rows 1 to 3
    // occupied.
    EXPECT_FALSE(returns_during_refill());
    EXPECT_EQ(board.At(0, 0), nullptr);
    EXPECT_EQ(column.GetOccupiedCount(), 3);
}

TEST_F(RefillTest, TheTimerEndsATurn) {
    Blocks({"Fire"});
    TextBoard board("F W . .", Config());
    SetUp(board, false);
    board.controller->Initialise();
    board.system->UseTimer = true;
    board.system->TurnTimeLimit = 2;
    board.system->ReadyPlayerCollect();
    int turns = 0;
    board.system->PlayerCollectionCompleteEvent.Add(board.board, [&](auto, const auto&) { ++turns; });
    board.board->Columns[0]->InvokeTappedEvent();
    // The timer already runs while a block is held, and cancelling the move doesn't stop it.
    EXPECT_TRUE(board.system->TimerRoutine);
    board.board->Start(board.board->CancelTransition());  // the player cancels the move, and then takes too long
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return board.system->TurnOver; }, 200));
    // The completion event may follow TurnOver some frames later, so it is awaited separately.
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return turns == 1; }, 200));
}

// ---- The danger zone ----

class DangerTest : public EngineTest {};

TEST_F(DangerTest, BlocksInTheDangerZoneAreRemovedFromTheBottomUp) {
    TextBoard board(R"(
        F .
        W e
        - -
        E E)");
    auto* zone = board.board->GetObject()->Add<DropDangerZoneCollector>();
    zone->Start(zone->Collect());  // does nothing, as it has no board yet
    zone->Intialise(board.board);
    std::vector<DropBlock*> order;
    int announced = -1;
    zone->ProcessingCollectablesEvent.Add(zone, [&](int count) {
        announced = count;
        for (const auto& lost : zone->Collection)
            order.push_back(dynamic_cast<BoardCollectableBase&>(*lost).OwningBlock);
    });
    // The blocks are looked up before the sweep empties their cells. The lower row comes first,
    // from left to right: W, the frozen e, then F from the row above.
    const std::vector expected = {board.At(0, 1), board.At(1, 1), board.At(0, 0)};
    const engine::TaskHandle sweep = zone->Start(zone->Collect());
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return !sweep; }, 60));
    EXPECT_EQ(announced, 3);
    EXPECT_EQ(order, expected);
    engine::Loop::RunFrames(2);
    EXPECT_EQ(board.Text(), "..\n..\n--\nEE\n");
    // Swept blocks go back to the pool as inactive ones and aren't destroyed.
    EXPECT_EQ(board.board->ItemsOf(BlockType::Inactive).size(), 3u);
}

}  // namespace game
