/*
 * Checks what things cost and what the player gets for giving them away. The fixture sets up level
 * costs for two rarities and three species: a common one, a mythical one and one without a usable
 * element. Tests make creatures of these species and compare prices, mana stones, reputation and
 * tokens with fixed numbers. What happens to an unknown species or id depends on the function:
 * some throw, others return 0 or a fallback.
 */
#include "data/rules/prices.h"

#include "content/catalogue/items.h"
#include "content/catalogue/shop.h"
#include "content/config/global_config.h"
#include "data/records/monster_init_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/rules_test.h"

using namespace game;
using namespace game::UtilityMethods;

namespace {

class Prices : public RulesTest {
protected:
    Prices() {
        MonsterUpgradeConfig& config = MakeUpgrades();
        config.MonsterLevelUPCosts[ContentRarity::Common] = {20, 2, {{1, LevelUpCostType::Elemental, 10, 1}}};
        config.MonsterLevelUPCosts[ContentRarity::Mythical] = {50, 100, {{1, LevelUpCostType::Elemental, 30, 11}}};
        AddSpecies(1, ContentRarity::Common, ElementType::Fire);
        AddSpecies(2, ContentRarity::Mythical, ElementType::Dark);
        AddSpecies(3, ContentRarity::Common, ElementType::Inert);
    }
    // The species isn't looked up here, so a creature that the catalogue doesn't know can be made
    // as well. Each one is at level 7, on which the level-up prices below depend.
    static std::shared_ptr<MonsterInitData> Monster(unsigned species, MonsterGrade grade = MonsterGrade::D) {
        auto monster = std::make_shared<MonsterInitData>();
        monster->tid = species;
        monster->lvl = 7;
        monster->grd = int(grade);
        return monster;
    }
};

}  // namespace

TEST_F(Prices, LargerAmountsAreCheaperPerUnit) {
    // The price per unit falls from 0.03 at 100 to 0.018 at 1'000 and 0.0089 at 100'000. Nothing
    // costs nothing, but a single unit already costs 1.
    for (const auto& [quantity, price] : {std::pair(0, 0), {1, 1}, {100, 3}, {1'000, 18}, {100'000, 890}})
        EXPECT_EQ(SoftToHard(quantity), price) << quantity;
    // With the exponent at 0 the price is proportional: 2 × 50 = 100.
    Global::GConfig->SeasonalBoostToHard_Base = 2;
    Global::GConfig->SeasonalBoostToHard_Exponent = 0;
    EXPECT_EQ(SeasonalBoostToHard(50), 100);
    EXPECT_EQ(SeasonalSummonToHard(1'000), 18);
    EXPECT_EQ(HardToSoft(50), 0);
}

TEST_F(Prices, LevelsAndGradesHavePrices) {
    EXPECT_EQ(GetMonsterLevelUpCostSoftCurrency(*Monster(1)), 90);
    EXPECT_EQ(GetMonsterLevelUpCostManaStones(*Monster(1), LevelUpCostType::Any), 9);
    // The fixture enters no prices for grades, and 1 is expected for both currencies.
    EXPECT_EQ(GetUpgradeCostSoftCurrency(*Monster(2)), 1);
    EXPECT_EQ(GetUpgradeCostTokens(*Monster(2)), 1);
    EXPECT_THROW(GetMonsterLevelUpCostSoftCurrency(*Monster(99)), std::out_of_range);
}

TEST_F(Prices, HousePaysForCreaturesByGradeAndRarity) {
    EXPECT_EQ(GetMonsterManaStoneValue(*Monster(1)), 30);  // the minimum
    EXPECT_EQ(GetMonsterManaStoneValue(*Monster(2)), 99);  // 90 % of 111, rounded down
    EXPECT_EQ(GetMonsterReputationValue(*Monster(1)), 20);
    EXPECT_EQ(GetMonsterReputationValue(*Monster(2, MonsterGrade::C)), 300);
    EXPECT_EQ(GetMonsterReputationValue(*Monster(2, MonsterGrade::A)), 0);  // no factor for that grade
    EXPECT_EQ(GetTokensFromReputation(0), 1);
    EXPECT_EQ(GetTokensFromReputation(21), 2);
    // The creature multiplies the result: a mythical one gives 5 tokens per point, so 21 × 5 =
    // 105.
    EXPECT_EQ(GetTokensFromReputation(21, *Monster(2)), 105);
    EXPECT_EQ(GetTokensFromReputation(*Monster(2)), 500);

    // Values of an unknown species are 0, whereas its level-up price throws.
    const auto nobody = Monster(99);
    EXPECT_EQ(GetMonsterManaStoneValue(*nobody) + GetMonsterReputationValue(*nobody), 0);
    EXPECT_EQ(GetTokensFromReputation(21, *nobody), 0);

    const auto all = std::vector{Monster(1), Monster(2), Monster(1), Monster(3), nobody};
    using enum ElementType;
    // Two common creatures at the minimum of 30 make 60 for fire. The inert and the unknown one
    // add nothing, and elements without any stones are still listed with 0.
    EXPECT_EQ(GetManaStonesFromMonsters(all),
              (engine::OrderedMap<ElementType, int>{{Dark, 99}, {Light, 0}, {Fire, 60}, {Water, 0}, {Earth, 0}}));
}

TEST_F(Prices, EggsHaveTimesAndPrices) {
    auto& egg = Add<ContentSubCurrencyData>(5);
    egg.SubCurrencyType = SubCurrencyType::Egg;
    egg.eggData = {.IncubationTime = 3600, .SellData = {.Soft = 250, .CanBeSold = true, .ShowWarning = true}};
    // A row of another kind. It has a fallback for the incubation time, but its sell value throws,
    // just as an id without a row does when asked whether it can be sold.
    Add<ContentSubCurrencyData>(6).SubCurrencyType = SubCurrencyType::GachaTicket;
    EXPECT_EQ(GetEggIncubationTime(5), 3600);
    EXPECT_EQ(GetEggIncubationTime(6), 999999);
    EXPECT_EQ(GetEggSellValue(5), 250);
    EXPECT_TRUE(CanEggBeSold(5) && ShowEggSellRarityWarning(5));
    EXPECT_THROW(GetEggSellValue(6), std::out_of_range);
    EXPECT_THROW(CanEggBeSold(7), std::out_of_range);
    EXPECT_EQ(GetEggReputationValue(ContentRarity::Uncommon), 30);
    EXPECT_EQ(GetEggReputationValue(ContentRarity::Invalid), 0);

    GlobalConfig& config = *Global::GConfig;
    config.IncubateHCSkipCostBase.Base = 2;
    config.IncubateHCSkipCostExponential.Base = 0.5f;
    config.IncubateHCSkipCostMinimum.Base = 3;
    // The price is 2 × √minutes, rounded down and at least 3. For 240 seconds that is 2 × √4 = 4,
    // for 3600 it is 15.49 and so 15, and for 60 it would be 2, which the minimum lifts to 3. Time
    // already over also costs the minimum.
    for (const auto& [seconds, gems] : {std::pair(-5.0, 3), {30.0, 3}, {60.0, 3}, {240.0, 4}, {241.0, 4}, {3600.0, 15}})
        EXPECT_EQ(GetEggIncubationSkipCost(seconds, user()), gems) << seconds;
}

TEST_F(Prices, CollectionSpaceIsNeverNegative) {
    user().monster_count = 290;
    EXPECT_EQ(GetMonsterCollectionSpace(), 10);
    // 310 creatures exceed the 300 places by 10, which must come out as 0, not -10.
    user().monster_count = 310;
    EXPECT_EQ(GetMonsterCollectionSpace(), 0);
}

TEST_F(Prices, OfferRunsFromTheTimeWhenItWasSeen) {
    auto& offer = Add<ContentPAUConversionData>(5);
    offer.BundlePID = 50;
    offer.Duration = 100;
    UserCurrencyData purse;
    // Offer 4 has no catalogue row and must not get in the way of offer 5.
    purse.ConversionOffersSeen = {4, 5};
    SetTime(1'050);
    EXPECT_FALSE(HasActivePAUOffer(purse));  // it is unknown when the player has seen it
    purse.ConversionOffersSeenTime[5] = {5, 1'000};
    EXPECT_TRUE(HasActivePAUOffer(purse));
    // Seen at 1'000 with a duration of 100, the offer is over at exactly 1'100.
    SetTime(1'100);
    EXPECT_FALSE(HasActivePAUOffer(purse));
    // Back to a time when the offer would run, so that only the purchase of its bundle can end it.
    SetTime(1'050);
    purse.PurchasedBundlePIDs->push_back(50);
    EXPECT_FALSE(HasActivePAUOffer(purse));
}
