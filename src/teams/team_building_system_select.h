#pragma once
// Drafts: what is asked for changes from day to day, and is the same for everybody.

#include "data/vocabulary.h"

namespace game {

class TeamBuildingSystemSelect {
public:
    // A creature of that rarity, always the same for a seed. All bits are set when there is none.
    static unsigned GetMonsterPIDForRarity(ContentRarity rarity, int seed);
};

}  // namespace game
