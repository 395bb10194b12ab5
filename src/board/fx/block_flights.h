#pragma once
// Effects that fly from the board to the creature on the field as a single object, and act when it arrives. The present
// content uses particles instead.

#include "combat/hud/combat_effect_procedural_animation.h"

namespace game {

// Flies to the creature whose turn it is, and then returns its object to the pool.
class BlockFlightCEPA : public TransformLerpCEPA {
public:
    engine::Routine PlayPostModiferAppicationAnimation() override { co_return; }

    DESCRIBE(BlockFlightCEPA, base(TransformLerpCEPA))

protected:
    engine::Routine Fly(ParticleType type);
};

class ElementalBlockCEPA final : public BlockFlightCEPA {
public:
    game::ElementType ElementType = game::ElementType::None;
    engine::Routine PlayPreModiferAppicationAnimation() override;
    void GetAnimatedObject(ParticleType type) override;

    DESCRIBE(ElementalBlockCEPA, base(BlockFlightCEPA), fields(ElementType))
};

class HealthBlockCEPA final : public BlockFlightCEPA {
public:
    engine::Routine PlayPreModiferAppicationAnimation() override;
    DESCRIBE(HealthBlockCEPA, base(BlockFlightCEPA))
};

class DangerBlockCEPA final : public BlockFlightCEPA {
public:
    engine::Routine PlayPreModiferAppicationAnimation() override { return Fly(ParticleType::DangerZone); }
    DESCRIBE(DangerBlockCEPA, base(BlockFlightCEPA))
};

}  // namespace game
