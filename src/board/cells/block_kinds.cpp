#include "board/cells/block_kinds.h"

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

REGISTER(ElementalBlock)
REGISTER(BoardCollectableDrained)
REGISTER(CollectableCurrencyBlock)
REGISTER(BoardCollectableDud)
REGISTER(BoardCollectableIce)
REGISTER(BoardCollectableDangerZone)

void ElementalBlock::InitVFXData(const ElementData* data) {
    NOT_BUILT("battles");
}

void BoardCollectableDrained::GetMatchingNeighbours(bool exactMatch, BlockSet& found) const {
    NOT_BUILT("battles");
}

engine::Routine BoardCollectableDud::Collect() {
    NOT_BUILT("battles");
    co_return;
}

void BoardCollectableDud::CollectableActivated(bool fromSpawn) {
    NOT_BUILT("battles");
}

void BoardCollectableDud::SetVisible(bool visible) {
    NOT_BUILT("battles");
}

void BoardCollectableDud::SetElementalSprite(engine::Ref<engine::SpriteRenderer> elementalRenderer) {
    NOT_BUILT("battles");
}

void BoardCollectableDud::SetStageDefault() {
    NOT_BUILT("battles");
}

void BoardCollectableDud::PlayCreationAnimation() {
    NOT_BUILT("battles");
}

engine::Routine BoardCollectableDud::ForceDestroyAnimation() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine BoardCollectableIce::Collect() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine BoardCollectableIce::EnterDangerZone() {
    NOT_BUILT("battles");
    co_return;
}

bool BoardCollectableIce::IsElementalMatch(BlockType element) const {
    NOT_BUILT("battles");
    return {};
}

engine::Routine BoardCollectableDangerZone::Collect() {
    NOT_BUILT("battles");
    co_return;
}

engine::Routine BoardCollectableDangerZone::ProcessCoroutine(bool setInactive) {
    NOT_BUILT("battles");
    co_return;
}

void ElementalBlock::Drain(const engine::Sprite& drainedSprite) {
    NOT_BUILT("battles");
}

}  // namespace game
