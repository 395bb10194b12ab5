/*
 * Plays the effects of collected blocks, either as plain particles or as animator clips that
 * report back through method calls. In the animated case PlayCollectionVFX raises the flags and
 * starts "PlayAnim"; the clip calls AllowBoardUpdate to let the board go on, and OnAnimationEnd to
 * finish. That leads through PostPlay to OnExitStage, which hides the parts and plays "Reset",
 * whose PostReset call marks the effect as over. A block that is to be held stops after PostPlay
 * until OnExitStage is called for it.
 */
#include "board/fx/collection_vfx_controller.h"

#include "board/fx/block_transition.h"
#include "board/system/drop_collection_system.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(CollectionVFXController)
REGISTER(AnimationDrivenVFXController)
REGISTER(IceVFXController)
REGISTER(RockVFXController)

namespace {

// Without a collection system the effects run at normal speed.
float BoardSpeed() {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    return board ? board->VFXTimeScale : 1;
}

// Accepts null, so callers can pass optional parts without checking them.
void Enable(engine::Component* part, bool enabled) {
    if (part) part->SetEnabled(enabled);
}

}  // namespace

void CollectionVFXController::PlayCollectionVFX() {
    if (BlockSprite) BlockSprite->GetObject()->SetActive(false);
    if (!CollectionParticles) return;
    CollectionParticles->Play();
    BlockingBoardUpdate = true;
}

// By default there is nothing to process, and the routine ends after one frame.
engine::Routine CollectionVFXController::PlayProcessVFX(BoardCollectableBase*) {
    co_await engine::NextFrame();
}

bool CollectionVFXController::IsCollectionVFXActive() const {
    return CollectionParticles && CollectionParticles->IsAlive();
}

// ---- Driven by an animation ----

void AnimationDrivenVFXController::PlayCollectionVFX() {
    PrePlay();
    // A clip can call DisableAnimator, so the animator is enabled again before each clip.
    EnableAnimator();
    if (FXAnimator && ApplyVFXTimeScale) FXAnimator->speed = BoardSpeed();
    engine::Play(FXAnimator, "PlayAnim", this);
}

void AnimationDrivenVFXController::PlayCollectionVFXDelayed(float seconds) {
    InvokeLater(seconds, [this] { PlayCollectionVFX(); });
}

void AnimationDrivenVFXController::ShowParts() {
    if (!MaterialController) return;
    // Shown during the effect for ShowDuring alone; with every other setting this hides the
    // elemental sprite.
    SetElementalVisibility(MaterialController->ElementalAction == ElementalBlockAction::ShowDuring);
    Enable(MaterialController->MainSpriteRenderer, true);
    engine::SpriteRenderer* below = MaterialController->LocalUnderlyingBlockSpriteRenderer;
    // The sprite underneath is visible only if it copies the elemental one, and it takes the copy
    // before it is enabled.
    const bool matches = MaterialController->UnderlyingSprite == UnderlyingSpriteAction::MatchElemental;
    if (below && matches && MaterialController->ElementalSpriteRenderer)
        below->SetSprite(MaterialController->ElementalSpriteRenderer->Sprite());
    Enable(below, matches);
}

// Leaves the elemental sprite as it is, because OnExitStage may just have made it visible for the
// time after the effect.
void AnimationDrivenVFXController::HideParts() {
    if (!MaterialController) return;
    Enable(MaterialController->MainSpriteRenderer, false);
    Enable(MaterialController->LocalUnderlyingBlockSpriteRenderer, false);
}

void AnimationDrivenVFXController::PrePlay() {
    BlockingBoardUpdate = FXAnimationIsPlaying = true;
    AnimationStageComplete = false;
    ShowParts();
}

void AnimationDrivenVFXController::PreReset() {
    AnimationStageComplete = false;
    ShowParts();
}

void AnimationDrivenVFXController::PostPlay() {
    const bool holds = MaterialController && MaterialController->PostAnimAction == PostAnimationAction::HoldBlock;
    // A held block keeps its parts on screen, yet no longer counts as playing. Its parts are
    // hidden, and "Reset" is played, when OnExitStage is called later.
    if (holds)
        FXAnimationIsPlaying = false;
    else
        OnExitStage(true);
}

void AnimationDrivenVFXController::OnExitStage(bool isAutoExiting) {
    AnimationStageComplete = true;
    if (MaterialController && MaterialController->ElementalAction == ElementalBlockAction::HideDuringShowAfter)
        SetElementalVisibility(true);
    // At the end of the clip the hiding goes through InvokeLater; a direct call from outside hides
    // the parts at once.
    if (isAutoExiting)
        InvokeLater(0, [this] { HideParts(); });
    else
        HideParts();
    EnableAnimator();
    engine::Play(FXAnimator, "Reset", this);
}

// Brings the parts back for another use. Unlike PrePlay this does not raise BlockingBoardUpdate,
// so the board need not wait for it.
void AnimationDrivenVFXController::Reset() {
    PreReset();
    EnableAnimator();
    engine::Play(FXAnimator, "Reset", this);
}

void AnimationDrivenVFXController::SetVisible(bool visible) {
    if (!MaterialController) return;
    Enable(MaterialController->MainSpriteRenderer, visible);
    Enable(MaterialController->LocalUnderlyingBlockSpriteRenderer, visible);
}

void AnimationDrivenVFXController::SetElementalVisibility(bool visible) {
    if (MaterialController) Enable(MaterialController->ElementalSpriteRenderer, visible);
}

void AnimationDrivenVFXController::EnableAnimator() {
    Enable(FXAnimator, true);
}

void AnimationDrivenVFXController::DisableAnimator() {
    Enable(FXAnimator, false);
}

void AnimationDrivenVFXController::PlayParticleVFX() {
    if (!CollectionParticles) return;
    // Set at each start, because the board's time scale may have changed since the last one.
    if (ApplyVFXTimeScale) CollectionParticles->speed = BoardSpeed();
    CollectionParticles->Play();
}

// ---- Ice and rocks ----

void IceVFXController::SetVisible(bool visible) {
    // Switches the ice's own sprite and leaves the parts of the MaterialController alone.
    Enable(BlockSprite, visible);
}

void RockVFXController::PlayDamageVFX() {
    if (CollectionParticles) CollectionParticles->Play();
}

}  // namespace game
