#include "combat/team/tag_team_combatant.h"

#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

void TagTeamCombatant::SetHealthMax(int health) {
    NOT_BUILT("battles");
}

void TagTeamCombatant::SetCurrentHealth(int health) {
    NOT_BUILT("battles");
}

void TagTeamCombatant::SetCurrentShield(int shield) {
    NOT_BUILT("battles");
}

void TagTeamCombatant::SetCurrentSpecial(int charge) {
    NOT_BUILT("battles");
}

void TagTeamCombatant::SetOrientation(CombatOrientation orientation) {
    NOT_BUILT("battles");
}

float TagTeamCombatant::CalculateFinalAttack() const {
    NOT_BUILT("battles");
    return {};
}

float TagTeamCombatant::CalculateFinalAbility() const {
    NOT_BUILT("battles");
    return {};
}

void TagTeamCombatant::PerformAttack() {
    NOT_BUILT("battles");
}

void TagTeamCombatant::TakeHit(CombatantBase* damageGiver, int hitCount, FlyingNumberType damageType) {
    NOT_BUILT("battles");
}

void TagTeamCombatant::TakeDamage(float damageAmount, int hitCount, FlyingNumberType damageType, bool ignoreElement,
                                  ElementType damageElement) {
    NOT_BUILT("battles");
}

void TagTeamCombatant::RegisterHitDamage(float damageAmount) {
    NOT_BUILT("battles");
}

void TagTeamCombatant::KO() {
    NOT_BUILT("battles");
}

void TagTeamCombatant::Victorious() {
    NOT_BUILT("battles");
}

void TagTeamCombatant::Revive() {
    NOT_BUILT("battles");
}

void TagTeamCombatant::EnterCombat() {
    NOT_BUILT("battles");
}

void TagTeamCombatant::ExitCombat() {
    NOT_BUILT("battles");
}

engine::Routine TagTeamCombatant::AttackCoroutine() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine TagTeamCombatant::TakeDamageCoroutine() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine TagTeamCombatant::KOCoroutine() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine TagTeamCombatant::VictoriousCoroutine() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine TagTeamCombatant::VictoriousLoopCoroutine() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine TagTeamCombatant::EnterCombatCoroutine() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine TagTeamCombatant::ExitCombatCoroutine() {
    NOT_BUILT("battles");
    co_return;
}

void TagTeamCombatant::InitialiseCombatant(std::shared_ptr<game::MonsterData> data, CombatOrientation teamOrientation) {
    NOT_BUILT("battles");
}

void TagTeamCombatant::SetOpponent(CombatantBase* opponent) {
    NOT_BUILT("battles");
}

void TagTeamCombatant::SetCombatantTagTab(CombatTagTab* tagTab) {
    NOT_BUILT("battles");
}

bool TagTeamCombatant::CheckApplicationConditions(ModifierScope scope) {
    NOT_BUILT("battles");
    return {};
}

bool TagTeamCombatant::CheckReapplicationConditions() {
    NOT_BUILT("battles");
    return {};
}

void TagTeamCombatant::ModifierAdded(ICombatModifierBase& modifier) {
    NOT_BUILT("battles");
}

void TagTeamCombatant::InstantModifierApplied(ICombatModifierBase& modifier) {
    NOT_BUILT("battles");
}

void TagTeamCombatant::LifetimeModifierApplied(ICombatModifierBase& modifier) {
    NOT_BUILT("battles");
}

void TagTeamCombatant::ModifierDepleted(ModifierType type) {
    NOT_BUILT("battles");
}

void TagTeamCombatant::PrepareForSpecial() {
    NOT_BUILT("battles");
}

void TagTeamCombatant::ReturnFromSpecial() {
    NOT_BUILT("battles");
}

void TagTeamCombatant::PlayAnimation(std::string animationName, bool loop, bool waitForCurrentToFinish,
                                     bool returnToIdle) {
    NOT_BUILT("battles");
}

engine::Routine TagTeamCombatant::PlayAndWaitForAnimation(std::string animationName, bool returnToIdle) {
    NOT_BUILT("battles");
    co_return;
}

}  // namespace game
