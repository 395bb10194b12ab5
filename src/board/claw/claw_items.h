#pragma once
// What the claw can bring up besides orbs.

#include "board/claw/combat_effect_collectable.h"

namespace game {

class PowerupCollectable final : public CombatEffectCollectable {
public:
    engine::Routine ProcessCoroutine(bool destroy) override;

    DESCRIBE(PowerupCollectable, base(CombatEffectCollectable))
};

class MysteryBoxCollectable final : public CollectableBase {
public:
    engine::Routine ProcessCoroutine(bool destroy) override;

    DESCRIBE(MysteryBoxCollectable, base(CollectableBase))
};

// Sits on the object whose animation opens the box.
class MysteryBoxAnimation final : public engine::Component {
public:
    engine::Ref<engine::Object> ResultsScreen;
    void ShowResults();  // called by the animation

    DESCRIBE(MysteryBoxAnimation, base(Component), fields(ResultsScreen), method(ShowResults))
};

}  // namespace game
