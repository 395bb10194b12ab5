/*
 * Looks up how strongly one element hits another, and keeps the state that combatants share:
 * attack bonuses, conditions, display parts and links to others.
 */
#include "combat/team/combatant_base.h"

#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/team/team_base.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "engine/base/number.h"

namespace game {

// Rows are defenders and columns are attackers. A negative value would turn into a huge index and
// so also give 1.
float ElementFactor(ElementType defender, ElementType attacker) {
    const auto& factors = Global::CConfig->ElementRelationshipModifers;
    const auto row = size_t(defender), column = size_t(attacker);
    return row < factors.size() && column < factors[row].size() ? factors[row][column] : 1;
}

// The bonus is taken from the base Attack, so bonuses add up without compounding: two of 0.2 on an
// Attack of 100 give 40, not 44.
void CombatantBase::AddAttackPercentage(float part) {
    AttackAddModifier += engine::RoundToInt(float(Attack) * part);
}

void CombatantBase::ResetModifiers() {
    IsFeared = IsStunned = IsConfused = false;
    CanAttack = CanTag = true;
    AttackAddModifier = AbilityAddModifier = BlockModifiersCollected = 0;
    AbilityMultiplyModifier = 1;
    Accuracy = 100;
}

void CombatantBase::SetRenderer() {
    Renderer = GetObject()->GetInChildren<engine::CanvasGroup>();
    PlusMode = GetObject()->GetInChildren<PlusMonsterVFXController>(true);
}

void CombatantBase::OnListenerDestroy() {
    Opponent = nullptr;
    Team = nullptr;
    TagTab = nullptr;
    CombatantDeathEvent.Clear();
    CombatantHitEvent.Clear();
    CombatantSpecialEvent.Clear();
}

}  // namespace game
