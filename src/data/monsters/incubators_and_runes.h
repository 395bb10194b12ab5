#pragma once
// Rules for hatching eggs and crafting runes, shared by the screens and the server: time, price, and whether the player
// may do it.

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "content/types/vocabulary.h"
#include "core/messages/error_type.h"

namespace game {

class ContentRuneData;
class MonsterInitData;
class PlayerIncubatorData;
class UserBoosterData;
class UserCurrencyData;
class UserData;
enum class RuneType;

// Why the player may not do something; nullopt if they may.
using Objection = std::optional<ErrorType>;

namespace UtilityMethods {

// ---- Eggs ----

double GetHatchingTime(unsigned eggPID, const UserBoosterData& boosters);  // seconds; fewer while a booster is active
// Returns when the egg is ready if the booster stays active for `helpNow` seconds, instead of `helpBefore`.
double GetEndTimeAfterBooster(const PlayerIncubatorData& incubator, double helpBefore, double helpNow);

int GetInstantHatchingCost(unsigned eggPID, const UserBoosterData& boosters, const UserData& user);  // gems
int GetSkipCost(const PlayerIncubatorData& incubator, const UserData& user);  // for the remaining time; gems

// `incubator` is null if the player has no such incubator.
Objection WhyNotIncubate(const PlayerIncubatorData* incubator, unsigned eggPID, const UserCurrencyData& purse);
Objection WhyNotHatch(const PlayerIncubatorData* incubator);
Objection WhyNotSkip(const PlayerIncubatorData* incubator, const UserCurrencyData& purse, const UserData& user);
Objection WhyNotHatchAtOnce(unsigned eggPID, int cost, const UserCurrencyData& purse);
Objection WhyNotSellEggs(unsigned eggPID, int count, const UserCurrencyData& purse);

// ---- Runes ----

inline constexpr int kRunesForOneBetter = 3;  // of the same type, and one rarity lower
Objection WhyNotCraftRune(RuneType type, ContentRarity rarity, int count, const UserCurrencyData& purse);

// The runes that creatures wear, and the price of keeping them when the creatures leave.
struct WornRunes {
    std::vector<const ContentRuneData*> runes;
    int costType = 0;  // a ZXObjectType: the currency of the first rune's price
    int cost = 0;      // for all runes
};
WornRunes GetWornRunes(std::span<const std::shared_ptr<MonsterInitData>> monsters);

}  // namespace UtilityMethods
}  // namespace game
