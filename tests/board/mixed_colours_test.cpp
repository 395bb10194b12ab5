/*
 * Checks that a batch of destroyed blocks in alternating colours is announced through
 * BlocksDestroyedEvent once for each colour, with that colour's total.
 */
#include "board/text_board.h"
#include "engine/core/engine_test.h"

namespace game {

class MixedColoursTest : public EngineTest {};

TEST_F(MixedColoursTest, EachColourIsReportedOnceEvenIfTheColoursAlternate) {
    TextBoard board("FWFFWF\n");
    std::vector<DropBlock*> blocks;
    for (int column = 0; column < 6; ++column) blocks.push_back(board.At(column, 0));
    board.system->BoardComboCount = 1;
    std::vector<std::pair<BlockType, int>> destroyed;
    board.board->BlocksDestroyedEvent.Add(board.board, [&](auto, const DropGameBoard::BlocksDestroyedArgs& args) {
        destroyed.emplace_back(args.Type, args.Count);
    });
    board.board->CalculateCombatModifierValues(blocks);
    // Fire stands in columns 0, 2, 3 and 5, water in 1 and 4; counting runs would give five
    // entries.
    EXPECT_EQ(destroyed, (std::vector{std::pair(BlockType::Fire, 4), {BlockType::Water, 2}}));
}

}  // namespace game
