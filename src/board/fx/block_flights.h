#pragma once
// One thing flies from the board to the creature on the field, and what it brings acts when it is there.

#include "combat/hud/combat_effect_procedural_animation.h"

namespace game {

// Flies to who acts now, and goes back to the pool.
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
