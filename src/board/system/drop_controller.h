#pragma once
// Turns taps into moves: a column to pick up from, another to drop on. The opponent moves by the same steps.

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

    DropColumnContainer *TargetColumn = nullptr, *DestinationColumn = nullptr;  // picked up last; chosen for the drop
    bool AllowMoveCancelling = false;
    bool AutoPlayEnabled = false;  // taps don't count
    int ItemBankCount = 2;         // how many blocks a move picks up
    int BankedItems = 0;           // how many it has picked up
    int Drops = 0;                 // in this battle
    float HurrySpeed = 3;          // while something happens that the player has seen enough of, and says so with a tap
    float OpponentPause = 0.5f, OpponentSwapPause = 0.8f;  // after each of his taps, so that it can be followed
    float NegativeFeedbackCooldownTime = 0.1f;
    bool NegativeFeedbackAvailable = true;  // false right after a move: one tap too many makes no sound then
    engine::Ref<engine::Object> ActiveHighlight;
    engine::Ref<engine::Animator> NoRoom;  // words over a column that doesn't take what is held
    engine::Ref<DropGameBoard> GameBoard;
    engine::TaskHandle TapResponseRoutine, FeedbackCooldownRoutine, CancelRoutine;

    bool HasStartedMove() const { return BankedItems > 0; }
    bool IsHolding() const;  // the same, unless he is getting his blocks back
    bool CanChangeHeld() const;
    static bool IsPlayerFree();  // no lesson waits for one certain tap
    bool IsMoveInProgress() const override { return TargetColumn || DestinationColumn; }
    void Initialise() override;
    void Reset() override;

    void RegisterColumnContainer(DropColumnContainer* container);
    void RegisterBlockBucketEventHandlers(DropBlockBucket* blockBucket);
    void OnContainerTapped(DropColumnContainer* sender, const DropColumnContainer::ColumnTappedArgs& args);
    engine::Routine ContainerTapped(DropColumnContainer* sender, DropColumnContainer::ColumnTappedArgs args);
    // Picks up, drops, or tells that neither goes. `ignoreEnabled`: the opponent moves while input is closed.
    engine::Routine TapResponse(DropColumnContainer::ColumnTappedArgs args, bool ignoreEnabled);
    engine::Routine NegativeFeedbackCooldown();
    void EnemyTurnFeedback();
    void TellWhoPlays();  // if it isn't he
    void OnBlockBucketTapped(DropBlockBucket* sender);
    void OnBlockBucketTappedCancel(DropBlockBucket* sender);
    void CancelMove();  // what is held goes back, and the player may begin anew

    // The opponent's steps; each ends when it is done.
    engine::Routine OpponentColumnSelect(int columnIndex);
    engine::Routine OpponentBlockSwap();

    // The board leaves a touch on a button to the button.
    static std::optional<bool> CaptureGestureHandler(engine::Object* touched);

    void OnDestroy() override;

private:
    bool OpensAgain() const;  // his move goes on once his blocks are back, or somebody has taken over
    void Watch();             // the player taps while it isn't his move
    bool MayHurry() const;
    engine::Routine Hurry();
    engine::TaskHandle hurry_;
    double dropped_at_ = 0;
    void PickUp(DropColumnContainer* column);
    void Drop(DropColumnContainer* column);
    void Refuse(DropColumnContainer* column);
    void HideHighlights(DropColumnContainer* column);
    engine::Routine SwapHeld(engine::Ref<DropBlockBucket> bucket);

    DESCRIBE(DropController, base(IGameController),
             fields(AllowMoveCancelling, ItemBankCount, HurrySpeed, OpponentPause, OpponentSwapPause,
                    NegativeFeedbackCooldownTime, NoRoom))
};

}  // namespace game
