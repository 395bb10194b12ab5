#include "board/fx/collection_vfx_controller.h"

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

REGISTER(CollectionVFXController)
REGISTER(AnimationDrivenVFXController)

void CollectionVFXController::PlayCollectionVFX() {
    NOT_BUILT("battles");
}

engine::Routine CollectionVFXController::PlayProcessVFX(BoardCollectableBase* owningDropBlock) {
    NOT_BUILT("battles");
    co_return;
}

bool CollectionVFXController::IsCollectionVFXActive() const {
    NOT_BUILT("battles");
    return {};
}

void AnimationDrivenVFXController::PlayCollectionVFX() {
    NOT_BUILT("battles");
}

void AnimationDrivenVFXController::PrePlay() {
    NOT_BUILT("battles");
}

void AnimationDrivenVFXController::PostPlay() {
    NOT_BUILT("battles");
}

void AnimationDrivenVFXController::PreReset() {
    NOT_BUILT("battles");
}

void AnimationDrivenVFXController::SetVisible(bool visible) {
    NOT_BUILT("battles");
}

void AnimationDrivenVFXController::SetElementalVisibility(bool visible) {
    NOT_BUILT("battles");
}

void AnimationDrivenVFXController::PlayCollectionVFXDelayed(float seconds) {
    NOT_BUILT("battles");
}

void AnimationDrivenVFXController::OnExitStage(bool isAutoExiting) {
    NOT_BUILT("battles");
}

void AnimationDrivenVFXController::EnableAnimator() {
    NOT_BUILT("battles");
}

void AnimationDrivenVFXController::DisableAnimator() {
    NOT_BUILT("battles");
}

void AnimationDrivenVFXController::PlayParticleVFX() {
    NOT_BUILT("battles");
}

void AnimationDrivenVFXController::Reset() {
    NOT_BUILT("battles");
}

}  // namespace game
