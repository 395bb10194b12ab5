#pragma once
// Things of the claw game that do something in the fight when they are taken out.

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
    int SpecialIncrementValue = 1;  // charge for the special
    engine::Routine ProcessCoroutine(bool destroy) override;

    DESCRIBE(OrbCollectable, base(CombatEffectCollectable), fields(SpecialIncrementValue))
};

class SpecialCollectable final : public CombatEffectCollectable {
    DESCRIBE(SpecialCollectable, base(CombatEffectCollectable))
};

}  // namespace game
