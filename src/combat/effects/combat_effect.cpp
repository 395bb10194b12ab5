#include "combat/effects/combat_effect.h"

#include "engine/base/not_built.h"

namespace game {

void CombatEffectDataReference::AddCombatEffect() {
    NOT_BUILT("battles");
    EffectModifierValueMultiplier = 1;
}

}  // namespace game
