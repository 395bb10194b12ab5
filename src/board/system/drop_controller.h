#pragma once
// Turns taps on columns into moves: they pick up blocks, and the last tap drops them. The opponent uses the same steps.

#include <optional>

#include "board/core/collector.h"
#include "board/core/drop_column_container.h"

namespace game {

class DropBlockBucket;
class DropGameBoard;

class DropController final : public IGameController {
public:
    engine::Event<DropColumnContainer*, const DropColumnContainer::ColumnTappedArgs&> ColumnTappedEvent;
    engine::Event<> BlocksSwappedEvent;

    DropColumnContainer *TargetColumn = nullptr, *DestinationColumn = nullptr;  // of the last pick-up, and of the drop
    bool AllowMoveCancelling = false;
    bool AutoPlayEnabled = false;                          // taps don't make moves
    int ItemBankCount = 2;                                 // pick-ups per move; see GetTransitionItems()
    int BankedItems = 0;                                   // pick-ups of the current move so far
    int Drops = 0;                                         // in this battle, by both sides
    float OpponentPause = 0.5f, OpponentSwapPause = 0.8f;  // seconds after each step, so that the player can follow
    float NegativeFeedbackCooldownTime = 0.1f;
    bool NegativeFeedbackAvailable = true;  // false right after a step: a surplus tap then makes no sound
    engine::Ref<engine::Object> ActiveHighlight;
    engine::Ref<DropGameBoard> GameBoard;
    engine::TaskHandle TapResponseRoutine, FeedbackCooldownRoutine, CancelRoutine;

    bool HasStartedMove() const { return BankedItems > 0; }
    bool CanChangeHeld() const;
    static bool IsPlayerFree();  // false while a lesson limits what the player may tap
    bool IsMoveInProgress() const override { return TargetColumn || DestinationColumn; }
    void Initialise() override;
    void Reset() override;

    void RegisterColumnContainer(DropColumnContainer* container);
    void RegisterBlockBucketEventHandlers(DropBlockBucket* blockBucket);
    void OnContainerTapped(DropColumnContainer* sender, const DropColumnContainer::ColumnTappedArgs& args);
    engine::Routine ContainerTapped(DropColumnContainer* sender, DropColumnContainer::ColumnTappedArgs args);
    // Picks up, drops, or shows that neither is possible. `ignoreEnabled`: works while input is disabled, for the
    // opponent and auto-play.
    engine::Routine TapResponse(DropColumnContainer::ColumnTappedArgs args, bool ignoreEnabled);
    engine::Routine NegativeFeedbackCooldown();
    void EnemyTurnFeedback();
    void OnBlockBucketTapped(DropBlockBucket* sender);
    void OnBlockBucketTappedCancel(DropBlockBucket* sender);
    void CancelMove();  // returns the held blocks; the player can start a new move

    // Steps of the opponent and of auto-play. Each routine ends after its step and a pause.
    engine::Routine OpponentColumnSelect(int columnIndex);
    engine::Routine OpponentBlockSwap();

    // Leaves touches on buttons to the buttons, so that they don't reach the board.
    static std::optional<bool> CaptureGestureHandler(engine::Object* touched);

    void OnDestroy() override;

private:
    void PickUp(DropColumnContainer* column);
    void Drop(DropColumnContainer* column);
    void Refuse(DropColumnContainer* column);
    void HideHighlights(DropColumnContainer* column);
    engine::Routine SwapHeld(engine::Ref<DropBlockBucket> bucket);

    DESCRIBE(DropController, base(IGameController),
             fields(AllowMoveCancelling, ItemBankCount, OpponentPause, OpponentSwapPause, NegativeFeedbackCooldownTime))
};

}  // namespace game
