#pragma once
// Rules that the client and the server must agree on. They start as written here. The content file replaces values, and
// the lists that are marked with array(...) in DESCRIBE. It adds to other lists, and to maps.

#include <array>
#include <string>
#include <vector>

#include "content/config/cohort_value.h"
#include "engine/base/ordered_map.h"

namespace game {

// How well a creature of one element does against each element.
struct VSWeightings {
    float Light = 1, Dark = 1, Fire = 1, Earth = 1, Water = 1;

    DESCRIBE(VSWeightings, fields(Light, Dark, Fire, Earth, Water))
};

// Settings for the team that the game suggests for a battle.
struct SuggestedTeamConfig {
    int MonsterCullThreshold = 10;
    float LowestRatingMod = 0.75f;
    VSWeightings Light, Dark, Fire, Earth, Water;

    // These weightings as a table: the row is the creature's element, the column the enemy's.
    std::array<std::array<float, 5>, 5> ElementWeightingModifers = Grid();

    DESCRIBE(SuggestedTeamConfig, fields(MonsterCullThreshold, LowestRatingMod, Light, Dark, Fire, Earth, Water),
             after_read(BuildGrid))

private:
    std::array<std::array<float, 5>, 5> Grid() const;
    void BuildGrid() { ElementWeightingModifers = Grid(); }
};

// The reward for players who return after a long time.
struct WelcomeBackConfig {
    double MinimumTime = 0;  // seconds of absence
    std::string Reward;

    DESCRIBE(WelcomeBackConfig, fields(MinimumTime, Reward))
};

struct GlobalConfig {
    struct MonsterHolder {
        unsigned PID = 0;

        DESCRIBE(GlobalConfig::MonsterHolder, fields(PID))
    };

    struct CurrencyExpireConfig {
        std::string CurrencyType;  // name of a ZXObjectType
        bool CanExpire = false;
        double ExpiryTime = 14 * 86400;  // seconds

        CurrencyExpireConfig() = default;
        explicit CurrencyExpireConfig(int objectType);

        DESCRIBE(GlobalConfig::CurrencyExpireConfig, fields(CurrencyType, CanExpire, ExpiryTime))
    };

    // ---- The player ----

    int MaxPlayerLevel = 20;
    int MonsterStorageLimit = 300;
    CohortValue<int> KeyCapacity;
    CohortValue<float> KeyRegenMod;
    game::WelcomeBackConfig WelcomeBackConfig;

    // Seconds until the bonus or the free roll can be used again, usually counted from midnight before the last use.
    double DailyBonusRefreshTime = 79200;
    double GachaDailyRefreshTime = 79200;
    double GachaWeeklyRefreshTime = 604800;

    // ---- Prices in hard currency. Most depend on the amount, with a base and an exponent ----

    float SoftToHard_Base = 0.05f, SoftToHard_Exponent = 0.15f;
    float SeasonalBoostToHard_Base = 0.05f, SeasonalBoostToHard_Exponent = 0.15f;
    float SeasonalSummonToHard_Base = 0.05f, SeasonalSummonToHard_Exponent = 0.15f;
    CohortValue<float> IncubateHCSkipCostBase, IncubateHCSkipCostExponential;
    CohortValue<int> IncubateHCSkipCostMinimum;
    int ReviveCost = 5;

    // ---- Creatures ----

    int RarityMin = 1, RarityMax = 5;
    std::vector<float> XPRarityFactors;
    int AttackScale = 5, HealthScale = 15;
    float BlockAbilityPercentage = 50, CritAbilityPercentage = 50, HealAbilityPercentage = 50;
    float UpgradeManaStoneRefundScaler = 1;

    // What players get for giving a creature to a house: reputation, from the values with ConvertRep, and tokens, from
    // ReputationToTokenModifiers. The other values are unused at present. Lists have an entry per grade or rarity.
    std::vector<int> DonationMinimumsByRarity = {30, 40, 50, 60, 70};
    float DonationPercentage = 0.9f, TokenDonationPercentage = 0.4f;
    std::vector<float> ConvertRepGradeModifiers = {1, 2, 3, 4, 5}, ConvertRepRarityModifiers = {1, 2, 3, 4, 5};
    std::vector<float> EggRepRarityModifiers = {1, 3, 5, 5, 5};
    float ConvertRepBase = 20, EggSellRepBase = 10;
    float ReputationToTokenModifier = 0.05f;
    std::vector<float> ReputationToTokenModifiers = {1, 3, 5, 5, 5};

    // ---- Battles ----

    int StartingSidePathID = 1000;  // ids of battles on side paths start here
    SuggestedTeamConfig SuggestedTeam;
    int MinTrophiesOnBattlePvP = 10, MaxTrophiesOnBattlePvP = 50;
    std::vector<MonsterHolder> ArenaExludedMonsters;

    // ---- Rewards ----

    // How much a battle gives for its rating. With a divider of 0 it gives nothing.
    CohortValue<float> ManaStoneRatingDivider, SoftCurrencyRatingDivider;
    float SoftCurrencyRatingDifference = 80, SoftCurrencyRatingFactor = 4;
    float HardCurrencyRatingFactor = 1, HardCurrencyRatingDivider = 1;
    float XPModifierForCompletedBattles = 1;  // share of its experience that a battle gives if it was won before
    int MinXPForCompletedBattles = 1;
    // Watching an ad after a battle gives these rewards again; but a token only if the battle gave none.
    std::vector<std::string> AdEffectedRewardTypes = {"SoftCurrency", "ManaStone", "MonsterToken"};
    bool DisplayEggBundlesInIncubator = false;
    engine::OrderedMap<int, CurrencyExpireConfig> CurrencyExpireConfigs = DefaultExpiries();  // by ZXObjectType

    // ---- Accepted in the file, but without effect ----

    double GachaWeeklyInitialDelay = 345600;
    std::vector<float> BattleMonsterCountRatingDisplayMultipliers = {0.3f, 0.5f, 1.0f, 1.2f, 1.4f,
                                                                     1.5f, 1.7f, 1.8f, 2.0f};
    float AbilityFormulaScale = 3, AbilityFormulaRatingScale = 0.25f, AbilityFormulaRatingPowerScale = 8;
    float AbilityFormulaPowerScale = 8, AbilityFormulaBaseValue = 0.03f;
    float RunePercentage = 50;
    int LevelUpBaseManaStoneCost = 1, LevelUpBaseSCCost = 10;
    float LevelUpSCExponent = 2.025f;
    std::vector<float> LevelUpSCRarityValues = {5, 5.25f, 5.5f, 5.75f, 6};
    std::vector<int> LevelUpRarityModifiers = {2, 6, 12, 20, 30};
    std::vector<float> LevelUpRarityExponents = {1.1f, 1.1f, 1.1f, 1.1f, 1.1f};
    CohortValue<bool> ShowContinueButtonInPostBattle;

    DESCRIBE(GlobalConfig,
             fields(RarityMin, RarityMax, DailyBonusRefreshTime, GachaDailyRefreshTime, GachaWeeklyRefreshTime,
                    GachaWeeklyInitialDelay, SoftToHard_Base, SoftToHard_Exponent, SeasonalBoostToHard_Base,
                    SeasonalBoostToHard_Exponent, SeasonalSummonToHard_Base, SeasonalSummonToHard_Exponent),
             array(XPRarityFactors),
             fields(ReviveCost, MaxPlayerLevel, ManaStoneRatingDivider, SoftCurrencyRatingDifference,
                    SoftCurrencyRatingFactor, SoftCurrencyRatingDivider, HardCurrencyRatingFactor,
                    HardCurrencyRatingDivider),
             array(BattleMonsterCountRatingDisplayMultipliers),
             fields(AbilityFormulaScale, AbilityFormulaRatingScale, AbilityFormulaRatingPowerScale,
                    AbilityFormulaPowerScale, AbilityFormulaBaseValue, AttackScale, HealthScale, RunePercentage,
                    BlockAbilityPercentage, CritAbilityPercentage, HealAbilityPercentage, LevelUpBaseManaStoneCost,
                    LevelUpBaseSCCost, LevelUpSCExponent),
             array(LevelUpSCRarityValues), array(DonationMinimumsByRarity),
             fields(DonationPercentage, TokenDonationPercentage), array(LevelUpRarityModifiers),
             array(LevelUpRarityExponents),
             fields(UpgradeManaStoneRefundScaler, IncubateHCSkipCostBase, IncubateHCSkipCostExponential,
                    IncubateHCSkipCostMinimum),
             array(ConvertRepGradeModifiers), array(ConvertRepRarityModifiers), array(EggRepRarityModifiers),
             fields(ConvertRepBase, EggSellRepBase, ReputationToTokenModifier), array(ReputationToTokenModifiers),
             fields(StartingSidePathID, XPModifierForCompletedBattles, MinXPForCompletedBattles),
             array(AdEffectedRewardTypes),
             fields(ShowContinueButtonInPostBattle, SuggestedTeam, MonsterStorageLimit, WelcomeBackConfig,
                    MinTrophiesOnBattlePvP, MaxTrophiesOnBattlePvP, KeyRegenMod, KeyCapacity, ArenaExludedMonsters,
                    DisplayEggBundlesInIncubator, CurrencyExpireConfigs))

private:
    static engine::OrderedMap<int, CurrencyExpireConfig> DefaultExpiries();
};

}  // namespace game
