#include "combat/hud/combat_visual_fx_system.h"

#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

SYSTEM(CombatVisualFXSystem)
REGISTER(CombatAnimationData)
REGISTER(CombatSoundData)
REGISTER(PlusMonsterVFXController)

engine::Routine CombatVisualFXSystem::LoadBattleEffectAsync(std::string effectName, CombatOrientation orientation) {
    NOT_BUILT("battles");
    co_return;
}

void CombatVisualFXSystem::LoadBattleEffectAsyncFireAndForget(std::string effectName, CombatOrientation orientation) {
    NOT_BUILT("battles");
}

engine::Skeleton* CombatVisualFXSystem::GetEffectSkeletonAnimation(const std::string& effectName,
                                                                   CombatOrientation orientation) {
    NOT_BUILT("battles");
    return {};
}

void CombatVisualFXSystem::PlayBattleEffect(std::string combatEffectName, std::string animName,
                                            CombatOrientation orientation, engine::Vec3 offset, float layer, bool loop,
                                            bool disableOnComplete) {
    NOT_BUILT("battles");
}

engine::Routine CombatVisualFXSystem::PlayBattleEffectCoroutine(std::string combatEffectName, std::string animName,
                                                                CombatOrientation orientation, engine::Vec3 offset,
                                                                float layer, bool disableOnComplete) {
    NOT_BUILT("battles");
    co_return;
}

void CombatVisualFXSystem::ShowBlackBars(ElementType element, const std::string& title) {
    NOT_BUILT("battles");
}

void CombatVisualFXSystem::HideBlackBars() {
    NOT_BUILT("battles");
}

void CombatVisualFXSystem::SetEffectVisibility(bool visible) {
    NOT_BUILT("battles");
}

void CombatSoundData::Initialise() {
    NOT_BUILT("battles");
}

SoundEvent CombatSoundData::Hit() const {
    NOT_BUILT("battles");
    return {};
}

void PlusMonsterVFXController::EnablePlusMode(bool enabled) {
    NOT_BUILT("battles");
}

void PlusMonsterVFXController::EnablePlusParticles(bool enabled) {
    NOT_BUILT("battles");
}

}  // namespace game
