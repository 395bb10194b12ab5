/*
 * Registers the component and gives its text update a body that invokes NOT_BUILT.
 */
#include "board/match/cascade_multiplier_fx.h"

#include "engine/base/not_built.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(CascadeMultiplierFX)

void CascadeMultiplierFX::UpdateMultiplierText() {
    NOT_BUILT("battles");
}

}  // namespace game
