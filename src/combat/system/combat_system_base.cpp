#include "combat/system/combat_system_base.h"

#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

SYSTEM(CombatSystemBase)

engine::Routine CombatSystemBase::Initialise(std::optional<FriendlingOptionData> friendlingOption) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine CombatSystemBase::Initialise(std::shared_ptr<BattleTableEntry> battleEntry,
                                             std::optional<FriendlingOptionData> friendlingOption) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine CombatSystemBase::PrepareForSpecial(SpecialType specialType) {
    NOT_BUILT("battles");
    co_return;
}

void CombatSystemBase::PauseNoPopup() {
    NOT_BUILT("battles");
}

void CombatSystemBase::Unpause() {
    NOT_BUILT("battles");
}

void CombatSystemBase::ToggleBattleSpeed(bool speedUp) {
    NOT_BUILT("battles");
}

void CombatSystemBase::SetBattleSpeed(float speed) {
    NOT_BUILT("battles");
}

void CombatSystemBase::SetCombatTimeScale(float scale) {
    NOT_BUILT("battles");
}

bool CombatSystemBase::AutoPlayEnable() const {
    NOT_BUILT("battles");
    return {};
}

void CombatSystemBase::SetAutoPlayEnable(bool enable) {
    NOT_BUILT("battles");
}

bool CombatSystemBase::SpeedUpEnable() const {
    NOT_BUILT("battles");
    return {};
}

void CombatSystemBase::SetSpeedUpEnable(bool enable) {
    NOT_BUILT("battles");
}

void CombatSystemBase::DisableAutoPlay() {
    NOT_BUILT("battles");
}

void CombatSystemBase::ShowDefeatScreen() {
    NOT_BUILT("battles");
}

void CombatSystemBase::HideDefeatScreen() {
    NOT_BUILT("battles");
}

void CombatSystemBase::HideVictoryScreen() {
    NOT_BUILT("battles");
}

engine::Routine CombatSystemBase::PlayRoundBanner() {
    NOT_BUILT("battles");
    co_return;
}

void CombatSystemBase::SetPauseButonEnabled(bool enabled) {
    NOT_BUILT("battles");
}

void CombatSystemBase::PlayBigHitEffects() {
    NOT_BUILT("battles");
}

void CombatSystemBase::PlaySfxMusicDefeat() {
    NOT_BUILT("battles");
}

void CombatSystemBase::PlaySfxMusicVictory() {
    NOT_BUILT("battles");
}

void CombatSystemBase::OnPause(bool paused) {
    NOT_BUILT("battles");
}

void CombatSystemBase::OnFocus(bool focused) {
    NOT_BUILT("battles");
}

void CombatSystemBase::Pause() {
    NOT_BUILT("battles");
}

}  // namespace game
