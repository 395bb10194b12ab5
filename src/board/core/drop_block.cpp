#include "board/core/drop_block.h"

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

const DropBlock::DropBlockData* DropBlock::FindData(BlockType type) const {
    NOT_BUILT("battles");
    return {};
}

void DropBlock::SetOwningTile(GameBoardTile* tile) {
    NOT_BUILT("battles");
}

void DropBlock::SetBlockType(BlockType type) {
    NOT_BUILT("battles");
}

void DropBlock::DrainBlock() {
    NOT_BUILT("battles");
}

const ElementData* DropBlock::GetElementalData(BlockType type) const {
    NOT_BUILT("battles");
    return {};
}

void DropBlock::SetVisible(bool visible) {
    NOT_BUILT("battles");
}

void DropBlock::OnSelected(MultiStageAnimationVFXController* sender, const StageStartEventArgs& e) {
    NOT_BUILT("battles");
}

engine::Routine DropBlock::OnDestinationSelected() {
    NOT_BUILT("battles");
    co_return;
}

void DropBlock::FlagForPatternVFX(bool isCrossPattern, bool crossCenter) {
    NOT_BUILT("battles");
}

void DropBlock::FlagForPatternModifier(bool isCrossPattern) {
    NOT_BUILT("battles");
}

engine::Routine DropBlock::PlayPatternVFX() {
    NOT_BUILT("battles");
    co_return;
}

void DropBlock::Awake() {
    NOT_BUILT("battles");
}

void DropBlock::InternalTypeChange(const DropBlockData& data) {
    NOT_BUILT("battles");
}

void DropBlock::TypeChangeBehaviour(const DropBlockData& data) {
    NOT_BUILT("battles");
}

engine::Routine DropBlock::PlayColourChange(BlockType blockType, DropBlockData data) {
    NOT_BUILT("battles");
    co_return;
}

void DropBlock::InitElementalVFX(BlockType type, BoardCollectableBase* collectable) {
    NOT_BUILT("battles");
}

}  // namespace game
