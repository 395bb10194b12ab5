#include "board/core/drop_block_bucket.h"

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

REGISTER(DropBlockBucket)

engine::Routine DropBlockBucket::AddBlocks(const std::vector<DropBlock*>* blocks) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropBlockBucket::MoveToColumn(engine::Vec3 targetPos) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropBlockBucket::PushBlocks(engine::Vec3 targetPos) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine DropBlockBucket::CancelPickUp() {
    NOT_BUILT("battles");
    co_return;
}

void DropBlockBucket::SwapBlockOrder() {
    NOT_BUILT("battles");
}

void DropBlockBucket::SetVFXData(int index, const DropBlock& block) {
    NOT_BUILT("battles");
}

void DropBlockBucket::HandleBlockBucketTapped(const engine::Gesture& gesture) {
    NOT_BUILT("battles");
}

void DropBlockBucket::HandleBlockCancelTapped(const engine::Gesture& gesture) {
    NOT_BUILT("battles");
}

void DropBlockBucket::HandleBlockSwapTapped(const engine::Gesture& gesture) {
    NOT_BUILT("battles");
}

void DropBlockBucket::BlockBucketTapped() {
    NOT_BUILT("battles");
}

void DropBlockBucket::OnStart() {
    NOT_BUILT("battles");
}

}  // namespace game
