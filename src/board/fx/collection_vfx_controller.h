/*
 * Declares effects that a caller starts with PlayCollectionVFX and then polls. Two questions are
 * kept apart: whether the board must wait, and whether the effect is still visible. The base class
 * answers the second from its particles. AnimationDrivenVFXController answers both from flags that
 * it raises at the start and that calls from the clips clear.
 */
#pragma once
// The visual effect of a block that is collected. The board waits while IsBlockingBoardUpdate() is true.

#include "engine/anim/animator.h"
#include "engine/anim/particles.h"
#include "engine/view/renderer.h"

namespace game {

class BlockTransitionMaterialController;
class BoardCollectableBase;

class CollectionVFXController : public engine::Component {
public:
    engine::Ref<engine::SpriteRenderer> BlockSprite;
    engine::Ref<engine::Particles> CollectionParticles;
    bool BlockingBoardUpdate = false;

    virtual void PlayCollectionVFX();
    virtual engine::Routine PlayProcessVFX(BoardCollectableBase* owningDropBlock);
    // A plain particle effect does not hold up the board; the animated class answers with its flag
    // instead.
    virtual bool IsBlockingBoardUpdate() const { return false; }
    virtual bool IsCollectionVFXActive() const;

    DESCRIBE(CollectionVFXController, base(Component), fields(CollectionParticles), optional(BlockSprite))
};

class AnimationDrivenVFXController : public CollectionVFXController {
public:
    engine::Ref<BlockTransitionMaterialController> MaterialController;
    engine::Ref<engine::Animator> FXAnimator;
    // If false, the animator and the particles keep the speed they have.
    bool ApplyVFXTimeScale = true;
    // The first stays true through the "Reset" clip, unless the block is held. The second is set
    // by OnExitStage and cleared by the next PrePlay or PreReset.
    bool FXAnimationIsPlaying = false, AnimationStageComplete = false;

    void PlayCollectionVFX() override;
    bool IsBlockingBoardUpdate() const override { return BlockingBoardUpdate; }
    bool IsCollectionVFXActive() const override { return FXAnimationIsPlaying; }
    virtual void PrePlay();
    virtual void PostPlay();
    virtual void PreReset();
    // Covers the main sprite and the one underneath; the elemental sprite has its own method.
    virtual void SetVisible(bool visible);
    virtual void SetElementalVisibility(bool visible);

    void PlayCollectionVFXDelayed(float seconds);
    // Pass false to end a held block from outside, true when the animation itself has ended.
    void OnExitStage(bool isAutoExiting);
    void Reset();
    void EnableAnimator();
    void DisableAnimator();
    // Separate from the end of the animation, so the board can go on while the rest of the clip
    // still plays.
    void AllowBoardUpdate() { BlockingBoardUpdate = false; }
    void OnAnimationStart() { FXAnimationIsPlaying = true; }
    void OnAnimationEnd() { PostPlay(); }
    // Called at the end of "Reset"; until then IsCollectionVFXActive() stays true for an effect
    // that was not held.
    void PostReset() { FXAnimationIsPlaying = false; }
    bool IsAnimationStageComplete() const { return AnimationStageComplete; }
    void PlayParticleVFX();

    // engine::Play makes these calls even if the clips lack them. Otherwise the board could wait forever.
    static inline const engine::Expects<AnimationDrivenVFXController> expects{
        {"PlayAnim", {"AllowBoardUpdate", "OnAnimationEnd"}}, {"Reset", {"PostReset"}}};
    DESCRIBE(AnimationDrivenVFXController, base(CollectionVFXController),
             fields(MaterialController, FXAnimator, ApplyVFXTimeScale),
             method(PlayCollectionVFXDelayed, AllowBoardUpdate, OnAnimationStart, OnAnimationEnd, PostReset,
                    DisableAnimator, PlayParticleVFX))

private:
    void ShowParts();
    void HideParts();
};

// Breaking ice neither makes the board wait nor changes the picture of the block inside.
class IceVFXController final : public AnimationDrivenVFXController {
public:
    // Without the base version, playing the effect neither raises BlockingBoardUpdate nor shows
    // any parts.
    void PrePlay() override {}
    // No exit stage follows, so the end of the clip does not start "Reset".
    void PostPlay() override {}
    void SetVisible(bool visible) override;

    DESCRIBE(IceVFXController, base(AnimationDrivenVFXController), optional(MaterialController))
};

class RockVFXController final : public CollectionVFXController {
public:
    engine::Ref<engine::Particles> DamageParticles;
    void PlayDamageVFX();

    DESCRIBE(RockVFXController, base(CollectionVFXController), optional(DamageParticles))
};

}  // namespace game
