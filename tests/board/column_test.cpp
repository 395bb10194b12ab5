/*
 * Checks single columns of the board: the kinds of rows they have, which blocks a tap picks up,
 * how gaps close, how blocks are dropped in or pushed up from below, and how columns freeze and
 * thaw. Boards are mostly drawn as text with the top row first, and the result is compared as text
 * again. The occupancy of the tiles changes at once, while the pictures follow over the next
 * frames; tests that look at the final picture therefore let the board settle first.
 */
#include "board/fx/board_motion.h"
#include "board/system/drop_danger_zone_collector.h"
#include "board/text_board.h"
#include "engine/core/engine_test.h"

namespace game {

class ColumnTest : public EngineTest {
protected:
    static bool Settle(const TextBoard& board) {
        return engine::Loop::RunUntil([&] { return !board.board->IsInTransition(); }, 200);
    }
    // Takes blocks from the board's pool of inactive ones and hangs them on the spawn row of the
    // first column, so the result suits that column. A letter other than F gives a water block.
    static std::vector<DropBlock*> NewBlocks(const TextBoard& board, std::string_view letters) {
        std::vector<DropBlock*> blocks;
        for (const char letter : letters) {
            blocks.push_back(board.board->RequestInactiveBlock());
            blocks.back()->SetBlockType(letter == 'F' ? BlockType::Fire : BlockType::Water);
            blocks.back()->GetObject()->SetParent(board.board->Columns[0]->SpawnRow->GetObject());
            blocks.back()->GetObject()->SetLocalPosition({});
        }
        return blocks;
    }
};

TEST_F(ColumnTest, AColumnHasFourKindsOfRows) {
    for (const bool flipped : {false, true}) {
        DropCollectionConfigTableEntry config;
        config.ColumnCount = 2;
        config.RowCount = 6;
        config.DangerZoneDepthValues = {2, 2};
        config.SpawnWeightValues = config.MaxSpawnedPerColumn = {1, 1};
        auto* board = engine::Object::Create("Board")->Add<DropGameBoard>();
        board->FlipBoard = flipped;
        board->Start(board->Initialise(&config));
        const DropColumnContainer& column = *board->Columns[1];
        std::string rows;
        for (const GameBoardTile* tile : column.BoardTiles) {
            EXPECT_EQ(tile, column[tile->y]);
            // Danger tiles carry none of the three flags and are told apart by their class, so
            // that test comes last.
            rows += tile->isTranitionRow                                   ? 't'
                    : tile->isSpawnPreview                                 ? 's'
                    : tile->isPlayableRow                                  ? 'p'
                    : dynamic_cast<const DangerZoneTile*>(tile) != nullptr ? 'd'
                                                                           : '?';
        }
        // The 6 configured rows include the 2 danger rows, which leaves 4 playable ones. A
        // transition row at the top and a preview row at the bottom make 8, so the valid indices
        // are 0 to 7 and those outside give null.
        EXPECT_EQ(rows, "tddpppps");
        EXPECT_EQ(column[-1], nullptr);
        EXPECT_EQ(column[8], nullptr);
        // Flipping turns the picture upside down, but the order of the rows in the column stays
        // the same.
        EXPECT_EQ(column[1]->GetObject()->Position().y > column[6]->GetObject()->Position().y, !flipped);
        EXPECT_EQ(board->ItemsOf(BlockType::Inactive).size(), 8u);
        EXPECT_EQ(board->Columns[0]->Name(), "Column1");
    }
}

TEST_F(ColumnTest, ATapPicksUpOneBlockOrARunOfOneColour) {
    const TextBoard board(R"(
        . . f
        F . F
        F R F
        W F F)");
    const auto picked = [&](int column) { return board.board->Columns[size_t(column)]->GetTransitionItems(); };
    board.controller->ItemBankCount = 1;
    // With one item bank a tap takes the whole run of fire at the top of the column and stops at
    // the water below it; with two banks it takes just the topmost block.
    EXPECT_EQ(picked(0), (std::vector{board.At(0, 1), board.At(0, 2)}));
    board.controller->ItemBankCount = 2;
    EXPECT_EQ(picked(0), std::vector{board.At(0, 1)});
    // The rock on top of the second column can't be picked up and also blocks the fire under it.
    EXPECT_TRUE(picked(1).empty());
    EXPECT_FALSE(board.board->Columns[2]->CanSwapItems());
    EXPECT_EQ(board.board->Columns[0]->GetMovableItemCount(), 3);
    // The first column gives 3. The second adds nothing because of its rock, nor does the third,
    // which has ice on top.
    EXPECT_EQ(board.board->GetMovableItemCount(), 3);
}

TEST_F(ColumnTest, GapsCloseTowardsTheBottom) {
    const TextBoard board(R"(
        F .
        . .
        W E
        . .)");
    DropBlock* water = board.At(0, 2);
    DropBlock* fire = board.At(0, 0);
    EXPECT_EQ(board.board->Columns[0]->GetEmptyTiles(), (std::vector{board.Tile(0, 1), board.Tile(0, 3)}));
    // The lowest block is moved first and comes first in the result: water goes from row 2 to 3,
    // then fire from row 0 to 2. The other column keeps its gap because one column is collapsed
    // here.
    EXPECT_EQ(board.board->Columns[0]->Collapse(false), (std::vector{water, fire}));
    EXPECT_EQ(board.Text(), "..\n..\nFE\nW.\n");
    EXPECT_TRUE(board.board->IsInTransition());
    // The block already belongs to the tile two rows further down, so its local position is 2
    // until the animation has brought it to 0.
    EXPECT_EQ(fire->GetObject()->LocalPosition().y, 2);  // the picture hasn't moved yet
    EXPECT_TRUE(Settle(board));
    EXPECT_EQ(fire->GetObject()->LocalPosition(), engine::Vec3());
}

TEST_F(ColumnTest, DroppedBlocksFillAColumnFromTheBottom) {
    const TextBoard board(R"(
        . F
        . W
        E E)");
    const std::vector<DropBlock*> held = {board.At(1, 0), board.At(1, 1)};
    board.board->Columns[1]->BeginTransition(held, false);
    EXPECT_TRUE(board.board->Columns[0]->CanReceiveItems(2));
    EXPECT_FALSE(board.board->Columns[0]->CanReceiveItems(3));
    // The first block of the list lands lowest: fire takes row 1, directly above the earth block,
    // and water goes on top of it.
    board.board->Columns[0]->ReceiveSwappedItem(held, true);
    EXPECT_EQ(board.Text(), "W.\nF.\nEE\n");
}

TEST_F(ColumnTest, NewBlocksPushTheStackUp) {
    const TextBoard board(R"(
        .
        .
        -
        .
        .
        W
        W)");
    board.board->GetObject()->Add<BoardMotion>()->Board = board.board;
    // The "-" line marks a border and isn't counted as a row, so the upper W is in row 4. Two new
    // blocks push it up to row 2.
    DropBlock* top = board.At(0, 4);
    const std::vector<DropBlock*> blocks = NewBlocks(board, "FF");
    DropColumnContainer& column = *board.board->Columns[0];
    column.Start(column.PushNewItems(blocks));
    EXPECT_EQ(board.Text(), ".\n.\n-\nW\nW\nF\nF\n");
    for (const DropBlock* block : blocks)
        EXPECT_LT(block->GetObject()->LocalPosition().y, -1) << "new blocks must come from below the board";
    engine::Loop::Step();
    for (const DropBlock* block : blocks)
        EXPECT_LT(block->GetObject()->LocalMatrix().right.x, 0.8f) << "new blocks must grow as they rise";
    EXPECT_TRUE(Settle(board));
    EXPECT_EQ(top->GetObject()->LocalPosition(), engine::Vec3());
    EXPECT_EQ(board.board->TransitionItems.size(), 2u);  // the blocks that were pushed up
}

TEST_F(ColumnTest, AColumnCountsBlocksThatWillReachTheDangerZone) {
    const TextBoard board(R"(
        .
        .
        -
        .
        W
        W
        W)");
    DropColumnContainer& column = *board.board->Columns[0];
    EXPECT_EQ(column.GetPendingDangerZoneCount(), 0);
    // Four rows lie below the border and three are taken. One queued block still fits; a second
    // one would make five and push one block into the danger zone.
    column.SpawnQueue = NewBlocks(board, "F");
    EXPECT_EQ(column.GetPendingDangerZoneCount(), 0);
    column.SpawnQueue.push_back(column.SpawnQueue[0]);
    EXPECT_EQ(column.GetPendingDangerZoneCount(), 1);
    EXPECT_EQ(board.board->GetPendingDangerZoneCount(), 1);
    // The same block was queued twice just to raise the count. The copy is removed so that
    // clearing the queue meets the block once.
    column.SpawnQueue.pop_back();
    column.ForceClearSpawnQueue();
    EXPECT_TRUE(column.SpawnQueue.empty());
}

TEST_F(ColumnTest, AFrozenColumnThawsWhenItsIceBreaks) {
    const TextBoard board(R"(
        . .
        F E
        W R)");
    DropColumnContainer& column = *board.board->Columns[0];
    column.FreezeColumn();
    EXPECT_EQ(board.Text(), "..\nfE\nwR\n");
    EXPECT_TRUE(column.CheckIsFrozen());
    EXPECT_FALSE(column.CanSpawn());

    // One call takes away one stage of the ice, and the frames in between let the coroutine finish
    // before the next call.
    for (int turn = 0; turn < 2; ++turn) {  // ice has two stages
        column.Start(column.DestroyIce());
        engine::Loop::RunFrames(5);
    }
    EXPECT_EQ(board.Text(), "..\nFE\nWR\n");
    EXPECT_FALSE(column.CheckIsFrozen());
    EXPECT_TRUE(column.CanSpawn());
}

TEST_F(ColumnTest, AColumnFreezesUnlessTooManyOthersAreFrozen) {
    const TextBoard board("F F F");
    const_cast<DropCollectionConfigTableEntry&>(board.config).MaxFrozenColumns = 1;
    // The columns try in turn and find 0, 1 and 2 others frozen. The limit of 1 refuses the third,
    // so two columns end up frozen.
    for (DropColumnContainer* column : board.board->Columns) column->FreezeColumn();
    EXPECT_EQ(board.Text(), "ffF\n");
}

}  // namespace game
