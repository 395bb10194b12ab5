#pragma once
// Prices and values: other currencies in gems, levels and grades of creatures, and what a house pays.

#include <memory>
#include <optional>
#include <span>

#include "content/types/vocabulary.h"
#include "engine/base/ordered_map.h"

namespace game {

class MonsterInitData;
class UserCurrencyData;
class UserData;
enum class LevelUpCostType;

namespace UtilityMethods {

// ---- Prices of other currencies in gems. The larger the amount, the cheaper each unit ----
int SoftToHard(int desiredQuantity);
int SeasonalBoostToHard(int desiredQuantity);
int SeasonalSummonToHard(int desiredQuantity);
constexpr int HardToSoft(int) {
    return 0;  // coins can't buy gems
}
std::optional<int> GetPriceInGems(int type, int amount);  // by ZXObjectType; nullopt for other currencies

// ---- Costs of a creature's next level and next grade. These throw std::out_of_range for an unknown species ----
int GetMonsterLevelUpCostManaStones(const MonsterInitData& initData, LevelUpCostType costType);
int GetMonsterLevelUpCostSoftCurrency(const MonsterInitData& initData);
struct LevelPrice {
    int ElementStones = 0, OddStones = 0, Coins = 0;
};
LevelPrice GetLevelUpPrice(const MonsterInitData& initData, int toLevel);  // the sum of all levels on the way
int GetUpgradeCostTokens(const MonsterInitData& initData);
int GetUpgradeCostSoftCurrency(const MonsterInitData& initData);

// ---- What a house can give for a creature (at present, no mana stones). 0 for an unknown species ----
int GetMonsterManaStoneValue(const MonsterInitData& monster);
int GetMonsterReputationValue(const MonsterInitData& monster);
int GetTokensFromReputation(int reputation);
int GetTokensFromReputation(const MonsterInitData& monster);
int GetTokensFromReputation(int reputation, const MonsterInitData& monster);  // depends on the creature's rarity
// Always has Dark, Light, Fire, Water and Earth, and no other elements.
engine::OrderedMap<ElementType, int> GetManaStonesFromMonsters(
    std::span<const std::shared_ptr<MonsterInitData>> monsters);

// ---- Eggs ----
double GetEggIncubationTime(unsigned eggPID);                              // in seconds; 999999 if it isn't an egg
int GetEggIncubationSkipCost(double timeRemaining, const UserData& user);  // in gems
int GetEggReputationValue(ContentRarity eggRarity);
// These throw std::out_of_range if `eggPID` isn't an egg.
int GetEggSellValue(unsigned eggPID);
bool ShowEggSellRarityWarning(unsigned eggPID);
bool CanEggBeSold(unsigned eggPID);

// Returns how many more creatures the player has room for.
int GetMonsterCollectionSpace();

// Whether an offer that the player has seen is still running, and hasn't been bought.
bool HasActivePAUOffer(const UserCurrencyData& curr);

}  // namespace UtilityMethods
}  // namespace game
