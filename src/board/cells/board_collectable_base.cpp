#include "board/cells/board_collectable_base.h"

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

BlockType BoardCollectableBase::ElementalType() const {
    NOT_BUILT("battles");
    return {};
}

GameBoardTile* BoardCollectableBase::OwningTile() const {
    NOT_BUILT("battles");
    return {};
}

engine::Routine BoardCollectableBase::Collect() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine BoardCollectableBase::ProcessCoroutine(bool setInactive) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine BoardCollectableBase::EnterDangerZone() {
    NOT_BUILT("battles");
    co_return;
}

void BoardCollectableBase::SetVisible(bool visible) {
    NOT_BUILT("battles");
}

bool BoardCollectableBase::IsElementalMatch(BlockType element) const {
    NOT_BUILT("battles");
    return {};
}

void BoardCollectableBase::GetMatchingNeighbours(bool exactMatch, BlockSet& found) const {
    NOT_BUILT("battles");
}

engine::Routine BoardCollectableBase::DeferredTypeChange(BlockType type) {
    NOT_BUILT("battles");
    co_return;
}

}  // namespace game
