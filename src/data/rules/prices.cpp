/*
 * Works out prices and values from the global config, the monster upgrade table and the content
 * records. Most functions look up a creature's species or an egg's record, pick a factor or cost
 * by rarity or grade, and round the product to a whole number. They differ in how they treat
 * unknown ids: costs of levels and grades throw, whereas the values that a creature is converted
 * into fall back to 0. Nothing here changes a record, so charging the player is up to the caller.
 */
#include "data/rules/prices.h"

#include <algorithm>
#include <cmath>

#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/catalogue/shop.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "data/records/monster_init_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/base/contains.h"
#include "engine/base/number.h"
#include "online/clock/timer_manager.h"

namespace game::UtilityMethods {
namespace {

const GlobalConfig& Config() {
    return *Global::GConfig;
}

int PriceInGems(int quantity, float base, float exponent) {
    // Zero has to be caught here, because a negative power of 0 is infinite.
    if (quantity <= 0) return 0;
    // The unit price falls as the quantity rises. With a base of 0.5 and an exponent of 0.5, 16
    // units cost 0.5 * 0.25 * 16 = 2 gems, and 64 units cost 4. Rounding up keeps small amounts
    // from being free.
    return engine::CeilToInt(base * std::pow(float(quantity), -exponent) * float(quantity));
}

const MonsterUpgradeDataTable& Upgrades() {
    return *MonsterUpgradeDataTable::Instance();
}

const ContentMonsterData* SpeciesOf(const MonsterInitData& monster) {
    return ContentLayer::GetDataObject<ContentMonsterData>(monster.tid);
}

// Unlike SpeciesOf, which returns null, this throws for an unknown species; the cost functions
// below rely on that.
ContentRarity RarityOf(const MonsterInitData& monster) {
    return Record<ContentMonsterData>(monster.tid).Rarity;
}

// Returns the factor of a rarity or a grade; null if there is none.
template <class Enum>
const float* FactorOf(const std::vector<float>& factors, Enum value) {
    // The sign is checked first, since a negative value would turn into a huge size_t. The pointer
    // refers to an element of `factors`, so it's valid only as long as that vector is unchanged.
    return int(value) >= 0 && size_t(value) < factors.size() ? &factors[size_t(value)] : nullptr;
}

// Gacha tickets are in the same table. Their EggData is empty.
const ContentSubCurrencyData::EggData& Egg(unsigned pid) {
    const auto& egg = Record<ContentSubCurrencyData>(pid);
    if (egg.SubCurrencyType != SubCurrencyType::Egg) throw std::out_of_range(engine::ToText(pid) + " isn't an egg");
    return egg.eggData;
}

}  // namespace

int SoftToHard(int desiredQuantity) {
    return PriceInGems(desiredQuantity, Config().SoftToHard_Base, Config().SoftToHard_Exponent);
}
int SeasonalBoostToHard(int desiredQuantity) {
    return PriceInGems(desiredQuantity, Config().SeasonalBoostToHard_Base, Config().SeasonalBoostToHard_Exponent);
}
int SeasonalSummonToHard(int desiredQuantity) {
    return PriceInGems(desiredQuantity, Config().SeasonalSummonToHard_Base, Config().SeasonalSummonToHard_Exponent);
}

std::optional<int> GetPriceInGems(int type, int amount) {
    switch (type) {
        case ZXObjectType::SoftCurrency:
            return SoftToHard(amount);
        case ZXObjectType::SeasonalBoost:
            return SeasonalBoostToHard(amount);
        case ZXObjectType::SeasonalSummon:
            return SeasonalSummonToHard(amount);
        default:
            return std::nullopt;
    }
}

int GetMonsterLevelUpCostManaStones(const MonsterInitData& initData, LevelUpCostType costType) {
    return Upgrades().CalculateLevelUpManaStoneCost(initData.lvl, RarityOf(initData), costType);
}
int GetMonsterLevelUpCostSoftCurrency(const MonsterInitData& initData) {
    return Upgrades().CalculateLevelUpSCCost(initData.lvl, RarityOf(initData));
}
LevelPrice GetLevelUpPrice(const MonsterInitData& initData, int toLevel) {
    LevelPrice price;
    const ContentRarity rarity = RarityOf(initData);
    // Each step is priced by the level it starts from: going from 3 to 6 adds the costs at 3, 4
    // and 5. If `toLevel` isn't above the current level, the price stays 0.
    for (int level = initData.lvl; level < toLevel; ++level) {
        price.ElementStones += Upgrades().CalculateLevelUpManaStoneCost(level, rarity, LevelUpCostType::Elemental);
        price.OddStones += Upgrades().CalculateLevelUpManaStoneCost(level, rarity, LevelUpCostType::Wild);
        price.Coins += Upgrades().CalculateLevelUpSCCost(level, rarity);
    }
    return price;
}
int GetUpgradeCostTokens(const MonsterInitData& initData) {
    return Upgrades().GetUpgradeTokenCost(RarityOf(initData), MonsterGrade(*initData.grd));
}
int GetUpgradeCostSoftCurrency(const MonsterInitData& initData) {
    return Upgrades().GetUpgradeSCCost(RarityOf(initData), MonsterGrade(*initData.grd));
}

int GetMonsterManaStoneValue(const MonsterInitData& monster) {
    const ContentMonsterData* species = SpeciesOf(monster);
    if (!species) return 0;
    // The cost at level 1 is used whatever the creature's own level, so levelling it up doesn't
    // raise this value. If the share of that cost is 20 and the rarity's minimum is 25, the result
    // is 25.
    const int cost = Upgrades().CalculateLevelUpManaStoneCost(1, species->Rarity, LevelUpCostType::Any);
    return std::max(engine::ToInt(Config().DonationPercentage * float(cost)),
                    Config().DonationMinimumsByRarity.at(size_t(species->Rarity)));
}

int GetMonsterReputationValue(const MonsterInitData& monster) {
    const ContentMonsterData* species = SpeciesOf(monster);
    if (!species) return 0;
    const float* by_grade = FactorOf(Config().ConvertRepGradeModifiers, *monster.grd);
    const float* by_rarity = FactorOf(Config().ConvertRepRarityModifiers, species->Rarity);
    // A grade or rarity without a factor makes the creature worth 0, instead of reading past the
    // table.
    return by_grade && by_rarity ? engine::ToInt(Config().ConvertRepBase * *by_grade * *by_rarity) : 0;
}

int GetTokensFromReputation(int reputation) {
    // Gives at least one token, even for a reputation of 0. A modifier of 0.1 turns 25 into 2.5,
    // which is rounded up to 3.
    return std::max(1, engine::CeilToInt(Config().ReputationToTokenModifier * float(reputation)));
}
int GetTokensFromReputation(const MonsterInitData& monster) {
    return GetTokensFromReputation(GetMonsterReputationValue(monster), monster);
}
int GetTokensFromReputation(int reputation, const MonsterInitData& monster) {
    const ContentMonsterData* species = SpeciesOf(monster);
    if (!species) return 0;
    const float* modifier = FactorOf(Config().ReputationToTokenModifiers, species->Rarity);
    // Uses the modifier of the rarity, not the single one of the overload above. A known species
    // whose rarity has no modifier still gives one token.
    return modifier ? std::max(1, engine::CeilToInt(*modifier * float(reputation))) : 1;
}

engine::OrderedMap<ElementType, int> GetManaStonesFromMonsters(
    std::span<const std::shared_ptr<MonsterInitData>> monsters) {
    using enum ElementType;
    // The keys are set up front, so an element without creatures is present with 0. Find returns
    // null for other elements, and their creatures are left out.
    engine::OrderedMap<ElementType, int> stones = {{Dark, 0}, {Light, 0}, {Fire, 0}, {Water, 0}, {Earth, 0}};
    for (const auto& monster : monsters) {
        const ContentMonsterData* species = SpeciesOf(*monster);
        if (int* count = species ? stones.Find(species->Element) : nullptr)
            *count += GetMonsterManaStoneValue(*monster);
    }
    return stones;
}

double GetEggIncubationTime(unsigned eggPID) {
    const auto* egg = ContentLayer::GetDataObject<ContentSubCurrencyData>(eggPID);
    return egg && egg->SubCurrencyType == SubCurrencyType::Egg ? egg->eggData.IncubationTime : 999999;
}

int GetEggIncubationSkipCost(double timeRemaining, const UserData& user) {
    // Counts started minutes: 90 seconds become 2. The lower bound of 0 matters if the time has
    // already run out, because a negative number to a fractional power isn't a number.
    const float minutes = std::max(0.0f, std::ceil(float(timeRemaining / 60)));
    const float cost = Config().IncubateHCSkipCostBase.GetValue(user) *
                       std::pow(minutes, Config().IncubateHCSkipCostExponential.GetValue(user));
    // The minimum applies even when no time remains, so this function alone doesn't make a
    // finished egg free.
    return std::max(engine::ToInt(cost), Config().IncubateHCSkipCostMinimum.GetValue(user));
}

int GetEggReputationValue(ContentRarity eggRarity) {
    const float* modifier = FactorOf(Config().EggRepRarityModifiers, eggRarity);
    return modifier ? engine::ToInt(Config().EggSellRepBase * *modifier) : 0;
}

int GetEggSellValue(unsigned eggPID) {
    return Egg(eggPID).SellData.Soft;
}
bool ShowEggSellRarityWarning(unsigned eggPID) {
    return Egg(eggPID).SellData.ShowWarning;
}
bool CanEggBeSold(unsigned eggPID) {
    return Egg(eggPID).SellData.CanBeSold;
}

int GetMonsterCollectionSpace() {
    // A collection can hold more than the limit; that counts as no room, not as a negative number.
    return std::max(0, Config().MonsterStorageLimit - User()->monster_count);
}

bool HasActivePAUOffer(const UserCurrencyData& curr) {
    const std::vector<unsigned>& bought = *curr.PurchasedBundlePIDs;
    return std::ranges::any_of(curr.ConversionOffersSeen, [&](unsigned pid) {
        const auto* offer = ContentLayer::GetDataObject<ContentPAUConversionData>(pid);
        const PAUSeenPair* seen = curr.ConversionOffersSeenTime.Find(pid);
        if (!offer || !seen || engine::Contains(bought, offer->BundlePID)) return false;
        // The time runs from when the player saw the offer, not from a common start: seen at 1000
        // with a duration of 3600, it ends at 4600.
        return TimerManager::GetTime() < seen->Time + offer->Duration;
    });
}

}  // namespace game::UtilityMethods
