/*
 * Turns a stored record into a complete MonsterData. Species, level and grade give a plain rating,
 * and the shown rating, attack, health and ability are then each derived from it with their own
 * boost. The plain rating is either calculated here or passed in by the caller. As the boosts are
 * applied inside these calculations, they must be given the rating without boosts, or the boosts
 * would count twice.
 */
#include "data/monsters/monster_factory.h"

#include <algorithm>
#include <cmath>

#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/effect_type.h"
#include "data/layer/data_layer.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/filter_bits.h"
#include "engine/base/number.h"

namespace game {

SYSTEM(MonsterFactory)

namespace {

// The tweak of the species is added last and may be negative. No lower limit is applied here: that
// is left to the callers.
int RatingOf(const ContentMonsterData& species, int level, MonsterGrade grade) {
    return MonsterUpgradeDataTable::Instance()->CalculateRating(level, species.Rarity, grade) + species.RatingTweak;
}

// A damaged save can contain any boost. Without a limit, the sum of a team's ratings could overflow.
int Boosted(float boost, int rating) {
    constexpr int kMaxRating = 100'000'000;
    // A boost is a fraction on top of 1: 0.25 turns a rating of 200 into 250. A boost below -1
    // would make the result negative, so it ends at 0.
    return std::clamp(engine::ToInt((1 + boost) * float(rating)), 0, kMaxRating);
}

// The overall rating has no boost of its own and takes the average: 0.3, 0.6 and 0 give 0.3.
float MeanBoost(const MonsterInitData& monster) {
    return (*monster.BoostAbility + monster.BoostAttack + monster.BoostHealth) / 3;
}

// Needs BaseData, MUID and the values from the species to be set already. Team membership is read
// at this moment, and without a data layer the team bits stay off.
std::uint64_t FilterBitsOf(const MonsterData& monster) {
    using namespace UtilityMethods;
    std::uint64_t bits = GetElementAsFilter(monster.Element) | GetCategoryAsFilter(monster.Category) |
                         GetRarityAsFilter(monster.Rarity) | GetGradeAsFilter(monster.Grade) |
                         GetClassAsFilter(monster.BaseData->Class);
    if (DataLayer::IsNull()) return bits;
    const DataLayer& data = *DataLayer::Instance();
    if (data.UserGameData && data.UserGameData->UserTeamData.MonsterInAnyTeam(monster.MUID))
        bits |= GetTeamBitAsFilter();
    if (data.PvPData && data.PvPData->PvPTeamData.MonsterInAnyTeam(monster.MUID)) bits |= GetPvPTeamBitAsFilter();
    return bits;
}

}  // namespace

// `initData` must not be null. The species is checked before the rating is calculated, because an
// unknown one would just give a rating of 0.
std::shared_ptr<MonsterData> MonsterFactory::GenerateMonsterData(std::shared_ptr<MonsterInitData> initData) const {
    return initData->Content() ? GenerateMonsterData(initData, CalculateMonsterRating(*initData)) : nullptr;
}

std::shared_ptr<MonsterData> MonsterFactory::GenerateMonsterData(std::shared_ptr<MonsterInitData> initData,
                                                                 int rating) const {
    const ContentMonsterData* species = initData->Content();
    if (!species) return nullptr;
    auto monster = std::make_shared<MonsterData>();
    monster->MUID = initData->mid;
    monster->TID = initData->tid;
    monster->Level = initData->lvl;
    monster->Grade = MonsterGrade(*initData->grd);

    monster->BaseData = species;
    monster->Element = species->Element;
    monster->Category = species->Category;
    monster->Rarity = species->Rarity;
    monster->SpecialRequired = species->SpecialRequired;
    monster->ProtagonistDamage = species->ProtagonistDamage;
    monster->AICollectionLevel = species->AICollectionLevel;
    monster->AITaggingLevelOverride = species->AITaggingLevelOverride;
    monster->AISpecialLevelOverride = species->AISpecialLevelOverride;
    monster->HealthPercentageSpecialTrigger = species->HealthPercentageSpecialTrigger;
    // The species names its effects as text. Text that matches no effect leaves Invalid.
    monster->SpecialCombatEffect = engine::ParseEnum(species->SpecialID, EffectType::Invalid);
    monster->AbilityCombatEffect = engine::ParseEnum(species->AbilityID, EffectType::Invalid);

    // All four lines start from the plain `rating`, not from the boosted one stored here. With a
    // rating of 1000 and only an attack boost of 0.3, the shown rating is about 1100, while attack
    // is based on 1300.
    monster->Rating = monster->BaseRating = Boosted(MeanBoost(*initData), rating);
    monster->Attack = monster->BaseAttack = CalculateAttack(*species, *initData, rating);
    monster->Health = monster->BaseHealth = CalculateHealth(*species, *initData, rating);
    monster->Ability = monster->BaseAbility = CalculateAbility(*species, *initData, rating);

    // The pointer is moved only now, because the calculations above still read the record through
    // it.
    monster->InitData = std::move(initData);
    monster->FilterBits = FilterBitsOf(*monster);
    // Has to follow the assignment of FilterBits, which would overwrite this bit.
    monster->ResetNonConsumableBit();
    return monster;
}

// Gives 0 for an unknown species, and CalculateBoostedRating() then gives 0 too, whatever the
// boosts are.
int MonsterFactory::CalculateMonsterRating(const MonsterInitData& monster) {
    const ContentMonsterData* species = monster.Content();
    return species ? RatingOf(*species, monster.lvl, MonsterGrade(*monster.grd)) : 0;
}

int MonsterFactory::CalculateMonsterRating(const ContentMonsterData& content, int level, MonsterGrade grade, bool) {
    return std::max(1, RatingOf(content, level, grade));
}

int MonsterFactory::CalculateBoostedRating(const MonsterInitData& monster) {
    return Boosted(MeanBoost(monster), CalculateMonsterRating(monster));
}

// The species' share of the boosted rating, scaled by the global setting and rounded down once, at
// the end. A rating of 200 with a boost of 0.5 and a share of 0.5 gives 150 at scale 1. Health
// works the same way.
int MonsterFactory::CalculateAttack(const ContentMonsterData& content, const MonsterInitData& monster, int rating) {
    return engine::FloorToInt(content.AtkSplit * float(Boosted(monster.BoostAttack, rating)) *
                              float(Global::GConfig->AttackScale));
}

int MonsterFactory::CalculateHealth(const ContentMonsterData& content, const MonsterInitData& monster, int rating) {
    return engine::FloorToInt(content.HealthSplit * float(Boosted(monster.BoostHealth, rating)) *
                              float(Global::GConfig->HealthScale));
}

float MonsterFactory::CalculateAbility(const ContentMonsterData& content, const MonsterInitData& monster, int rating) {
    const AbilityCalculationData ability = MonsterUpgradeDataTable::Instance()->GetAbilityDataForRarity(content.Rarity);
    // Dividing two logarithms gives the logarithm to the base LogBase, so each further level adds
    // less. With an offset of 1 and a base of 2, level 7 gives 3 and level 15 gives 4.
    const float growth = std::log(ability.LogOffset + float(monster.lvl)) / std::log(ability.LogBase);
    // AbilityBase is added outside the product, so neither boosts nor level change that part.
    return ability.AbilityBase +
           content.AbilitySplit * float(Boosted(monster.BoostAbility, rating)) * growth * ability.Modifier;
}

}  // namespace game
