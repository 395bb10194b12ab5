#pragma once
// Plays the animations of the held blocks: it takes them into two slots, moves to the column of the drop, and pushes
// the blocks into it. The board decides which blocks are held. In battles the player sees the slots as a tray above the
// board, which doesn't move along (see board/fx/bucket_place.h).

#include <array>
#include <vector>

#include "engine/anim/animator.h"
#include "engine/core/event.h"
#include "engine/ui/gesture.h"

namespace game {

class BlockBucketVFXData;
class DropBlock;
class MultiStageAnimationVFXController;
struct StageStartEventArgs;

class DropBlockBucket final : public engine::Component {
public:
    engine::Event<DropBlockBucket*> SwapBlocksEvent, CancelBlocksEvent;

    engine::Ref<engine::Animator> SwapAnimator;
    engine::Ref<MultiStageAnimationVFXController> VFXController1, VFXController2;
    engine::Ref<engine::Object> SwapButton, CancelButton;
    engine::Ref<engine::Object> FreePlace;  // shown while a second block has to be picked up
    engine::Ref<engine::Object> Order;      // shows which slot drops first, if a move takes two blocks
    std::array<engine::Ref<BlockBucketVFXData>, 2> VFXData;
    float TransitionSpeed = 60;  // tiles per second, if VFXTimeScale is 1
    float PullDelay = 0.1f, PushDelay = 0.25f;
    const std::vector<DropBlock*>* TransitionBlocks = nullptr;  // the board's TransitionItems
    bool QueueGameplay = true;

    engine::Routine AddBlocks(const std::vector<DropBlock*>* blocks);
    engine::Routine MoveToColumn(engine::Vec3 targetPos);
    engine::Routine PushBlocks(engine::Vec3 targetPos);
    engine::Routine CancelPickUp();
    void SwapBlockOrder();
    void SetVFXData(int index, const DropBlock& block);

    void HandleBlockBucketTapped(const engine::Gesture& gesture);
    void HandleBlockCancelTapped(const engine::Gesture& gesture);
    void HandleBlockSwapTapped(const engine::Gesture& gesture);
    void BlockBucketTapped();

    void OnStart() override;

private:
    using StageHandler = void (DropBlockBucket::*)(MultiStageAnimationVFXController*, const StageStartEventArgs&);
    size_t Held() const { return TransitionBlocks ? TransitionBlocks->size() : 0; }
    engine::Routine Register();
    void ShowButtons(size_t held);
    void HideColourChangerEffects();
    void PlayStage(const engine::Ref<MultiStageAnimationVFXController>& slot, int stage, StageHandler onStarted);
    void ReleaseBlock(size_t place);
    void OnTopPushAnimStarted(MultiStageAnimationVFXController* sender, const StageStartEventArgs& e);
    void OnBottomPushAnimStarted(MultiStageAnimationVFXController* sender, const StageStartEventArgs& e);
    void OnCancelBottomPushAnimStarted(MultiStageAnimationVFXController* sender, const StageStartEventArgs& e);
    void OnCancelTopPushAnimStarted(MultiStageAnimationVFXController* sender, const StageStartEventArgs& e);
    float UnitsPerTile() const;
    static engine::Vec3 InFrontOf(engine::Vec3 place) { return {place.x, place.y, place.z - 0.01f}; }

    engine::Ref<MultiStageAnimationVFXController> TopController, BottomController;  // slots of the current push
    bool TopBlockTransitionStarted = false;
    std::array<DropBlock*, 2> taken_{};       // the block in each slot; swapping the order doesn't change it
    size_t top_place_ = 0;                    // index of TopController's slot during a drop
    std::array<engine::TapGesture, 3> taps_;  // on the bucket, the swap button and the cancel button

    DESCRIBE(DropBlockBucket, base(Component),
             fields(SwapAnimator, VFXController1, VFXController2, SwapButton, CancelButton, FreePlace, Order, VFXData,
                    TransitionSpeed, PullDelay, PushDelay),
             method(BlockBucketTapped))
};

}  // namespace game
