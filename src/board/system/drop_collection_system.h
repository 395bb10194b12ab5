#pragma once
// Drives the board through a battle: opens it for the player's move, has the matches collected, refills it, lets the
// opponent move. Effects of the fight that act on the board act on this.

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
class DropBlock;
class DropController;
class DropDangerZoneCollector;
class DropGameBoard;
class DropOpponentCollector;
class GameBoardTile;
class ProceduralAnimPool;
struct DropCollectionConfigTableEntry;

// Which blocks each refill must bring, whatever chance says: none, every element, or every kind that can fall.
DESCRIBED_ENUM(SpawnBehaviour, UseSpawnWeights, DistinctSpawnElements, DistinctSpawnAll)

class DropCollectionSystem final : public CollectionSystemBase,
                                   public IComModifierRecipientBase,
                                   public ICombatModifierRecipient<BlockModifier, ModifierScope::DropCollection> {
public:
    static DropCollectionSystem* TypedInstance() { return typed_; }  // null where there is no board

    using SpawnBehaviour = game::SpawnBehaviour;
    struct DropCollectionEventArgs final : CollectionEventArgs {};  // the player has emptied the board

    // ---- Its parts ----
    engine::Ref<DropGameBoard> GameBoardInstance;
    engine::Ref<DropDangerZoneCollector> DangerZone;
    engine::Ref<DropOpponentCollector> OpponentCollector;
    DropController* Controller() const;  // its input controller; null when that is another one
    ProceduralAnimPool* AnimPool() const;
    const DropCollectionConfigTableEntry* DropCollectionConfig = nullptr;

    // ---- The move under way ----
    int BoardComboCount = 0, BlocksCollectedThisTurn = 0;
    bool IsEnemyMove = false;
    bool DisableCascades = false;
    static constexpr bool& IsSimulatingMoves = simulating;
    void IncreaseComboCount(int combo);
    void ResetBoardCollectionStats() { BoardComboCount = BlocksCollectedThisTurn = 0; }
    void OnCollectorProcess(int collectionCount) { BlocksCollectedThisTurn += collectionCount; }

    // ---- What effects of the fight change ----
    float FireBlockEffectMultiplier = 0, WaterBlockEffectMultiplier = 0, EarthBlockEffectMultiplier = 0,
          LightBlockEffectMultiplier = 0, DarkBlockEffectMultiplier = 0;
    std::array<float, size_t(BlockType::Max) + 1> BlockChanceModifiers{};  // by type
    // Strengths that were added before a reset no longer count, so nobody may take them back.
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

    // ---- Settings of the scene ----
    bool UseCollectionQueue = false;  // the player's choice, rather: what was picked up first drops first
    bool UseSpawnPreviewSystem = true, ForceOpponentCollect = false, OpponentSpawn = true, AllowSpawnMatches = false,
         SingleMatchCheck = false, DeferCollection = false, UseTimer = false, UseTurnLimit = false;
    float VFXTimeScale = 1.5f;
    SpawnBehaviour SpawningBehaviour = SpawnBehaviour::UseSpawnWeights;
    int MinItemsSpawned = 0, MaxItemsSpawned = 4;
    int DeferredCollectionConfig = 6, DebugCollectionConfig = 0, DefaultConfig = 0;
    int TurnLimit = 5, TurnsElapsed = 0;
    float TurnTimeLimit = 15;
    bool TurnOver = false;
    bool IsMoveAwaited() const { return !TurnOver && !move_under_way_ && !IsEnemyMove; }  // the player's
    bool IsMoveCalledOff() const;  // auto-play must not go on with it: a special has ended the turn
    engine::TaskHandle TimerRoutine;
    engine::Ref<engine::Camera> CollectionCamera;
    float DefaultAspectRatio = 0.5625f, DefaultFOV = 60;
    engine::Ref<engine::Text> TurnText, VFXSpeedText;

    // ---- Turns ----
    bool IsAtRest() const;  // no move is under way, and no refill; the player may hold blocks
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
    bool IsFillRoutineBlocking = false;  // whoever asked for the refill waits for it
    bool IsFilling() const { return bool(FillingContainersCoroutine); }
    engine::Routine InitialSpawn();
    std::vector<int> GetInitialSpawnRowCounts() const;
    engine::Routine FillBoard();
    engine::Routine FillContainers() override;
    engine::Routine DistributeSpawnedItems();
    void PreSpawn();
    std::vector<BlockType> GetActiveSpawnTypes() const;
    std::vector<BlockType> GetActiveElements() const;

    // ---- Auto-play, hints, the turn's clock ----
    bool AutoPlay = false;
    TimerManager::TimerHandle HighlightMoveHandle;
    bool HasHinted = false;  // and he has touched nothing since
    engine::Ref<engine::Object> ActiveHighlight;
    std::vector<GameBoardTile*> HintTiles;
    bool ToggleAutoPlay();
    engine::Routine SetAutoPlay(bool autoPlay);
    engine::Routine MakeTagDecision(bool autoPlay);
    engine::Routine AutoPlayRoutine();
    void ShowHint(std::vector<GameBoardTile*> tiles);  // until he taps something
    void ClearHints();
    void BeginTurnTimer();
    engine::Routine TurnTimer();

    // ---- Consumables ----
    void ConsumableSwapElements();
    // Which blocks turn into which for the creature on the field. None when it has no element, or they have run out.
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
    engine::Routine BringNewBlocks();
    engine::Routine FillUntilPlayable();
    engine::Routine FillColumns();
    engine::Routine TakeBoard(bool returnsHeld);
    engine::Routine RunConsumableSwapElements();
    engine::Routine RunConsumableBoardClear();
    engine::Routine RunConsumableNewBoard(int numNewBlocks);
    void ShowTime(float remaining);

    bool move_under_way_ = false;    // from the drop until all is collected
    engine::TaskHandle returning_;   // held blocks go back to where they were
    engine::TaskHandle new_blocks_;  // those that come after a special
    engine::TaskHandle auto_play_;   // the computer's move, which first waits for the board
    int things_to_come_ = 0;         // that the player has used, and that wait for the board to rest
    double loaded_at_ = engine::Clock::Now();
    static inline engine::Ref<DropCollectionSystem> typed_;

    DESCRIBE(DropCollectionSystem, base(CollectionSystemBase),
             fields(GameBoardInstance, DangerZone, OpponentCollector, UseSpawnPreviewSystem, ForceOpponentCollect,
                    OpponentSpawn, AllowSpawnMatches, SingleMatchCheck, DeferCollection, UseTimer, UseTurnLimit,
                    VFXTimeScale, SpawningBehaviour, DeferredCollectionConfig, DebugCollectionConfig, TurnLimit,
                    TurnTimeLimit, CollectionCamera, DefaultAspectRatio, DefaultFOV, TurnText, VFXSpeedText))
};

}  // namespace game
