/*
 * Plays the same board with the opponent's collector at two AI levels and compares the worth of
 * the blocks destroyed. SetUp waits for the tables to load; Play then builds a board, lets one
 * collector move for both sides and sums the worth in event handlers while counting finished
 * turns.
 */
#include "board/ai/drop_opponent_collector.h"
#include "board/system/drop_danger_zone_collector.h"
#include "board/text_board.h"
#include "combat/effects/sparring.h"
#include "content/loader/data_loader.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "game_test.h"
#include "loot/loot_tables.h"

namespace game {

class SearchTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        const engine::Async<void> loader = DataLoader::Instance()->Initialise();
        ASSERT_TRUE(RunUntil([&] { return loader.IsDone(); }));
        DropCollectionConfigDataTable::Instance()->LoadTableAsync();
        CollectionRollTables::Instance()->LoadTableAsync();
        ASSERT_TRUE(RunUntil([] {
            return DropCollectionConfigDataTable::Instance()->IsLoaded && CollectionRollTables::Instance()->IsLoaded;
        }));
    }
    // Plays 300 turns and returns how many blocks were collected; those of the creature's own element count twice.
    int Play(const Sparring& fight, int level) {
        // Both games start from the same random sequence, so the level is the only input that
        // differs.
        engine::SeedSharedRandom(11);
        const auto [system, controller, board] = BareBoard();
        auto* collector = system->GetObject()->Add<DropOpponentCollector>();
        system->DangerZone = system->GetObject()->Add<DropDangerZoneCollector>();
        system->OpponentCollector = collector;
        system->Start(system->Initialise(1, false, ""));
        EXPECT_TRUE(RunUntil([&] { return system->Initialised; }));
        collector->UseDebugAILevel = true;
        collector->DebugAILevel = level;

        int turns = 0, worth = 0;
        system->PlayerCollectionCompleteEvent.Add(board, [&](auto, const auto&) { ++turns; });
        system->OpponentCollectionCompleteEvent.Add(board, [&](auto, const auto&) { ++turns; });
        board->BlocksDestroyedEvent.Add(board, [&](auto, const DropGameBoard::BlocksDestroyedArgs& args) {
            worth += args.Type == BlockType::Water ? 2 * args.Count : args.Count;
        });
        // Must agree with the type that the handler above counts twice.
        fight.friends[0]->CombatantElement = ElementType::Water;
        for (int turn = 0; turn < 300; ++turn) {
            system->IsEnemyMove = turn % 2 == 1;  // turns of both sides must end
            const engine::TaskHandle move = collector->Start(collector->Collect());
            // Turn 0 is over once the counter reaches 1, the move's task has ended and the board
            // rests; going on sooner could let two moves overlap.
            if (!RunUntil([&] { return turns > turn && !move && system->IsAtRest(); })) {
                ADD_FAILURE() << "turn " << turn << " doesn't end";
                break;
            }
        }
        // The handlers refer to locals of this method, so the board has to go before it returns.
        system->GetObject()->Destroy();
        engine::Loop::RunFrames(2);
        return worth;
    }
};

TEST_F(SearchTest, AHigherAILevelCollectsMoreBlocks) {
    const Sparring fight;
    const int lowest = Play(fight, 0), high = Play(fight, 5);
    // The bound is rounded down: for lowest = 101 it is 505 / 4 = 126, so 127 passes.
    EXPECT_GT(high, lowest * 5 / 4) << "level 5 must collect a quarter more than level 0, which collected " << lowest;
}

}  // namespace game
