#pragma once
// Where the blocks are that the player has picked up: two places that hover over the column they came from, slide to
// the column that he chooses, and push them into it. It only shows them; the board says what is held.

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
    engine::Ref<engine::Object> FreePlace;  // shown while a second block is wanted
    engine::Ref<engine::Object> Order;      // says which place falls first, where there is more than one
    std::array<engine::Ref<BlockBucketVFXData>, 2> VFXData;
    float TransitionSpeed = 60;  // tiles a second
    float PullDelay = 0.1f, PushDelay = 0.25f;
    const std::vector<DropBlock*>* TransitionBlocks = nullptr;  // the board's own list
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
    engine::Routine Remind(const char* text, float patience);
    void HideColourChangerEffects();
    void PlayStage(const engine::Ref<MultiStageAnimationVFXController>& slot, int stage, StageHandler onStarted);
    void ReleaseBlock(size_t place);
    void OnTopPushAnimStarted(MultiStageAnimationVFXController* sender, const StageStartEventArgs& e);
    void OnBottomPushAnimStarted(MultiStageAnimationVFXController* sender, const StageStartEventArgs& e);
    void OnCancelBottomPushAnimStarted(MultiStageAnimationVFXController* sender, const StageStartEventArgs& e);
    void OnCancelTopPushAnimStarted(MultiStageAnimationVFXController* sender, const StageStartEventArgs& e);
    float UnitsPerTile() const;
    static engine::Vec3 InFrontOf(engine::Vec3 place) { return {place.x, place.y, place.z - 0.01f}; }

    engine::Ref<MultiStageAnimationVFXController> TopController, BottomController;  // of the push under way
    bool TopBlockTransitionStarted = false;
    std::array<DropBlock*, 2> taken_{};       // who lies in which place, however the two are turned
    size_t top_place_ = 0;                    // of the push under way
    engine::TaskHandle reminder_;             // of how the move goes on
    std::array<engine::TapGesture, 3> taps_;  // on itself and on its two buttons

    DESCRIBE(DropBlockBucket, base(Component),
             fields(SwapAnimator, VFXController1, VFXController2, SwapButton, CancelButton, FreePlace, Order, VFXData,
                    TransitionSpeed, PullDelay, PushDelay),
             method(BlockBucketTapped))
};

}  // namespace game
