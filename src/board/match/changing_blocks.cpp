#include "board/match/changing_blocks.h"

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

REGISTER(HealingBlock)
REGISTER(ColourChangingOrb)

HealBlockVFXController* HealingBlock::HealingVFXController() const {
    NOT_BUILT("battles");
    return {};
}

void HealingBlock::SetVisible(bool visible) {
    NOT_BUILT("battles");
}

game::BlockType ColourChangingOrb::SelectElementalType() {
    NOT_BUILT("battles");
    return {};
}

bool ColourChangingOrb::SetTargetElement() {
    NOT_BUILT("battles");
    return {};
}

engine::Routine ColourChangingOrb::Collect() {
    NOT_BUILT("battles");
    co_return;
}

void ColourChangingOrb::Reset() {
    NOT_BUILT("battles");
}

bool ColourChangingOrb::FinishItemMove() {
    NOT_BUILT("battles");
    return {};
}

void ColourChangingOrb::SetVisible(bool visible) {
    NOT_BUILT("battles");
}

void ColourChangingOrb::InitVFXData(const ElementData* data) {
    NOT_BUILT("battles");
}

void HealingBlock::Drain(const engine::Sprite& drainedSprite) {
    NOT_BUILT("battles");
}

}  // namespace game
