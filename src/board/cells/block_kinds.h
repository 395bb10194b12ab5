#pragma once
// The kinds of blocks: elements, drained blocks, currency, rocks, ice, and blocks in the danger zone.
// Healing blocks and colour changers are in match/changing_blocks.h.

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
    void Drain(const engine::Sprite& drainedSprite) override;  // the block then has no effect in the fight

    DESCRIBE(ElementalBlock, base(BoardCollectableBase),
             fields(SparksParticleSystem, ShardParticleSystem1, MaterialController),
             optional(InitialSpikeParticleSystem, InfusionParticleSystem, SecondarySpikeParticleSystem,
                      ShockWaveParticleSystem, ShardParticleSystem2, ShardParticleSystem3, InnerShardParticleSystem))
};

// Matches every colour, and joins the groups around it that have enough blocks for a match.
class BoardCollectableDrained final : public ElementalBlock {
public:
    bool IsElementalMatch(BlockType) const override { return true; }
    bool IsNeighbourMatch(BlockType) const override { return true; }
    void GetMatchingNeighbours(bool exactMatch, BlockSet& found) const override;

    DESCRIBE(BoardCollectableDrained, base(ElementalBlock),
             optional(VFXController, MaterialController, ShardParticleSystem1, SparksParticleSystem))
};

// Currency is collected by a match next to it.
class CollectableCurrencyBlock final : public BoardCollectableBase {
public:
    bool IsElementalMatch(BlockType) const override { return false; }
    bool IsNeighbourMatch(BlockType) const override { return true; }

    DESCRIBE(CollectableCurrencyBlock, base(BoardCollectableBase))
};

// A rock. Matches next to it break it, stage by stage; after the last stage its tile is free.
class BoardCollectableDud : public BoardCollectableBase {
public:
    engine::Ref<engine::SpriteRenderer> ElementalSprite;  // of the block's previous type; visible through ice
    engine::Ref<MultiStageAnimationVFXController> MultiStageVFXController;
    // These three replace MultiStageVFXController if that is null.
    engine::Ref<DamageStateDisplay> Cracks;  // a picture for each state of damage
    engine::Ref<engine::Animator> Shell;     // shakes when it is hit
    int StageCount = 3;                      // number of states, including whole and burst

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

    DESCRIBE(BoardCollectableDud, base(BoardCollectableBase), fields(Cracks, Shell, StageCount),
             optional(ElementalSprite, MultiStageVFXController))

protected:
    engine::Routine PlayNextStage(bool waitForPreviousState);
    bool LastStagePlayed() const;

private:
    void ShowBlow();

    int Stage = 1;  // 1: whole; each hit adds 1; 0: burst. Unused with a MultiStageVFXController
};

// Ice around a block. The block is free again after the last stage.
class BoardCollectableIce final : public BoardCollectableDud {
public:
    engine::Routine Collect() override;
    engine::Routine EnterDangerZone() override;
    bool IsElementalMatch(BlockType element) const override;
    bool IsNeighbourMatch(BlockType element) const override { return IsElementalMatch(element); }
    void SetVisible(bool visible) override;  // also shows or hides the block inside

    DESCRIBE(BoardCollectableIce, base(BoardCollectableDud))

private:
    void Thaw();
};

// A block that has reached the danger zone. It does damage.
class BoardCollectableDangerZone final : public BoardCollectableBase {
public:
    float ProcessDelay = 1;  // seconds

    engine::Routine Collect() override;
    engine::Routine ProcessCoroutine(bool setInactive) override;

    DESCRIBE(BoardCollectableDangerZone, base(BoardCollectableBase), fields(ProcessDelay))
};

}  // namespace game
