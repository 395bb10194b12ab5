#include "combat/team/tag_team.h"

#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "engine/base/not_built.h"

namespace game {

void TagTeam::SetOpposingTeam(TeamBase* team) {
    NOT_BUILT("battles");
}

void TagTeam::OpposingTeamTagOccured(TagTeam* sender, const TeamTagEventArgs& e) {
    NOT_BUILT("battles");
}

engine::Routine TagTeam::Initialise() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine TagTeam::PreparationCoroutine() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine TagTeam::AttackCoroutine() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine TagTeam::AddTeamMember(std::shared_ptr<MonsterData> MonsterData, int RoundIndex, bool PlayerTeam) {
    NOT_BUILT("battles");
    co_return;
}

void TagTeam::ClearTeam() {
    NOT_BUILT("battles");
}

void TagTeam::RemoveTeamMember(CombatantBase* Combatant) {
    NOT_BUILT("battles");
}

void TagTeam::SetFirstCombatant() {
    NOT_BUILT("battles");
}

void TagTeam::AnchorTeamMembers(std::vector<engine::Ref<CombatantBase>> CombatantsToAnchor) {
    NOT_BUILT("battles");
}

void TagTeam::EnableTagging(bool playTransitionInAnimation) {
    NOT_BUILT("battles");
}

void TagTeam::DisableTagging() {
    NOT_BUILT("battles");
}

void TagTeam::AssignTagTabToCombatant(CombatTagTab* tagTabBottom, CombatantBase* combatant) {
    NOT_BUILT("battles");
}

void TagTeam::CreateTagTabs() {
    NOT_BUILT("battles");
}

void TagTeam::TagMember(int combatantIndex, bool friendlingTag) {
    NOT_BUILT("battles");
}

void TagTeam::TagMember(CombatantBase* combatant, bool friendlingTag) {
    NOT_BUILT("battles");
}

engine::Routine TagTeam::TagTeamMember(CombatantBase* combatant, bool friendlingTag) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine TagTeam::SwitchTeamMemberCoroutine(CombatantBase* taggingInCombatant, bool friendlingTag) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine TagTeam::MakeTagDecision() {
    NOT_BUILT("battles");
    co_return;
}

bool TagTeam::MakeSpecialDecision(CombatantBase* combatantToCheck) {
    NOT_BUILT("battles");
    return {};
}

float TagTeam::GetSpecialDamage(CombatantBase* combatantToCheck) {
    NOT_BUILT("battles");
    return {};
}

void TagTeam::ExitAllCombatants() {
    NOT_BUILT("battles");
}

void TagTeam::EnterCurrentCombant() {
    NOT_BUILT("battles");
}

void TagTeam::TearDown() {
    NOT_BUILT("battles");
}

int TagTeam::GetActiveCombatantCount() const {
    NOT_BUILT("battles");
    return {};
}

void TagTeam::KillAll() {
    NOT_BUILT("battles");
}

}  // namespace game
