#pragma once

#include "engine/data/enums.h"

namespace game {

// The buildings of the town. Their tap areas carry these names.
DESCRIBED_ENUM(BuildingType, Invalid = -1, Shop, Collection, Hatchery, Faction, RuneCrafting, Inbox, Stash,
               GeneratorFuel, GeneratorRunes, TeamDrafts, Upgrade)

}  // namespace game
