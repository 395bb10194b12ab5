/*
 * Checks which blocks a move matches, how combos and patterns strengthen them, how collecting
 * empties the board, and how a move is tried out in simulation. Boards are drawn as text; the
 * blocks said to have moved go to ProcessMatches, which puts its finds into MatchedItems and
 * updates the combo count of the system. Collect then destroys these blocks and lets others fall.
 * While the global flag simulating is set, the same calls work on a simulated state, and the
 * board's text shows that state too.
 */
#include "board/match/changing_blocks.h"
#include "board/text_board.h"
#include "combat/system/tag_team_combat_system.h"
#include "engine/core/engine_test.h"

namespace game {

class MatchTest : public EngineTest {
protected:
    // Returns the board as text, but only the blocks that match if those at these columns and rows have moved.
    static std::string Match(TextBoard& board, std::vector<std::pair<int, int>> places) {
        std::vector<DropBlock*> moved;
        for (const auto& [column, row] : places) moved.push_back(board.At(column, row));
        // Finds of an earlier call would otherwise show up in this result.
        board.board->MatchedItems.clear();
        board.board->ProcessMatches(moved);
        std::string text = board.Text();
        const size_t width = board.board->Columns.size() + 1;
        // Each line ends with a line break, so width is one more than the number of columns. On a
        // board of three columns, index 9 is column 1 of row 2.
        for (size_t i = 0; i < text.size(); ++i) {
            if (text[i] == '\n') continue;
            const DropBlock* block = board.At(int(i % width), int(i / width));
            if (!block || !board.board->MatchedItems.Contains(block)) text[i] = '.';
        }
        return text;
    }
    static float Multiplier(const DropBlock* block) {
        return block->ActiveCollectable->CombatEffectReference->EffectModifierValueMultiplier;
    }
};

TEST_F(MatchTest, ARunOfThreeIsCollectedWithItsGroup) {
    // Spaces separate the rows. The first two cases share a board: a column is followed downwards
    // from the moved block, so the fire in row 0 finds the two below it, while the one in row 2
    // finds nothing.
    const struct {
        const char *name, *board, *taken;
        std::pair<int, int> moved;
    } cases[] = {
        {"the highest block of a column moved", "F.. F.. FW. WF.", "F.. F.. F.. ...", {0, 0}},
        {"columns don't match upwards", "F.. F.. FW. WF.", "... ... ... ...", {0, 2}},
        {"the last block of a row moved", "FFFW", "FFF.", {2, 0}},
        {"the middle block of a row moved", "WFFFE", ".FFF.", {2, 0}},
        {"a run takes connected blocks along", ".F. FF. WF.", ".F. FF. .F.", {1, 0}},
        {"two blocks are too few", "FFW EWW", "... ...", {0, 0}},
        {"a long row matches as a whole", "FFFFFFF", "FFFFFFF", {3, 0}},
        {"ice matches like the block inside", "fFF", "fFF", {2, 0}},
        {"rocks and coins beside a match are taken", "RFS .F. RFR .W.", "RFS .F. RFR ...", {1, 0}},
        {"a group ends at a rock", "FRF F.F F.F", "FR. F.. F..", {0, 0}},
        {"a moved joker matches other blocks", "CEE", "CEE", {0, 0}},
        {"moved blocks don't match a joker", "EEC", "...", {0, 0}},
    };
    for (const auto& [name, rows, taken, moved] : cases) {
        const auto lines = [](std::string text) {
            std::ranges::replace(text, ' ', '\n');
            return text + "\n";
        };
        // Each case builds a board of its own, so the world of the previous one is cleared first.
        engine::Loop::Restart();
        TextBoard board(lines(rows));
        EXPECT_EQ(Match(board, {moved}), lines(taken)) << name;
    }
}

TEST_F(MatchTest, AChainNeedsFourBlocksWithoutRocksAndCurrency) {
    TextBoard board(R"(
        F F .
        F R .
        W E E
        S E E)");
    board.board->CheckChainMatches = true;
    // The three fire blocks hang together, but a chain needs four, and the rock beside them
    // doesn't count as the fourth.
    EXPECT_EQ(Match(board, {{0, 0}}), "...\n...\n...\n...\n");
    EXPECT_EQ(board.system->BoardComboCount, 0);
    // Four earth blocks make the chain. The rock above it and the coin to its left are taken
    // along, the water block isn't.
    EXPECT_EQ(Match(board, {{1, 3}}), "...\n.R.\n.EE\nSEE\n");
    EXPECT_EQ(board.system->BoardComboCount, 3);  // one for each type
}

TEST_F(MatchTest, TheComboCountGrowsWithEachColour) {
    TextBoard board(R"(
        F W E
        F W E
        F W D)");
    Match(board, {{0, 0}, {1, 0}, {2, 0}});
    // Fire and water complete their columns. The third column has just two earth blocks, so it
    // adds nothing to the count.
    EXPECT_EQ(board.system->BoardComboCount, 2);
    EXPECT_EQ(board.board->CascadeItems.Find(0)->size(), 6u);
    Match(board, {{0, 0}});
    // The count carries on from the previous call instead of starting again, which is what makes a
    // cascade grow.
    EXPECT_EQ(board.system->BoardComboCount, 3);
    board.system->BoardComboCount = 0;
    Match(board, {{0, 0}});
    EXPECT_EQ(board.board->CascadeItems.Find(0)->size(), 6u);  // the entry of the first step stays
    board.system->DisableCascades = true;
    Match(board, {{0, 0}});
    // The previous call left the count at 1, and with cascades disabled it stays there instead of
    // becoming 2.
    EXPECT_EQ(board.system->BoardComboCount, 1);
}

TEST_F(MatchTest, RowsAreCollectedFromTheTop) {
    TextBoard board(R"(
        . W .
        F F F
        . F .
        . F .)");
    Match(board, {{2, 1}, {1, 1}});
    std::string places;
    for (const DropBlock* block : board.board->MatchedItems)
        places += std::to_string(block->X()) + std::to_string(block->Y()) + " ";
    // Each entry is the column followed by y, which also counts the transition row above the text,
    // so row 1 of the text is y = 2. The row comes before the rest of the column, and within it
    // the moved block at the right end is first.
    EXPECT_EQ(places, "22 12 02 13 14 ");
}

TEST_F(MatchTest, ASquareCollectsAllBlocksAroundIt) {
    DropCollectionConfigTableEntry config;
    config.CheckPatterns = true;
    config.SquarePatternLength = 2;
    TextBoard board(R"(
        W D E E
        D F F D
        W F F E
        E D W D
        W W D E)",
                    config);
    // The moved block isn't part of the square, so patterns are found anywhere on the board. The
    // square of 2 by 2 takes a ring one block wide with it, which makes 4 by 4 and leaves out the
    // last row.
    EXPECT_EQ(Match(board, {{0, 0}}), "WDEE\nDFFD\nWFFE\nEDWD\n....\n");
    EXPECT_EQ(board.system->BoardComboCount, 0);
    // Blocks of the square and of the ring get the same factor of 3, and blocks outside keep 1.
    EXPECT_EQ(Multiplier(board.At(1, 1)), 3);
    EXPECT_EQ(Multiplier(board.At(0, 0)), 3);
    EXPECT_EQ(Multiplier(board.At(0, 4)), 1);
    ASSERT_EQ(board.board->SpecialPatternOrigins.size(), 1u);

    board.Put(3, 1, 'F');  // makes a second square, which overlaps the first
    board.Put(3, 2, 'F');
    // Emptied so that the count below covers the second pass alone: one square in columns 1 and 2,
    // the other in columns 2 and 3.
    board.board->SpecialPatternOrigins.clear();
    Match(board, {{0, 0}});
    EXPECT_EQ(board.system->BoardComboCount, 1);
    EXPECT_EQ(board.board->SpecialPatternOrigins.size(), 2u);
}

TEST_F(MatchTest, ACrossCollectsItsRowAndItsColumn) {
    DropCollectionConfigTableEntry config;
    config.CheckPatterns = true;
    config.SquarePatternLength = 2;
    TextBoard board(R"(
        . E . . .
        W F D W E
        F F F R D
        D F E D W
        E W D W D)",
                    config);
    // Three fire blocks down and three across meet at column 1, row 2. The whole row and the whole
    // column go with them, including the rock and the blocks of other colours.
    EXPECT_EQ(Match(board, {{1, 1}}), ".E...\n.F...\nFFFRD\n.F...\n.W...\n");
    EXPECT_EQ(Multiplier(board.At(1, 2)), 6);
    EXPECT_EQ(Multiplier(board.At(1, 4)), 6);
    EXPECT_TRUE(board.At(1, 2)->IsCrossPatternCenter);
    ASSERT_EQ(board.board->SpecialPatternOrigins.size(), 1u);
    // The origin is the block where both lines meet, not the one that moved.
    EXPECT_EQ(board.board->SpecialPatternOrigins[0].Position, board.At(1, 2)->GetObject()->Position());
}

// ---- Collecting ----

TEST_F(MatchTest, MatchedBlocksDisappearAndTheBlocksAboveThemFall) {
    TextBoard board(R"(
        . W . .
        . E . .
        . E . D
        . E R D
        W F W E)");
    std::string destroyed;
    board.board->BlocksDestroyedEvent.Add(board.board, [&](auto, const DropGameBoard::BlocksDestroyedArgs& args) {
        destroyed += std::string(engine::EnumName(args.Type)) + std::to_string(args.Count) + " ";
    });
    const size_t free = board.board->ItemsOf(BlockType::Inactive).size();
    // Replaces the fire under the earth blocks, so that one rock lies below the run and another
    // beside it.
    board.Put(1, 4, 'R');
    board.board->ProcessMatches({board.At(1, 1)});
    board.board->Start(board.board->Collect());
    EXPECT_TRUE(board.board->IsCollecting);
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return !board.board->IsCollecting; }, 20));
    // The water block falls from row 0 to row 3 and lands on a rock. Both rocks are still there
    // after the hit, although the event counts them.
    EXPECT_EQ(board.Text(), "....\n....\n...D\n.WRD\nWRWE\n");
    EXPECT_EQ(destroyed, "Earth3 Rock2 ");
    EXPECT_TRUE(board.board->MatchedItems.empty());
    engine::Loop::RunFrames(5);
    // Just the three earth blocks return to the pool, a few frames after collecting has ended.
    EXPECT_EQ(board.board->ItemsOf(BlockType::Inactive).size(), free + 3);
}

TEST_F(MatchTest, LongRunsAndCascadesStrengthenTheEffect) {
    TextBoard board("FFFFF\nWWWWD\n");
    const std::vector<DropBlock*> fire = {board.At(0, 0), board.At(1, 0), board.At(2, 0), board.At(3, 0),
                                          board.At(4, 0)};
    board.system->BoardComboCount = 1;
    board.board->CalculateCombatModifierValues(fire);
    // A combo count of 1 gives a cascade factor of 1, so the 2 comes from the length of the run
    // alone.
    EXPECT_EQ(Multiplier(fire[0]), 2);
    const std::vector<DropBlock*> water = {board.At(0, 1), board.At(1, 1), board.At(2, 1), board.At(3, 1)};
    board.system->BoardComboCount = 3;
    board.board->CalculateCombatModifierValues(water);
    EXPECT_EQ(Multiplier(water[0]), 3);
    // The index is the combo count. The first match gives no bonus, and from the fourth on the
    // factor stays at 6.
    const float levels[] = {1, 1, 2, 4, 6, 6};
    for (int combo = 0; combo < 6; ++combo) {
        board.system->BoardComboCount = combo;
        EXPECT_EQ(board.board->GetCascadeMultiplier(), levels[combo]) << combo;
    }
}

// ---- Simulated moves ----

class SimulationTest : public MatchTest {
protected:
    // The flag is global and outlives a test. A failed ASSERT could leave it set, and later tests
    // would then work on the simulated state.
    void TearDown() override {
        simulating = false;
        MatchTest::TearDown();
    }
};

TEST_F(SimulationTest, ASimulatedMoveIncludesItsCascadeAndChangesNothing) {
    TextBoard board(R"(
        . W .
        . E .
        . E .
        F E .
        W F W)");
    const std::string before = board.Text();
    simulating = true;
    board.board->ResetSimulatedBoard(true);
    board.board->TransitionItems = {board.At(1, 1)};
    // The three earth blocks go and the water block falls to row 3. The fire block under it keeps
    // it out of the bottom row, so there is no cascade.
    EXPECT_EQ(board.board->CheckOpponentMatches().size(), 3u);
    EXPECT_EQ(board.Text(), "...\n...\n...\nFW.\nWFW\n");

    board.board->ResetSimulatedBoard(true);
    // This comes after the reset, which would put the block back. With the tile empty, the water
    // block falls to the bottom, completes the row and adds three blocks to the first three.
    board.Tile(1, 4)->SetOccupyingItem(nullptr);  // as if the block had been picked up
    board.board->TransitionItems = {board.At(1, 1)};
    EXPECT_EQ(board.board->CheckOpponentMatches().size(), 6u);
    EXPECT_EQ(board.Text(), "...\n...\n...\n...\nF..\n");
    EXPECT_EQ(board.system->BoardComboCount, 2);
    EXPECT_EQ(board.board->CascadeItems.Find(0)->size(), 3u);
    EXPECT_EQ(board.board->CascadeItems.Find(1)->size(), 3u);

    board.board->ResetSimulatedBoard(true);
    EXPECT_EQ(board.system->BoardComboCount, 0);
    EXPECT_EQ(Multiplier(board.At(1, 1)), 1);
    simulating = false;
    // With the flag off the text shows the real board again, untouched even by the tile that was
    // emptied during the simulation.
    EXPECT_EQ(board.Text(), before);
}

// ---- Colour changers ----

TEST_F(SimulationTest, AColourChangerChangesAllBlocksOfTheTypeBelowIt) {
    TextBoard board(R"(
        O O O O
        F R F .
        F W H .)");
    auto& orb = dynamic_cast<ColourChangingOrb&>(*board.At(0, 0)->ActiveCollectable);
    orb.BlockType = BlockType::Water;
    simulating = true;
    board.board->ResetSimulatedBoard(true);
    board.board->TransitionItems = {board.At(0, 0)};
    // The orb is set to water and has fire below it, so the three fire blocks on the board turn
    // into water, also those in other columns. Each of them joins the orb in the list of moved
    // items, which makes 4.
    board.board->SimulateColourChangers(board.board->TransitionItems);
    EXPECT_EQ(board.Text(), "OOOO\nWRW.\nWWH.\n");
    EXPECT_EQ(board.board->TransitionItems.size(), 4u);
    board.board->ResetSimulatedBoard(true);
    simulating = false;
    EXPECT_EQ(board.Text(), "OOOO\nFRF.\nFWH.\n");

    // These orbs have a rock and an empty tile below them, so there is no type to change.
    for (const int column : {1, 3}) EXPECT_FALSE(board.At(column, 0)->ActiveCollectable->FinishItemMove()) << column;
    EXPECT_TRUE(orb.FinishItemMove());
    EXPECT_EQ(board.Text(), "OOOO\nWRW.\nWWH.\n");
    // Three changed blocks and the one that was water from the start.
    EXPECT_EQ(board.board->ItemsOf(BlockType::Water).size(), 4u);
    // No fire is left, so a change from fire to dark finds nothing and reports false.
    EXPECT_FALSE(board.board->SwitchItemElements(BlockType::Fire, BlockType::Dark, false, false));
}

}  // namespace game
