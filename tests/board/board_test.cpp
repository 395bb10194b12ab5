/*
 * Checks the columns of the board as a whole: picking up blocks, dropping or returning them, the
 * bucket that holds them, the limits for obstacles and the clearing of the board. The tests take
 * the place of the player's controller: PickUp moves the top block of a column into
 * TransitionItems, and Drop or CancelTransition empties that list again. The text of the board
 * before and after shows the result, with a line of dashes below the danger zone.
 */
#include "board/core/drop_block_bucket.h"
#include "board/system/drop_danger_zone_collector.h"
#include "board/text_board.h"
#include "engine/core/engine_test.h"

namespace game {

class BoardTest : public EngineTest {
protected:
    // Does what the controller does for one pick. BankedItems is counted here because
    // SelectTargetColumn is called without the controller's own input, and the frames give the
    // block time to leave its column.
    static void PickUp(TextBoard& board, int column) {
        board.controller->TargetColumn = board.board->Columns[size_t(column)];
        board.board->Start(board.board->SelectTargetColumn(board.controller->TargetColumn));
        ++board.controller->BankedItems;
        engine::Loop::RunFrames(10);
    }
    // The destination has to be set before the transition starts, since ProcessTransition isn't
    // told the column.
    static void Drop(TextBoard& board, int column) {
        board.controller->DestinationColumn = board.board->Columns[size_t(column)];
        board.board->Start(board.board->ProcessTransition(false));
        engine::Loop::RunFrames(30);
    }
    static DropBlockBucket* AddBucket(TextBoard& board) {
        auto* bucket = engine::Object::Create("Bucket", board.board->GetObject())->Add<DropBlockBucket>();
        board.board->BlockBucket = bucket;
        return bucket;
    }
};

TEST_F(BoardTest, BlocksMoveFromTwoColumnsToAThird) {
    for (const bool with_bucket : {false, true}) {
        engine::Loop::Restart();
        TextBoard board(R"(
            F . W
            E . E)");
        if (with_bucket) AddBucket(board);
        PickUp(board, 0);
        PickUp(board, 2);
        EXPECT_EQ(board.Text(), "...\nE.E\n");
        // F was picked first and W last. Normally the last pick lands first, so the flip puts F at
        // the bottom and W on top of it.
        board.board->FlipTransitionItems();
        Drop(board, 1);
        EXPECT_EQ(board.Text(), ".W.\nEFE\n");
    }
}

TEST_F(BoardTest, TheLastPickDropsFirstUnlessThePlayerPrefersAQueue) {
    for (const bool queue : {false, true}) {
        engine::Loop::Restart();
        TextBoard board(R"(
            F . W
            E . E)");
        board.system->UseCollectionQueue = queue;
        PickUp(board, 0);
        PickUp(board, 2);
        Drop(board, 1);
        // With picks F and then W, a queue drops F first and W lies on top; otherwise W goes down
        // first and F ends on top.
        EXPECT_EQ(board.Text(), queue ? ".W.\nEFE\n" : ".F.\nEWE\n");
    }
}

TEST_F(BoardTest, ACancelledMoveReturnsTheBlocks) {
    TextBoard board(R"(
        F . W
        E . E)");
    AddBucket(board);
    bool cancelled = false;
    board.system->PlayerCollectionCancelledEvent.Add(board.board, [&](auto, const auto&) { cancelled = true; });
    PickUp(board, 0);
    PickUp(board, 2);
    board.board->Start(board.board->CancelTransition());
    engine::Loop::RunFrames(30);
    EXPECT_EQ(board.Text(), "F.W\nE.E\n");
    EXPECT_TRUE(cancelled);
    EXPECT_TRUE(board.controller->IsEnabled());
    EXPECT_FALSE(board.controller->IsMoveInProgress());
    EXPECT_TRUE(board.board->TransitionItems.empty());
}

TEST_F(BoardTest, ReturnedBlocksOfOneColumnKeepTheirOrder) {
    TextBoard board(R"(
        .
        -
        F
        W
        E)");
    PickUp(board, 0);
    PickUp(board, 0);
    // F was picked before W, so W has to go back first for the column to read F, W, E again.
    EXPECT_EQ(board.Text(), ".\n-\n.\n.\nE\n");
    board.board->Start(board.board->CancelTransition());
    // No frame runs after the cancellation, so the tiles must have their blocks again by the time
    // Start returns.
    EXPECT_EQ(board.Text(), ".\n-\nF\nW\nE\n");
}

TEST_F(BoardTest, ReturnedBlocksOfTheDangerZoneKeepTheirOrder) {
    TextBoard board(R"(
        .
        .
        -
        F
        W)");
    board.board->Start(board.board->InitialBlockSpawn(2));
    DropColumnContainer* column = board.board->Columns[0];
    // New blocks come in at the bottom and push the others up: Light moves F and W up by one, and
    // Dark moves all three again. The column then reads F, W, L, D, with F and W in the danger
    // zone.
    for (const BlockType type : {BlockType::Light, BlockType::Dark}) {
        DropBlock* pushed = board.board->RequestInactiveBlock();
        pushed->SetBlockType(type);
        column->Start(column->PushNewItems({pushed}));
    }
    board.board->ClearItems();
    PickUp(board, 0);
    PickUp(board, 0);
    EXPECT_EQ(board.Text(), ".\n.\n-\nL\nD\n");
    // The flip reverses the order in which the blocks would drop. They must still return to the
    // places they came from, F above W.
    board.board->FlipTransitionItems();
    board.board->Start(board.board->CancelTransition());
    EXPECT_EQ(board.Text(), "F\nW\n-\nL\nD\n");
}

TEST_F(BoardTest, FallingBlocksCanNeitherBeReturnedNorSwapped) {
    TextBoard board(R"(
        F . W
        E . E)");
    PickUp(board, 0);
    PickUp(board, 2);
    const std::vector<DropBlock*> held = board.board->TransitionItems;
    // Setting the destination is enough to mark the blocks as falling. From then on a flip must
    // keep their order and a cancellation must not put them back.
    board.controller->DestinationColumn = board.board->Columns[1];
    board.board->FlipTransitionItems();
    board.board->Start(board.board->CancelTransition());
    EXPECT_EQ(board.board->TransitionItems, held);
    EXPECT_EQ(board.Text(), "...\nE.E\n");
}

TEST_F(BoardTest, ATapOnTheBucketCancelsOneBlockAndSwapsTwo) {
    TextBoard board(R"(
        F . W
        E . E)");
    DropBlockBucket* bucket = AddBucket(board);
    std::string events;
    // The listeners only note the event, so the block stays held after the first tap and the
    // second pick makes two. The tap on the empty bucket adds nothing to the text.
    bucket->CancelBlocksEvent.Add(board.board, [&](auto) { events += "cancel "; });
    bucket->SwapBlocksEvent.Add(board.board, [&](auto) { events += "swap "; });
    bucket->BlockBucketTapped();
    PickUp(board, 0);
    bucket->BlockBucketTapped();
    PickUp(board, 2);
    bucket->BlockBucketTapped();
    EXPECT_EQ(events, "cancel swap ");
    EXPECT_FLOAT_EQ(bucket->GetObject()->Position().x, 1);  // over the column of the last pick
}

TEST_F(BoardTest, ObstaclesAreCountedAndLimited) {
    DropCollectionConfigTableEntry config;
    config.MaxRocks = 3;
    config.MaxObstacles = 4;
    config.MaxFrozenItems = 5;
    config.ObstacleLimits = {3, 1};
    TextBoard board(R"(
        F . .
        R W f
        S W F)",
                    config);
    // The limits are shared: the rock, the currency and the ice block make three obstacles, one
    // less than MaxObstacles.
    EXPECT_TRUE(board.board->CanSpawnRocks());
    // Column 0 holds a rock and a currency block, two of the three obstacles that its limit
    // allows.
    EXPECT_TRUE(board.board->CanColumnSpawnRock(0));
    EXPECT_FALSE(board.board->CanColumnSpawnRock(2));  // ObstacleLimits has no value for this column
    EXPECT_TRUE(board.board->CanColumnSpawnCurrency(2, BlockType::SoftCurrency));
    EXPECT_FALSE(board.board->CanColumnSpawnCurrency(3, BlockType::SoftCurrency));
    // The second rock is the fourth obstacle. Rocks (2 of 3) and ice (1 of 5) are still below
    // their own limits, but the total of 4 now stops every kind.
    board.Put(1, 1, 'R');
    EXPECT_FALSE(board.board->CanSpawnRocks());
    EXPECT_FALSE(board.board->CanSpawnIce());
    EXPECT_FALSE(board.board->CanSpawnCurrency(BlockType::SoftCurrency));
    EXPECT_EQ(board.board->GetItemCountOfType(BlockType::Rock), 2);
    EXPECT_EQ(board.board->GetMostPopulatedColumn(), board.board->Columns[0]);
    EXPECT_EQ(board.board->GetItemsOfType(BlockType::Fire, 0, 0).size(), 1u);  // the lowest row
}

TEST_F(BoardTest, BlocksTakenFromTheDangerZoneNoLongerCount) {
    TextBoard board(R"(
        F .
        - -
        W E)");
    const std::vector<DropBlock*> lost = board.board->GetDangerZoneItems();
    // The tile still gives the block after the call; it is only left out of the count.
    EXPECT_EQ(lost, std::vector{board.At(0, 0)});
    EXPECT_EQ(board.board->GetItemCountOfType(BlockType::Fire), 0);
}

TEST_F(BoardTest, TheWholeBoardCanBeCleared) {
    TextBoard board(R"(
        F . R
        W E S)");
    const engine::TaskHandle clearing = board.board->Start(board.board->ForceClearBoard());
    // The handle is true while the task runs, so this shows that clearing takes more than one step
    // and the wait below has something to wait for.
    EXPECT_TRUE(clearing);
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return !clearing; }, 10));
    EXPECT_EQ(board.Text(), "...\n...\n");
    EXPECT_EQ(board.board->ItemsOf(BlockType::Inactive).size(), 6u);
}

TEST_F(BoardTest, ColumnsWithoutAConfigurationGetDefaults) {
    DropCollectionConfigTableEntry config;
    config.ColumnCount = 3;
    config.RowCount = 4;
    // Only the first of the three columns has a depth; the other two have to manage without an
    // entry.
    config.DangerZoneDepthValues = {1};
    auto* board = engine::Object::Create("Board")->Add<DropGameBoard>();
    board->Start(board->Initialise(&config));
    EXPECT_EQ(board->Columns.size(), 3u);
    EXPECT_EQ(board->ItemsOf(BlockType::Inactive).size(), 11u);
}

}  // namespace game
