/*
 * Checks how the computer player searches for a move, plays it and shows it as a hint. Begin
 * builds a board from text, a fight between a fire and a water fighter and a collector with fixed
 * weights, so that tests can expect exact scores. A search tries its moves while the global flag
 * simulating is set, which keeps the real blocks in place. Begin has to run before a test uses the
 * collector, which is null until then.
 */
#include "allocations.h"
#include "board/ai/drop_opponent_collector.h"
#include "board/text_board.h"
#include "combat/effects/sparring.h"
#include "content/tables/opponent_collector_config.h"
#include "engine/base/random.h"
#include "engine/core/engine_test.h"

namespace game {

// A score whose key is taken moves down by one until it finds a free key, so keys are unique and
// can be lower than the score. After 5, 7, 5, 6, 5 the keys 7 to 3 are in use, and the second 7
// (move 5) ends at 2. The last 2 passes 2, 1 and 0 and ends at -1.
TEST(MoveList, TheFirstOfEqualMovesRanksHighest) {
    MoveList moves;
    int number = 0;
    for (const int score : {5, 7, 5, 6, 5, 7, 1, 2, 2}) moves.Add(score, {number++});
    std::string order;
    for (const auto& [key, move] : moves.BestFirst())
        order += std::to_string(key) + ":" + std::to_string(move[0]) + " ";
    EXPECT_EQ(order, "7:1 6:3 5:0 4:2 3:4 2:5 1:6 0:7 -1:8 ");
}

class OpponentTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        // Moves can be chosen at random, so a fixed seed makes the choices repeatable.
        engine::SeedSharedRandom(3);
    }
    void Begin(std::string_view text) {
        // Emplacing replaces the board and the fight of an earlier call, so a test can call Begin
        // again for a second board.
        board.emplace(text);
        fight.emplace();
        fight->friends[0]->CombatantElement = ElementType::Fire;
        fight->enemies[0]->CombatantElement = ElementType::Water;
        fight->friends[0]->SetOpponent(fight->enemies[0]);
        fight->enemies[0]->SetOpponent(fight->friends[0]);
        OpponentCollectorConfigEntry& config = OpponentCollectorConfig::Instance()->Add(0);
        config.SampledMoves = 1;
        config.ElementMatchWeight = 5;
        config.OpponentWeight = 2;
        config.NeutralWeight = 1;
        config.HealingWeight = 10;
        OpponentCollectorConfig::Instance()->Add(6).SampledMoves = 1;  // HelpingHand, which plays for the player
        collector = board->board->GetObject()->Add<DropOpponentCollector>();
        collector->GameBoardInstance = board->board;
        board->system->OpponentCollector = collector;
        board->system->CurrentState = CollectionSystemState::Idle;
        board->controller->Initialise();
    }
    void AddHintObjects() const {
        for (const DropColumnContainer* column : board->board->Columns)
            for (GameBoardTile* tile : column->BoardTiles) {
                tile->HintObject = engine::Object::Create("Hint", tile->GetObject());
                tile->HintObject->SetActive(false);
            }
    }
    // Returns the board's text with a dot for each tile whose hint is missing or off. Each row of
    // the text ends in a line break, hence the extra 1 in the width: with five columns, index 14
    // is column 14 % 6 = 2 in row 14 / 6 = 2. This suits boards without a line of dashes, which
    // the text contains but the row numbers of Tile don't count.
    std::string Hinted() const {
        std::string text = board->Text();
        const size_t width = board->board->Columns.size() + 1;
        for (size_t i = 0; i < text.size(); ++i) {
            if (text[i] == '\n') continue;
            const GameBoardTile* tile = board->Tile(int(i % width), int(i / width));
            if (!tile->HintObject || !tile->HintObject->ActiveSelf()) text[i] = '.';
        }
        return text;
    }

    std::optional<TextBoard> board;
    std::optional<Sparring> fight;
    DropOpponentCollector* collector = nullptr;
};

TEST_F(OpponentTest, TheOpponentPlaysTheMoveWithTheHighestScore) {
    Begin(R"(
        . . . . .
        . . . . .
        E . W . .
        E W F F .
        F W F E E)");
    fight->TakeTurns();
    board->system->IsEnemyMove = true;
    bool complete = false;
    board->system->OpponentCollectionCompleteEvent.Add(collector, [&](auto, const auto&) { complete = true; });
    collector->Start(collector->Collect());
    // The search is over when Start returns. If the flag stayed set, the move that follows would
    // change only the simulated blocks.
    EXPECT_FALSE(simulating);
    EXPECT_EQ(collector->MoveList.BestFirst()[0].Key, 23);
    EXPECT_TRUE(engine::Loop::RunUntil([&] { return complete; }, 600));
    // The board has just three water blocks, so a single run with the W of column 2 on top of
    // column 1 removes them all.
    EXPECT_TRUE(board->board->ItemsOf(BlockType::Water).empty()) << board->Text();
    EXPECT_FALSE(board->controller->IsMoveInProgress());
}

TEST_F(OpponentTest, HealingBlocksAreWorthMoreAtLowHealth) {
    Begin("F F");
    const auto& config = *OpponentCollectorConfig::Instance()->GetValue(0);
    // Nothing is added above 500. From there down the weight follows 8 - 0.006 * health, so 500
    // gives 5, 250 gives 6.5 and 0 gives 8. The pair 501 and 500 pins down the jump.
    const std::pair<int, float> weights[] = {{1000, 0}, {501, 0}, {500, 5}, {250, 6.5f}, {0, 8}};
    for (const auto& [health, weight] : weights) {
        fight->friends[0]->SetCurrentHealth(health);
        EXPECT_FLOAT_EQ(collector->GetHealingWeight(config), weight) << health;
    }
}

TEST_F(OpponentTest, ARandomMoveNeverDropsBlocksIntoAFullColumnOrPutsThemBack) {
    Begin(R"(
        . E .
        . F .
        W E F)");
    for (int i = 0; i < 30; ++i) {
        ASSERT_TRUE(collector->TakeRandomTurn());
        const auto& [first, second, flip, to] = collector->BestMove;
        // Two blocks from the destination column would only go back to it, so at most one may come
        // from there. Column 1 is full with three blocks: even if it gives one away, 3 - 1 + 2 = 4
        // blocks don't fit.
        const int leaving = (first == to) + (second == to);
        EXPECT_TRUE(to != 1 && leaving < 2) << first << second << to;
    }
    engine::Loop::Restart();
    Begin("F .");
    // A move needs two blocks and this board has only one.
    EXPECT_FALSE(collector->TakeRandomTurn());
}

TEST_F(OpponentTest, AHintHighlightsTheBlocksThatWouldMatch) {
    Begin(R"(
        . . . . .
        . . . . .
        E . W . .
        E W F F .
        F W F E E)");
    AddHintObjects();
    const std::string before = board->Text();
    collector->HighlightBestMove();
    EXPECT_EQ(collector->MoveList.BestFirst()[0].Key, 26);  // the fire blocks match after the water blocks are gone
    // The marks are at the places where the blocks lie now, not where the move would put them.
    // Only the water run is marked, not the fire blocks that match after it.
    EXPECT_EQ(Hinted(), ".....\n.....\n..W..\n.W...\n.W...\n");
    EXPECT_EQ(board->Text(), before);
    EXPECT_EQ(board->system->BoardComboCount, 0);
    EXPECT_TRUE(board->board->MatchedItems.empty());  // otherwise a turn that the timer ends would collect them
    board->system->ClearHints();
    EXPECT_EQ(Hinted(), ".....\n.....\n.....\n.....\n.....\n");
}

// A square can match without a run of three.
TEST_F(OpponentTest, AHintHighlightsAllBlocksOfASquare) {
    Begin(R"(
        . . . . .
        F . . . F
        W . F . E
        E W F L D)");
    board->config.CheckPatterns = true;
    AddHintObjects();
    collector->HighlightBestMove();
    EXPECT_EQ(Hinted(), ".....\nF...F\n..F..\n..F..\n");
}

TEST_F(OpponentTest, ARepeatedSearchAllocatesNoMemory) {
    Begin(R"(
        . . . . . . .
        . . . . . . .
        F E W F E W F
        E W F E W F E
        E W F E W F E
        F E W F E W F)");
    board->config.CheckPatterns = true;
    // GetBestMatch is called directly here, so the test has to set the flag itself and clear it at
    // the end; it is global and would affect later tests.
    simulating = true;
    // The first search may allocate, because its containers still have to grow. Only the second
    // one is measured.
    collector->GetBestMatch();
    const size_t before = allocations;
    collector->GetBestMatch();
    EXPECT_EQ(allocations, before);
    // Without any moves found, a search free of allocations would prove little.
    EXPECT_FALSE(collector->MoveList.Empty());
    simulating = false;
}

}  // namespace game
