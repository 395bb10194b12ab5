/*
 * Tells how much of a currency the player holds and which timed offers are open to them now. The
 * table kKinds leads from a type to the member that stores it, so the amount functions share one
 * lookup, FindKind(). The other checks compare server time with the time of the last use: of the
 * daily bonus, of a gacha's rolls, of a slot in the daily shop. GachaRoll() and
 * MarkDailyItemPurchased() record those times. Functions that add, remove or record don't call the
 * checks themselves, so a caller has to ask first.
 */
#include "data/records/user_currency_data.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/gachas.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/types/object_type.h"
#include "content/util/helpers.h"
#include "content/util/time_text.h"
#include "data/rules/shop_utilities.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "online/clock/timer_manager.h"

namespace game {
namespace {

// Where each type of currency is stored: as a single amount, or as counts by PID.
struct Kind {
    int type;
    // Each row of kKinds sets exactly one of `amount` and `counts`. The functions below use
    // `counts` without a test as soon as `amount` is null, so a row with neither would break them.
    Property<int> UserCurrencyData::* amount;
    PIDCounts UserCurrencyData::* counts;
    bool compares = true;  // whether HasSufficientCurrency supports this type
    bool any = true;       // whether HasCurrencyOfType supports this type
};
using Purse = UserCurrencyData;
// NewGachaTicket has both flags off: GetCurrency() can read it, but the other two functions log an
// error and return false.
constexpr Kind kKinds[] = {
    {ZXObjectType::GachaTicket, nullptr, &Purse::GachaTickets},
    {ZXObjectType::SoftCurrency, &Purse::SoftCurrency, nullptr},
    {ZXObjectType::HardCurrency, &Purse::HardCurrency, nullptr},
    {ZXObjectType::Consumable, nullptr, &Purse::SubData},
    {ZXObjectType::ManaStone, nullptr, &Purse::SubData},
    {ZXObjectType::Rune, nullptr, &Purse::SubData},
    {ZXObjectType::FactionToken, &Purse::FactionToken, nullptr},
    {ZXObjectType::MonsterToken, nullptr, &Purse::MonsterTokens},
    {ZXObjectType::RaidTicket, &Purse::RaidTicket, nullptr},
    {ZXObjectType::SeasonalSummon, &Purse::SeasonalSummon, nullptr, true, false},
    {ZXObjectType::SeasonalBoost, &Purse::SeasonalBoost, nullptr, true, false},
    {ZXObjectType::Egg, nullptr, &Purse::SubData, true, false},
    {ZXObjectType::NewGachaTicket, nullptr, &Purse::SubData, false, false},
};

const Kind* FindKind(int type) {
    const Kind* found = std::ranges::find(kKinds, type, &Kind::type);
    return found == std::end(kKinds) ? nullptr : found;
}

// The pointer goes into the vector GachaRollTimes, so it holds only until a record is inserted or
// erased.
const GachaRollTime* FindRoll(const Purse& purse, unsigned pid) {
    const auto found = std::ranges::find(*purse.GachaRollTimes, pid, &GachaRollTime::GachaPID);
    return found == purse.GachaRollTimes->end() ? nullptr : &*found;
}

// Stops at 0 once the time has passed: for a target of 500 at time 620 it gives 0, not -120.
double TimeUntil(double time) {
    return std::max(0.0, time - TimerManager::GetTime());
}

}  // namespace

// ---- Amounts ----

int UserCurrencyData::GetCurrency(int type, unsigned pid) const {
    const Kind* kind = FindKind(type);
    // The flags `compares` and `any` don't matter here: whatever has a row can be read.
    if (kind) return kind->amount ? *(this->*kind->amount) : GetCount(this->*kind->counts, pid);
    engine::LogError("invalid type passed to CurrencyData.GetCurrency '" + engine::ToText(type) + "'");
    return 0;
}

bool UserCurrencyData::HasSufficientCurrency(int type, int amount, unsigned pid) const {
    // Neither type has a row in kKinds, so this must come before the lookup, or they would end in
    // the error below.
    if (type == ZXObjectType::Ad || type == ZXObjectType::Free) return true;
    const Kind* kind = FindKind(type);
    if (kind && kind->compares)
        return kind->amount ? this->*kind->amount >= amount : HasCount(this->*kind->counts, pid, amount);
    engine::LogError("invalid type passed to CurrencyData.HasSufficientCurrency");
    return false;
}

bool UserCurrencyData::HasCurrencyOfType(int type) const {
    const Kind* kind = FindKind(type);
    if (!kind || !kind->any) {
        engine::LogError("invalid type passed to CurrencyData.HasCurrencyOfType");
        return false;
    }
    if (kind->amount) return this->*kind->amount > 0;
    const bool mixed = kind->counts == &Purse::SubData;  // several types share SubData: check each item's type
    return std::ranges::any_of(this->*kind->counts, [&](const auto& entry) {
        // Being in the map isn't enough: an entry with a count of 0 doesn't make the player an
        // owner.
        if (entry.second.Count <= 0) return false;
        // In SubData, an item whose PID has no content record matches no type. The other maps hold
        // a single type each, so they need no lookup.
        const ContentDataObject* content = mixed ? ContentLayer::GetDataObject(entry.first) : nullptr;
        return !mixed || (content && engine::TypeOfObject(*content).Name() == ZXObjectType::GetContentType(type));
    });
}

// Type and rarity together lead to one PID, so this reads a single entry of SubData.
int UserCurrencyData::GetRuneCount(RuneType runeType, ContentRarity rarity) const {
    return GetCurrency(ZXObjectType::Rune, ContentRuneData::GetRunePID(runeType, rarity));
}

std::string UserCurrencyData::GetCurrencyAbbrev(int type, unsigned pid) const {
    return UtilityMethods::GetLocalisedNumberAbbreviation(GetCurrency(type, pid));
}

// SubData is a plain map and not a Property, so the change is announced by hand, after the map has
// its new count. The same goes for MonsterTokens and GachaTickets below.
void UserCurrencyData::AddSubCurrency(unsigned pid, int count, std::string_view type) {
    AddCount(SubData, pid, count);
    NotifyPropertyChanged(type);
}
void UserCurrencyData::RemoveSubCurrency(unsigned pid, int count, std::string_view type) {
    RemoveCount(SubData, pid, count);
    NotifyPropertyChanged(type);
}
void UserCurrencyData::AddMonsterToken(unsigned pid, int count) {
    AddCount(MonsterTokens, pid, count);
    NotifyPropertyChanged("MonsterTokens");
}
void UserCurrencyData::RemoveMonsterTokens(unsigned pid, int count) {
    RemoveCount(MonsterTokens, pid, count);
    NotifyPropertyChanged("MonsterTokens");
}
void UserCurrencyData::AddGachaTickets(unsigned pid, int count) {
    AddCount(GachaTickets, pid, count);
    NotifyPropertyChanged("GachaTickets");
}
void UserCurrencyData::RemoveGachaTickets(unsigned pid, int count) {
    RemoveCount(GachaTickets, pid, count);
    NotifyPropertyChanged("GachaTickets");
}

// ---- The daily bonus ----

// After the free daily bonus, the player can get another one by watching an ad.
DailyBonusCanPlayResult UserCurrencyData::CanPlayDailyBonus() const {
    if (TimerManager::GetTime() > DailyBonusRefreshTime()) return DailyBonusCanPlayResult::True;
    // With a bonus at 1000 and the last ad at 400, the ad is on offer. After an ad at 1100 the
    // answer is False until the refresh time has passed.
    return LastDailyBonusAdTime < LastDailyBonusTime ? DailyBonusCanPlayResult::Ad : DailyBonusCanPlayResult::False;
}
double UserCurrencyData::DailyBonusRefreshTime() const {
    return LastDailyBonusTime + Global::GConfig->DailyBonusRefreshTime;
}
double UserCurrencyData::TimeUntilDailyBonusRefresh() const {
    return TimeUntil(DailyBonusRefreshTime());
}

// ---- Gachas ----

GachaCanPlayResult UserCurrencyData::CanPlayGacha(unsigned pid) const {
    const auto* gacha = ContentLayer::GetDataObject<ContentGachaData>(pid);
    return gacha ? CanPlayGacha(*gacha) : GachaCanPlayResult::Skip;
}

GachaCanPlayResult UserCurrencyData::CanPlayGacha(const ContentGachaData& gachaData) const {
    const bool daily = gachaData.Type == GachaType::Daily;
    if (!daily && gachaData.Type != GachaType::Weekly) return GachaCanPlayResult::Skip;
    // The daily wait runs from the last free roll, but the weekly wait from the last roll of
    // whatever kind, because GachaRoll() sets LastRollTime in each case.
    const double refresh = daily ? DailyGachaRefreshTime(gachaData.PID) : WeeklyGachaRefreshTime(gachaData.PID);
    if (TimerManager::GetTime() > refresh) return GachaCanPlayResult::Free;
    // Free is tested first, so an ad is offered only while the player still has to wait for the
    // free roll.
    return GachaAdAvailable(gachaData.PID) ? GachaCanPlayResult::Ad : GachaCanPlayResult::Skip;
}

bool UserCurrencyData::GachaAdAvailable(unsigned pid) const {
    const GachaRollTime* roll = FindRoll(*this, pid);
    // Both times are starts of days. After an ad roll they are equal, which closes the offer until
    // a roll on a later day moves LastRollTime ahead.
    return !roll || roll->LastAdRollTime < roll->LastRollTime;
}
std::int64_t UserCurrencyData::GetLastGachaRoll(unsigned pid) const {
    const GachaRollTime* roll = FindRoll(*this, pid);
    // Without a record the last roll counts as 0, so the refresh time is then just the configured
    // wait.
    return roll ? roll->LastRollTime : 0;
}
std::int64_t UserCurrencyData::GetLastFreeGachaRoll(unsigned pid) const {
    const GachaRollTime* roll = FindRoll(*this, pid);
    return roll ? roll->LastFreeRollTime : 0;
}
double UserCurrencyData::DailyGachaRefreshTime(unsigned pid) const {
    return double(GetLastFreeGachaRoll(pid)) + Global::GConfig->GachaDailyRefreshTime;
}
double UserCurrencyData::WeeklyGachaRefreshTime(unsigned pid) const {
    return double(GetLastGachaRoll(pid)) + Global::GConfig->GachaWeeklyRefreshTime;
}
double UserCurrencyData::TimeUntilDailyGachaRefresh(unsigned pid) const {
    return TimeUntil(DailyGachaRefreshTime(pid));
}
double UserCurrencyData::TimeUntilWeeklyGachaRefresh(unsigned pid) const {
    return TimeUntil(WeeklyGachaRefreshTime(pid));
}

void UserCurrencyData::GachaRoll(unsigned pid, std::int64_t time, bool free, bool ad) {
    auto roll = std::ranges::find(*GachaRollTimes, pid, &GachaRollTime::GachaPID);
    // Inserting can move the vector's elements, so `roll` must be taken again from the result of
    // insert().
    if (roll == GachaRollTimes->end()) roll = GachaRollTimes->insert(roll, {.GachaPID = pid});
    const std::int64_t day = time - time % 86400;  // whole days, so that an ad gives only one roll a day
    // The free roll keeps its exact time, unlike the other two. At 200000, `day` is 200000 - 27200
    // = 172800, so LastFreeRollTime becomes 200000 and LastRollTime 172800.
    if (free) roll->LastFreeRollTime = time;
    if (ad) roll->LastAdRollTime = day;
    roll->LastRollTime = day;
}

void UserCurrencyData::ResetGachaRoll(unsigned pid) {
    // Drops the whole record, so the times of free and ad rolls are forgotten too.
    std::erase_if(*GachaRollTimes, [&](const GachaRollTime& roll) { return roll.GachaPID == pid; });
}

// ---- The shop ----

bool UserCurrencyData::HasPurchasedBundle(int oneTimePurchaseID) const {
    return engine::Contains(*PurchasedBundles, oneTimePurchaseID);
}
void UserCurrencyData::MarkBundlePurchased(int oneTimePurchaseID) {
    UtilityMethods::AddUnique(*PurchasedBundles, oneTimePurchaseID);
}

bool UserCurrencyData::CanPurchaseDailyItem(int index, int dayAdjustment) const {
    const auto bought = std::ranges::find(*DailyStorePurchases, index, &DailyStorePurchaseData::Index);
    // Suppose the block starts at 86400, a day lasts 86400 and the item was bought at 90000. For
    // today, 90000 < 86400 fails, so it is sold out. With a `dayAdjustment` of 1, `begin` is
    // 172800 and it can be bought.
    const double begin = ShopUtilities::GetTimeBlock() + dayAdjustment * Global::GConfig->DailyBonusRefreshTime;
    return bought == DailyStorePurchases->end() || bought->LastPurchaseTime < begin;
}
void UserCurrencyData::MarkDailyItemPurchased(int index) {
    auto bought = std::ranges::find(*DailyStorePurchases, index, &DailyStorePurchaseData::Index);
    // There is one entry per slot: a later purchase overwrites the time of the earlier one.
    if (bought == DailyStorePurchases->end()) bought = DailyStorePurchases->insert(bought, {.Index = index});
    bought->LastPurchaseTime = TimerManager::GetTime();
}

}  // namespace game
