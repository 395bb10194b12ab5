#pragma once
// Two special kinds of blocks. One heals. The other changes colours: when it is dropped on a block that can change, all
// blocks of that type on the board take the colour of the changer.

#include "board/cells/block_kinds.h"

namespace game {

class HealBlockVFXController;
class MeshFXColorPropertySetterAnimatable;

class HealingBlock final : public BoardCollectableBase {
public:
    HealBlockVFXController* HealingVFXController() const;
    bool CanColourChange() const override { return true; }
    bool CanDrain() const override { return CurrentState == BoardItemState::Default; }
    void Drain(const engine::Sprite& drainedSprite) override;

    DESCRIBE(HealingBlock, base(BoardCollectableBase))
};

class ColourChangingOrb final : public ElementalBlock {
public:
    game::BlockType BlockType = game::BlockType::Inactive;      // the colour that it gives; Inactive before the roll
    game::BlockType TargetElement = game::BlockType::Inactive;  // the type that it replaces
    engine::Ref<engine::Particles> PushChargeParticleSystem, PullChargeParticleSystem;
    engine::Ref<MeshFXColorPropertySetterAnimatable> PushEnergyAuraColour, PullEnergyAuraColour;
    engine::Ref<engine::Object> VisualEffectsObject;

    game::BlockType SelectElementalType();
    bool SetTargetElement();
    engine::Routine Collect() override;
    void Reset() override;
    bool FinishItemMove() override;
    void SetVisible(bool visible) override;
    bool IsElementalMatch(game::BlockType element) const override {
        return BlockType == game::BlockType::Chromatic || BlockType == element;
    }
    void InitVFXData(const ElementData* data) override;

private:
    engine::Routine PlayPullCharge();

    DESCRIBE(ColourChangingOrb, base(ElementalBlock),
             fields(PullChargeParticleSystem, PullEnergyAuraColour, VisualEffectsObject),
             optional(PushChargeParticleSystem, PushEnergyAuraColour))
};

}  // namespace game
