#include "combat/hud/combat_tag_tab.h"

#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(CombatModifierIconControl)
REGISTER(CombatTagTab)

void AttributeBar::SetMax(int max) {
    NOT_BUILT("battles");
}

void AttributeBar::SetCurrent(int current) {
    NOT_BUILT("battles");
}

void AttributeBar::Initialise(int current, int max) {
    NOT_BUILT("battles");
}

void CombatModifierIconControl::ActivateIcon(const ICombatModifierBase& modifier) {
    NOT_BUILT("battles");
}

void CombatModifierIconControl::DeactivateIcon(ModifierType modifierType) {
    NOT_BUILT("battles");
}

void CombatModifierIconControl::UpdateFromCombatant(IComModifierRecipientBase* combatant) {
    NOT_BUILT("battles");
}

void CombatModifierIconControl::UpdateIconLifetimes() {
    NOT_BUILT("battles");
}

void CombatTagTab::SetCombatant(CombatantBase* combatant) {
    NOT_BUILT("battles");
}

engine::Routine CombatTagTab::TransitionIn() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine CombatTagTab::TransitionOut() {
    NOT_BUILT("battles");
    co_return;
}

void CombatTagTab::EnableElementalAdvantage(bool enable) {
    NOT_BUILT("battles");
}

void CombatTagTab::ShowHealFX(int healValue) {
    NOT_BUILT("battles");
}

void CombatTagTab::CombatantKO() {
    NOT_BUILT("battles");
}

void CombatTagTab::CombatantRevive() {
    NOT_BUILT("battles");
}

}  // namespace game
