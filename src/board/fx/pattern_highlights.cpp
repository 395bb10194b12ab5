#include "board/fx/pattern_highlights.h"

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

REGISTER(SpecialPatternVFXController)
REGISTER(ShapeHighlightController)
REGISTER(SpecialFlyingTexts)

engine::Routine SpecialPatternVFXController::PlayPatternVFX(engine::Ref<engine::SpriteRenderer> targetSpriteRenderer,
                                                            bool crossCenter) {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine ShapeHighlightController::PlayHighlight() {
    NOT_BUILT("battles");
    co_return;
}

void SpecialFlyingTexts::PlayCrossCutFX(engine::Vec3 position) {
    NOT_BUILT("battles");
}

void SpecialFlyingTexts::PlaySquareStrikeFX(engine::Vec3 position) {
    NOT_BUILT("battles");
}

}  // namespace game
