#include "board/fx/combat_effect_vfx_controller.h"

#include "board/fx/block_transition.h"
#include "board/fx/board_damage_numbers.h"
#include "board/fx/collection_vfx_controller.h"
#include "board/fx/combat_effect_vfx_controller.h"
#include "board/fx/elemental_data_table.h"
#include "board/fx/pattern_highlights.h"
#include "board/fx/procedural_anim_pool.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(CombatEffectVFXController)
REGISTER(HealBlockVFXController)
REGISTER(DangerZoneBlockVFXController)
REGISTER(ElementalBlockVFXController)
REGISTER(CurrencyBlockVFXController)

engine::Routine CombatEffectVFXController::PlayProcessVFX(BoardCollectableBase* owningBlock) {
    NOT_BUILT("battles");
    co_return;
}

bool CombatEffectVFXController::IsCollectionVFXActive() const {
    NOT_BUILT("battles");
    return {};
}

void CombatEffectVFXController::ForceCleanUp() {
    NOT_BUILT("battles");
}

void CombatEffectVFXController::SetParticleType(BoardCollectableBase* owningBlock) {
    NOT_BUILT("battles");
}

void CombatEffectVFXController::GetParticleAttractor() {
    NOT_BUILT("battles");
}

engine::Routine CombatEffectVFXController::ReleaseParticleAttractor(bool forceImmediate) {
    NOT_BUILT("battles");
    co_return;
}

void CombatEffectVFXController::SetDestination() {
    NOT_BUILT("battles");
}

void CombatEffectVFXController::BindEvents() {
    NOT_BUILT("battles");
}

void CombatEffectVFXController::Activate() {
    NOT_BUILT("battles");
}

void CombatEffectVFXController::ReleaseEvents() {
    NOT_BUILT("battles");
}

void ElementalBlockVFXController::GetParticleAttractor() {
    NOT_BUILT("battles");
}

void CurrencyBlockVFXController::SetParticleType(BoardCollectableBase* owningBlock) {
    NOT_BUILT("battles");
}

void CurrencyBlockVFXController::GetParticleAttractor() {
    NOT_BUILT("battles");
}

void CurrencyBlockVFXController::Activate() {
    NOT_BUILT("battles");
}

}  // namespace game
