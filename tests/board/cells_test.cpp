#include "board/text_board.h"
#include "engine/core/engine_test.h"

namespace game {

class CellsTest : public EngineTest {
protected:
    // Returns the found tiles in their order, for example "1,2 0,2".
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

TEST_F(CellsTest, RunsAreSearchedToTheWestFirst) {
    const TextBoard board("F F F F F F F");
    EXPECT_EQ(Horizontal(board, 3, 0), "2,0 1,0 0,0");  // three are enough: the search doesn't continue to the east
    EXPECT_EQ(Horizontal(board, 2, 0), "1,0 0,0 3,0 4,0 5,0 6,0");
    EXPECT_EQ(Vertical(board, 0, 0), "");
}

TEST_F(CellsTest, AJokerTakesTheFirstColourThatItMeets) {
    const TextBoard board("F F C F W");
    EXPECT_EQ(Horizontal(board, 2, 0), "1,0 0,0 3,0");
    EXPECT_EQ(Horizontal(board, 1, 0), "0,0");  // a search that begins at another block stops at the joker
}

TEST_F(CellsTest, IceMatchesLikeTheBlockInside) {
    const TextBoard board(R"(
        . f . .
        F f F .
        . F . .)");
    EXPECT_EQ(Horizontal(board, 1, 1), "0,1 2,1");
    EXPECT_EQ(Vertical(board, 1, 0), "");           // a vertical search that begins at ice finds nothing
    EXPECT_EQ(Horizontal(board, 0, 1), "1,1 2,1");  // a search that begins at another block finds the ice
}

TEST_F(CellsTest, GroupsIncludeRocksAndCurrencyButEndThere) {
    const TextBoard board(R"(
        F R F
        F S F
        . w .)");
    EXPECT_EQ(Group(board, 0, 0), "1,0 0,1 0,0 1,1");  // the search also finds its first tile, through a neighbour
    EXPECT_EQ(Group(board, 1, 0), "");
}

TEST_F(CellsTest, NeighboursEndAtTheEdgeOfTheBoard) {
    const TextBoard board(R"(
        . . .
        - - -
        . . .
        . . .)");
    EXPECT_EQ(board.Tile(1, 1)->GetNeighbours().size(), 8u);
    EXPECT_EQ(board.Tile(0, 2)->GetNeighbours().size(), 3u);  // the preview isn't a neighbour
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
    EXPECT_TRUE(blocks.Contains(board.At(2, 2)));  // the rock belongs to the group, but doesn't count towards its size
    EXPECT_EQ(blocks.size(), 8u);
}

TEST_F(CellsTest, SimulatedMovesDontChangeTheBoard) {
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
