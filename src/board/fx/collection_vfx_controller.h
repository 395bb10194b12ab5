#pragma once
// What is seen of a block when it is collected. The board waits for it where it says so; a block without one goes at
// once.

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
    virtual bool IsBlockingBoardUpdate() const { return false; }
    virtual bool IsCollectionVFXActive() const;

    DESCRIBE(CollectionVFXController, base(Component), fields(BlockSprite, CollectionParticles))
};

// One that an animation drives.
class AnimationDrivenVFXController : public CollectionVFXController {
public:
    engine::Ref<BlockTransitionMaterialController> MaterialController;
    engine::Ref<engine::Animator> FXAnimator;
    bool ApplyVFXTimeScale = true;
    bool FXAnimationIsPlaying = false, AnimationStageComplete = false;

    void PlayCollectionVFX() override;
    bool IsBlockingBoardUpdate() const override { return BlockingBoardUpdate; }
    bool IsCollectionVFXActive() const override { return FXAnimationIsPlaying; }
    virtual void PrePlay();
    virtual void PostPlay();
    virtual void PreReset();
    virtual void SetVisible(bool visible);
    virtual void SetElementalVisibility(bool visible);

    void PlayCollectionVFXDelayed(float seconds);
    void OnExitStage(bool isAutoExiting);
    void Reset();
    void EnableAnimator();
    void DisableAnimator();
    void AllowBoardUpdate() { BlockingBoardUpdate = false; }
    void OnAnimationStart() { FXAnimationIsPlaying = true; }
    void OnAnimationEnd() { PostPlay(); }
    void PostReset() { FXAnimationIsPlaying = false; }
    bool IsAnimationStageComplete() const { return AnimationStageComplete; }
    void PlayParticleVFX();

    // Who shows it lets the board go on, and ends, whatever its clips say.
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

// Ice neither holds up the board nor changes what is below it.
class IceVFXController final : public AnimationDrivenVFXController {
public:
    void PrePlay() override {}
    void PostPlay() override {}
    void SetVisible(bool visible) override;

    DESCRIBE(IceVFXController, base(AnimationDrivenVFXController))
};

class RockVFXController final : public CollectionVFXController {
public:
    engine::Ref<engine::Particles> DamageParticles;
    void PlayDamageVFX();

    DESCRIBE(RockVFXController, base(CollectionVFXController), fields(DamageParticles))
};

}  // namespace game
