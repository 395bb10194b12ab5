#pragma once
// The blocks that are not like the others: those that can be drained, that stand in the way, that pay, that break in
// stages. Healing blocks and colour changers are in match/.

#include "board/cells/board_collectable_base.h"
#include "engine/anim/animator.h"
#include "engine/anim/particles.h"

namespace game {

class BlockTransitionMaterialController;
class DamageStateDisplay;
class MultiStageAnimationVFXController;

class ElementalBlock : public BoardCollectableBase {
public:
    engine::Ref<engine::Particles> InitialSpikeParticleSystem, InfusionParticleSystem, SecondarySpikeParticleSystem,
        ShockWaveParticleSystem, SparksParticleSystem, ShardParticleSystem1, ShardParticleSystem2, ShardParticleSystem3,
        InnerShardParticleSystem;
    engine::Ref<BlockTransitionMaterialController> MaterialController;

    bool CanColourChange() const override { return true; }
    bool CanDrain() const override { return CurrentState == BoardItemState::Default; }
    void InitVFXData(const ElementData* data) override;
    void Drain(const engine::Sprite& drainedSprite) override;  // collecting it does nothing in the fight then

    DESCRIBE(ElementalBlock, base(BoardCollectableBase),
             fields(InitialSpikeParticleSystem, InfusionParticleSystem, SecondarySpikeParticleSystem,
                    ShockWaveParticleSystem, SparksParticleSystem, ShardParticleSystem1, ShardParticleSystem2,
                    ShardParticleSystem3, InnerShardParticleSystem, MaterialController))
};

// Goes with every colour, and joins the groups around it.
class BoardCollectableDrained final : public ElementalBlock {
public:
    bool IsElementalMatch(BlockType) const override { return true; }
    bool IsNeighbourMatch(BlockType) const override { return true; }
    void GetMatchingNeighbours(bool exactMatch, BlockSet& found) const override;

    DESCRIBE(BoardCollectableDrained, base(ElementalBlock))
};

// Collected by a match beside it.
class CollectableCurrencyBlock final : public BoardCollectableBase {
public:
    bool IsElementalMatch(BlockType) const override { return false; }
    bool IsNeighbourMatch(BlockType) const override { return true; }

    DESCRIBE(CollectableCurrencyBlock, base(BoardCollectableBase))
};

// A rock: every match beside it breaks it by a stage, the last one frees its place.
class BoardCollectableDud : public BoardCollectableBase {
public:
    engine::Ref<engine::SpriteRenderer> ElementalSprite;  // the colour that shines through
    engine::Ref<MultiStageAnimationVFXController> MultiStageVFXController;
    // Instead of that, cheaper: a picture for each state of damage, which jumps when it is hit.
    engine::Ref<DamageStateDisplay> Cracks;
    engine::Ref<engine::Animator> Shell;
    int StageCount = 3;  // without that controller: its states from whole to burst, both included

    engine::Routine Collect() override;
    void CollectableActivated(bool fromSpawn) override;
    void SetVisible(bool visible) override;
    bool IsNeighbourMatch(BlockType) const override { return true; }
    bool CanTransition() const override { return false; }
    bool CanInitiateMatch() const override { return false; }

    void SetElementalSprite(engine::Ref<engine::SpriteRenderer> elementalRenderer);
    void SetStageDefault();
    void PlayCreationAnimation();
    engine::Routine ForceDestroyAnimation();

    DESCRIBE(BoardCollectableDud, base(BoardCollectableBase),
             fields(ElementalSprite, MultiStageVFXController, Cracks, Shell, StageCount))

protected:
    engine::Routine PlayNextStage(bool waitForPreviousState);
    bool LastStagePlayed() const;

private:
    void ShowBlow();

    int Stage = 1;  // 1 while it is whole, one more with each match beside it, 0 once it has burst
};

// A shell around a block, which is free again after the last stage.
class BoardCollectableIce final : public BoardCollectableDud {
public:
    engine::Routine Collect() override;
    engine::Routine EnterDangerZone() override;
    bool IsElementalMatch(BlockType element) const override;
    bool IsNeighbourMatch(BlockType element) const override { return IsElementalMatch(element); }
    void SetVisible(bool visible) override;  // together with the block that shows through

    DESCRIBE(BoardCollectableIce, base(BoardCollectableDud))

private:
    void Thaw();
};

// A block that was pushed off the board. It hurts.
class BoardCollectableDangerZone final : public BoardCollectableBase {
public:
    float ProcessDelay = 1;  // seconds

    engine::Routine Collect() override;
    engine::Routine ProcessCoroutine(bool setInactive) override;

    DESCRIBE(BoardCollectableDangerZone, base(BoardCollectableBase), fields(ProcessDelay))
};

}  // namespace game
