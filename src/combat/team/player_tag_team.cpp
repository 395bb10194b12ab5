#include "combat/team/player_tag_team.h"

#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(PlayerTagTeam)

void PlayerTagTeam::ForceTagDecision() {
    NOT_BUILT("battles");
}

void PlayerTagTeam::HandleCombatantHit(CombatantBase* Combatant, int HitAmount, ElementType damageType) {
    NOT_BUILT("battles");
}

engine::Routine PlayerTagTeam::PopulateTeam() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine PlayerTagTeam::PopulateTeamAtRound(int round) {
    NOT_BUILT("battles");
    co_return;
}

void PlayerTagTeam::ClearTeam() {
    NOT_BUILT("battles");
}

void PlayerTagTeam::EnableTagging(bool playTransitionInAnimation) {
    NOT_BUILT("battles");
}

void PlayerTagTeam::DisableTagging() {
    NOT_BUILT("battles");
}

void PlayerTagTeam::AssignTagTabToCombatant(CombatTagTab* tagTabBottom, CombatantBase* combatant) {
    NOT_BUILT("battles");
}

engine::Routine PlayerTagTeam::TagTeamMember(CombatantBase* combatant, bool friendlingTag) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine PlayerTagTeam::SwitchTeamMemberCoroutine(CombatantBase* taggingInCombatant, bool friendlingTag) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine PlayerTagTeam::MakeTagDecision() {
    NOT_BUILT("battles");
    co_return;
}

bool PlayerTagTeam::MakeSpecialDecision(CombatantBase* combatantToCheck) {
    NOT_BUILT("battles");
    return {};
}

float PlayerTagTeam::GetSpecialDamage(CombatantBase* combatantToCheck) {
    NOT_BUILT("battles");
    return {};
}

void PlayerTagTeam::AddInitialCombatEffects() {
    NOT_BUILT("battles");
}

void PlayerTagTeam::TeamMemberDied(CombatantBase* Combatant) {
    NOT_BUILT("battles");
}

}  // namespace game
