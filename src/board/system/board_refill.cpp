// Refills the board: decides how many new blocks each column gets, and has the danger zone cleared afterwards.

#include "board/core/drop_game_board.h"
#include "board/system/drop_board_item_spawner.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "board/system/drop_danger_zone_collector.h"
#include "combat/effects/combat_effect_resolver.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "data/rules/battle_rules.h"
#include "engine/base/contains.h"
#include "engine/scene/reference.h"
#include "loot/loot_tables.h"

namespace game {

// Sets the count for each column itself and calls FillColumns() directly, so the minimum and
// maximum that DistributeSpawnedItems() works with don't apply to the first fill. The counts have
// to be in place before FillColumns() starts the columns.
engine::Routine DropCollectionSystem::InitialSpawn() {
    const std::vector<int> counts = GetInitialSpawnRowCounts();
    for (size_t i = 0; i < counts.size(); ++i) GameBoardInstance->Columns[i]->PendingSpawnCount = counts[i];
    co_await FillColumns();
    if (UseSpawnPreviewSystem) {  // so far the blocks are only previewed: a second refill brings them in
        // FillContainers() does its own closing steps, including the reset of the state and of the
        // blocking flag, so this path returns before the ones below.
        FillingContainersCoroutine = Start(FillContainers());
        co_await FillingContainersCoroutine;
        co_return;
    }
    if (GameBoardInstance) GameBoardInstance->ResetSimulatedBoard(true);
    CurrentState = CollectionSystemState::Idle;
    FillingContainersCoroutine = {};
    ResetBlockChances();
    IsFillRoutineBlocking = false;
}

// One block per column is the default. It stays if there is no configuration, if a spawn table is
// named (the text "null" counts as no name), or if either list is shorter than the number of
// columns, which also keeps the indexing below in range.
std::vector<int> DropCollectionSystem::GetInitialSpawnRowCounts() const {
    std::vector<int> counts(GameBoardInstance ? GameBoardInstance->Columns.size() : 0, 1);
    if (!DropCollectionConfig) return counts;
    const NumberList& least = DropCollectionConfig->InitialMinSpawnRowValues;
    const NumberList& most = DropCollectionConfig->InitialMaxSpawnRowValues;
    const std::string& table = DropCollectionConfig->SpawnTable;
    const bool is_fixed = !table.empty() && table != "null";
    if (is_fixed || std::min(least.size(), most.size()) < counts.size()) return counts;
    // The upper limit of RandomInt() is exclusive, hence the + 1: with 2 and 4 the column gets 2,
    // 3 or 4 blocks.
    for (size_t i = 0; i < counts.size(); ++i) counts[i] = engine::RandomInt(least[i], most[i] + 1);
    return counts;
}

// Returns at once if a refill is already running. Otherwise it waits for the blocking flag, not
// for the routine, so with a preview it can return while FillContainers() is still at work.
engine::Routine DropCollectionSystem::FillBoard() {
    if (IsFilling()) co_return;
    IsFillRoutineBlocking = true;
    FillingContainersCoroutine = Start(FillContainers());
    while (IsFillRoutineBlocking) co_await engine::NextFrame();
}

engine::Routine DropCollectionSystem::FillContainers() {
    CurrentState = CollectionSystemState::FillingContainers;
    if (Containers.empty()) {
        // FillBoard() waits for this flag, so an early exit has to clear it too.
        IsFillRoutineBlocking = false;
        co_return;
    }
    const engine::Ref<DropGameBoard> board = GameBoardInstance;
    DropBoardItemSpawner::ResetSpawnedTypes();
    // With a preview, the fight continues during the refill, unless blocks will reach the danger zone and do damage.
    if (board->GetPendingDangerZoneCount() < 1 && UseSpawnPreviewSystem) IsFillRoutineBlocking = false;
    CombatEffectResolver::Instance()->ExecuteLifetimePhaseReapplication(this, ModifierLifetimePhase::CollectionSpawn);

    co_await FillUntilPlayable();
    if (DangerZone) co_await DangerZone->Collect();
    if (Initialised || Standalone) board->ShowDangerZoneWarning();  // after loading, GiveFirstMove does this
    board->ResetSimulatedBoard(true);

    CurrentState = CollectionSystemState::Idle;
    FillingContainersCoroutine = {};
    ResetBlockChances();
    if (Standalone || ((UseTimer || UseTurnLimit) && !IsTurnOver())) EnableUserInteraction();
    IsFillRoutineBlocking = false;
    // TakeBoard() adds this entry when a consumable reserves the board. The consumables that end
    // with FillBoard() don't remove it themselves, so the board is released here. Without such an
    // entry nothing happens.
    std::erase(board->ConsumableActors, this);
}

// Refills until there are enough blocks to pick up for a move. If rocks and ice leave no room for them, the board is
// cleared for new blocks.
engine::Routine DropCollectionSystem::FillUntilPlayable() {
    constexpr int kMaxVainRefills = 5;  // before a clear: a frozen column needs some to thaw
    const engine::Ref<DropGameBoard> board = GameBoardInstance;
    const int needed = Controller() ? Controller()->ItemBankCount : 1;
    // A refill counts as vain if neither the total number of blocks nor the number of Inactive
    // ones has changed by the end of the pass.
    const auto state = [&] { return std::pair(board->BoardItemCount(), board->ItemsOf(BlockType::Inactive).size()); };

    for (int clears = 0, in_vain = 0;;) {
        const auto before = state();
        co_await DistributeSpawnedItems();
        co_await FillColumns();
        if (AllowSpawnMatches && Initialised) {
            // The movable blocks are counted only after this collection has ended, so blocks that
            // it removes can't make the board look playable.
            co_await board->CheckWholeBoard(true);
            while (board->IsCollecting) co_await engine::NextFrame();
        }
        if (board->GetMovableItemCount() >= needed) co_return;
        in_vain = state() == before ? in_vain + 1 : 0;
        if (in_vain < kMaxVainRefills) continue;
        // Five vain refills in a row lead to a clear, and the count starts again. After two
        // clears, a third such series logs the error and gives up, so a bad spawn table can't keep
        // the refill running for ever.
        if (++clears > 2) {
            engine::LogError("This board gets too few blocks that can be moved. Check its spawn table");
            co_return;
        }
        in_vain = 0;
        co_await board->ForceClearBoard();
    }
}

// Starts all columns before waiting for any, so that they fill side by side, and returns only when
// the board has stopped moving.
engine::Routine DropCollectionSystem::FillColumns() {
    std::vector<engine::TaskHandle> fills;
    for (const auto& column : Containers) {
        column->ContainerLimit->OnContainerUnderLimit();
        fills.push_back(column->Start(column->FillContainerCoroutine()));
    }
    co_await engine::NextFrame();
    co_await engine::All(fills);
    while (GameBoardInstance && GameBoardInstance->IsInTransition()) co_await engine::NextFrame();
    // The spawners use this index as their turn. It goes up once per pass, after all columns are
    // done, so they share one turn, and each extra pass of FillUntilPlayable() counts as a turn of
    // its own.
    ++CurrentSpawnIndex;
}

engine::Routine DropCollectionSystem::DistributeSpawnedItems() {
    PreSpawn();
    for (DropColumnContainer* column : GameBoardInstance->Columns) {
        // MaxItemsSpawned limits only the random extra, not the sum. With a minimum of 3, a
        // maximum of 2, 1 block present and 5 free places, needed is 2 and more is 0 to 2, so the
        // column gets 2 to 4 blocks.
        const int space = column->GetAvailableSpaceCount(false);
        const int needed = std::clamp(MinItemsSpawned - column->GetOccupiedCount(), 0, space);
        // The upper limit is exclusive, so one place normally stays free. But blocks in the preview may still take it.
        const int more = engine::RandomInt(0, std::min(MaxItemsSpawned + 1, space - needed));
        column->PendingSpawnCount = needed + more;
        co_await engine::NextFrame();
    }
}

// The spawners take types out of this shared list before they roll by weight. It is set anew once
// per pass, before the columns start, which also drops whatever the last pass left over.
void DropCollectionSystem::PreSpawn() {
    std::vector<BlockType>& required = DropBoardItemSpawner::RequiredSpawnTypes;
    switch (SpawningBehaviour) {
        case SpawnBehaviour::UseSpawnWeights:
            required.clear();
            break;
        case SpawnBehaviour::DistinctSpawnElements:
            required = GetActiveElements();
            break;
        case SpawnBehaviour::DistinctSpawnAll:
            required = GetActiveSpawnTypes();
            break;
    }
}

// Lists each type once, however many entries it has, so the weights only decide whether a type is
// in the list. Entries whose ID names no block type are left out.
std::vector<BlockType> DropCollectionSystem::GetActiveSpawnTypes() const {
    std::vector<BlockType> types;
    const auto table = DropCollectionConfig
                           ? CollectionRollTables::Instance()->GetTable(DropCollectionConfig->MainSpawnTableName)
                           : nullptr;
    if (!table) return types;
    for (const auto& entry : table->GetLootObjectsByType<RollTableObjectBase>(true)) {
        const BlockType type = engine::ParseEnum(entry->ObjectID, BlockType::Inactive);
        const bool can_fall = type != BlockType::Inactive && entry->DropEnabled && entry->DropWeight > 0;
        if (can_fall && !engine::Contains(types, type)) types.push_back(type);
    }
    return types;
}

std::vector<BlockType> DropCollectionSystem::GetActiveElements() const {
    std::vector<BlockType> types = GetActiveSpawnTypes();
    std::erase_if(types, [](BlockType type) { return !UtilityMethods::IsElementalBlockType(type); });
    return types;
}

}  // namespace game
