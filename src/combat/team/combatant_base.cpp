#include "combat/team/combatant_base.h"

#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "engine/base/not_built.h"

namespace game {

void CombatantBase::AddAttackPercentage(float part) {
    NOT_BUILT("battles");
}

void CombatantBase::ResetModifiers() {
    NOT_BUILT("battles");
}

void CombatantBase::SetRenderer() {
    NOT_BUILT("battles");
}

void CombatantBase::OnListenerDestroy() {
    NOT_BUILT("battles");
}

}  // namespace game
