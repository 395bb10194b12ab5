/*
 * Holds the rules for hatching and selling eggs and for crafting and removing runes. Some
 * functions work out times and costs; the WhyNot functions use these to return the error that
 * forbids an action, or an empty Objection if it is allowed. Nothing here changes a record, so the
 * caller carries out the action after the check.
 */
#include "data/rules/nests_and_runes.h"

#include <algorithm>
#include <cstdint>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "core/clock/timer_manager.h"
#include "data/records/monster_init_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/prices.h"
#include "data/rules/shop_rules.h"
#include "data/util/object_type.h"
#include "engine/base/number.h"

namespace game::UtilityMethods {
namespace {

constexpr BoosterType kBooster = BoosterType::HalfHatchingTime;

// Rounds up to a whole number: with an effect of 0.5, a time of 25 becomes 13.
double WithBooster(double time) {
    return engine::CeilToInt(GetActivateBoosterEffectValue(kBooster) * float(time));
}

}  // namespace

// ---- Eggs ----

double GetHatchingTime(unsigned eggPID, const UserBoosterData& boosters) {
    const double time = GetEggIncubationTime(eggPID);
    return boosters.IsBoosterActivated(kBooster) ? WithBooster(time) : time;
}

// Never shorter than if the booster had helped all the time, and never longer than without it: however often a client
// says that it begins.
double GetEndTimeAfterBooster(const PlayerIncubatorData& incubator, bool begins) {
    const double left = incubator.TimeRemaining(), effect = GetActivateBoosterEffectValue(kBooster);
    // A finished egg keeps its end time. An effect of 0 or less would make the division below
    // meaningless.
    if (left <= 0 || effect <= 0) return incubator.EndTime;
    const double time = GetEggIncubationTime(incubator.EggPID), start = incubator.StartTime;
    // EndTime - left is the present moment. With 100 left and an effect of 0.5, the egg needs 50
    // more when the booster begins; with 50 left when it ends, it needs 100 again.
    const double end = incubator.EndTime - left + (begins ? left * effect : left / effect);
    // For a time of 100 and an effect of 0.5, the end stays between start + 50 and start + 100.
    // The min and max keep the bounds in order even if the effect is above 1, as std::clamp
    // requires.
    return std::clamp(end, start + std::min(WithBooster(time), time), start + std::max(WithBooster(time), time));
}

int GetInstantHatchingCost(unsigned eggPID, const UserBoosterData& boosters, const UserData& user) {
    // The egg isn't in an incubator yet, so the player pays for its whole hatching time, which an
    // active booster shortens.
    return GetEggIncubationSkipCost(GetHatchingTime(eggPID, boosters), user);
}

int GetSkipCost(const PlayerIncubatorData& incubator, const UserData& user) {
    const double left = incubator.TimeRemaining();
    return left > 0 ? GetEggIncubationSkipCost(left, user) : 0;
}

Objection WhyNotIncubate(const PlayerIncubatorData* incubator, unsigned eggPID, const UserCurrencyData& purse) {
    if (!incubator || incubator->InUse()) return ErrorType::IncubateInvalidIncubator;
    if (purse.GetCurrency(ZXObjectType::Egg, eggPID) < 1) return ErrorType::IncubateInsufficientCurrency;
    return {};
}

Objection WhyNotHatch(const PlayerIncubatorData* incubator) {
    if (!incubator || !incubator->InUse()) return ErrorType::IncubateInvalidIncubator;
    if (incubator->TimeRemaining() > 0) return ErrorType::IncubateTimeSpoof;
    return {};
}

Objection WhyNotSkip(const PlayerIncubatorData* incubator, const UserCurrencyData& purse, const UserData& user) {
    if (!incubator || !incubator->InUse()) return ErrorType::IncubateInvalidIncubator;
    // Once the time is up the cost is 0, so an empty purse is enough.
    if (purse.HardCurrency < GetSkipCost(*incubator, user)) return ErrorType::IncubateInsufficientCurrency;
    return {};
}

Objection WhyNotHatchAtOnce(unsigned eggPID, int cost, const UserCurrencyData& purse) {
    if (purse.HardCurrency < cost || purse.GetCurrency(ZXObjectType::Egg, eggPID) < 1)
        return ErrorType::IncubateInsufficientCurrency;
    return {};
}

Objection WhyNotSellEggs(unsigned eggPID, int count, const UserCurrencyData& purse) {
    const auto* egg = ContentLayer::GetDataObject<ContentSubCurrencyData>(eggPID);
    const bool is_egg = egg && egg->SubCurrencyType == SubCurrencyType::Egg;
    // The count needs its own check: a count of -5 would pass the comparison with the purse.
    if (!is_egg || !CanEggBeSold(eggPID) || count < 1 || purse.GetCurrency(ZXObjectType::Egg, eggPID) < count)
        return ErrorType::InsufficientCurrency;
    return {};
}

// ---- Runes ----

Objection WhyNotCraftRune(RuneType type, ContentRarity rarity, int count, const UserCurrencyData& purse) {
    const unsigned wanted = ContentRuneData::GetRunePID(type, rarity);
    // A rune is made from runes of the same type that are one rarity lower. A PID of 0 for either
    // of them rules out the craft.
    const unsigned source = ContentRuneData::GetRunePID(type, ContentRarity(int(rarity) - 1));
    const bool exists = wanted != 0 && source != 0 && count > 0;
    // Multiplies in 64 bits, since a huge count could overflow an int and make the price look
    // affordable.
    if (!exists || purse.GetCurrency(ZXObjectType::Rune, source) < std::int64_t(count) * kRunesForOneBetter)
        return ErrorType::CraftInsufficientCurrency;
    return {};
}

WornRunes GetWornRunes(std::span<const std::shared_ptr<MonsterInitData>> monsters) {
    WornRunes worn;
    for (const auto& monster : monsters)
        for (const ContentRuneData* rune : monster->Runes()) {
            // An empty rune slot is null.
            if (!rune) continue;
            worn.runes.push_back(rune);
            worn.cost += rune->RemovalCostValue;
        }
    // The total has a single currency, taken from the first rune. Without runes it keeps its
    // default.
    if (!worn.runes.empty()) worn.costType = worn.runes.front()->_RemovalCostType;
    return worn;
}

}  // namespace game::UtilityMethods
