#include "combat/hud/item_activation_fx.h"

#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(ItemActivationFX)

void ItemActivationFX::StartItemFX(const std::string& top, const std::string& bottom, unsigned pid) {
    NOT_BUILT("battles");
}

}  // namespace game
