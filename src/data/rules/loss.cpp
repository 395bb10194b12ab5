#include "data/rules/loss.h"

#include <algorithm>

#include "content/catalogue/creatures.h"
#include "content/catalogue/items.h"
#include "data/monsters/monster_data.h"
#include "data/monsters/monster_factory.h"
#include "data/records/team_data.h"

namespace game::UtilityMethods {
namespace {

// A single creature weighs more than a whole team of less rare ones.
Loss LossOf(const MonsterInitData& monster, int rating, FateOfRunes runes) {
    const ContentMonsterData* kind = monster.Content();
    const int rarity = kind ? int(std::min(kind->Rarity, ContentRarity::Mythical)) : 0,
              luck = monster.IsShiny || monster.IsBoosted() ? 2 : 0;
    constexpr int kMoreThanATeam = 3;  // 2^3: each step of rarity outweighs a whole team
    static_assert(1 << kMoreThanATeam > kTeamSize);
    Loss loss = {.rare = 1 << kMoreThanATeam * (rarity + luck), .strength = rating};
    if (runes == FateOfRunes::Lost)
        for (const ContentRuneData* rune : monster.Runes())
            if (rune) loss.runes += 1 + int(rune->Rarity);
    return loss;
}

}  // namespace

Loss GetLoss(const MonsterInitData& monster, FateOfRunes runes) {
    return LossOf(monster, MonsterFactory::CalculateMonsterRating(monster), runes);
}
Loss GetLoss(const MonsterData& monster, FateOfRunes runes) {
    return LossOf(*monster.InitData, monster.Rating, runes);
}

bool IsPrecious(const MonsterInitData& monster) {
    const ContentMonsterData* kind = monster.Content();
    return monster.IsShiny || monster.IsBoosted() || (kind && kind->Rarity >= ContentRarity::Rare);
}

}  // namespace game::UtilityMethods
