#pragma once
// The material of a creature's body, which determines how a hit sounds.

#include "engine/data/enums.h"

namespace game {

DESCRIBED_ENUM(PhysicalMaterialType, Null, Default, Metal, Rock, Rubber)

}  // namespace game
