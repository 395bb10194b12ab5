/*
 * Works out how long eggs take when a booster may run out before they are ready, prices the wait
 * in gems, and names the error that forbids an action. Prices are computed from times that already
 * include the booster. The WhyNot functions return the first objection they find and leave all
 * records as they are, so the caller must take the payment and make the change itself.
 */
#include "data/monsters/incubators_and_runes.h"

#include <algorithm>
#include <cstdint>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "data/records/monster_init_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/prices.h"
#include "data/rules/shop_rules.h"
#include "engine/base/number.h"
#include "online/clock/timer_manager.h"

namespace game::UtilityMethods {
namespace {

constexpr BoosterType kBooster = BoosterType::HalfHatchingTime;

// Stops at 0 once the booster has expired, which WithBooster() takes as no help.
double HelpLeft(const UserBoosterData& boosters) {
    const double end = boosters.GetExpiryTimeOfActiveBooster(GetBoosterPID(kBooster));
    return std::max(0.0, end - TimerManager::GetTime());
}

// Returns how long an egg takes if the booster is active for the first `help` seconds.
double WithBooster(double time, double help) {
    // The effect is the share of the time that remains under the booster. At 0.5, an egg of 100
    // seconds with 60 seconds of help is ready after 50. If the help lasts only 20 seconds, it
    // covers 20 / 0.5 = 40, so the egg takes 20 + 100 - 40 = 80.
    const double effect = GetActivateBoosterEffectValue(kBooster);
    const double all_helped = engine::CeilToInt(float(effect * time));
    if (help <= 0) return time;
    return all_helped <= help ? all_helped : help + time - help / effect;
}

// The inverse of WithBooster(): returns how long the egg takes without the booster.
double WithoutBooster(double time, double help) {
    // At an effect of 0.5, 80 seconds with 20 of them helped become 60 + 40 = 100.
    const double effect = GetActivateBoosterEffectValue(kBooster), helped = std::min(time, help);
    return effect > 0 ? time - helped + helped / effect : time;
}

}  // namespace

// ---- Eggs ----

double GetHatchingTime(unsigned eggPID, const UserBoosterData& boosters) {
    return WithBooster(GetEggIncubationTime(eggPID), HelpLeft(boosters));
}

double GetEndTimeAfterBooster(const PlayerIncubatorData& incubator, double helpBefore, double helpNow) {
    const double left = incubator.TimeRemaining();
    if (left <= 0) return incubator.EndTime;
    // `EndTime - left` is the present moment; only the time after it is converted, first to time
    // without help, then to time with the new help.
    return incubator.EndTime - left + WithBooster(WithoutBooster(left, helpBefore), helpNow);
}

int GetInstantHatchingCost(unsigned eggPID, const UserBoosterData& boosters, const UserData& user) {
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
    // A finished egg costs 0 here, so an empty purse doesn't stop the player.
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
    // Without the test for `count < 1`, zero or a negative count would pass the comparison with
    // the purse.
    if (!is_egg || !CanEggBeSold(eggPID) || count < 1 || purse.GetCurrency(ZXObjectType::Egg, eggPID) < count)
        return ErrorType::InsufficientCurrency;
    return {};
}

// ---- Runes ----

Objection WhyNotCraftRune(RuneType type, ContentRarity rarity, int count, const UserCurrencyData& purse) {
    const unsigned wanted = ContentRuneData::GetRunePID(type, rarity);
    const unsigned source = ContentRuneData::GetRunePID(type, ContentRarity(int(rarity) - 1));
    const bool exists = wanted != 0 && source != 0 && count > 0;
    // Two runes need 2 * 3 = 6 of the rarity below. The product is 64 bits wide, since a count of
    // 1,000,000,000 would overflow an int and could seem affordable.
    if (!exists || purse.GetCurrency(ZXObjectType::Rune, source) < std::int64_t(count) * kRunesForOneBetter)
        return ErrorType::CraftInsufficientCurrency;
    return {};
}

WornRunes GetWornRunes(std::span<const std::shared_ptr<MonsterInitData>> monsters) {
    WornRunes worn;
    for (const auto& monster : monsters)
        for (const ContentRuneData* rune : monster->Runes()) {
            if (!rune) continue;
            worn.runes.push_back(rune);
            worn.cost += rune->RemovalCostValue;
        }
    // Without runes, both the currency and the cost stay 0.
    if (!worn.runes.empty()) worn.costType = worn.runes.front()->_RemovalCostType;
    return worn;
}

}  // namespace game::UtilityMethods
