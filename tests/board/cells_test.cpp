#include "board/text_board.h"
#include "engine/core/engine_test.h"

namespace game {

class CellsTest : public EngineTest {
protected:
    // The tiles that were found, in their order: "1,2 0,2".
    static std::string Places(const GameBoardTile::TileSet& tiles) {
        std::string text;
        for (const GameBoardTile* tile : tiles)
            text += (text.empty() ? "" : " ") + std::to_string(tile->x) + "," + std::to_string(tile->y - 1);
        return text;
    }
    static std::string Horizontal(const TextBoard& board, int column, int row) {
        GameBoardTile::TileSet found;
        board.Tile(column, row)->CheckHorizonatlMatches(found);
        return Places(found);
    }
    static std::string Vertical(const TextBoard& board, int column, int row) {
        GameBoardTile::TileSet found;
        board.Tile(column, row)->CheckVerticalMatches(found);
        return Places(found);
    }
    static std::string Group(const TextBoard& board, int column, int row) {
        GameBoardTile::TileSet found;
        board.Tile(column, row)->GetMatchingNeighbours(found, false);
        return Places(found);
    }
};

TEST_F(CellsTest, RunsGoWestThenEast) {
    const TextBoard board("F F F F F F F");
    EXPECT_EQ(Horizontal(board, 3, 0), "2,0 1,0 0,0");  // enough: the east isn't looked at
    EXPECT_EQ(Horizontal(board, 2, 0), "1,0 0,0 3,0 4,0 5,0 6,0");
    EXPECT_EQ(Vertical(board, 0, 0), "");
}

TEST_F(CellsTest, AJokerTakesTheColourThatItMeetsFirst) {
    const TextBoard board("F F C F W");
    EXPECT_EQ(Horizontal(board, 2, 0), "1,0 0,0 3,0");
    EXPECT_EQ(Horizontal(board, 1, 0), "0,0");  // to others it is a colour of its own
}

TEST_F(CellsTest, IceGoesByWhatIsUnderIt) {
    const TextBoard board(R"(
        . f . .
        F f F .
        . F . .)");
    EXPECT_EQ(Horizontal(board, 1, 1), "0,1 2,1");
    EXPECT_EQ(Vertical(board, 1, 0), "");           // but downwards by itself,
    EXPECT_EQ(Horizontal(board, 0, 1), "1,1 2,1");  // and others match it by its colour
}

TEST_F(CellsTest, GroupsTakeRocksAndCoinsAlongAndGoNoFurther) {
    const TextBoard board(R"(
        F R F
        F S F
        . w .)");
    EXPECT_EQ(Group(board, 0, 0), "1,0 0,1 0,0 1,1");  // back at the start through its neighbour
    EXPECT_EQ(Group(board, 1, 0), "");
}

TEST_F(CellsTest, NeighboursEndAtTheField) {
    const TextBoard board(R"(
        . . .
        - - -
        . . .
        . . .)");
    EXPECT_EQ(board.Tile(1, 1)->GetNeighbours().size(), 8u);
    EXPECT_EQ(board.Tile(0, 2)->GetNeighbours().size(), 3u);  // what comes next isn't one
    EXPECT_EQ(board.Tile(0, 2)->GetNorthEastNeighbour(), board.Tile(1, 1));
    EXPECT_EQ(board.Tile(2, 2)->GetSouthNeighbour(), nullptr);
    EXPECT_EQ(board.Tile(2, 2)->GetSouthEastNeighbour(), nullptr);
    EXPECT_FALSE(board.Tile(0, 0)->IsElementalMatch(BlockType::Chromatic));
}

TEST_F(CellsTest, ADrainedBlockJoinsTheGroupsAroundIt) {
    const TextBoard board(R"(
        F F . W W
        . F V W .
        . . R . .)");
    BoardCollectableBase::BlockSet blocks;
    board.At(2, 1)->ActiveCollectable->GetMatchingNeighbours(false, blocks);
    EXPECT_TRUE(blocks.Contains(board.At(0, 0)));
    EXPECT_TRUE(blocks.Contains(board.At(4, 0)));
    EXPECT_TRUE(blocks.Contains(board.At(2, 2)));  // the rock doesn't count, but goes with them
    EXPECT_EQ(blocks.size(), 8u);
}

TEST_F(CellsTest, ThoughtsLeaveTheBoardAlone) {
    const TextBoard board(R"(
        . .
        F W)");
    DropBlock* fire = board.At(0, 1);
    simulating = true;
    for (const DropColumnContainer* column : board.board->Columns)
        for (GameBoardTile* tile : column->BoardTiles) tile->ResetSimulatedBlock();
    board.Tile(1, 0)->SetOccupyingItem(fire);
    fire->SetCurrentType(BlockType::Earth);
    EXPECT_EQ(board.Text(), ".E\n.W\n");
    EXPECT_EQ(fire->X(), 1);
    simulating = false;
    EXPECT_EQ(board.Text(), "..\nFW\n");
    EXPECT_EQ(fire->X(), 0);
}

}  // namespace game
