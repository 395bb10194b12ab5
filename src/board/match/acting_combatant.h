#pragma once
// The team and the creature whose turn it is on the board.

#include "combat/system/combat_system_base.h"
#include "data/rules/battle_rules.h"

namespace game {

inline const TeamBase* ActingTeam() {
    const CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
    return flow ? flow->CurrentTeam() : nullptr;
}

inline const CombatantBase* ActingCombatant() {  // null on a board without a fight
    const TeamBase* team = ActingTeam();
    return team ? team->CurrentCombatant.Get() : nullptr;
}

// Returns the type of block that has the creature's element.
inline BlockType BlocksOf(const CombatantBase* combatant) {
    return combatant ? UtilityMethods::GetBlockTypeFromElement(combatant->CombatantElement) : BlockType::Inactive;
}

}  // namespace game
