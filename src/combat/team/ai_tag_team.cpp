#include "combat/team/ai_tag_team.h"

#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(AITagTeam)

engine::Routine AITagTeam::PopulateTeam() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine AITagTeam::PopulateTeamAtRound(int round) {
    NOT_BUILT("battles");
    co_return;
}

void AITagTeam::LoadNextRoundCombatants(int RoundIndex) {
    NOT_BUILT("battles");
}

void AITagTeam::ClearTeam() {
    NOT_BUILT("battles");
}

void AITagTeam::HandleCombatantHit(CombatantBase* Combatant, int HitAmount, ElementType damageType) {
    NOT_BUILT("battles");
}

}  // namespace game
