#include "board/core/drop_game_board.h"
#include "board/drop_collection_spawn_table.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "board/system/drop_danger_zone_collector.h"
#include "content/loader/data_loader.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "game_test.h"
#include "loot/loot_tables.h"

namespace game {

// Boards as they are in battles, with the settings and the blocks that ship.
class TurnTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        engine::SeedSharedRandom(7);
        const engine::Async<void> loader = DataLoader::Instance()->Initialise();
        ASSERT_TRUE(Run([&] { return loader.IsDone(); }));
        DropCollectionConfigDataTable::Instance()->LoadTableAsync();
        CollectionRollTables::Instance()->LoadTableAsync();
        ASSERT_TRUE(Run([] {
            return DropCollectionConfigDataTable::Instance()->IsLoaded && CollectionRollTables::Instance()->IsLoaded;
        }));
        engine::Object* object = engine::Object::Create("Board");
        system = object->Add<DropCollectionSystem>();
        controller = object->Add<DropController>();
        board = object->Add<DropGameBoard>();
        system->InputController = controller;
        system->Collector = board;
        system->GameBoardInstance = board;
        system->DangerZone = object->Add<DropDangerZoneCollector>();
    }
    void Begin(int config, const std::string& spawn_table = "") {
        system->Start(system->Initialise(config, false, spawn_table));
        ASSERT_TRUE(Run([&] { return system->Initialised; }));
        system->PlayerCollectionCompleteEvent.Add(board, [&](auto, const auto&) { ++turns; });
    }
    void Tap(int column) { board->Columns[size_t(column)]->InvokeTappedEvent(); }

    DropCollectionSystem* system;
    DropController* controller;
    DropGameBoard* board;
    int turns = 0;
};

TEST_F(TurnTest, ABoardIsFilledPlayedAndFilledAgain) {
    Begin(1);
    EXPECT_EQ(system->CurrentState, CollectionSystemState::Idle);
    EXPECT_FALSE(controller->IsEnabled());
    for (const DropColumnContainer* column : board->Columns) {
        EXPECT_GE(column->GetOccupiedCount(), 4);
        EXPECT_LE(column->GetOccupiedCount(), 5);
    }
    system->ReadyPlayerCollect();
    EXPECT_TRUE(controller->IsEnabled());
    board->ClearItems();
    const int blocks = board->BoardItemCount();
    Tap(0);
    Tap(1);
    Tap(2);
    ASSERT_TRUE(Run([&] { return turns == 1 && system->CurrentState == CollectionSystemState::Idle; }));
    EXPECT_FALSE(controller->IsEnabled());
    EXPECT_FALSE(controller->IsMoveInProgress());
    EXPECT_GT(board->BoardItemCount(), blocks);
}

}  // namespace game
