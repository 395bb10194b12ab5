#pragma once

#include "engine/data/enums.h"

namespace game {

// What stands in the town. Taps find a building by this name.
DESCRIBED_ENUM(BuildingType, Invalid = -1, Shop, Collection, Hatchery, Faction, RuneCrafting, Inbox, Stash,
               GeneratorFuel, GeneratorRunes, TeamDrafts, Upgrade)

}  // namespace game
