#include "combat/hud/battle_consumables.h"

#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(ConsumableActivationPanel)
REGISTER(ConsumableSelectPopup)
REGISTER(ConsumableModifierIconControl)
REGISTER(CurrentModifierPanel)

void ConsumableActivationPanel::Initialise() {
    NOT_BUILT("battles");
}

void ConsumableActivationPanel::Teardown() {
    NOT_BUILT("battles");
}

void ConsumableActivationPanel::SetEnabled(bool enabled) {
    NOT_BUILT("battles");
}

void ConsumableActivationPanel::SetVisible(bool visible) {
    NOT_BUILT("battles");
}

void ConsumableSelectPopup::Initialise() {
    NOT_BUILT("battles");
}

void ConsumableSelectPopup::Teardown() {
    NOT_BUILT("battles");
}

void ConsumableModifierIconControl::ActivateIcon(const PlayerEffect& effect) {
    NOT_BUILT("battles");
}

void ConsumableModifierIconControl::ClearAll() {
    NOT_BUILT("battles");
}

void CurrentModifierPanel::PreloadDescriptionPrefabs() {
    NOT_BUILT("battles");
}

void CurrentModifierPanel::AddModifierDescriptions(const std::vector<ICombatModifierBase*>& modifiers) {
    NOT_BUILT("battles");
}

void CurrentModifierPanel::SetCombatant(std::shared_ptr<MonsterData> data, bool playerTeam) {
    NOT_BUILT("battles");
}

void CurrentModifierPanel::ShowPanel(bool show) {
    NOT_BUILT("battles");
}

}  // namespace game
