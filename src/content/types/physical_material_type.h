#pragma once
// What a creature's body is made of: how it sounds when it is hit.

#include "engine/data/enums.h"

namespace game {

DESCRIBED_ENUM(PhysicalMaterialType, Null, Default, Metal, Rock, Rubber)

}  // namespace game
