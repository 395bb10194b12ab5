/*
 * Builds one column of the board and manages its contents. Initialise has to run first: it creates
 * the tiles, with the transition row at index 0, then the danger zone, the playable rows and the
 * spawn row. Each fill then either handles a frozen column, freezes it, or spawns blocks. Spawned
 * blocks go through SpawnQueue, from which PushPreview moves them onto the board as far as there
 * is room. Frozen columns count their turns until DestroyIce breaks them open.
 */
#include "board/core/drop_column_container.h"

#include "battle/battle_sound.h"
#include "board/cells/block_kinds.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_board_item_spawner.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_danger_zone_collector.h"
#include "combat/system/combat_system_base.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "engine/base/random.h"
#include "engine/scene/reference.h"
#include "engine/scene/template.h"

namespace game {

REGISTER(ColumnContainerLimit)
REGISTER(DropColumnHighlight)
REGISTER(DropColumnContainer)

// ---- Set-up ----

template <class Tile>
Tile* DropColumnContainer::MakeTile(const engine::Ref<Tile>& original, int row) {
    Tile* tile = original ? engine::Copy(original, GetObject())
                          : engine::Object::Create("Tile", GetObject())->template Add<Tile>();
    // The tile needs its board, column and row before its height is asked for and it is placed.
    tile->Initialise(GameBoardReference, this, ColumnIndex, row);
    // The danger zone is at the top, unless the board is flipped.
    const float height = tile->GetHeight();
    // With a SpawnRowIndex of 9, row 2 lies 2 heights below the origin, or 7 below it on a flipped
    // board, where the spawn row is at the origin instead.
    tile->GetObject()->SetLocalPosition({0, height * float(FlipBoard ? row - SpawnRowIndex : -row), 0});
    BoardTiles.push_back(tile);
    return tile;
}

void DropColumnContainer::Initialise(int playableRows, int dangerZoneRows, int spawnWeight, int maxSpawnPerTurn,
                                     DropGameBoard* gameBaord, int columnIndex, bool flipBoard) {
    GameBoardReference = gameBaord;
    MaxSpawnPerTurn = maxSpawnPerTurn;
    ColumnIndex = columnIndex;
    FlipBoard = flipBoard;
    PlayableRows = playableRows;
    DangerZoneRows = dangerZoneRows;
    TotalRows = playableRows + dangerZoneRows;
    // For 6 playable and 2 danger rows, TotalRows is 8 and the spawn row is 9. Together with row 0
    // that makes 10 tiles.
    SpawnRowIndex = TotalRows + 1;

    // The order of siblings decides which tile covers which, so a flipped board creates its tiles in reverse.
    for (int i = 0; i <= SpawnRowIndex; ++i) {
        const int row = flipBoard ? SpawnRowIndex - i : i;
        if (row == 0) {
            TransitionRow = MakeTile(TransitionTilePrefab, row);
            TransitionRow->isTranitionRow = true;
            TransitionRow->SetColour({1, 1, 1, 0});
        } else if (row == SpawnRowIndex) {
            SpawnRow = MakeTile(SpawnTilePrefab, row);
        } else if (row <= dangerZoneRows) {
            DangerZoneTile* tile = MakeTile(DangerZoneTilePrefab, row);
            // Starting from the column's index shifts the sequence of sprites by one from each
            // column to the next.
            tile->SetSprite(columnIndex + int(DangerZoneTiles.size()));
            DangerZoneTiles.push_back(tile);
        } else {
            GameBoardTile* tile = MakeTile(BoardTilePrefab, row);
            tile->isPlayableRow = true;
            // Numbers follow the order of creation and start at 1 either way. With 6 playable and
            // 2 danger rows, Block1 is row 3, or row 8 on a flipped board.
            const int number = flipBoard ? SpawnRowIndex - row : row - dangerZoneRows;
            tile->GetObject()->SetName(Name() + "Block" + std::to_string(number));
        }
    }
    // The rest of the class uses the row as an index into BoardTiles. Without sorting, a flipped
    // board would have its spawn row at index 0.
    std::ranges::stable_sort(BoardTiles, {}, &GameBoardTile::y);

    // A template may leave out the limit and the spawners; the column then gets default ones, so
    // later code can rely on both.
    if (!ContainerLimit) ContainerLimit = GetObject()->Add<ColumnContainerLimit>();
    if (CollectableSpawners.empty()) CollectableSpawners.emplace_back(GetObject()->Add<DropBoardItemSpawner>());
    for (const auto& reference : CollectableSpawners) {
        auto* spawner = dynamic_cast<DropBoardItemSpawner*>(reference.Get());
        if (!spawner) continue;
        spawner->GameBoardReference = gameBaord;
        // SpawnRow exists only after the loop above, so the spawners have to be set up here.
        spawner->SpawnTransform = SpawnRow->GetObject();
        spawner->ColumnIndex = columnIndex;
        spawner->SetInitialSpawnWeight(spawnWeight);
    }
    tap_.BindTo(GetObject());
    tap_.Changed.Add(this, &DropColumnContainer::OnColumnTapped);
    engine::Gestures::Add(tap_);
    Start(PostInit());
}

engine::Routine DropColumnContainer::PostInit() {
    // The picture's size is read one frame later, so a size that is set after Initialise in the
    // same frame still counts.
    co_await engine::NextFrame();
    const auto* picture = Get<engine::SpriteRenderer>();
    if (!picture) co_return;
    if (TouchArea) TouchArea->SetSize(picture->Size());
    if (Highlight) Highlight->SetSize(picture->Size());
    if (auto* tutorial = TutorialHighlight ? TutorialHighlight->Get<engine::SpriteRenderer>() : nullptr)
        tutorial->SetSize(picture->Size());
}

// ---- Contents ----

std::vector<GameBoardTile*> DropColumnContainer::GetOccupiedTiles() const {
    std::vector<GameBoardTile*> tiles;
    // Rows 1 to TotalRows are the danger zone and the playable rows. The transition row and the
    // spawn row hold blocks only in passing and don't count as contents.
    for (int row = 1; row <= TotalRows; ++row)
        if (BoardTiles[size_t(row)]->OccupyingItem()) tiles.push_back(BoardTiles[size_t(row)]);
    return tiles;
}

std::vector<GameBoardTile*> DropColumnContainer::GetEmptyTiles() const {
    std::vector<GameBoardTile*> tiles;
    for (int row = 1; row <= TotalRows; ++row)
        if (!BoardTiles[size_t(row)]->OccupyingItem()) tiles.push_back(BoardTiles[size_t(row)]);
    return tiles;
}

int DropColumnContainer::GetOccupiedCount() const {
    int count = 0;
    for (int row = 1; row <= TotalRows; ++row) count += BoardTiles[size_t(row)]->OccupyingItem() != nullptr;
    return count;
}

int DropColumnContainer::GetAvailableSpaceCount(bool considerPendingItems) const {
    // Can be negative if more blocks are pending than fit: 8 rows with 6 occupied and 3 pending
    // give -1.
    return TotalRows - GetOccupiedCount() - (considerPendingItems ? PendingSpawnCount : 0);
}

bool DropColumnContainer::CanSpawn() const {
    // Pending blocks are left out of the space and limited by MaxSpawnPerTurn instead. A column
    // with one free row can therefore accept several requests; Spawn later cuts them down to the
    // room there is.
    return GetAvailableSpaceCount(false) > 0 && CurrentState == ColumnState::Default &&
           PendingSpawnCount < MaxSpawnPerTurn;
}

int DropColumnContainer::GetObstacleCount() const {
    int count = 0;
    // Unlike the counts above, this covers all tiles, including the transition and spawn rows, and
    // adds the obstacles that spawners still have to deliver.
    for (const GameBoardTile* tile : BoardTiles) {
        const DropBlock* block = tile->OccupyingItem();
        count += block && block->IsBlocking();
    }
    for (const auto& reference : CollectableSpawners)
        if (const auto* spawner = dynamic_cast<const DropBoardItemSpawner*>(reference.Get()))
            count += spawner->ObstaclesPendingSpawn;
    return count;
}

// ---- Filling ----

engine::Routine DropColumnContainer::FillContainerInternalCoroutine() {
    const DropCollectionConfigTableEntry& config = *GameBoardReference->CollectionConfig;
    const int occupied = GetOccupiedCount();
    // CheckIsFrozen also ends the frozen state when no ice is left. The column is then treated as
    // a normal one within this same fill.
    if (CurrentState == ColumnState::Frozen && CheckIsFrozen()) {
        // With a FrozenColumnDuration of 2, the first two fills only count and the third breaks
        // the ice. No blocks are spawned in any of them.
        if (++FrozenTurnsElapsed > config.FrozenColumnDuration) co_await DestroyIce();
    } else if (engine::RandomInt(1, 100) < config.FreezeColumnChance && occupied >= config.MinColumnFreezeItems) {
        FreezeColumn();
    } else if (const int space = TotalRows - occupied; space > 0) {
        // With a preview, the previewed blocks come in now, and the new ones are previewed until the next fill.
        const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
        const bool has_preview = system && system->UseSpawnPreviewSystem;
        if (has_preview) co_await PushPreview(space);
        // New blocks that find no room stay in SpawnQueue, because PushPreview takes no more than
        // the space it is given.
        co_await QueueSpawn(space);
        if (!has_preview) co_await PushPreview(space);
        // The requests of this turn are used up. Spawn reads the count, so it can't be cleared any
        // earlier.
        PendingSpawnCount = 0;
    }
    ContainerAtLimit();  // ends this fill, even if there is still room
}

engine::Routine DropColumnContainer::Spawn(int availableSpace, bool show) {
    for (const auto& reference : CollectableSpawners) {
        if (auto* spawner = dynamic_cast<DropBoardItemSpawner*>(reference.Get())) {
            // With room for 3 blocks and 5 pending, the spawner rolls 3 times. Each spawner of the
            // column gets its own rolls.
            const int rolls = std::min(availableSpace, PendingSpawnCount);
            // For an empty column, roll at least one block.
            spawner->TableRollsPerSpawn = rolls == 0 && GetOccupiedCount() == 0 ? 1 : rolls;
        }
        co_await reference->Spawn([this, show](const std::vector<engine::Object*>& items) {
            show ? OnItemsSpawned(items) : OnHiddenItemsSpawned(items);
        });
        ContainerAtLimit();
    }
}

engine::Routine DropColumnContainer::QueueSpawn(int availableSpace) {
    co_await Spawn(availableSpace, true);
}

engine::Routine DropColumnContainer::LoadSpawnQueueHidden() {
    if (const int space = TotalRows - GetOccupiedCount(); space > 0) {
        // Only loads the queue: the blocks are neither previewed nor pushed, and wait there for a
        // later PushPreview.
        co_await Spawn(space, false);
        PendingSpawnCount = 0;
    }
    ContainerAtLimit();
}

void DropColumnContainer::Queue(const std::vector<engine::Object*>& items) {
    // The board processes the new objects before any of them can be pushed. Null objects and those
    // without a DropBlock don't enter the queue.
    GameBoardReference->ProcessSpawnedItems(items, ColumnIndex, false);
    for (const engine::Object* item : items)
        if (auto* block = item ? item->Get<DropBlock>() : nullptr) SpawnQueue.push_back(block);
}

void DropColumnContainer::OnItemsSpawned(const std::vector<engine::Object*>& items) {
    Queue(items);
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    // Shows the whole queue, including blocks left over from an earlier fill, and not just the new
    // items.
    if (system && system->UseSpawnPreviewSystem) SpawnRow->SetPreviewColours(SpawnQueue, false);
}

void DropColumnContainer::OnHiddenItemsSpawned(const std::vector<engine::Object*>& items) {
    Queue(items);
}

engine::Routine DropColumnContainer::PushPreview(int availableSpace) {
    if (SpawnQueue.empty()) co_return;
    // With 5 queued blocks and room for 3, the first 3 are moved and 2 stay for a later fill.
    const auto end = SpawnQueue.begin() + std::min(availableSpace, int(SpawnQueue.size()));
    std::vector<DropBlock*> items(SpawnQueue.begin(), end);
    // Taken out before the push is awaited, so that ForceClearSpawnQueue can't deactivate blocks
    // that are already on their way. The copy above has to come first, since erasing invalidates
    // the iterators.
    SpawnQueue.erase(SpawnQueue.begin(), end);
    auto& moved = GameBoardReference->TransitionItems;
    // The blocks join the board's moving items before their push begins.
    moved.insert(moved.end(), items.begin(), items.end());
    co_await PushNewItems(std::move(items));
    SpawnRow->ClearPreview();
}

void DropColumnContainer::ForceClearSpawnQueue() {
    // The queue is emptied before the first type changes, so code that reacts to a change doesn't
    // find these blocks in it. Inactive blocks are free for reuse.
    for (DropBlock* block : std::exchange(SpawnQueue, {})) block->SetBlockType(BlockType::Inactive);
    SpawnRow->ClearPreview();
    PendingSpawnCount = 0;
}

// ---- Danger zone ----

void DropColumnContainer::GetDangerZoneItems(std::vector<DropBlock*>& items) {
    for (const DangerZoneTile* tile : DangerZoneTiles) {
        if (!tile->OccupyingItem()) continue;
        // Appends without clearing the list, so a caller can gather several columns in one. The
        // sound plays once per block found.
        items.push_back(tile->OccupyingItem());
        PlayBattleSound(SoundEvent::DangerDestroy);
    }
}

int DropColumnContainer::GetPendingDangerZoneCount() const {
    const int zone = int(DangerZoneTiles.size());
    // Predicts how many danger tiles will be filled once the queue has come in, assuming that the
    // playable rows fill first. With 8 rows, 2 of them dangerous, 5 blocks and 2 queued give 5 + 2
    // + 2 - 8 = 1. The result stays between 0 and the size of the zone.
    return std::clamp(GetOccupiedCount() + int(SpawnQueue.size()) + zone - TotalRows, 0, zone);
}

void DropColumnContainer::CheckDangerZoneWarning() {
    // The same forecast as in GetPendingDangerZoneCount: with 8 rows and a zone of 2, the alarm
    // starts at the seventh block, queued ones included.
    if (GetOccupiedCount() + int(SpawnQueue.size()) <= TotalRows - int(DangerZoneTiles.size())) return;
    PlayBattleSound(SoundEvent::DangerAlarm);
    for (DangerZoneTile* tile : DangerZoneTiles) tile->ShowWarning();
}

// ---- Freezing ----

void DropColumnContainer::FreezeColumn() {
    for (const GameBoardTile* tile : GetOccupiedTiles()) {
        DropBlock* block = tile->OccupyingItem();
        // Must be read before FreezeItem, because ice counts as blocking too. Blocks that were
        // already rock or ice play no creation animation.
        const bool is_free = !block->IsBlocking();
        GameBoardReference->FreezeItem(block, ColumnIndex, true);
        block->SetVisible(true);
        auto* ice = dynamic_cast<BoardCollectableIce*>(block->ActiveCollectable);
        if (is_free && ice) ice->PlayCreationAnimation();
    }
    CurrentState = ColumnState::Frozen;
    FrozenTurnsElapsed = 0;
}

// Not a plain query: if the last ice is gone, it also returns the column to its default state. One
// block of ice is enough to keep the column frozen.
bool DropColumnContainer::CheckIsFrozen() {
    if (CurrentState == ColumnState::Default) return false;
    for (const GameBoardTile* tile : GetOccupiedTiles())
        if (tile->OccupyingItem()->CurrentType() == BlockType::Ice) return true;
    CurrentState = ColumnState::Default;
    return false;
}

engine::Routine DropColumnContainer::DestroyIce() {
    // The shells are gathered before any is collected, so the wait below doesn't depend on what
    // the tiles and blocks refer to by then.
    std::vector<BoardCollectableBase*> ice;
    for (const GameBoardTile* tile : GetOccupiedTiles())
        if (tile->OccupyingItem()->CurrentType() == BlockType::Ice)
            ice.push_back(tile->OccupyingItem()->ActiveCollectable);
    // All shells start breaking together, so the wait lasts as long as the slowest one. The state
    // stays Frozen until the next CheckIsFrozen.
    for (BoardCollectableBase* shell : ice) shell->Start(shell->Collect());
    for (const BoardCollectableBase* shell : ice)
        while (shell->IsCollecting) co_await engine::NextFrame();
}

// ---- Taps ----

void DropColumnContainer::OnColumnTapped(const engine::Gesture& gesture) {
    if (gesture.State() != engine::GestureState::Ended) return;
    // Taps are ignored while the fight is paused. Without a combat system they always count.
    if (!CombatSystemBase::IsNull() && CombatSystemBase::Instance()->Paused) return;
    InvokeTappedEvent();
}

void DropColumnHighlight::SetSize(engine::Vec2 size) {
    if (FeedbackHighlight) FeedbackHighlight->SetSize(size);
}

void DropColumnHighlight::ShowHighlight(bool postiveFeedback) {
    if (FeedbackHighlight)
        FeedbackHighlight->SetColor(postiveFeedback ? PositiveHihlightColour : NegativeHihlightColour);
    // The animator may have been switched off by DisableAnimator, so it is enabled before the
    // trigger is set.
    EnableAnimator();
    if (HighlightAnimator) HighlightAnimator->Trigger("PlayHighlight");
}

void DropColumnHighlight::EnableAnimator() {
    if (HighlightAnimator) HighlightAnimator->SetEnabled(true);
}

void DropColumnHighlight::DisableAnimator() {
    if (HighlightAnimator) HighlightAnimator->SetEnabled(false);
}

}  // namespace game
