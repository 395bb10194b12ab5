#pragma once
// Runs the board during a battle: it enables input for the player's move, collects the matches, refills the board, and
// lets the opponent move. Effects of the fight that act on the board are applied to this class.

#include <array>
#include <optional>
#include <utility>

#include "board/core/collection_system_base.h"
#include "board/core/simulation.h"
#include "combat/effects/modifier_recipient.h"
#include "content/types/vocabulary.h"
#include "engine/ui/camera.h"
#include "engine/ui/text.h"
#include "online/clock/timer_manager.h"

namespace game {

class BlockModifier;
class CombatantBase;
class DropController;
class DropDangerZoneCollector;
class DropGameBoard;
class DropOpponentCollector;
class GameBoardTile;
class ProceduralAnimPool;
struct DropCollectionConfigTableEntry;

// Which types a refill brings first, with one block each: none, all elements of the board, or all types of the board.
DESCRIBED_ENUM(SpawnBehaviour, UseSpawnWeights, DistinctSpawnElements, DistinctSpawnAll)

class DropCollectionSystem final : public CollectionSystemBase,
                                   public IComModifierRecipientBase,
                                   public ICombatModifierRecipient<BlockModifier, ModifierScope::DropCollection> {
public:
    static DropCollectionSystem* TypedInstance() { return typed_; }  // null if there is no board

    using SpawnBehaviour = game::SpawnBehaviour;
    struct DropCollectionEventArgs final : CollectionEventArgs {};  // the player has emptied the board

    // ---- Components ----
    engine::Ref<DropGameBoard> GameBoardInstance;
    engine::Ref<DropDangerZoneCollector> DangerZone;
    engine::Ref<DropOpponentCollector> OpponentCollector;
    DropController* Controller() const;  // InputController; null if it is of another class
    ProceduralAnimPool* AnimPool() const;
    const DropCollectionConfigTableEntry* DropCollectionConfig = nullptr;

    // ---- The current move ----
    int BoardComboCount = 0, BlocksCollectedThisTurn = 0;
    bool IsEnemyMove = false;
    bool DisableCascades = false;
    static constexpr bool& IsSimulatingMoves = simulating;
    void IncreaseComboCount(int combo);
    void ResetBoardCollectionStats() { BoardComboCount = BlocksCollectedThisTurn = 0; }
    void OnCollectorProcess(int collectionCount) { BlocksCollectedThisTurn += collectionCount; }

    // ---- Changed by effects of the fight ----
    float FireBlockEffectMultiplier = 0, WaterBlockEffectMultiplier = 0, EarthBlockEffectMultiplier = 0,
          LightBlockEffectMultiplier = 0, DarkBlockEffectMultiplier = 0;
    std::array<float, size_t(BlockType::Max) + 1> BlockChanceModifiers{};  // by type
    // Counters of resets: what a modifier added before the last reset is gone, so it mustn't be subtracted again.
    int StrengthResets = 0, ChanceResets = 0;
    void ResetBlockModifiers() {
        ++StrengthResets;
        FireBlockEffectMultiplier = WaterBlockEffectMultiplier = EarthBlockEffectMultiplier =
            LightBlockEffectMultiplier = DarkBlockEffectMultiplier = 0;
    }
    void ResetBlockChances() {
        ++ChanceResets;
        BlockChanceModifiers.fill(0);
    }
    bool CheckApplicationConditions(ModifierScope) override { return true; }
    bool CheckReapplicationConditions() override { return true; }

    // ---- Currency blocks ----
    int SoftCurrencyCollected = 0, HardCurrencyCollected = 0, SCLimit = 0, HCLimit = 0;
    int SCBlockIncrement = 0, HCBlockIncrement = 0;
    bool IsSoftCurrencyCapped() const { return SoftCurrencyCollected >= SCLimit; }
    bool IsHardCurrencyCapped() const { return HardCurrencyCollected >= HCLimit; }

    // ---- Settings, and the state of the turn ----
    bool UseCollectionQueue = false;  // the player's preference: the first block picked up drops first
    bool UseSpawnPreviewSystem = true, ForceOpponentCollect = false, OpponentSpawn = true, AllowSpawnMatches = false,
         SingleMatchCheck = false, DeferCollection = false, UseTimer = false, UseTurnLimit = false;
    float VFXTimeScale = 1.5f;
    SpawnBehaviour SpawningBehaviour = SpawnBehaviour::UseSpawnWeights;
    int MinItemsSpawned = 0, MaxItemsSpawned = 4;
    int DeferredCollectionConfig = 6, DebugCollectionConfig = 0, DefaultConfig = 0;
    int TurnLimit = 5, TurnsElapsed = 0;
    float TurnTimeLimit = 15;
    bool TurnOver = false;
    bool IsMoveAwaited() const { return !TurnOver && !move_under_way_ && !IsEnemyMove; }  // from the player
    bool IsMoveCalledOff() const;  // a special has ended the turn, so auto-play must stop its move
    engine::TaskHandle TimerRoutine;
    engine::Ref<engine::Camera> CollectionCamera;
    float DefaultAspectRatio = 0.5625f, DefaultFOV = 60;
    engine::Ref<engine::Text> TurnText, VFXSpeedText;

    // ---- Turns ----
    bool IsAtRest() const;  // no move and no refill is running; the player may be holding blocks
    engine::Routine Initialise(int pID, bool ForceInitialise, std::string spawnTableOverride) override;
    void ApplyCollectionConfigTableEntry(const CollectionConfigTableEntry* config,
                                         const std::string& spawnTableOverride) override;
    void ConfigureContainers(const CollectionConfigTableEntry* config, const std::string& spawnTableOverride) override;
    const CollectionConfigTableEntry* LoadConfiguration(int pID) override;
    void SetCameraScale();
    void OnRoundStarted(int roundIndex) override;
    void ForceCollect() override;
    void ReadyPlayerCollect() override;
    void ReadyOpponentCollect(CombatFlowBase* sender, const TeamEventArgs& e) override;
    void ReadyPostOpponentSpawn(CombatFlowBase* sender, const TeamEventArgs& e) override;
    void OnInputComplete(IGameController* sender);
    engine::Routine FinishBoardMove();
    engine::Routine CollectionRoutine() override;
    engine::Routine OpponentCollectionRoutine();
    engine::Routine OpponentSpawnRoutine();
    bool ShouldDoEnemyCollection() const;
    bool PrevenEnemyDefaultCollection() const;
    void EnableUserInteraction() override;
    void DisableUserInteraction() override;
    void OnSpecialActivated() override {}
    void OnSpecialComplete() override {}
    void SpawnerAtLimit() override {}
    void SpawnerUnderLimit() override {}
    void HandleCollectionReward(const RewardData& rewardData) override;

    // ---- Refills ----
    bool IsFillRoutineBlocking = false;  // the caller of FillBoard still waits
    bool IsFilling() const { return bool(FillingContainersCoroutine); }
    engine::Routine InitialSpawn();
    std::vector<int> GetInitialSpawnRowCounts() const;
    engine::Routine FillBoard();
    engine::Routine FillContainers() override;
    engine::Routine DistributeSpawnedItems();
    void PreSpawn();
    std::vector<BlockType> GetActiveSpawnTypes() const;
    std::vector<BlockType> GetActiveElements() const;

    // ---- Auto-play, hints, the turn timer ----
    bool AutoPlay = false;
    TimerManager::TimerHandle HighlightMoveHandle;
    engine::Ref<engine::Object> ActiveHighlight;
    std::vector<GameBoardTile*> HintTiles;
    bool ToggleAutoPlay();
    engine::Routine SetAutoPlay(bool autoPlay);
    engine::Routine MakeTagDecision(bool autoPlay);
    engine::Routine AutoPlayRoutine();
    void CallOffAutoPlay() { auto_play_.Stop(); }      // for this turn, unless it has begun its move
    void ShowHint(std::vector<GameBoardTile*> tiles);  // replaces the previous hint
    void ClearHints();
    void BeginTurnTimer();
    engine::Routine TurnTimer();

    // ---- Consumables ----
    void ConsumableSwapElements();
    // The type to replace and the new type, for the player's creature on the field, or for a teammate that is about to
    // take over from it. nullopt if nothing can be replaced, as in the enemy's turn.
    std::optional<std::pair<BlockType, BlockType>> ElementsToSwap() const;
    void ConsumableBoardClear();
    void ConsumableNewBoard(int numNewBlocks);

protected:
    void OnAwake() override;
    void OnSingletonDestroy() override;

private:
    void ResetMove();
    bool IsTurnOver() const;
    void EndPlayerTurn();
    void GiveMoveBack();
    void CollectByDefault(const CombatantBase* combatant);
    engine::Routine FillUntilPlayable();
    engine::Routine FillColumns();
    engine::Routine TakeBoard(bool returnsHeld);
    engine::Routine RunConsumableSwapElements();
    engine::Routine RunConsumableBoardClear();
    engine::Routine RunConsumableNewBoard(int numNewBlocks);
    void ShowTime(float remaining);

    bool move_under_way_ = false;   // a move is being finished or collected, or the FillBoard() after it is running
    engine::TaskHandle returning_;  // returns held blocks to their columns
    engine::TaskHandle auto_play_;  // waits for the board, and then begins the move of auto-play
    int waiting_consumables_ = 0;   // consumables that wait until nothing moves on the board
    double loaded_at_ = engine::Clock::Now();
    static inline engine::Ref<DropCollectionSystem> typed_;

    DESCRIBE(DropCollectionSystem, base(CollectionSystemBase),
             fields(GameBoardInstance, DangerZone, OpponentCollector, UseSpawnPreviewSystem, ForceOpponentCollect,
                    OpponentSpawn, AllowSpawnMatches, SingleMatchCheck, DeferCollection, UseTimer, UseTurnLimit,
                    VFXTimeScale, SpawningBehaviour, DeferredCollectionConfig, DebugCollectionConfig, TurnLimit,
                    TurnTimeLimit, DefaultAspectRatio, DefaultFOV),
             optional(CollectionCamera, TurnText, VFXSpeedText, CollectorControlButton, NonContainerSpawners,
                      SpawnItemRoot))
};

}  // namespace game
