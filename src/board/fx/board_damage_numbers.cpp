#include "board/fx/board_damage_numbers.h"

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

REGISTER(BoardFlyingText)
REGISTER(BoardDamageNumbers)

void BoardFlyingText::AnimComplete() {
    NOT_BUILT("battles");
}

void BoardDamageNumbers::Init() {
    NOT_BUILT("battles");
}

void BoardDamageNumbers::RequestFlyingNumber(DropBlock* targetBlock, float number, engine::Color colour,
                                             bool isSameElement) {
    NOT_BUILT("battles");
}

}  // namespace game
