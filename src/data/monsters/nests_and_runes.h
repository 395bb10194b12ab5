#pragma once
// What hatching an egg and forging a rune takes: time, price, and whether the player may. The screens ask here before
// they offer it, and the server before it does it.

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

// Why not; none when he may.
using Objection = std::optional<ErrorType>;

namespace UtilityMethods {

// ---- Eggs ----

double GetHatchingTime(unsigned eggPID, const UserBoosterData& boosters);  // seconds; less while a booster helps
// When the egg is ready, now that the booster will help for so many seconds, and no longer for as many as before.
double GetEndTimeAfterBooster(const PlayerIncubatorData& incubator, double helpBefore, double helpNow);

int GetInstantHatchingCost(unsigned eggPID, const UserBoosterData& boosters, const UserData& user);  // gems
int GetSkipCost(const PlayerIncubatorData& incubator, const UserData& user);  // for the rest of the time; gems

// An incubator can be null: there is none.
Objection WhyNotIncubate(const PlayerIncubatorData* incubator, unsigned eggPID, const UserCurrencyData& purse);
Objection WhyNotHatch(const PlayerIncubatorData* incubator);
Objection WhyNotSkip(const PlayerIncubatorData* incubator, const UserCurrencyData& purse, const UserData& user);
Objection WhyNotHatchAtOnce(unsigned eggPID, int cost, const UserCurrencyData& purse);
Objection WhyNotSellEggs(unsigned eggPID, int count, const UserCurrencyData& purse);

// ---- Runes ----

inline constexpr int kRunesForOneBetter = 3;  // of the same type, one strength below
Objection WhyNotCraftRune(RuneType type, ContentRarity rarity, int count, const UserCurrencyData& purse);

// What creatures wear, and what it costs to keep that when they leave.
struct WornRunes {
    std::vector<const ContentRuneData*> runes;
    int costType = 0;  // a ZXObjectType: that of the first rune
    int cost = 0;      // of all
};
WornRunes GetWornRunes(std::span<const std::shared_ptr<MonsterInitData>> monsters);

}  // namespace UtilityMethods
}  // namespace game
