// Set-up of the board, the player's move and the opponent's move.

#include "board/system/drop_collection_system.h"

#include "battle/battle_loader.h"
#include "battle/battle_sound.h"
#include "board/ai/drop_opponent_collector.h"
#include "board/core/drop_game_board.h"
#include "board/drop_collection_spawn_table.h"
#include "board/fx/procedural_anim_pool.h"
#include "board/system/drop_controller.h"
#include "board/system/drop_danger_zone_collector.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/system/combat_system_base.h"
#include "content/catalogue/reward_data.h"
#include "content/global.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/drop_collection_config_data_table.h"
#include "content/types/object_type.h"
#include "content/util/extension_methods.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/scene/reference.h"
#include "engine/ui/deliberate.h"

namespace game {

REGISTER(DropCollectionSystem)

namespace {

// Null when no battle is loaded, as on a standalone board. Each caller checks for it before
// reading the entry.
const BattleTableEntry* Battle() {
    return BattleLoader::IsNull() ? nullptr : BattleLoader::Instance()->BattleEntry.get();
}

// Looks at the progress bit of the Normal tier only. Without a user record the battle counts as
// not won, so its fixed blocks still come.
bool WasWonBefore(const BattleTableEntry& battle) {
    const auto user = UtilityMethods::User();
    return user &&
           user->GetBattleProgressBit(battle.PID, BattleTier::Normal, ExtensionMethods::IsMainNode(battle.BattleType));
}

}  // namespace

// The registration lets effects of the fight find this board, and OnSingletonDestroy has to undo
// it.
void DropCollectionSystem::OnAwake() {
    typed_ = this;
    ICombatModifierRecipient::Register(this);
}

void DropCollectionSystem::OnSingletonDestroy() {
    ICombatModifierRecipient::Remove(this);
    CollectionSystemBase::OnSingletonDestroy();
    GameBoardInstance = nullptr;
    DangerZone = nullptr;
    OpponentCollector = nullptr;
}

DropController* DropCollectionSystem::Controller() const {
    return dynamic_cast<DropController*>(InputController.Get());
}

ProceduralAnimPool* DropCollectionSystem::AnimPool() const {
    return GameBoardInstance ? GameBoardInstance->AnimPool.Get() : nullptr;
}

// ---- Set-up ----

engine::Routine DropCollectionSystem::Initialise(int pID, bool ForceInitialise, std::string spawnTableOverride) {
    // A second call returns at once, even while the first one is suspended at a co_await below.
    // Otherwise the board would be filled twice and the events subscribed twice.
    if (Initialised || Initialising) co_return;
    Initialising = true;

    // The fixed blocks of a battle teach something: they only come until the player has won this battle.
    const BattleTableEntry* battle = Battle();
    // A missing battle entry counts as not won, so the override is kept then. In PvP it is dropped
    // whatever the progress.
    const bool has_fixed_blocks = Global::BattleMode != BattleModeType::PvP && !(battle && WasWonBefore(*battle));
    if (!has_fixed_blocks) spawnTableOverride.clear();
    // Tied to the fixed blocks: once they stop coming, cascades count towards the combo again,
    // whatever the battle entry says.
    DisableCascades = has_fixed_blocks && battle && battle->DisableCascades;

    UseCollectionQueue = engine::Preferences::GetInt("UseDropBoardQueue") > 0;
    SetCameraScale();
    // DefaultConfig is set even if DeferCollection picks another board for this set-up.
    DefaultConfig = Standalone ? DebugCollectionConfig : pID;
    const CollectionConfigTableEntry* config =
        LoadConfiguration(DeferCollection ? DeferredCollectionConfig : DefaultConfig);
    const auto* drop_config = dynamic_cast<const DropCollectionConfigTableEntry*>(config);

    // The order matters from here on. The opponent's collector is given the board, so the board is
    // initialised first. Both spawn table groups are loaded before ApplyCollectionConfigTableEntry
    // hands the table's name to the spawners, and InitialSpawn comes after that because it needs
    // spawners that are set up.
    if (GameBoardInstance) co_await GameBoardInstance->Initialise(drop_config);
    if (OpponentCollector) co_await OpponentCollector->Initialise(GameBoardInstance);
    if (AnimPool()) AnimPool()->Initialise(drop_config);
    co_await DropCollectionSpawnTable::Instance()->LoadGroup(spawnTableOverride);
    if (drop_config) co_await DropCollectionSpawnTable::Instance()->LoadGroup(drop_config->SpawnTable);
    ApplyCollectionConfigTableEntry(config, spawnTableOverride);
    if (DangerZone) DangerZone->Intialise(GameBoardInstance);
    co_await InitialSpawn();

    // Input is connected only after the first blocks have been spawned, so no tap can begin a move
    // on a half-filled board.
    if (InputController) {
        InputController->Initialise();
        InputController->InputCompleteEvent.Add(this, &DropCollectionSystem::OnInputComplete);
        if (GameBoardInstance) GameBoardInstance->RegisterControllerEvents(InputController);
        InputController->SetIsEnabled(Standalone);  // in a battle, GiveFirstMove enables it
    }
    if (GameBoardInstance)
        GameBoardInstance->ProcessingCollectablesEvent.Add(this, &DropCollectionSystem::OnCollectorProcess);
    // Goes through the reset rather than a plain fill, so that ChanceResets is raised too and
    // modifiers added earlier aren't subtracted later.
    ResetBlockChances();
    Initialised = true;
}

// Falls back to the first entry for an unknown number. The result is null only if the table is
// empty. The table keeps ownership of the entry.
const CollectionConfigTableEntry* DropCollectionSystem::LoadConfiguration(int pID) {
    const auto* table = DropCollectionConfigDataTable::Instance();
    const auto* config = table->GetEntryByID(pID);
    if (config || table->Data.Empty()) return config;
    engine::LogError("There is no board " + std::to_string(pID) + ": the first one is used instead");
    return table->Data.At(0).second.get();
}

void DropCollectionSystem::ApplyCollectionConfigTableEntry(const CollectionConfigTableEntry* config,
                                                           const std::string& spawnTableOverride) {
    // If the entry is of another class, DropCollectionConfig becomes null, the numbers below keep
    // their previous values and no spawner is initialised.
    DropCollectionConfig = dynamic_cast<const DropCollectionConfigTableEntry*>(config);
    if (!DropCollectionConfig) return;
    MaxItemsSpawned = DropCollectionConfig->MaxItemsSpawned;
    MinItemsSpawned = DropCollectionConfig->MinItemsSpawned;
    SCBlockIncrement = DropCollectionConfig->SCBlockIncrement;
    HCBlockIncrement = DropCollectionConfig->HCBlockIncrement;
    ConfigureContainers(config, spawnTableOverride);
}

void DropCollectionSystem::ConfigureContainers(const CollectionConfigTableEntry* config,
                                               const std::string& spawnTableOverride) {
    for (const auto& container : Containers)
        for (const auto& spawner : container->CollectableSpawners) spawner->Initialise(config, spawnTableOverride);
    for (const auto& spawner : NonContainerSpawners) spawner->Initialise(config, spawnTableOverride);
}

// If there is a CollectionCamera, widens its field of view on a narrow screen, so that the board fits in.
void DropCollectionSystem::SetCameraScale() {
    // With the defaults of 0.5625 and 60 degrees, a screen of 1080 x 2400 has a ratio of 0.45,
    // which gives 0.5625 / 0.45 * 60 = 75 degrees. At a ratio of exactly 0.5625 the factor is 1,
    // and a wider screen leaves the camera as it is.
    const engine::Vec2 screen = engine::Device().screen_size;
    const float ratio = screen.x / screen.y;
    if (CollectionCamera && DefaultAspectRatio >= ratio)
        CollectionCamera->SetFieldOfView(DefaultAspectRatio / ratio * DefaultFOV);
}

// ---- The player's move ----

bool DropCollectionSystem::IsAtRest() const {
    // CurrentState alone doesn't tell: a refill, a move being finished, held blocks on their way
    // back, a cancelled move and the opponent's move each run in a routine of their own. A new
    // routine that moves blocks needs a term here, because OpponentCollectionRoutine relies on
    // this to wait.
    return CurrentState == CollectionSystemState::Idle && !IsFilling() && !move_under_way_ && !returning_ &&
           !(Controller() && Controller()->CancelRoutine) && !(OpponentCollector && OpponentCollector->IsMoving);
}

bool DropCollectionSystem::IsMoveCalledOff() const {
    return OpponentCollector && OpponentCollector->IsCalledOff;
}

void DropCollectionSystem::EnableUserInteraction() {
    if (InputController) InputController->SetIsEnabled(true);
}

void DropCollectionSystem::DisableUserInteraction() {
    if (InputController) InputController->SetIsEnabled(false);
}

// Begins the player's turn. The timer and the counts of the previous turn are cleared first, since
// IsTurnOver would otherwise end the new turn with its first move.
void DropCollectionSystem::ReadyPlayerCollect() {
    TimerRoutine.Stop();
    TurnOver = false;
    TurnsElapsed = 0;
    if (!IsFilling()) CurrentState = CollectionSystemState::Idle;  // otherwise the refill does so when it ends
    // Input isn't enabled for auto-play. The check keeps a second call from starting another
    // routine while one is still waiting for the board.
    if (AutoPlay) {
        if (!auto_play_) auto_play_ = Start(AutoPlayRoutine());
        return;
    }
    // DropController ignores taps while this flag is set, so it must be cleared before the player
    // can move.
    if (DropController* controller = Controller()) controller->AutoPlayEnabled = false;
    // Impatient taps during the enemy's turn mustn't make a move.
    engine::Deliberate::RenewAll(GameBoardInstance->GetObject());
    EnableUserInteraction();
}

void DropCollectionSystem::OnInputComplete(IGameController*) {
    Start(FinishBoardMove());
}

void DropCollectionSystem::ResetMove() {
    ResetBoardCollectionStats();
    ResetBlockModifiers();
}

// Finishes a move after the blocks have been dropped, and then either hands the board back for
// another move or goes on to collect. In the second case move_under_way_ stays true, and
// CollectionRoutine clears it after the refill. Until then ForceCollect only marks the turn as
// over.
engine::Routine DropCollectionSystem::FinishBoardMove() {
    move_under_way_ = true;
    // The reset must come before the reapplication: it zeroes the block multipliers, and would
    // wipe out what the resolver has just added.
    ResetMove();
    CombatEffectResolver::Instance()->ExecuteLifetimePhaseReapplication(this, ModifierLifetimePhase::CollectionProcess);
    const DropController* controller = Controller();
    if (controller && controller->HasStartedMove() && !controller->DestinationColumn)
        co_await GameBoardInstance->ReturnTransitionItems();  // the opponent or auto-play couldn't drop the held blocks
    co_await GameBoardInstance->FinishMove();
    // Not earlier, because the check above still reads DestinationColumn.
    ResetController();
    DisableUserInteraction();

    // Without DeferCollection plays_on is always false, so each move is collected at once. With
    // it, a running timer lets the player go on and the move isn't counted against TurnLimit.
    bool plays_on = DeferCollection && UseTimer && !TurnOver && !IsEnemyMove;
    if (UseTurnLimit && !plays_on && !IsEnemyMove) {
        // With a TurnLimit of 5, the first four moves show 4, 3, 2 and 1 and the player goes on.
        // The fifth shows 0, IsTurnOver becomes true and the matches are collected.
        ++TurnsElapsed;
        if (TurnText) TurnText->SetContent(std::to_string(TurnLimit - TurnsElapsed));
        plays_on = DeferCollection && !IsTurnOver();
    }
    if (plays_on) {  // nothing is collected before the end of the turn
        GameBoardInstance->ClearItems();
        // Cleared before input is enabled, so that IsMoveAwaited is true again by the time the
        // player can tap.
        move_under_way_ = false;
        co_return EnableUserInteraction();
    }
    if (SingleMatchCheck) co_await GameBoardInstance->CheckWholeBoard(false);
    while (IsFilling()) co_await engine::NextFrame();
    ActivateCollector();
}

bool DropCollectionSystem::IsTurnOver() const {
    return TurnOver || (UseTurnLimit && TurnsElapsed >= TurnLimit);
}

// Called once per turn, whether a move, the timer or a special ends it.
void DropCollectionSystem::EndPlayerTurn() {
    TimerRoutine.Stop();
    auto_play_.Stop();  // auto-play may not have begun its move yet
    // Set before the completion is announced, so that whatever reacts to it no longer finds a move
    // awaited from the player.
    TurnOver = true;
    OnPlayerCollectionComplete();
}

// Collects the matches, refills the board and reports the end of the turn to whichever side moved.
// A player's turn without a limit ends after the refill. With a turn limit or a timer it ends
// before the refill if the limit has already been reached.
engine::Routine DropCollectionSystem::CollectionRoutine() {
    move_under_way_ = true;
    const bool is_enemy = IsEnemyMove;  // the enemy's turn may begin while the board is refilled
    const engine::Ref<DropGameBoard> board = GameBoardInstance;
    // The collection runs as a routine of the Collector and isn't awaited here. Its end is noticed
    // by polling IsCollecting.
    Collector->Start(Collector->Collect());
    while (board->IsCollecting) co_await engine::NextFrame();
    // Must be checked before FillBoard, which puts new blocks on the empty board. The opponent
    // gets no event for emptying it.
    if (board->BoardItemCount() < 1 && !is_enemy) CustomCollectionEvent.Raise(this, DropCollectionEventArgs());
    const bool has_limit = (UseTurnLimit || UseTimer) && !is_enemy;
    // Remembered so that the turn isn't ended twice. If the time runs out during the refill,
    // ends_early is still false while IsTurnOver() is true at the end, and EndPlayerTurn is called
    // there instead.
    const bool ends_early = has_limit && IsTurnOver();
    if (ends_early) EndPlayerTurn();
    while (board->IsBoardClearBannerActive) co_await engine::NextFrame();
    co_await FillBoard();
    // Cleared before the completion calls below, as these can lead straight into the next turn,
    // which waits for a board at rest.
    move_under_way_ = false;
    if (is_enemy)
        OnOpponentCollectionComplete();
    else if (!has_limit || (!ends_early && IsTurnOver()))
        EndPlayerTurn();
}

// Ends the player's turn from outside, without a move. A move that is already being finished isn't
// interrupted: TurnOver keeps FinishBoardMove from handing the board back, and CollectionRoutine
// then ends the turn.
void DropCollectionSystem::ForceCollect() {
    if (move_under_way_) {  // this move is the last one, and ends the turn
        TurnOver = true;
        return;
    }
    // Makes IsMoveCalledOff true, which stops a move that auto-play is still tapping out. In the
    // enemy's turn the flag is cleared instead, so the opponent's own move goes on.
    if (OpponentCollector) OpponentCollector->IsCalledOff = !IsEnemyMove;
    EndPlayerTurn();
    GameBoardInstance->MatchedItems.clear();  // matches that would have been collected at the end of the turn
    DropController* controller = Controller();
    // HasStartedMove has to be asked before ResetController. The handle in returning_ keeps
    // IsAtRest false until the held blocks are back, so the opponent can't begin before that.
    if (controller && controller->HasStartedMove()) {
        controller->CancelRoutine.Stop();  // it would enable input again
        returning_ = Start(GameBoardInstance->ReturnTransitionItems());
    }
    ResetController();
    DisableUserInteraction();
}

// ---- The opponent's turn ----

void DropCollectionSystem::ReadyOpponentCollect(CombatFlowBase*, const TeamEventArgs& e) {
    // The opponent either moves on the board, gets the effect of some blocks by default, or does
    // nothing. In the last two cases the turn is reported as complete at once, because no routine
    // will do it later.
    if (ShouldDoEnemyCollection()) {
        IsEnemyMove = true;
        Start(OpponentCollectionRoutine());
        return;
    }
    if (!PrevenEnemyDefaultCollection() && e.Team) CollectByDefault(e.Team->CurrentCombatant);
    OnOpponentCollectionComplete();
}

// Gives the creature the effect of some blocks of its element, without a change to the board.
void DropCollectionSystem::CollectByDefault(const CombatantBase* combatant) {
    // No combatant, or an element without an orb, gives Invalid, and then nothing is added.
    const EffectType orb = combatant ? OrbOf(combatant->CombatantElement) : EffectType::Invalid;
    if (orb == EffectType::Invalid || CombatSystemBase::IsNull()) return;
    const CombatSystemBase& combat = *CombatSystemBase::Instance();
    const int count =
        engine::RandomInt(combat.EnemyBlocksCollectedByDefaultMin, combat.EnemyBlocksCollectedByDefaultMax + 1);
    for (int i = 0; i < count; ++i) CombatEffectResolver::Instance()->AddCombatEffect(orb, 0, 1, -1);
}

bool DropCollectionSystem::ShouldDoEnemyCollection() const {
    // Both cases overrule the battle entry, whose rounds are then not looked at.
    if (ForceOpponentCollect || Global::BattleMode == BattleModeType::PvP) return true;
    const BattleTableEntry* battle = Battle();
    if (!battle || CombatSystemBase::IsNull()) return false;
    // A negative index turns into a huge size_t, so the bounds check below refuses it just like a
    // round past the end of the list.
    const auto round = size_t(CombatSystemBase::Instance()->CurrentRoundIndex);
    return round < battle->Rounds.size() && battle->Rounds[round].DoEnemyCollection;
}

// ReadyOpponentCollect asks this only when the opponent makes no move. In PvP it always makes one,
// so the default collection isn't reached there.
bool DropCollectionSystem::PrevenEnemyDefaultCollection() const {
    return Global::BattleMode != BattleModeType::PvP && Battle() && Battle()->PreventDefaultEnemyCollection;
}

engine::Routine DropCollectionSystem::OpponentCollectionRoutine() {
    while (!IsAtRest() || GameBoardInstance->IsInConsumable()) co_await engine::NextFrame();
    // Clears the combo, the block count and the multipliers left by the player's move, which
    // mustn't add to the opponent's. It has to wait for the loop above, as that move may still be
    // using them.
    ResetMove();
    if (OpponentCollector && ShouldDoEnemyCollection())
        co_await OpponentCollector->Collect();
    else
        OnOpponentCollectionComplete();  // meanwhile a round has begun in which the opponent doesn't move
}

void DropCollectionSystem::ReadyPostOpponentSpawn(CombatFlowBase*, const TeamEventArgs&) {
    Start(OpponentSpawnRoutine());
}

// Completion is reported even if OpponentSpawn is off, so the fight goes on without a refill.
engine::Routine DropCollectionSystem::OpponentSpawnRoutine() {
    if (OpponentSpawn) co_await FillBoard();
    OnPostOpponentSpawnComplete();
}

// ---- Other events and counts ----

void DropCollectionSystem::OnRoundStarted(int roundIndex) {
    // The first round needs no refill, because InitialSpawn has already filled the board.
    if (roundIndex > 0) Start(FillBoard());
}

// In a battle with DisableCascades the count stays at 0, however many matches follow each other.
void DropCollectionSystem::IncreaseComboCount(int combo) {
    if (combo > 0 && !DisableCascades) BoardComboCount += combo;
}

// The amount added comes from the board's configuration, not from rewardData, which only tells the
// kind of currency. Other kinds of reward are ignored here.
void DropCollectionSystem::HandleCollectionReward(const RewardData& rewardData) {
    if (rewardData.RewardType == int(ZXObjectType::SoftCurrency)) {
        PlayBattleSound(SoundEvent::CollectSC);
        SoftCurrencyCollected += SCBlockIncrement;
    } else if (rewardData.RewardType == int(ZXObjectType::HardCurrency)) {
        PlayBattleSound(SoundEvent::CollectHC);
        HardCurrencyCollected += HCBlockIncrement;
    }
}

}  // namespace game
