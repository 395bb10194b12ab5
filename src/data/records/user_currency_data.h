#pragma once
// The player's currencies, and what they have used of limited offers: free rolls, the daily shop, bundles sold once.
//
// Types of currency are ZXObjectTypes. Some are a single amount. Others consist of many items, each with its own PID.

#include "content/catalogue/items.h"
#include "content/types/rollable_data.h"
#include "core/record/data_object.h"
#include "data/records/pid_map.h"

namespace game {

class ContentGachaData;

// Whole seconds of server time; 0: never. Each is the start of the day on which the player rolled. LastFreeRollTime can
// be later if rolls become free again in less than a day (see PlayTime in server/gacha/dev_server_gacha.cpp).
struct GachaRollTime {
    unsigned GachaPID = 0;
    std::int64_t LastRollTime = 0, LastFreeRollTime = 0, LastAdRollTime = 0;
    DESCRIBE(GachaRollTime, fields(GachaPID, LastRollTime, LastFreeRollTime, LastAdRollTime))
};

struct PAUSeenPair {
    unsigned PID = 0;
    double Time = 0;  // server time
    DESCRIBE(PAUSeenPair, fields(PID, Time))
};

struct DailyStorePurchaseData {
    int Index = 0;  // the slot in the shop
    double LastPurchaseTime = 0;
    DESCRIBE(DailyStorePurchaseData, fields(Index, LastPurchaseTime))
};

enum class DailyBonusCanPlayResult { True, Ad, False };
enum class GachaCanPlayResult { Free, Ticket, Ad, Skip };

class UserCurrencyData final : public BaseDataObject<UserCurrencyData>, public IRollableConditionalData {
public:
    Property<int> SoftCurrency{this, "SoftCurrency"};
    Property<int> HardCurrency{this, "HardCurrency"};
    Property<int> FactionToken{this, "FactionToken"};
    Property<int> RaidTicket{this, "RaidTicket"};
    Property<int> SeasonalSummon{this, "SeasonalSummon"};
    Property<int> SeasonalBoost{this, "SeasonalBoost"};
    PIDCounts SubData;  // consumables, mana stones, runes, eggs and NewGachaTickets, all in one map
    PIDCounts MonsterTokens, GachaTickets;

    // ---- Amounts ----

    // These functions use the PID only for types with many items. For an unsupported type (see kKinds in the .cpp),
    // they return 0 or false, and log an error.
    int GetCurrency(int type, unsigned pid) const;
    bool HasSufficientCurrency(int type, int amount, unsigned pid) const;  // always true for an Ad, and for Free
    bool HasCurrencyOfType(int type) const;
    int GetRuneCount(RuneType runeType, ContentRarity rarity) const;
    std::string GetCurrencyAbbrev(int type, unsigned pid) const;  // as the player reads it: "12.3K"

    // `type` is the class of the item's content record, such as "ContentConsumableData" (see
    // ZXObjectType::GetContentType). Observers get it as the name of the changed property.
    void AddSubCurrency(unsigned pid, int count, std::string_view type);
    void RemoveSubCurrency(unsigned pid, int count, std::string_view type);
    template <class T>
    void AddSubCurrency(unsigned pid, int count) {
        AddSubCurrency(pid, count, engine::TypeOf<T>().Name());
    }
    template <class T>
    void RemoveSubCurrency(unsigned pid, int count) {
        RemoveSubCurrency(pid, count, engine::TypeOf<T>().Name());
    }
    void AddMonsterToken(unsigned pid, int count);
    void RemoveMonsterTokens(unsigned pid, int count);
    void AddGachaTickets(unsigned pid, int count);
    void RemoveGachaTickets(unsigned pid, int count);

    // "Wildcard" tokens summon a random creature of a rarity. Their PIDs are the highest numbers, which no species has.
    static unsigned GetWCTokenPID(ContentRarity rarity) { return ~unsigned(rarity); }
    static ContentRarity GetWCTokenRarity(unsigned pid) { return ContentRarity(~pid); }

    // ---- The daily bonus ----

    Property<double> LastDailyBonusTime{this, "LastDailyBonusTime"};
    Property<double> LastDailyBonusAdTime{this, "LastDailyBonusAdTime"};
    DailyBonusCanPlayResult CanPlayDailyBonus() const;
    double DailyBonusRefreshTime() const;
    double TimeUntilDailyBonusRefresh() const;

    // ---- Gachas ----

    Property<std::vector<GachaRollTime>> GachaRollTimes{this, "GachaRollTimes"};
    GachaCanPlayResult CanPlayGacha(unsigned pid) const;  // Skip: neither free nor for an ad, or no such gacha
    GachaCanPlayResult CanPlayGacha(const ContentGachaData& gachaData) const;
    bool GachaAdAvailable(unsigned pid) const;
    std::int64_t GetLastGachaRoll(unsigned pid) const;
    std::int64_t GetLastFreeGachaRoll(unsigned pid) const;
    double GachaLastPlayTime(unsigned pid) const { return double(GetLastGachaRoll(pid)); }
    double WeeklyGachaLastPlayTime(unsigned pid) const { return double(GetLastGachaRoll(pid)); }
    double DailyGachaRefreshTime(unsigned pid) const;
    double WeeklyGachaRefreshTime(unsigned pid) const;
    double TimeUntilDailyGachaRefresh(unsigned pid) const;
    double TimeUntilWeeklyGachaRefresh(unsigned pid) const;
    void GachaRoll(unsigned pid, std::int64_t time, bool free, bool ad);
    void ResetGachaRoll(unsigned pid);

    // ---- Quests, offers and the shop ----

    Property<double> LastDailyQuestRerollTime{this, "LastDailyQuestRerollTime"};
    Property<double> LastWeeklyQuestRerollTime{this, "LastWeeklyQuestRerollTime"};
    std::vector<unsigned> ConversionOffersSeen;
    PIDMap<PAUSeenPair> ConversionOffersSeenTime, PersonalizedBundlesSeenTime;
    Property<std::vector<unsigned>> WatchedLastChanceBundles{this, "WatchedLastChanceBundles"};
    Property<double> LastConversionOffer{this, "LastConversionOffer"};

    Property<std::vector<int>> PurchasedBundles{this, "PurchasedBundles"};  // OneTimePurchaseIDs, not PIDs
    Property<std::vector<unsigned>> PurchasedBundlePIDs{this, "PurchasedBundlePIDs"};
    bool HasPurchasedBundle(int oneTimePurchaseID) const;
    void MarkBundlePurchased(int oneTimePurchaseID);

    Property<std::vector<DailyStorePurchaseData>> DailyStorePurchases{this, "DailyStorePurchases"};
    bool CanPurchaseDailyItem(int index, int dayAdjustment = 0) const;  // `dayAdjustment`: days from now
    void MarkDailyItemPurchased(int index);

    DESCRIBE(UserCurrencyData, stored(SoftCurrency, "_SoftCurrency"), stored(HardCurrency, "_HardCurrency"),
             stored(FactionToken, "_FactionToken"), stored(RaidTicket, "_RaidTicket"),
             stored(SeasonalSummon, "_SeasonalSummon"), stored(SeasonalBoost, "_SeasonalBoost"),
             stored(GachaRollTimes, "_GachaRollTimes"), stored(LastDailyBonusTime, "_LastDailyBonusTime"),
             stored(LastDailyBonusAdTime, "_LastDailyBonusAdTime"),
             stored(LastDailyQuestRerollTime, "_LastDailyQuestRerollTime"),
             stored(LastWeeklyQuestRerollTime, "_LastWeeklyQuestRerollTime"), fields(ConversionOffersSeen),
             stored(ConversionOffersSeenTime, "_ConversionOffersSeenTime"),
             stored(PersonalizedBundlesSeenTime, "_PersonalizedBundlesSeenTime"),
             stored(WatchedLastChanceBundles, "_WatchedLastChanceBundles"),
             stored(LastConversionOffer, "_LastConversionOffer"), stored(SubData, "_SubData"),
             stored(MonsterTokens, "_MonsterTokens"), stored(GachaTickets, "_GachaTickets"),
             stored(PurchasedBundles, "_PurchasedBundles"), stored(PurchasedBundlePIDs, "_PurchasedBundlePIDs"),
             stored(DailyStorePurchases, "_DailyStorePurchases"))
};

}  // namespace game
