// Counts what is on the board, and checks the limits for new blocks.

#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "content/tables/drop_collection_config_data_table.h"

namespace game {

// Leaves out blocks on a spawn preview tile, so previews don't use up the limits below. A block
// without a tile does count.
int DropGameBoard::GetItemCountOfType(BlockType type) const {
    return int(std::ranges::count_if(ItemsOf(type), [](const DropBlock* block) {
        return !block->OwningTile() || !block->OwningTile()->isSpawnPreview;
    }));
}

// Rocks, ice and both currencies share one total: 2 rocks, 1 ice and 1 coin block make 4 against
// MaxObstacles, so one kind can use up the room of the others.
int DropGameBoard::GetObstacleCount() const {
    return GetItemCountOfType(BlockType::Rock) + GetItemCountOfType(BlockType::Ice) +
           GetItemCountOfType(BlockType::SoftCurrency) + GetItemCountOfType(BlockType::HardCurrency);
}

// Goes by the tiles of the columns, while GetItemCountOfType goes by the lists per type. The two
// can differ, for instance after GetDangerZoneItems has taken blocks off those lists.
int DropGameBoard::BoardItemCount() const {
    int count = 0;
    for (const DropColumnContainer* column : Columns) count += column->GetOccupiedCount();
    return count;
}

int DropGameBoard::GetMovableItemCount() const {
    int count = 0;
    for (const DropColumnContainer* column : Columns) count += column->GetMovableItemCount();
    return count;
}

// A tie goes to the later column: with counts of 3, 5 and 5 the third one is returned. The result
// is null only if the board has no columns.
DropColumnContainer* DropGameBoard::GetMostPopulatedColumn() const {
    DropColumnContainer* fullest = nullptr;
    for (DropColumnContainer* column : Columns)
        if (!fullest || column->GetOccupiedCount() >= fullest->GetOccupiedCount()) fullest = column;
    return fullest;
}

// Both row bounds are inclusive and are subtracted from the number of rows to get y. With 8 rows,
// minRow 1 and maxRow 3 keep the tiles with y from 5 to 7. The first column's row count is used
// for all, so the columns must be equally tall.
std::vector<DropBlock*> DropGameBoard::GetBoardItems(int minRow, int maxRow) const {
    std::vector<DropBlock*> items;
    for (const DropColumnContainer* column : Columns) {
        const int rows = Columns[0]->TotalRows;
        for (const GameBoardTile* tile : column->GetOccupiedTiles())
            if (tile->y >= rows - maxRow && tile->y <= rows - minRow) items.push_back(tile->OccupyingItem());
    }
    return items;
}

std::vector<DropBlock*> DropGameBoard::GetItemsOfType(BlockType type, int minRow, int maxRow) const {
    std::vector<DropBlock*> items = GetBoardItems(minRow, maxRow);
    std::erase_if(items, [type](const DropBlock* block) { return block->CurrentType() != type; });
    return items;
}

// ---- Limits for new blocks ----

bool DropGameBoard::CanSpawnColourChanger() const {
    return GetItemCountOfType(BlockType::ColourChanger) < CollectionConfig->MaxColourChangers;
}

bool DropGameBoard::CanSpawnRocks() const {
    return GetItemCountOfType(BlockType::Rock) < CollectionConfig->MaxRocks &&
           GetObstacleCount() < CollectionConfig->MaxObstacles;
}

// A column without an entry in ColumnObstacleLimits has no room. The size test must come before
// the limit is read, as the list may be shorter than the board.
bool DropGameBoard::HasColumnRoomForObstacle(int columnIndex) const {
    const DropColumnContainer* column = (*this)[columnIndex];
    return column && size_t(columnIndex) < ColumnObstacleLimits.size() &&
           column->GetObstacleCount() < ColumnObstacleLimits[size_t(columnIndex)];
}

bool DropGameBoard::CanColumnSpawnRock(int columnIndex) const {
    return HasColumnRoomForObstacle(columnIndex) && CanSpawnRocks();
}

bool DropGameBoard::CanSpawnCurrency(BlockType) const {
    return GetObstacleCount() < CollectionConfig->MaxObstacles;
}

bool DropGameBoard::CanColumnSpawnCurrency(int columnIndex, BlockType currencyType) const {
    if (!(*this)[columnIndex]) return false;
    // Here a missing entry means that the column has no limit, and MaxObstacles isn't checked
    // either. For rocks and ice the same gap means no.
    if (size_t(columnIndex) >= ColumnObstacleLimits.size()) return true;
    return HasColumnRoomForObstacle(columnIndex) && CanSpawnCurrency(currencyType);
}

bool DropGameBoard::CanSpawnIce() const {
    return GetItemCountOfType(BlockType::Ice) < CollectionConfig->MaxFrozenItems &&
           GetObstacleCount() < CollectionConfig->MaxObstacles;
}

// ---- Freezing ----

bool DropGameBoard::CanFreezeItem(const DropBlock* item, int columnIndex, bool columnFreeze) const {
    // The spawn delay holds for single blocks and whole columns alike. Without a system the count
    // is 0, so any delay above 0 prevents freezing.
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    const int spawns = system ? system->CurrentSpawnIndex : 0;
    if (spawns < CollectionConfig->ObstacleSpawnDelay || !item || !item->CanFreeze()) return false;
    // Freezing a whole column skips the obstacle and ice limits; FreezeItem checks the number of
    // frozen columns instead.
    return columnFreeze || (HasColumnRoomForObstacle(columnIndex) && CanSpawnIce());
}

void DropGameBoard::FreezeItem(DropBlock* item, int columnIndex, bool columnFreeze) {
    if (columnIndex < 0 || !CanFreezeItem(item, columnIndex, columnFreeze)) return;
    if (columnFreeze) {
        // This column isn't marked as Frozen yet, so MaxFrozenColumns is the limit for the others.
        const auto frozen =
            std::ranges::count(Columns, DropColumnContainer::ColumnState::Frozen, &DropColumnContainer::CurrentState);
        if (frozen > CollectionConfig->MaxFrozenColumns) return;
    }
    item->SetBlockType(BlockType::Ice);
    item->SetVisible(false);
}

// ---- Danger zone ----

std::vector<DropBlock*> DropGameBoard::GetDangerZoneItems() {
    std::vector<DropBlock*> items;
    for (DropColumnContainer* column : Columns) column->GetDangerZoneItems(items);
    // This is more than a query: the blocks also leave the lists per type, so the counts and
    // limits based on those lists change at once.
    for (DropBlock* block : items) std::erase(ItemsOf(block->CurrentType()), block);
    return items;
}

int DropGameBoard::GetPendingDangerZoneCount() const {
    int count = 0;
    for (const DropColumnContainer* column : Columns) count += column->GetPendingDangerZoneCount();
    return count;
}

void DropGameBoard::ShowDangerZoneWarning() {
    for (DropColumnContainer* column : Columns) column->CheckDangerZoneWarning();
}

}  // namespace game
