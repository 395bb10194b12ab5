// Help with the player's turn: the game plays it for him, shows him a move, or counts his seconds.

#include "board/ai/drop_opponent_collector.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/hud/first_times.h"
#include "combat/system/combat_system_base.h"
#include "content/global.h"
#include "engine/platform/device.h"
#include "engine/platform/preferences.h"
#include "engine/scene/reference.h"
#include "online/clock/timer_manager.h"

namespace game {

bool DropCollectionSystem::ToggleAutoPlay() {
    const DropController* controller = Controller();
    const bool is_his = !IsEnemyMove && controller && controller->IsHolding();
    if (!AutoPlay && is_his) return false;  // the player ends his own move first
    Start(SetAutoPlay(!AutoPlay));
    return AutoPlay;
}

engine::Routine DropCollectionSystem::SetAutoPlay(bool autoPlay) {
    AutoPlay = autoPlay;
    if (autoPlay) ClearHints();  // somebody else may have to come first, or an item to work
    co_await engine::Until([] { return CombatSystemBase::IsNull() || CombatSystemBase::Instance()->IsLoaded(); });
    co_await MakeTagDecision(autoPlay);
    const bool stays_on = AutoPlay || engine::Preferences::GetInt("PreventScreenTimeOut", 1) > 0;
    engine::SetSleepTimeout(stays_on ? engine::kNeverSleep : engine::kSleepAsUsual);
}

static bool IsSomebodyComing() {
    return !CombatSystemBase::IsNull() && CombatSystemBase::Instance()->IsSomebodyComing();
}

engine::Routine DropCollectionSystem::MakeTagDecision(bool autoPlay) {
    // Switched off, there is nothing to decide, and a tag under way may never end: the battle can be over.
    if (CombatSystemBase::IsNull() || !autoPlay) co_return;
    CombatSystemBase* combat = CombatSystemBase::Instance();
    combat->SetConsumablesEnabled(false);
    const engine::Ref<TeamBase> team = combat->CombatFlow ? combat->CombatFlow->CurrentTeam() : nullptr;
    if (!team || team != combat->CombatFlow->LeftTeam) co_return;
    while (team && team->IsSwitching()) co_await engine::NextFrame();
    const auto must_wait = [this] { return AutoPlay && IsMoveAwaited() && (!IsAtRest() || IsSomebodyComing()); };
    while (must_wait()) co_await engine::NextFrame();  // or new blocks still rise

    const auto can_move = [this] {
        const DropController* controller = Controller();
        return AutoPlay && IsMoveAwaited() && IsAtRest() && controller && !controller->HasStartedMove() &&
               controller->IsEnabled();
    };
    if (team && can_move()) co_await team->MakeTagDecision();
    while (must_wait()) co_await engine::NextFrame();  // an item that was at work has changed the board
    if (can_move()) co_return ReadyPlayerCollect();  // else from the next turn on
    while (IsSomebodyComing()) co_await engine::NextFrame();
    GiveMoveBack();
}

// He has thought better of it before the game had begun to move for him: he may do all that he could before.
void DropCollectionSystem::GiveMoveBack() {
    const CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
    const bool is_his = flow && flow->WaitForPlayerCollectionProcess && flow->HasTurnBegun && IsMoveAwaited();
    const DropController* controller = Controller();
    const bool is_open = controller && controller->IsEnabled() && !controller->IsHolding();  // no special is shown
    if (is_his && is_open && !AutoPlay && !auto_play_) CancelPlayerInput();
}

engine::Routine DropCollectionSystem::AutoPlayRoutine() {
    if (DropController* controller = Controller()) controller->AutoPlayEnabled = true;  // a tap that waits is too late
    const auto can_begin = [] {
        const CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
        return !flow || (flow->HasTurnBegun && !IsSomebodyComing());
    };
    while (!IsAtRest() || GameBoardInstance->IsInConsumable() || things_to_come_ > 0 || !can_begin())
        co_await engine::NextFrame();
    CombatSystemBase* combat = CombatSystemBase::IsNull() ? nullptr : CombatSystemBase::Instance();
    TeamBase* team = combat && combat->CombatFlow ? combat->CombatFlow->LeftTeam.Get() : nullptr;
    if (team && team->MakeSpecialDecision(team->CurrentCombatant))
        combat->SpecialActivated();  // the turn goes into that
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
    HasHinted = false;
    if (OpponentCollector) OpponentCollector->CancelHint();
    if (ActiveHighlight) ActiveHighlight->SetActive(false);
    for (GameBoardTile* tile : HintTiles) tile->SetHintEnabled(false);
    HintTiles.clear();
    for (const char* words : {"LOC_HINT_SQUARE", "LOC_HINT_CROSS", "LOC_HINT_CASCADE", "LOC_HINT_NO_MATCH",
                              "LOC_FIRST_IDLE_ROW"})
        FirstTimes::Unsay(words);  // without the light they are about nothing
}

// ---- The clock of a turn ----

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
    if (is_moving()) co_return;  // that move is the last one, and collects
    while (!IsAtRest() || is_moving()) co_await engine::NextFrame();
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
