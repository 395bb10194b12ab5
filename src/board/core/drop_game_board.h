#pragma once
// The board of a battle: its columns and blocks, which blocks are held, and the matches of the current move. A move
// consists of these routines:
//
//   SelectTargetColumn(column)        picks blocks up
//   FinishMove()                      drops them, and finds what matches
//   Collect()                         collects the matches, and those that falling blocks make
//
// core/ implements set-up and moves, match/ finds and collects matches and simulates moves.

#include <array>
#include <vector>

#include "board/core/collector.h"
#include "board/core/drop_block.h"
#include "board/core/drop_block_bucket.h"
#include "board/core/drop_column_container.h"
#include "content/types/board_event.h"
#include "engine/base/ordered_map.h"
#include "engine/ui/text.h"

namespace game {

class BoardDamageNumbers;
class CascadeMultiplierFX;
class ElementalDataTable;
class FlyingTexts;
class ProceduralAnimPool;
class ShapeHighlightController;
class SpecialFlyingTexts;
struct CollectionEventArgs;
class CollectionSystemBase;
struct DropCollectionConfigTableEntry;
enum class SoundEvent;

class DropGameBoard final : public ICollector {
public:
    DropGameBoard();

    using TileSet = NumberedSet<GameBoardTile>;
    using BlockSet = NumberedSet<DropBlock>;
    enum class BlockPatternType { Square, Cross };
    struct BlockPatternOrigin {
        engine::Vec3 Position;  // in world space
        BlockPatternType PatternType;
    };
    struct BlocksDestroyedArgs {
        BlockType Type;
        int Count;
    };
    engine::Event<DropGameBoard*, const BlocksDestroyedArgs&> BlocksDestroyedEvent;

    // ---- Rules ----
    int ColumnCount = 7;
    int MatchLength = 3, ChainMatchLength = 4;
    bool CheckVerticalMatches = true, CheckHorizontalMatches = true, CheckAdjacentMatches = false,
         CheckChainMatches = false;
    bool FlipBoard = false;
    float ItemSpeedModifier = 1;
    const DropCollectionConfigTableEntry* CollectionConfig = nullptr;  // for this battle; owned by its table
    std::vector<int> ColumnObstacleLimits;

    // ---- State ----
    std::vector<DropColumnContainer*> Columns;  // columns and blocks live as long as the board
    // All blocks by type. Those that are leaving the board can be missing until they are Inactive.
    std::array<std::vector<DropBlock*>, size_t(BlockType::Max) + 1> BoardItems;
    std::vector<DropBlock*>& ItemsOf(BlockType type) { return BoardItems[size_t(type)]; }
    const std::vector<DropBlock*>& ItemsOf(BlockType type) const { return BoardItems[size_t(type)]; }
    std::vector<DropBlock*> TransitionItems;  // the held blocks; after the drop, also others that have moved or changed
    TileSet CollectionCandidates;             // tiles whose blocks the current match step hits
    BlockSet MatchedItems;
    // For each combo count, the connected tiles that were found by the first match step that began with this count; for
    // 0 also a square, if nothing else matched. The search for a move doesn't need them, and clears KeepCascades to save
    // time.
    engine::OrderedMap<int, std::vector<GameBoardTile*>> CascadeItems;
    bool KeepCascades = true;
    std::vector<BlockPatternOrigin> SpecialPatternOrigins;
    float CombatEffectSum = 0;  // damage that the blocks of this move add to the attack, before cascades multiply it
    float BoostSum = 0;         // extra damage from a leader that strengthens blocks; cascades don't multiply it
    int BlocksPendingClear = 0;
    bool IsCollecting = false;
    bool IsBoardClearBannerActive = false;
    std::vector<const void*> ConsumableActors;  // systems that are running a consumable; taps on the board wait
    bool IsInConsumable() const { return !ConsumableActors.empty(); }

    // ---- Set-up (core/) ----
    engine::Routine Initialise(const DropCollectionConfigTableEntry* collectionConfig);
    void RegisterControllerEvents(IGameController* controller);
    void OnControllerStateChanged(IGameController* sender, const IGameController::InputEnabledArgs& args);
    DropColumnContainer* operator[](int key) const {
        return key < 0 || size_t(key) >= Columns.size() ? nullptr : Columns[size_t(key)];
    }
    void InitBoardItemContainer();
    engine::Routine InitialBlockSpawn(int count);
    void OnBlockTypeChanged(DropBlock* sender, const DropBlock::TypeChangeEventArgs& e);
    DropBlock* RequestInactiveBlock() const;  // null if none is left
    void ProcessSpawnedItems(const std::vector<engine::Object*>& items, int columnIndex, bool startVisible);
    int NextTileNumber() { return tile_count_++; }

    // ---- Moves (core/) ----
    bool IsInTransition() const;
    bool IsPickingUp() const { return bool(PickUpRoutine); }
    DropColumnContainer* GetDestinationColumn() const;
    DropColumnContainer* GetTargetColumn() const;
    // Returns for each held block the column that it came from. If that is the same column for all, also sorts
    // TransitionItems from south to north.
    std::vector<DropColumnContainer*> GetTargetColumns();
    engine::Routine SelectTargetColumn(DropColumnContainer* targetColumn);
    engine::Routine ProcessTransition(bool resetCollector);
    engine::Routine FinishMove();
    engine::Routine CancelTransition();
    engine::Routine ReturnTransitionItems();  // returns the held blocks, but doesn't enable input
    void FlipTransitionItems();
    void ShowTransitionProxies(const std::vector<DropBlock*>& items);
    void HideTransitionProxies(const std::vector<DropBlock*>& items);
    void ClearItems() { TransitionItems.clear(); }
    engine::Routine ForceClearBoard();
    void OnBlockForceClear(DropBlock* sender, const DropBlock::TypeChangeEventArgs& e);
    void OnBoardClear(CollectionSystemBase* sender, const CollectionEventArgs& args);
    void OnBoardClearBannerHide() { IsBoardClearBannerActive = false; }
    void AddBoardEvent(BoardEvent type);  // counts one event for the current battle
    engine::Routine LerpBlockerAlpha(float startAlpha, float targetAlpha);
    void SetDebugBlockRendering(bool debug);

    // ---- Counts and limits (core/) ----
    bool CanSpawnColourChanger() const;
    bool CanSpawnRocks() const;
    bool CanColumnSpawnRock(int columnIndex) const;
    bool CanSpawnCurrency(BlockType currencyType) const;
    bool CanColumnSpawnCurrency(int columnIndex, BlockType currencyType) const;
    bool CanSpawnIce() const;
    int GetItemCountOfType(BlockType type) const;
    int GetObstacleCount() const;
    int BoardItemCount() const;
    int GetMovableItemCount() const;
    DropColumnContainer* GetMostPopulatedColumn() const;
    std::vector<DropBlock*> GetBoardItems(int minRow, int maxRow) const;
    std::vector<DropBlock*> GetItemsOfType(BlockType type, int minRow, int maxRow) const;
    bool CanFreezeItem(const DropBlock* item, int columnIndex, bool columnFreeze) const;
    void FreezeItem(DropBlock* item, int columnIndex, bool columnFreeze);
    std::vector<DropBlock*> GetDangerZoneItems();  // also removes them from BoardItems
    int GetPendingDangerZoneCount() const;
    void ShowDangerZoneWarning();

    // ---- Finding matches (match/) ----
    // One match step. A simulation continues with the whole cascade.
    void ProcessMatches(const std::vector<DropBlock*>& transitionItems);
    void CheckMatches(const std::vector<DropBlock*>& transitionItems, TileSet& found);
    void GetChainMatches(const std::vector<DropBlock*>& transitionItems, TileSet& found);
    // Numbers of patterns, by the type of the block in a square's lower left corner or in a cross's centre.
    using PatternCounts = std::array<int, size_t(BlockType::Max) + 1>;
    int DetectPatterns();  // returns what patterns add to the combo count
    void DetectSquareMatch(PatternCounts& distinctPatterns);
    void DetectCrossMatch(PatternCounts& distinctPatterns);
    void IncrementPatternCombo(const GameBoardTile& candidate, PatternCounts& distinctPatterns);
    engine::Routine CheckWholeBoard(bool collect);
    engine::Vec3 GetAverageBlockLocation(const std::vector<GameBoardTile*>& tiles) const;

    // ---- Collecting matches (match/) ----
    engine::Routine Collect() override;
    engine::Routine CollectItems();
    void CalculateCombatModifierValues(const std::vector<DropBlock*>& matchedItems);
    void UpdateCombatEffectSum(DropBlock& block, bool combatantMatch);
    float GetCascadeMultiplier() const;
    float GetPreviousCascadeMultiplier() const;
    engine::Routine CollapseColumns(bool checkMatches);
    engine::Routine ProcessCollectables() override;
    void ProcessCollectable(DropBlock* boardItem);
    void CollectableProcessed(ICollectable* sender, const ICollectable::CollectableEventargs& e) override;
    void MatchFeedBack(const std::vector<GameBoardTile*>& candidates);
    void UpdateCascadeMultiplier();
    void UpdateDamageMultiplier();
    void UpdateDamageMultiplierWithAttack();
    void SetDamageModAlignment();
    engine::Routine HideFeedBackText();

    // ---- Simulating moves (match/) ----
    void ResetSimulatedBoard(bool fullReset);
    void UpdateSimulatedBlocks();
    void SimulateCollapseColumns();
    void SimulateColourChangers(const std::vector<DropBlock*>& transitionItems);
    bool SwitchItemElements(BlockType targetType, BlockType newType, bool simulation, bool processMatches);
    // Simulates the matches after a drop, and returns MatchedItems. TransitionItems must lie on their new tiles.
    const BlockSet& CheckOpponentMatches();
    bool AnyBlocksSwitchingColour() const;

    // ---- Looks. The board also works without templates and pictures ----
    engine::Ref<DropBlock> BlockTemplate;
    engine::Ref<DropColumnContainer> ColumnTemplate;
    engine::Ref<engine::Object> SpawnPool;  // parent of blocks until their first use
    engine::Ref<DropBlockBucket> BlockBucket;
    engine::Ref<game::ElementalDataTable> ElementalDataTable;
    engine::Ref<ProceduralAnimPool> AnimPool;
    engine::Ref<engine::SpriteRenderer> Blocker;  // darkens the board while patterns are shown
    engine::Ref<ShapeHighlightController> CrossHighlight, SquareHighlight;
    engine::Ref<FlyingTexts> flyingText;
    engine::Ref<SpecialFlyingTexts> specialFlyingText;
    engine::Ref<BoardDamageNumbers> BlockNumbers;
    engine::Ref<engine::Animator> ClearBoardFX;
    engine::Ref<engine::Object> PlayerDamagePercentHolder, EnemyDamagePercentHolder;
    engine::Ref<engine::Animator> DamagePercentageAnimator, CascadeMultiplierAnimator;
    engine::Ref<engine::Text> DamagePercentageText, DamagePercentageTextShadow, CascadeMultiplierText, ComboCounterText;
    engine::Ref<CascadeMultiplierFX> CascadeFX;
    std::vector<SoundEvent> CascadeSounds;
    float ColourLerpTime = 0.2f, DamageNumberDisplayTime = 0.5f;  // seconds
    bool SpinToWin = false;

    void Update() override;

private:
    bool HasColumnRoomForObstacle(int columnIndex) const;
    void PlaceColumns();
    void EndCancelledMove();
    const BlockSet& GroupOf(const DropBlock* block);
    void WidenCandidates();
    void CheckSquare(const GameBoardTile& start, PatternCounts& distinctPatterns);
    void AddPattern(engine::Vec3 position, BlockPatternType type);
    engine::Routine ShowPatterns();
    void ShowDamage(const std::string& text);

    // Scratch lists of a match step. As members they keep their memory: the search for a move makes hundreds of steps.
    TileSet run_, widening_, burst_;
    BlockSet group_;
    std::vector<GameBoardTile*> ordered_, starts_, square_;
    std::vector<DropBlock*> fallen_, switched_;

    engine::TaskHandle PickUpRoutine, FeedBackShowRoutine;
    int tile_count_ = 0, block_count_ = 0;

    DESCRIBE(DropGameBoard, base(ICollector),
             fields(MatchLength, ChainMatchLength, CheckVerticalMatches, CheckHorizontalMatches, CheckAdjacentMatches,
                    CheckChainMatches, FlipBoard, ItemSpeedModifier, BlockTemplate, ColumnTemplate, SpawnPool,
                    BlockBucket, ElementalDataTable, AnimPool, Blocker, CrossHighlight, SquareHighlight, flyingText,
                    specialFlyingText, BlockNumbers, ClearBoardFX, PlayerDamagePercentHolder, EnemyDamagePercentHolder,
                    DamagePercentageAnimator, CascadeMultiplierAnimator, DamagePercentageText, CascadeMultiplierText,
                    ComboCounterText, CascadeFX, ColourLerpTime, DamageNumberDisplayTime, SpinToWin),
             optional(DamagePercentageTextShadow))
};

}  // namespace game
