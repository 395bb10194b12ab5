/*
 * Turns taps on columns into a move: taps pick up blocks until ItemBankCount of them are held, and
 * the next one drops them. A tap passes through OnContainerTapped and ContainerTapped to
 * TapResponse, which picks up, drops or refuses. OpponentColumnSelect feeds moves chosen by code
 * into the same TapResponse, so both kinds share BankedItems, TargetColumn and DestinationColumn.
 * TapResponseRoutine makes the taps run one after another. A player's drop raises the
 * input-complete event, on which DropCollectionSystem finishes the move, and Reset must clear the
 * shared state before the next one.
 */
#include "board/system/drop_controller.h"

#include "battle/battle_sound.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "combat/hud/battle_controls.h"
#include "combat/system/combat_system_base.h"
#include "engine/scene/reference.h"
#include "navigation/busy.h"
#include "navigation/screen_transition.h"
#include "tutorial/tutorial_system.h"

namespace game {

REGISTER(DropController)

void DropController::Initialise() {
    // The board must exist before this is called, otherwise neither GameBoard nor the gesture hook
    // is set.
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    if (!system) return;
    GameBoard = system->GameBoardInstance;
    engine::Gestures::SetCaptureHook(&DropController::CaptureGestureHandler);
    for (const auto& container : system->Containers)
        if (auto* column = dynamic_cast<DropColumnContainer*>(container.Get())) RegisterColumnContainer(column);
}

void DropController::OnDestroy() {
    // The hook belongs to the gesture system as a whole, not to this object, so it has to be taken
    // back here.
    engine::Gestures::SetCaptureHook({});
    IGameController::OnDestroy();
}

void DropController::Reset() {
    BankedItems = 0;
    TargetColumn = DestinationColumn = nullptr;
}

void DropController::RegisterColumnContainer(DropColumnContainer* container) {
    // Keeps a repeated Initialise from subscribing twice, which would answer one tap with two
    // responses. It tests for any subscriber, so the controller has to be the first to subscribe
    // to a column.
    if (container->ColumnTappedEvent.HasSubscribers()) return;
    container->ColumnTappedEvent.Add(this, &DropController::OnContainerTapped);
}

void DropController::RegisterBlockBucketEventHandlers(DropBlockBucket* blockBucket) {
    blockBucket->SwapBlocksEvent.Add(this, &DropController::OnBlockBucketTapped);
    blockBucket->CancelBlocksEvent.Add(this, &DropController::OnBlockBucketTappedCancel);
}

// ---- Columns ----

bool DropController::IsPlayerFree() {
    return !IsTutorialRunning() || TutorialSystem::IsPlayingOn();
}

void DropController::OnContainerTapped(DropColumnContainer* sender, const DropColumnContainer::ColumnTappedArgs& args) {
    if (args.Column && IsEnabled() && !AutoPlayEnabled)
        Start(ContainerTapped(sender, args));
    else
        EnemyTurnFeedback();
}

// Plays only while the right-hand team has its turn. A tap that is ignored for another reason,
// such as auto-play, gets no feedback.
void DropController::EnemyTurnFeedback() {
    if (CombatSystemBase::IsNull()) return;
    const CombatSystemBase& combat = *CombatSystemBase::Instance();
    const TeamBase* team = combat.CombatFlow ? combat.CombatFlow->CurrentTeam() : nullptr;
    if (team && team == combat.CombatFlow->RightTeam && combat.TurnIndicator)
        combat.TurnIndicator->PlayEnemyTurnFeedBack();
}

// Takes args by value, since the routine can outlive the event that passed them. The wait is a
// loop because several taps may be waiting for the same response: the first to wake starts a new
// one, and the others must then wait for that.
engine::Routine DropController::ContainerTapped(DropColumnContainer* sender,
                                                DropColumnContainer::ColumnTappedArgs args) {
    ColumnTappedEvent.Raise(sender, args);
    while (TapResponseRoutine) co_await TapResponseRoutine;
    TapResponseRoutine = Start(TapResponse(args, false));
}

// Moves chosen by code pass ignoreEnabled, because input is disabled for the player meanwhile.
// They stop only if the move has been called off.
engine::Routine DropController::TapResponse(DropColumnContainer::ColumnTappedArgs args, bool ignoreEnabled) {
    DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    system->ClearHints();
    while (GameBoard->IsInTransition() || GameBoard->IsInConsumable() || system->IsFilling())
        co_await engine::NextFrame();
    // Meanwhile the turn may have ended, or the player may have switched on auto-play.
    if (ignoreEnabled ? system->IsMoveCalledOff() : !IsEnabled() || AutoPlayEnabled || system->AutoPlay) co_return;

    // With an ItemBankCount of 2, for example, the first two taps pick up and the third one drops.
    // A tap is refused if the column can't give or take blocks, or if a destination has already
    // been chosen.
    if (BankedItems < ItemBankCount && args.Column->CanSwapItems())
        PickUp(args.Column);
    else if (BankedItems >= ItemBankCount && !DestinationColumn && args.Column->CanReceiveItems())
        Drop(args.Column);
    else
        Refuse(args.Column);
}

void DropController::PickUp(DropColumnContainer* column) {
    DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    FeedbackCooldownRoutine = Start(NegativeFeedbackCooldown());
    PlayBattleSound(SoundEvent::ColumnPickup);
    // Only the first block of a move begins the input, so this must come before the count is
    // raised.
    if (BankedItems == 0) system->BeginPlayerInput();
    ++BankedItems;
    TargetColumn = column;
    system->BeginTurnTimer();  // only after TargetColumn is set: the timer lets the player finish a move that has begun
    if (column->Highlight) column->Highlight->ShowHighlight(true);
    // Started on the board, so the animation belongs to the board and not to this controller.
    GameBoard->Start(GameBoard->SelectTargetColumn(column));
    HideHighlights(column);
}

void DropController::Drop(DropColumnContainer* column) {
    FeedbackCooldownRoutine = Start(NegativeFeedbackCooldown());
    // Set before OnInputComplete, because FinishBoardMove returns the held blocks to their columns
    // if it finds no destination.
    DestinationColumn = column;
    ++Drops;
    PlayBattleSound(SoundEvent::ColumnDrop);
    if (column->Highlight) column->Highlight->ShowHighlight(true);
    HideHighlights(column);
    // In the enemy's turn the event isn't raised, so FinishBoardMove isn't started from here.
    if (TargetColumn && !DropCollectionSystem::TypedInstance()->IsEnemyMove) OnInputComplete();
}

// Stays silent during the cool-down after a pick-up or drop, so that one tap too many in a quick
// series isn't marked as a mistake.
void DropController::Refuse(DropColumnContainer* column) {
    if (NegativeFeedbackAvailable) {
        PlayBattleSound(SoundEvent::GemInvalid);
        if (column->Highlight) column->Highlight->ShowHighlight(false);
    }
    HideHighlights(column);
}

void DropController::HideHighlights(DropColumnContainer* column) {
    if (ActiveHighlight) ActiveHighlight->SetActive(false);
    if (column->TutorialHighlight) column->TutorialHighlight->SetActive(false);
}

engine::Routine DropController::NegativeFeedbackCooldown() {
    // An earlier cool-down would end the silence too soon. With a cool-down of 1 second and taps
    // at 0 and 0.8 seconds, feedback would be back at 1 instead of 1.8.
    FeedbackCooldownRoutine.Stop();
    NegativeFeedbackAvailable = false;
    co_await engine::Seconds(NegativeFeedbackCooldownTime);
    NegativeFeedbackAvailable = true;
}

// ---- Held blocks ----

// Returns whether the player can still swap or return the held blocks: not once they are falling.
bool DropController::CanChangeHeld() const {
    return IsEnabled() && !AutoPlayEnabled && HasStartedMove() && !DestinationColumn;
}

void DropController::OnBlockBucketTapped(DropBlockBucket* sender) {
    if (CanChangeHeld()) Start(SwapHeld(sender));
}

// Holds the bucket by Ref, as it may be gone after the wait. CanChangeHeld is asked again for the
// same reason: the blocks may have been dropped or the turn ended meanwhile.
engine::Routine DropController::SwapHeld(engine::Ref<DropBlockBucket> bucket) {
    while (GameBoard->IsPickingUp()) co_await engine::NextFrame();
    if (!CanChangeHeld() || !bucket) co_return;
    // The board's held blocks and the bucket's display are flipped together, or the player would
    // see them in the wrong order.
    GameBoard->FlipTransitionItems();
    bucket->SwapBlockOrder();
    if (!CombatSystemBase::IsNull()) ++CombatSystemBase::Instance()->BlocksSwapped;
    PlayBattleSound(SoundEvent::GemFlip);
    BlocksSwappedEvent.Raise();
}

// A second call while the blocks are still going back does nothing. ForceCollect stops this
// routine if the turn ends first.
void DropController::CancelMove() {
    if (!CancelRoutine) CancelRoutine = GameBoard->Start(GameBoard->CancelTransition());
}

void DropController::OnBlockBucketTappedCancel(DropBlockBucket*) {
    if (!CanChangeHeld()) return;
    // Blocks further taps while the blocks return. The cancel routine enables input again at its
    // end.
    SetIsEnabled(false);
    PlayBattleSound(SoundEvent::GemFlip);
    CancelMove();
}

// ---- The opponent ----

engine::Routine DropController::OpponentColumnSelect(int columnIndex) {
    while (TapResponseRoutine) co_await TapResponseRoutine;
    DropColumnContainer* column = GameBoard ? (*GameBoard)[columnIndex] : nullptr;
    if (!column) co_return;
    TapResponseRoutine = Start(TapResponse({column}, true));
    co_await TapResponseRoutine;
    co_await engine::Seconds(OpponentPause);
}

// Unlike SwapHeld, this neither adds to BlocksSwapped nor raises BlocksSwappedEvent, which are
// kept for swaps made by the player.
engine::Routine DropController::OpponentBlockSwap() {
    GameBoard->FlipTransitionItems();
    if (GameBoard->BlockBucket) GameBoard->BlockBucket->SwapBlockOrder();
    PlayBattleSound(SoundEvent::GemFlip);
    co_await engine::Seconds(OpponentSwapPause);
}

// Returns true for a button that can be pressed or a TransitionButton. For everything else it
// returns nullopt rather than false, which means that it makes no decision about the touch.
std::optional<bool> DropController::CaptureGestureHandler(engine::Object* touched) {
    const auto* button = touched->Get<engine::Button>();
    if (touched->Get<TransitionButton>() || (button && button->IsInteractable())) return true;
    return std::nullopt;
}

}  // namespace game
