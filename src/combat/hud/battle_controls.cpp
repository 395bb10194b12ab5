#include "combat/hud/battle_controls.h"

#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(BattleSpecials)
REGISTER(TurnIndicator)
REGISTER(KnockedOutBanner)
REGISTER(AutoPlayButton)
REGISTER(CombatReviver)

bool BattleSpecials::CanActivateSpecial() const {
    NOT_BUILT("battles");
    return {};
}

void BattleSpecials::SetSpecial(SpecialType type, CombatantBase* combatant, bool opponent, bool interactable) {
    NOT_BUILT("battles");
}

void BattleSpecials::SetButtonVisible(bool visible) {
    NOT_BUILT("battles");
}

void BattleSpecials::Activate() {
    NOT_BUILT("battles");
}

void BattleSpecials::ActivateFx() {
    NOT_BUILT("battles");
}

void BattleSpecials::DeactivateFx() {
    NOT_BUILT("battles");
}

void TurnIndicator::SetPlayerTurn() {
    NOT_BUILT("battles");
}

void TurnIndicator::SetEnemyTurn(bool enemyTurn) {
    NOT_BUILT("battles");
}

void TurnIndicator::SetEnemyTurn(float time) {
    NOT_BUILT("battles");
}

void TurnIndicator::PlayEnemyTurnFeedBack() {
    NOT_BUILT("battles");
}

void KnockedOutBanner::ShowKOBanner(const std::string& MonsterName) {
    NOT_BUILT("battles");
}

void KnockedOutBanner::HideKOBanner() {
    NOT_BUILT("battles");
}

void AutoPlayButton::Interactable(bool interactable) {
    NOT_BUILT("battles");
}

void AutoPlayButton::ToggleAutoPlay() {
    NOT_BUILT("battles");
}

engine::Routine CombatReviver::DoRevive(std::function<void()> SuccessCallback) {
    NOT_BUILT("battles");
    co_return;
}

}  // namespace game
