#include "board/fx/block_transition.h"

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

REGISTER(MultiStageAnimationVFXController)
REGISTER(BlockVFXController)
REGISTER(BoardBlockVFXController)
REGISTER(BlockBucketVFXData)

void BlockTransitionMaterialController::UpdateBlock() {
    NOT_BUILT("battles");
}

int MultiStageAnimationVFXController::StageCount() const {
    NOT_BUILT("battles");
    return {};
}

AnimationDrivenVFXController* MultiStageAnimationVFXController::CurrentStageController() const {
    NOT_BUILT("battles");
    return {};
}

void MultiStageAnimationVFXController::SetVisible(bool visible) {
    NOT_BUILT("battles");
}

bool MultiStageAnimationVFXController::LastStagePlayed() const {
    NOT_BUILT("battles");
    return {};
}

void MultiStageAnimationVFXController::PlayStageByIndex(int index, float delay) {
    NOT_BUILT("battles");
}

void MultiStageAnimationVFXController::PlayNextStage(float delay) {
    NOT_BUILT("battles");
}

engine::Routine MultiStageAnimationVFXController::PlayNextStageAndWaitForCompletion(float delay,
                                                                                    bool waitForPreviousState) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine MultiStageAnimationVFXController::PlayStage(int index, float delay, bool waitForPreviousState) {
    NOT_BUILT("battles");
    co_return;
}

void MultiStageAnimationVFXController::SetStage(int index) {
    NOT_BUILT("battles");
}

void MultiStageAnimationVFXController::SetElementalSpriteOnAllStages(
    engine::Ref<engine::SpriteRenderer> elementalRenderer) {
    NOT_BUILT("battles");
}

}  // namespace game
