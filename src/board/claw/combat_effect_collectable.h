#pragma once
// Things of the claw game that have an effect in the fight when they are collected.

#include <optional>

#include "board/claw/collectable_base.h"
#include "combat/effects/combat_effect.h"

namespace game {

class CombatEffectCollectable : public CollectableBase {
public:
    std::optional<CombatEffectDataReference> CombatEffectReference;
    engine::Routine ProcessCoroutine(bool destroy) override;

    DESCRIBE(CombatEffectCollectable, base(CollectableBase), fields(CombatEffectReference))
};

class OrbCollectable final : public CombatEffectCollectable {
public:
    int SpecialIncrementValue = 1;  // how much it fills the star meter
    engine::Routine ProcessCoroutine(bool destroy) override;

    DESCRIBE(OrbCollectable, base(CombatEffectCollectable), fields(SpecialIncrementValue))
};

class SpecialCollectable final : public CombatEffectCollectable {
    DESCRIBE(SpecialCollectable, base(CombatEffectCollectable))
};

}  // namespace game
