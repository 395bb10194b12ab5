#include "board/fx/procedural_anim_pool.h"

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

REGISTER(ProceduralAnimPool)

void ProceduralAnimPool::Initialise(const DropCollectionConfigTableEntry* config) {
    NOT_BUILT("battles");
}

engine::Object* ProceduralAnimPool::RequestObject(ParticleType type) {
    NOT_BUILT("battles");
    return {};
}

void ProceduralAnimPool::ReleaseObject(ParticleType type, engine::Object* object) {
    NOT_BUILT("battles");
}

}  // namespace game
