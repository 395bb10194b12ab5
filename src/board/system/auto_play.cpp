// Auto-play, hints and the turn timer.

#include "board/ai/drop_opponent_collector.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/system/combat_system_base.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/scene/reference.h"
#include "online/clock/timer_manager.h"

namespace game {

bool DropCollectionSystem::ToggleAutoPlay() {
    const DropController* controller = Controller();
    const bool is_player_holding = !IsEnemyMove && controller && controller->HasStartedMove();
    if (!AutoPlay && is_player_holding) return false;  // the player has to finish or cancel their own move first
    Start(SetAutoPlay(!AutoPlay));
    return AutoPlay;
}

engine::Routine DropCollectionSystem::SetAutoPlay(bool autoPlay) {
    AutoPlay = autoPlay;
    if (autoPlay) ClearHints();  // at once, although a tag or an item may delay the first move
    co_await engine::Until([] { return CombatSystemBase::IsNull() || CombatSystemBase::Instance()->IsLoaded(); });
    co_await MakeTagDecision(autoPlay);
    const bool stays_awake = AutoPlay || engine::Preferences::GetInt("PreventScreenTimeOut", 1) > 0;
    engine::SetSleepTimeout(stays_awake ? engine::kNeverSleep : engine::kSleepAsUsual);
}

static bool IsSwitching() {
    return !CombatSystemBase::IsNull() && CombatSystemBase::Instance()->IsPlayerSwitching();
}

engine::Routine DropCollectionSystem::MakeTagDecision(bool autoPlay) {
    // Without auto-play there is nothing to decide, and the battle may already be over.
    if (CombatSystemBase::IsNull() || !autoPlay) co_return;
    CombatSystemBase* combat = CombatSystemBase::Instance();
    combat->SetConsumablesEnabled(false);
    const engine::Ref<TeamBase> team = combat->CombatFlow ? combat->CombatFlow->CurrentTeam() : nullptr;
    if (!team || team != combat->CombatFlow->LeftTeam) co_return;
    while (team && team->IsSwitching()) co_await engine::NextFrame();
    const auto must_wait = [this] { return AutoPlay && IsMoveAwaited() && (!IsAtRest() || IsSwitching()); };
    while (must_wait()) co_await engine::NextFrame();  // new blocks may still be rising

    const auto can_move = [this] {
        const DropController* controller = Controller();
        return AutoPlay && IsMoveAwaited() && IsAtRest() && controller && !controller->HasStartedMove() &&
               controller->IsEnabled();
    };
    if (team && can_move()) co_await team->MakeTagDecision();
    while (must_wait()) co_await engine::NextFrame();  // a tag or a refill may have begun meanwhile
    if (can_move()) co_return ReadyPlayerCollect();    // otherwise auto-play, if still on, begins with the next turn
    while (IsSwitching()) co_await engine::NextFrame();
    GiveMoveBack();
}

// Gives tagging, specials and items back to a player who switches auto-play off before it has begun a move.
void DropCollectionSystem::GiveMoveBack() {
    const CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
    const bool is_players_turn = flow && flow->WaitForPlayerCollectionProcess && flow->HasTurnBegun && IsMoveAwaited();
    const DropController* controller = Controller();
    // Input is disabled during a special.
    const bool is_open = controller && controller->IsEnabled() && !controller->HasStartedMove();
    if (is_players_turn && is_open && !AutoPlay && !auto_play_) CancelPlayerInput();
}

engine::Routine DropCollectionSystem::AutoPlayRoutine() {
    // This also discards taps that still wait for the board to come to rest.
    if (DropController* controller = Controller()) controller->AutoPlayEnabled = true;
    const auto can_begin = [] {
        const CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
        return !flow || (flow->HasTurnBegun && !IsSwitching());
    };
    while (!IsAtRest() || GameBoardInstance->IsInConsumable() || waiting_consumables_ > 0 || !can_begin())
        co_await engine::NextFrame();
    CombatSystemBase* combat = CombatSystemBase::IsNull() ? nullptr : CombatSystemBase::Instance();
    TeamBase* team = combat && combat->CombatFlow ? combat->CombatFlow->LeftTeam.Get() : nullptr;
    if (team && team->MakeSpecialDecision(team->CurrentCombatant))
        combat->SpecialActivated();  // this takes the whole turn
    else if (OpponentCollector)
        OpponentCollector->Start(OpponentCollector->Collect());
}

// ---- Hints ----

void DropCollectionSystem::ShowHint(std::vector<GameBoardTile*> tiles) {
    for (GameBoardTile* tile : HintTiles) tile->SetHintEnabled(false);
    for (GameBoardTile* tile : tiles) tile->SetHintEnabled(true);
    HintTiles = std::move(tiles);
}

void DropCollectionSystem::ClearHints() {
    TimerManager::ClearTimer(HighlightMoveHandle);
    HighlightMoveHandle = {};
    if (OpponentCollector) OpponentCollector->CancelHint();
    if (ActiveHighlight) ActiveHighlight->SetActive(false);
    for (GameBoardTile* tile : HintTiles) tile->SetHintEnabled(false);
    HintTiles.clear();
}

// ---- The turn timer ----

void DropCollectionSystem::BeginTurnTimer() {
    if (UseTimer && !IsEnemyMove && !TimerRoutine && !TurnOver) TimerRoutine = Start(TurnTimer());
}

void DropCollectionSystem::ShowTime(float remaining) {
    if (!TurnText) return;
    const int milliseconds = remaining > 0 ? int(int64_t((engine::Clock::Now() - loaded_at_) * 1000) % 1000) : 0;
    TurnText->SetContent(std::to_string(int(std::max(remaining, 0.0f))) + ":" + std::to_string(milliseconds));
}

engine::Routine DropCollectionSystem::TurnTimer() {
    for (float remaining = TurnTimeLimit; remaining > 0; remaining -= engine::Clock::Delta()) {
        ShowTime(remaining);
        co_await engine::NextFrame();
    }
    TurnOver = true;
    ShowTime(0);
    const auto is_moving = [this] { return InputController && InputController->IsMoveInProgress(); };
    if (is_moving()) co_return;  // the turn ends with this move; if it is cancelled, with the next one
    while (!IsAtRest() || is_moving() || GameBoardInstance->IsInConsumable()) co_await engine::NextFrame();
    if (DeferCollection) {
        ActivateCollector();
        co_return;
    }
    DisableUserInteraction();
    Collector->Start(Collector->Collect());
    while (GameBoardInstance->IsCollecting) co_await engine::NextFrame();
    EndPlayerTurn();
}

}  // namespace game
