#include "combat/hud/flying_numbers.h"

#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(FlyingNumbers)
REGISTER(FlyingTexts)

void FlyingNumbers::PlayFlyingNumber(FlyingNumberType type, int value, bool reuseLastTypeNumber) {
    NOT_BUILT("battles");
}

void FlyingTexts::PlayFlyingText(engine::Vec3 position, int TextIndex) {
    NOT_BUILT("battles");
}

}  // namespace game
