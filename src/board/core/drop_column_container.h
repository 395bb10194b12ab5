#pragma once
// A column of the board. From north to south: the tile for picked-up blocks (y 0), the danger zone, the playable rows,
// and the tile that previews the next blocks. Blocks lie at the southern end; new ones push them north.

#include <vector>

#include "board/cells/game_board_tile.h"
#include "board/core/collectable.h"
#include "engine/anim/animator.h"
#include "engine/ui/gesture.h"
#include "engine/ui/rect_transform.h"

namespace game {

class DangerZoneTile;

// Only provides the events: a refill raises ContainerUnderLimitEvent, and the column ends each fill by itself.
class ColumnContainerLimit final : public IContainerLimit {
    DESCRIBE(ColumnContainerLimit, base(IContainerLimit))
};

// A flash over a column, when a step of a move happens there or is refused.
class DropColumnHighlight final : public engine::Component {
public:
    engine::Color PositiveHihlightColour, NegativeHihlightColour;
    engine::Ref<engine::SpriteRenderer> FeedbackHighlight;
    engine::Ref<engine::Animator> HighlightAnimator;

    void SetSize(engine::Vec2 size);
    void ShowHighlight(bool postiveFeedback);
    void EnableAnimator();
    void DisableAnimator();

    DESCRIBE(DropColumnHighlight, base(Component),
             fields(PositiveHihlightColour, NegativeHihlightColour, FeedbackHighlight, HighlightAnimator))
};

// One of the blocks in a column's preview.
class SpawnPreviewItem final : public engine::Component {
public:
    struct PreviewData {
        BlockType Type = BlockType::Inactive;
        engine::Sprite PreviewSprite;
        engine::Color PreviewColour;
        DESCRIBE(SpawnPreviewItem::PreviewData, fields(Type, PreviewSprite, PreviewColour))
    };
    engine::Ref<engine::SpriteRenderer> PreviewImage, Below;  // Below: the block inside ice
    engine::Sprite DefaultSprite;
    std::vector<PreviewData> PreviewDataList;

    void Init(BlockType pendingType, engine::Vec2 size);
    void SetPreviewColours(BlockType pendingType);
    void ShowBelow(BlockType type);

    DESCRIBE(SpawnPreviewItem, base(Component), fields(PreviewImage, Below, DefaultSprite, PreviewDataList))

private:
    const PreviewData* Find(BlockType type) const;
};

class DropColumnContainer final : public ICollectableContainer {
public:
    enum class ColumnState { Default, Frozen };
    enum class TransitionType { Spawn, Collapse, ColumnSwap };
    struct ColumnTappedArgs {
        DropColumnContainer* Column = nullptr;
    };
    struct TransitionPair {
        DropBlock* TransitionItem = nullptr;
        GameBoardTile* DestinationTile = nullptr;
        engine::Vec3 Direction;
        bool TransitionComplete = false;
    };
    engine::Event<DropColumnContainer*, const ColumnTappedArgs&> ColumnTappedEvent;

    // ---- Set by the scene. Without templates the tiles have no pictures ----
    float SpawnAcceleration = 30, CollapseAcceleration = 30, SwapAcceleration = 40;  // tiles per second squared
    engine::Ref<engine::RectTransform> TouchArea;  // gets the size of the column's picture, if it has one
    engine::Ref<DropColumnHighlight> Highlight;
    engine::Ref<engine::Object> TutorialHighlight;
    engine::Ref<GameBoardTile> BoardTilePrefab, TransitionTilePrefab;
    engine::Ref<DangerZoneTile> DangerZoneTilePrefab;
    engine::Ref<PreviewTile> SpawnTilePrefab;

    std::vector<GameBoardTile*> BoardTiles;  // indexed by y
    std::vector<DangerZoneTile*> DangerZoneTiles;
    int ColumnIndex = 0;
    int TotalRows = 0, PlayableRows = 0, DangerZoneRows = 0;
    int PendingSpawnCount = 0;  // planned number of new blocks for the next fill
    int MaxSpawnPerTurn = 3;
    int SpawnRowIndex = 0;
    ColumnState CurrentState = ColumnState::Default;
    int FrozenTurnsElapsed = 0;
    bool IsInTransition = false;  // blocks are sliding
    bool FlipBoard = false;
    DropGameBoard* GameBoardReference = nullptr;  // outlives the column
    PreviewTile* SpawnRow = nullptr;
    std::vector<DropBlock*> SpawnQueue;  // spawned, but not on the board yet

    void Initialise(int playableRows, int dangerZoneRows, int spawnWeight, int maxSpawnPerTurn,
                    DropGameBoard* gameBaord, int columnIndex, bool flipBoard);

    // ---- Contents ----
    GameBoardTile* operator[](int key) const {
        return key < 0 || size_t(key) >= BoardTiles.size() ? nullptr : BoardTiles[size_t(key)];
    }
    GameBoardTile* TransitionTile() const { return TransitionRow; }
    // These two include the danger zone, but neither the tile for picked-up blocks nor the preview.
    std::vector<GameBoardTile*> GetOccupiedTiles() const;
    std::vector<GameBoardTile*> GetEmptyTiles() const;
    int GetOccupiedCount() const;
    int GetAvailableSpaceCount(bool considerPendingItems) const;
    bool CanSpawn() const;
    int GetObstacleCount() const;

    // ---- Filling ----
    engine::Routine QueueSpawn(int availableSpace);
    engine::Routine PushPreview(int availableSpace);
    engine::Routine LoadSpawnQueueHidden();
    void ForceClearSpawnQueue();
    void OnItemsSpawned(const std::vector<engine::Object*>& items);
    void OnHiddenItemsSpawned(const std::vector<engine::Object*>& items);

    // ---- Danger zone ----
    void GetDangerZoneItems(std::vector<DropBlock*>& items);
    int GetPendingDangerZoneCount() const;
    void CheckDangerZoneWarning();

    // ---- Freezing ----
    void FreezeColumn();
    bool CheckIsFrozen();
    engine::Routine DestroyIce();

    // ---- Moves ----
    DropBlock* FirstMovable() const;  // the northernmost block; null if there is none, or if it can't be picked up
    bool CanSwapItems() const;
    bool CanReceiveItems() const;  // whether all held blocks fit in
    bool CanReceiveItems(int itemCount) const { return TotalRows - GetOccupiedCount() >= itemCount; }
    std::vector<DropBlock*> GetTransitionItems() const;  // what a tap picks up
    int GetMovableItemCount() const;
    void BeginTransition(const std::vector<DropBlock*>& items, bool snapToTarget);
    void ReceiveSwappedItem(const std::vector<DropBlock*>& items, bool snapToTarget);
    std::vector<DropBlock*> Collapse(bool skipTransition);  // closes the gaps; returns the blocks that moved
    void Collapse(bool skipTransition, std::vector<DropBlock*>& moved);  // appends the moved blocks to `moved`
    engine::Routine PushNewItems(std::vector<DropBlock*> newItemList);
    engine::Routine PlayTransition(std::vector<TransitionPair> pairs, TransitionType type);

    // ---- Taps ----
    void OnColumnTapped(const engine::Gesture& gesture);
    void InvokeTappedEvent() { ColumnTappedEvent.Raise(this, {this}); }

protected:
    engine::Routine FillContainerInternalCoroutine() override;

private:
    template <class Tile>
    Tile* MakeTile(const engine::Ref<Tile>& original, int row);
    engine::Routine PostInit();
    engine::Routine Spawn(int availableSpace, bool show);
    void Queue(const std::vector<engine::Object*>& items);

    GameBoardTile* TransitionRow = nullptr;
    engine::TapGesture tap_;

    DESCRIBE(DropColumnContainer, base(ICollectableContainer),
             fields(SpawnAcceleration, CollapseAcceleration, SwapAcceleration, TouchArea, Highlight, TutorialHighlight,
                    BoardTilePrefab, TransitionTilePrefab, DangerZoneTilePrefab, SpawnTilePrefab),
             optional(CollectableSpawners, ContainerLimit))
};

}  // namespace game
