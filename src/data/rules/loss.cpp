#include "data/rules/loss.h"

#include <algorithm>

#include "content/catalogue/creatures.h"
#include "content/catalogue/items.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "data/monsters/monster_factory.h"
#include "data/records/team_data.h"

namespace game::UtilityMethods {
namespace {

// Whether the player has a better creature of the same species. Of equally strong ones, the first is the best.
bool HasBetter(const MonsterInitData& monster) {
    const int rating = MonsterFactory::CalculateBoostedRating(monster);
    return std::ranges::any_of(DataLayer::Instance()->PlayerMonsters.List(), [&](const auto& other) {
        return other->TID == monster.tid &&
               (other->Rating > rating || (other->Rating == rating && other->MUID < monster.mid));
    });
}

// Returns how hard it would be to replace the creature, in steps of rarity. If its runes are lost, so are its levels.
int StepsOf(const MonsterInitData& monster, FateOfRunes runes) {
    const ContentMonsterData* kind = monster.Content();
    const int rarity = 1 + (kind ? int(std::min(kind->Rarity, ContentRarity::Mythical)) : 0);
    constexpr int kTrained = 10;  // from this level on, the player has spent a lot on the creature
    const bool is_lost = runes == FateOfRunes::Lost, is_trained = is_lost && monster.lvl >= kTrained;
    const int least = is_trained ? 2 : 0;  // otherwise a trained copy would go before untrained common creatures
    if (is_lost && !monster.IsShiny && HasBetter(monster)) return std::max(rarity - 1, least);
    if (monster.IsShiny || monster.IsBoosted()) return rarity + 2;
    return is_trained ? rarity + 1 : rarity;
}

Loss LossOf(const MonsterInitData& monster, int rating, FateOfRunes runes) {
    constexpr int kMoreThanATeam = 3;  // 2^3: each step outweighs a whole team of creatures that are a step below
    static_assert(1 << kMoreThanATeam > kTeamSize);
    Loss loss = {.rare = 1 << kMoreThanATeam * StepsOf(monster, runes), .strength = rating};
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

bool IsPrecious(const MonsterInitData& monster, FateOfRunes runes) {
    return StepsOf(monster, runes) > int(ContentRarity::Rare);
}

}  // namespace game::UtilityMethods
