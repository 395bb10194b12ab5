/*
 * Animates blocks being picked up, dropped and handed back, as coroutines that run beside the
 * board's own logic. AddBlocks keeps a pointer to the board's list of held blocks and notes which
 * block went into which slot; PushBlocks and CancelPickUp later play stage 1 of the slots, and the
 * start of a stage releases its block through ReleaseBlock. Taps change nothing here: they only
 * raise events, and Register hands this bucket to the controller for that. Animators and slots may
 * be null, in which case the stage handlers are called directly, so the blocks still move.
 */
#include "board/core/drop_block_bucket.h"

#include "board/core/drop_game_board.h"
#include "board/fx/block_transition.h"
#include "board/fx/elemental_data_table.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "core/optional_parts.h"
#include "engine/base/contains.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(DropBlockBucket)

namespace {

// Falls back to 1 without a system or with a scale of zero or less, because callers divide by the
// result.
float EffectSpeed() {
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    return system && system->VFXTimeScale > 0 ? system->VFXTimeScale : 1;
}

}  // namespace

void DropBlockBucket::OnStart() {
    ShowButtons(0);
    // The order must match taps_: bucket, swap button, cancel button. A button that the scene
    // lacks leaves its gesture unbound.
    const std::pair<engine::Object*, void (DropBlockBucket::*)(const engine::Gesture&)> places[] = {
        {GetObject(), &DropBlockBucket::HandleBlockBucketTapped},
        {SwapButton, &DropBlockBucket::HandleBlockSwapTapped},
        {CancelButton, &DropBlockBucket::HandleBlockCancelTapped},
    };
    for (size_t i = 0; i < taps_.size(); ++i) {
        if (!places[i].first) continue;
        taps_[i].BindTo(places[i].first);
        taps_[i].Changed.Add(this, places[i].second);
        engine::Gestures::Add(taps_[i]);
    }
    Start(Register());
}

engine::Routine DropBlockBucket::Register() {
    const auto is_ready = [] {
        const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
        return system && system->Initialised;
    };
    // The controller and the queue setting are read from the system, so both have to wait until it
    // is initialised. Until then QueueGameplay keeps its default, true.
    co_await engine::Until(is_ready);
    DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    if (DropController* controller = system->Controller()) controller->RegisterBlockBucketEventHandlers(this);
    QueueGameplay = system->UseCollectionQueue;
}

// Shows what fits the number of held blocks. With an ItemBankCount of 2, one block shows Order and
// FreePlace, two blocks show Order and SwapButton, and none hides everything. The cancel button
// depends on the state of the controller and the player at the moment of the call, so it stays as
// it is until the next call.
void DropBlockBucket::ShowButtons(size_t held) {
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    const DropController* controller = system ? system->Controller() : nullptr;
    const bool takes_two = controller && controller->ItemBankCount > 1;
    SetShown(SwapButton, held > 1);
    SetShown(CancelButton, held > 0 && controller && controller->CanChangeHeld() && DropController::IsPlayerFree());
    SetShown(Order, held > 0 && takes_two);
    SetShown(FreePlace, held == 1 && takes_two);
}

void DropBlockBucket::HideColourChangerEffects() {
    for (const auto& slot : VFXData)
        if (slot) SetShown(slot->ColourChangerEffects, false);
}

// Plays a stage of the slot. Calls `onStarted` when the stage begins, or at once if `slot` is null; the handler must
// unsubscribe itself.
void DropBlockBucket::PlayStage(const engine::Ref<MultiStageAnimationVFXController>& slot, int stage,
                                StageHandler onStarted) {
    // Handlers get a null sender here, which is why they test it before they unsubscribe.
    if (!slot) return (this->*onStarted)(nullptr, {stage});
    // Subscribing comes first, so that a stage that begins within the call below isn't missed.
    slot->StageStartedEvent.Add(this, onStarted);
    slot->PlayStageByIndex(stage, 0);
}

// ---- Picking up ----

engine::Routine DropBlockBucket::AddBlocks(const std::vector<DropBlock*>* blocks) {
    if (blocks->empty()) co_return;
    // Only the pointer is kept, so Held() follows every later change that the board makes to its
    // list. The list must outlive the pick-up.
    TransitionBlocks = blocks;
    // Remembers the blocks by slot, since the order in the list can be swapped later. The second
    // entry is null while only one block is held.
    taken_ = {(*blocks)[0], blocks->size() > 1 ? (*blocks)[1] : nullptr};
    if (QueueGameplay && blocks->size() == 1 && SwapAnimator) SwapAnimator->Trigger("Swap");
    // The newest block is the last in the list, and its column is where the bucket has to go.
    const GameBoardTile* tile = blocks->back()->OwningTile();
    if (!tile) co_return;
    const engine::Vec3 target = tile->ParentColumn->TransitionTile()->GetObject()->Position();

    SetVFXData(0, *(*blocks)[0]);
    if (blocks->size() > 1) SetVFXData(1, *(*blocks)[1]);
    ShowButtons(blocks->size());

    // The first block makes the bucket jump to its column; for a second one it travels there from
    // where it is.
    const bool is_first = blocks->size() == 1;
    if (is_first)
        GetObject()->SetPosition(InFrontOf(target));
    else
        co_await MoveToColumn(target);
    // The board may have emptied its list during the move; then there is nothing left to select.
    if (Held() == 0) co_return;

    // Read from taken_ and not from the list, whose order may have changed during the move.
    DropBlock* block = taken_[is_first ? 0 : 1];
    const auto slot = is_first ? VFXController1 : VFXController2;
    if (!slot) {
        // Without a slot no stage will ever start, so the block is told at once.
        block->OnSelected(nullptr, {});
        co_return;
    }
    slot->StageStartedEvent.Add(block, &DropBlock::OnSelected);
    slot->PlayStageByIndex(0, 0);
}

engine::Routine DropBlockBucket::MoveToColumn(engine::Vec3 targetPos) {
    const engine::Vec3 start = GetObject()->Position();
    // Height and depth jump to the target at once; only the sideways movement is animated.
    GetObject()->SetPosition({start.x, targetPos.y, targetPos.z});
    const float distance = std::abs(targetPos.x - start.x) / UnitsPerTile();
    // For example, 3 tiles at a TransitionSpeed of 60 and an effect speed of 1 take 0.05 seconds.
    // A distance of 0 skips the loop.
    const float travel_time = distance / (TransitionSpeed * EffectSpeed());
    for (float time = 0; time < travel_time; time += engine::Clock::Delta()) {
        // Interpolates from the current position, not from `start`, so that the bucket slows down as it arrives.
        GetObject()->SetPosition(engine::Lerp(GetObject()->Position(), targetPos, time / travel_time));
        co_await engine::NextFrame();
    }
    // The loop ends before the interpolation reaches 1, so the exact place is set here, slightly
    // in front of the column's tile.
    GetObject()->SetPosition(InFrontOf(targetPos));
}

// Returns the size of a tile in world units: speeds are given in tiles, and scenes scale the board differently.
float DropBlockBucket::UnitsPerTile() const {
    // Sends a local step of one unit through the world matrix, so that the scales of all parents
    // are included.
    const engine::Vec3 right = GetObject()->WorldMatrix() * engine::Vec3(1, 0, 0);
    const float length = engine::Length(right - GetObject()->Position());
    return length > 0 ? length : 1;
}

// ---- Dropping and returning ----

engine::Routine DropBlockBucket::PushBlocks(engine::Vec3 targetPos) {
    ShowButtons(0);
    co_await MoveToColumn(targetPos);
    HideColourChangerEffects();
    // The top slot is the one whose block the board drops first, even while the animation still swaps the two. A single
    // block counts as the bottom one, because the code below always plays the bottom slot.
    const bool is_alone = Held() == 1;
    // If slot 0 took A and slot 1 took B, and a swap turned the list into B, A, the front is
    // taken_[1] and the top place is 1. A single block lies in slot 0, so the top place is 1 as
    // well and the bottom slot is slot 0.
    top_place_ = is_alone || (Held() > 0 && TransitionBlocks->front() == taken_[1]) ? 1 : 0;
    TopController = top_place_ == 0 ? VFXController1 : VFXController2;
    BottomController = top_place_ == 0 ? VFXController2 : VFXController1;

    if (!is_alone) {
        // Must be reset before PlayStage: without a slot the handler runs within that call and
        // sets the flag, and a later reset would make the loop below wait forever.
        TopBlockTransitionStarted = false;
        PlayStage(TopController, 1, &DropBlockBucket::OnTopPushAnimStarted);
        while (!TopBlockTransitionStarted) co_await engine::NextFrame();
        // Gives the first block a head start over the second.
        co_await engine::Seconds(PullDelay);
    }

    if (SwapAnimator) {
        SwapAnimator->SetEnabled(true);
        SwapAnimator->Trigger("Reset");
    }
    if (BottomController) {
        // The block is released when the stage begins, while this coroutine goes on waiting for
        // the stage to finish.
        BottomController->StageStartedEvent.Add(this, &DropBlockBucket::OnBottomPushAnimStarted);
        co_await BottomController->Start(BottomController->PlayStage(1, 0, true));
    } else {
        OnBottomPushAnimStarted(nullptr, {});
    }
    // With a PushDelay of 0.25 and an effect speed of 2, this waits 0.125 seconds.
    co_await engine::Seconds(PushDelay / EffectSpeed());
}

engine::Routine DropBlockBucket::CancelPickUp() {
    ShowButtons(0);
    HideColourChangerEffects();
    // The slots are fixed here, whatever the order of the list, because the handlers for
    // cancelling release places 0 and 1 directly and don't use top_place_.
    BottomController = VFXController1;
    TopController = VFXController2;
    // Unlike in a drop, nothing waits for this stage, so both blocks go back together.
    if (Held() > 1) PlayStage(TopController, 1, &DropBlockBucket::OnCancelTopPushAnimStarted);
    if (SwapAnimator) SwapAnimator->Trigger("Reset");
    if (BottomController) {
        BottomController->StageStartedEvent.Add(this, &DropBlockBucket::OnCancelBottomPushAnimStarted);
        co_await BottomController->Start(BottomController->PlayStage(1, 0, true));
    } else {
        OnCancelBottomPushAnimStarted(nullptr, {});
    }
    co_await engine::Seconds(PushDelay / EffectSpeed());
}

void DropBlockBucket::ReleaseBlock(size_t place) {
    DropBlock* block = taken_[place];
    // The board may have dropped the block from its list since it was picked up. This also stops
    // the null entry of an unused second slot.
    if (Held() == 0 || !engine::Contains(*TransitionBlocks, block)) return;
    block->Start(block->OnDestinationSelected());
}

void DropBlockBucket::OnTopPushAnimStarted(MultiStageAnimationVFXController* sender, const StageStartEventArgs&) {
    // Without this, the next stage of the slot would release the block again.
    if (sender) sender->StageStartedEvent.Remove(this, &DropBlockBucket::OnTopPushAnimStarted);
    ReleaseBlock(top_place_);
    // Ends the wait in PushBlocks, which may then start the bottom slot.
    TopBlockTransitionStarted = true;
}

void DropBlockBucket::OnBottomPushAnimStarted(MultiStageAnimationVFXController* sender, const StageStartEventArgs&) {
    if (sender) sender->StageStartedEvent.Remove(this, &DropBlockBucket::OnBottomPushAnimStarted);
    // The other slot of the two: for a single block top_place_ is 1, which gives slot 0.
    ReleaseBlock(1 - top_place_);
}

void DropBlockBucket::OnCancelBottomPushAnimStarted(MultiStageAnimationVFXController* sender,
                                                    const StageStartEventArgs&) {
    if (sender) sender->StageStartedEvent.Remove(this, &DropBlockBucket::OnCancelBottomPushAnimStarted);
    ReleaseBlock(0);
}

void DropBlockBucket::OnCancelTopPushAnimStarted(MultiStageAnimationVFXController* sender, const StageStartEventArgs&) {
    if (sender) sender->StageStartedEvent.Remove(this, &DropBlockBucket::OnCancelTopPushAnimStarted);
    ReleaseBlock(1);
}

// ---- Looks ----

void DropBlockBucket::SwapBlockOrder() {
    // Only the picture changes. The slots keep their blocks, and PushBlocks finds the new order by
    // comparing the list with taken_.
    if (SwapAnimator) SwapAnimator->Trigger("Toggle");
}

void DropBlockBucket::SetVFXData(int index, const DropBlock& block) {
    if (index < 0 || size_t(index) >= VFXData.size() || !VFXData[size_t(index)]) return;
    // GetColour makes a colour changer appear in the colour that it gives. If there is no data for
    // it, the slot keeps the look of its previous block.
    const ElementData* data = block.GetElementalData(block.GetColour());
    if (!data) return;
    BlockBucketVFXData& slot = *VFXData[size_t(index)];
    if (slot.ProxySprite) slot.ProxySprite->SetSprite(data->ProxySprite);
    if (slot.PushMaterialController)
        slot.PushMaterialController->ElementalSpriteRenderer = block.ActiveCollectable->CollectableSprite;

    // Pairs each particle system with its gradient. Systems that the scene leaves out are null and
    // are skipped below.
    const std::pair<engine::Particles*, const engine::ColorGradient*> colours[] = {
        {slot.PullBeamStart, &data->PullProxy_BeamStart},
        {slot.PullElectricShockwave, &data->PullProxy_ElectricShockwave},
        {slot.PullInfusion, &data->PullProxy_Infusion},
        {slot.PullChargeWipe, &data->PullProxy_BlockChargeWipe},
        {slot.PullEdgeGlow, &data->PullProxy_BlockEdgeGlow},
        {slot.PullCharged, &data->PullProxy_BlockCharged},
        {slot.PushInfusion, &data->PushProxy_InfusionGradient},
        {slot.PushTurbulence, &data->PushProxy_AfterTurbulenceGradient},
        {slot.PushCharged, &data->PushProxy_BlockChargeGradient},
        {slot.PushBeam, &data->PushProxy_BeamStartGradient},
        {slot.PushBuildUp, &data->PushProxy_BuildUpGlowGradient},
        {slot.PushElectricShockwave, &data->PushProxy_ElectricShockwaveGradient},
        {slot.ColourChangerEdgeGlow, &data->PullProxy_BlockEdgeGlow},
        {slot.ColourChangerCharged, &data->PullProxy_BlockCharged},
    };
    for (const auto& [particles, gradient] : colours)
        if (particles) particles->colors = *gradient;
    // Tests the type itself, since the colour used above no longer tells a colour changer from a
    // plain block. Setting it each time also hides the effects left by an earlier block.
    SetShown(slot.ColourChangerEffects, block.CurrentType() == BlockType::ColourChanger);
}

// ---- Taps ----

void DropBlockBucket::BlockBucketTapped() {
    // With a single block there is no order to swap, so a tap on the bucket gives it back.
    if (Held() == 1) CancelBlocksEvent.Raise(this);
    if (Held() > 1) SwapBlocksEvent.Raise(this);
}

void DropBlockBucket::HandleBlockBucketTapped(const engine::Gesture& gesture) {
    if (gesture.State() == engine::GestureState::Ended) BlockBucketTapped();
}

void DropBlockBucket::HandleBlockCancelTapped(const engine::Gesture& gesture) {
    if (gesture.State() == engine::GestureState::Ended) CancelBlocksEvent.Raise(this);
}

void DropBlockBucket::HandleBlockSwapTapped(const engine::Gesture& gesture) {
    if (gesture.State() == engine::GestureState::Ended && Held() > 1) SwapBlocksEvent.Raise(this);
}

}  // namespace game
