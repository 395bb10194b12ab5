/*
 * Ranks creatures by rarity, then by rating; an unknown species gets the lowest rarity.
 */
#include "data/rules/loss.h"

#include <algorithm>

#include "content/catalogue/monsters.h"
#include "data/monsters/monster_data.h"

namespace game::UtilityMethods {

Loss GetLoss(const MonsterData& monster) {
    const ContentMonsterData* kind = monster.InitData->Content();
    const int rarity = 1 + (kind ? int(std::min(kind->Rarity, ContentRarity::Mythical)) : 0);
    const bool is_better = monster.InitData->IsShiny || monster.InitData->IsBoosted();
    return {.rare = is_better ? rarity + 2 : rarity, .strength = monster.Rating};
}

bool IsPrecious(const MonsterData& monster) {
    // The rank is the rarity plus 1, so plain creatures pass from Rare upwards, and shiny or
    // boosted ones from two steps below.
    return GetLoss(monster).rare > int(ContentRarity::Rare);
}

}  // namespace game::UtilityMethods
