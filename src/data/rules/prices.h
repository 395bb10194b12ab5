#pragma once
// What things cost, and what they are worth: other currencies in gems, the growth of creatures, what a house gives for
// a creature or an egg.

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

// ---- Gems for other currencies; the more of those, the cheaper each ----
int SoftToHard(int desiredQuantity);
int SeasonalBoostToHard(int desiredQuantity);
int SeasonalSummonToHard(int desiredQuantity);
constexpr int HardToSoft(int) {
    return 0;  // gems are never sold
}
std::optional<int> GetPriceInGems(int type, int amount);  // of any ZXObjectType; none for what gems don't buy

// ---- The next level and the next grade of a creature. Throw std::out_of_range for a species that doesn't exist ----
int GetMonsterLevelUpCostManaStones(const MonsterInitData& initData, LevelUpCostType costType);
int GetMonsterLevelUpCostSoftCurrency(const MonsterInitData& initData);
struct LevelPrice {
    int ElementStones = 0, OddStones = 0, Coins = 0;
};
LevelPrice GetLevelUpPrice(const MonsterInitData& initData, int toLevel);  // of all levels up to there
int GetUpgradeCostTokens(const MonsterInitData& initData);
int GetUpgradeCostSoftCurrency(const MonsterInitData& initData);

// ---- For a creature that goes to the house. 0 for a species that doesn't exist ----
int GetMonsterManaStoneValue(const MonsterInitData& monster);
int GetMonsterReputationValue(const MonsterInitData& monster);
int GetTokensFromReputation(int reputation);
int GetTokensFromReputation(const MonsterInitData& monster);
int GetTokensFromReputation(int reputation, const MonsterInitData& monster);  // by the rarity of the creature
// By element: from light to water, and no others.
engine::OrderedMap<ElementType, int> GetManaStonesFromMonsters(
    std::span<const std::shared_ptr<MonsterInitData>> monsters);

// ---- Eggs ----
double GetEggIncubationTime(unsigned eggPID);                              // in seconds
int GetEggIncubationSkipCost(double timeRemaining, const UserData& user);  // in gems
int GetEggReputationValue(ContentRarity eggRarity);
// These throw std::out_of_range for what is no egg.
int GetEggSellValue(unsigned eggPID);
bool ShowEggSellRarityWarning(unsigned eggPID);
bool CanEggBeSold(unsigned eggPID);

// How many more creatures the player has room for.
int GetMonsterCollectionSpace();

// An offer that the player has seen still runs, and he has not bought it.
bool HasActivePAUOffer(const UserCurrencyData& curr);

}  // namespace UtilityMethods
}  // namespace game
