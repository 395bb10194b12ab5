#include "data/records/user_currency_data.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/global.h"
#include "core/clock/timer_manager.h"
#include "data/util/helpers.h"
#include "data/util/object_type.h"
#include "data/util/time_text.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "shop/shop_utilities.h"

namespace game {
namespace {

// Where each kind of currency is held: a plain amount or counts by PID.
struct Kind {
    int type;
    Property<int> UserCurrencyData::*amount;
    PIDCounts UserCurrencyData::*counts;
    bool compares = true;  // HasSufficientCurrency knows it,
    bool any = true;       // and HasCurrencyOfType
};
using User = UserCurrencyData;
constexpr Kind kKinds[] = {
    {ZXObjectType::GachaTicket, nullptr, &User::GachaTickets},
    {ZXObjectType::SoftCurrency, &User::SoftCurrency, nullptr},
    {ZXObjectType::HardCurrency, &User::HardCurrency, nullptr},
    {ZXObjectType::Consumable, nullptr, &User::SubData},
    {ZXObjectType::ManaStone, nullptr, &User::SubData},
    {ZXObjectType::Rune, nullptr, &User::SubData},
    {ZXObjectType::FactionToken, &User::FactionToken, nullptr},
    {ZXObjectType::MonsterToken, nullptr, &User::MonsterTokens},
    {ZXObjectType::RaidTicket, &User::RaidTicket, nullptr},
    {ZXObjectType::SeasonalSummon, &User::SeasonalSummon, nullptr, true, false},
    {ZXObjectType::SeasonalBoost, &User::SeasonalBoost, nullptr, true, false},
    {ZXObjectType::Egg, nullptr, &User::SubData, true, false},
    {ZXObjectType::NewGachaTicket, nullptr, &User::SubData, false, false},
};

const Kind* FindKind(int type) {
    const Kind* found = std::ranges::find(kKinds, type, &Kind::type);
    return found == std::end(kKinds) ? nullptr : found;
}

const GachaRollTime* FindRoll(const User& user, unsigned pid) {
    const auto found = std::ranges::find(*user.GachaRollTimes, pid, &GachaRollTime::GachaPID);
    return found == user.GachaRollTimes->end() ? nullptr : &*found;
}

double TimeUntil(double time) {
    return std::max(0.0, time - TimerManager::GetTime());
}

}  // namespace

// ---- Amounts ----

int User::GetCurrency(int type, unsigned pid) const {
    const Kind* kind = FindKind(type);
    if (kind) return kind->amount ? *(this->*kind->amount) : GetCount(this->*kind->counts, pid);
    engine::LogError("invalid type passed to CurrencyData.GetCurrency '" + engine::ToText(type) + "'");
    return 0;
}

bool User::HasSufficientCurrency(int type, int amount, unsigned pid) const {
    if (type == ZXObjectType::Ad || type == ZXObjectType::Free) return true;
    const Kind* kind = FindKind(type);
    if (kind && kind->compares)
        return kind->amount ? this->*kind->amount >= amount : HasCount(this->*kind->counts, pid, amount);
    engine::LogError("invalid type passed to CurrencyData.HasSufficientCurrency");
    return false;
}

bool User::HasCurrencyOfType(int type) const {
    const Kind* kind = FindKind(type);
    if (!kind || !kind->any) {
        engine::LogError("invalid type passed to CurrencyData.HasCurrencyOfType");
        return false;
    }
    if (kind->amount) return this->*kind->amount > 0;
    const bool mixed = kind->counts == &User::SubData;  // with other kinds: the class of the content decides
    return std::ranges::any_of(this->*kind->counts, [&](const auto& entry) {
        if (entry.second.Count <= 0) return false;
        const ContentDataObject* content = mixed ? ContentLayer::GetDataObject(entry.first) : nullptr;
        return !mixed || (content && engine::TypeOfObject(*content).Name() == ZXObjectType::GetContentType(type));
    });
}

int User::GetRuneCount(RuneType runeType, ContentRarity rarity) const {
    return GetCurrency(ZXObjectType::Rune, ContentRuneData::GetRunePID(runeType, rarity));
}

std::string User::GetCurrencyAbbrev(int type, unsigned pid) const {
    return UtilityMethods::GetLocalisedNumberAbbreviation(GetCurrency(type, pid));
}

void User::AddSubCurrency(unsigned pid, int count, std::string_view type) {
    AddCount(SubData, pid, count);
    NotifyPropertyChanged(type);
}
void User::RemoveSubCurrency(unsigned pid, int count, std::string_view type) {
    RemoveCount(SubData, pid, count);
    NotifyPropertyChanged(type);
}
void User::AddMonsterToken(unsigned pid, int count) {
    AddCount(MonsterTokens, pid, count);
    NotifyPropertyChanged("MonsterTokens");
}
void User::RemoveMonsterTokens(unsigned pid, int count) {
    RemoveCount(MonsterTokens, pid, count);
    NotifyPropertyChanged("MonsterTokens");
}
void User::AddGachaTickets(unsigned pid, int count) {
    AddCount(GachaTickets, pid, count);
    NotifyPropertyChanged("GachaTickets");
}
void User::RemoveGachaTickets(unsigned pid, int count) {
    RemoveCount(GachaTickets, pid, count);
    NotifyPropertyChanged("GachaTickets");
}

// ---- The daily bonus ----

// After the free one, an advert gives another.
DailyBonusCanPlayResult User::CanPlayDailyBonus() const {
    if (TimerManager::GetTime() > DailyBonusRefreshTime()) return DailyBonusCanPlayResult::True;
    return LastDailyBonusAdTime < LastDailyBonusTime ? DailyBonusCanPlayResult::Ad : DailyBonusCanPlayResult::False;
}
double User::DailyBonusRefreshTime() const {
    return LastDailyBonusTime + Global::GConfig->DailyBonusRefreshTime;
}
double User::TimeUntilDailyBonusRefresh() const {
    return TimeUntil(DailyBonusRefreshTime());
}

// ---- Gachas ----

GachaCanPlayResult User::CanPlayGacha(unsigned pid) const {
    const auto* gacha = ContentLayer::GetDataObject<ContentGachaData>(pid);
    return gacha ? CanPlayGacha(*gacha) : GachaCanPlayResult::Skip;
}

GachaCanPlayResult User::CanPlayGacha(const ContentGachaData& gachaData) const {
    const bool daily = gachaData.Type == GachaType::Daily;
    if (!daily && gachaData.Type != GachaType::Weekly) return GachaCanPlayResult::Skip;
    const double refresh = daily ? DailyGachaRefreshTime(gachaData.PID) : WeeklyGachaRefreshTime(gachaData.PID);
    if (TimerManager::GetTime() > refresh) return GachaCanPlayResult::Free;
    return GachaAdAvailable(gachaData.PID) ? GachaCanPlayResult::Ad : GachaCanPlayResult::Skip;
}

bool User::GachaAdAvailable(unsigned pid) const {
    const GachaRollTime* roll = FindRoll(*this, pid);
    return !roll || roll->LastAdRollTime < roll->LastRollTime;
}
std::int64_t User::GetLastGachaRoll(unsigned pid) const {
    const GachaRollTime* roll = FindRoll(*this, pid);
    return roll ? roll->LastRollTime : 0;
}
std::int64_t User::GetLastFreeGachaRoll(unsigned pid) const {
    const GachaRollTime* roll = FindRoll(*this, pid);
    return roll ? roll->LastFreeRollTime : 0;
}
double User::DailyGachaRefreshTime(unsigned pid) const {
    return double(GetLastFreeGachaRoll(pid)) + Global::GConfig->GachaDailyRefreshTime;
}
double User::WeeklyGachaRefreshTime(unsigned pid) const {
    return double(GetLastGachaRoll(pid)) + Global::GConfig->GachaWeeklyRefreshTime;
}
double User::TimeUntilDailyGachaRefresh(unsigned pid) const {
    return TimeUntil(DailyGachaRefreshTime(pid));
}
double User::TimeUntilWeeklyGachaRefresh(unsigned pid) const {
    return TimeUntil(WeeklyGachaRefreshTime(pid));
}

void User::GachaRoll(unsigned pid, std::int64_t time, bool free, bool ad) {
    if (!FindRoll(*this, pid)) GachaRollTimes->push_back({.GachaPID = pid});
    GachaRollTime& roll = *std::ranges::find(*GachaRollTimes, pid, &GachaRollTime::GachaPID);
    if (free) roll.LastFreeRollTime = time;
    if (ad) roll.LastAdRollTime = time;
    roll.LastRollTime = time;
}

void User::ResetGachaRoll(unsigned pid) {
    std::erase_if(*GachaRollTimes, [&](const GachaRollTime& roll) { return roll.GachaPID == pid; });
}

// ---- The shop ----

bool User::HasPurchasedBundle(int oneTimePurchaseID) const {
    return std::ranges::find(*PurchasedBundles, oneTimePurchaseID) != PurchasedBundles->end();
}
void User::MarkBundlePurchased(int oneTimePurchaseID) {
    UtilityMethods::AddUnique(*PurchasedBundles, oneTimePurchaseID);
}

bool User::CanPurchaseDailyItem(int index) const {
    const auto bought = std::ranges::find(*DailyStorePurchases, index, &DailyStorePurchaseData::Index);
    return bought == DailyStorePurchases->end() || bought->LastPurchaseTime < ShopUtilities::GetTimeBlock();
}
void User::MarkDailyItemPurchased(int index) {
    auto bought = std::ranges::find(*DailyStorePurchases, index, &DailyStorePurchaseData::Index);
    if (bought == DailyStorePurchases->end()) bought = DailyStorePurchases->insert(bought, {.Index = index});
    bought->LastPurchaseTime = TimerManager::GetTime();
}

}  // namespace game
