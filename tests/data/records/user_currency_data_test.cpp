/*
 * A purse is read from stored JSON or filled by calls, then asked for amounts, for free or ad-paid
 * rolls and for shop purchases. Some currencies are plain numbers, others are counts under a PID,
 * and the kind passed to a query decides where it looks. Changes are announced by property name to
 * observers. The time rules compare stored times with a clock that each test sets itself.
 */
#include "data/records/user_currency_data.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/gachas.h"
#include "content/types/object_type.h"
#include "data/records/record_test.h"
#include "engine/base/log.h"
#include "engine/base/text.h"

using namespace game;
using Kind = ZXObjectType;

namespace {

using UserCurrencyDataTest = RecordTest;

// The order of fields and the form of numbers are part of the expectation. The gacha times are
// whole numbers, while the other times are written with a decimal point.
const std::string kPurse =
    R"({"_SoftCurrency":1500,"_HardCurrency":20,"_FactionToken":0,"_RaidTicket":2,"_SeasonalSummon":0,)"
    R"("_SeasonalBoost":0,"_GachaRollTimes":[{"GachaPID":7,"LastRollTime":63800000000,)"
    R"("LastFreeRollTime":63800000000,"LastAdRollTime":0}],"_LastDailyBonusTime":63800000000.0,)"
    R"("_LastDailyBonusAdTime":0.0,"_LastDailyQuestRerollTime":0.0,"_LastWeeklyQuestRerollTime":0.0,)"
    R"("ConversionOffersSeen":[3],"_ConversionOffersSeenTime":[{"PID":3,"Time":63800000001.5}],)"
    R"("_PersonalizedBundlesSeenTime":[],"_WatchedLastChanceBundles":[],"_LastConversionOffer":0.0,)"
    R"("_SubData":[{"PID":40,"Count":2},{"PID":12,"Count":1}],"_MonsterTokens":[{"PID":4294967295,"Count":9}],)"
    R"("_GachaTickets":[],"_PurchasedBundles":[1],"_PurchasedBundlePIDs":[900],)"
    R"("_DailyStorePurchases":[{"Index":2,"LastPurchaseTime":63800000000.0}]})";

}  // namespace

TEST_F(UserCurrencyDataTest, StoredPurseIsWrittenAsItWasRead) {
    const auto purse = RecordFromJson<UserCurrencyData>(kPurse);
    ASSERT_TRUE(purse);
    EXPECT_EQ(engine::ToJson(*purse), kPurse);
    EXPECT_EQ(purse->GetCurrency(Kind::SoftCurrency, 0), 1500);
    EXPECT_EQ(purse->GetCurrencyAbbrev(Kind::SoftCurrency, 0), "1500");
    EXPECT_EQ(purse->GetCurrency(Kind::MonsterToken, UserCurrencyData::GetWCTokenPID(ContentRarity::Common)), 9);
    // Tokens by rarity take PIDs from the top of the unsigned range downwards: Common has
    // 4294967295, and Mythical is four lower.
    EXPECT_EQ(UserCurrencyData::GetWCTokenPID(ContentRarity::Mythical), 4294967291u);
    EXPECT_EQ(UserCurrencyData::GetWCTokenRarity(4294967291u), ContentRarity::Mythical);

    // If a PID is stored twice, the later entry wins: 5, not 2 or their sum.
    const auto twice = RecordFromJson<UserCurrencyData>(R"({"_SubData":[{"PID":1,"Count":2},{"PID":1,"Count":5}]})");
    EXPECT_EQ(twice->GetCurrency(Kind::Egg, 1), 5);
    twice->SubData.Clear();
    twice->SubData[7].Count = 2;  // the entry has no PID, but its key is written
    EXPECT_TRUE(engine::Contains(engine::ToJson(*twice), R"("_SubData":[{"PID":7,"Count":2}])"));
}

TEST_F(UserCurrencyDataTest, QueriesForUnsupportedTypesReturnNothingAndAreLogged) {
    UserCurrencyData purse;
    purse.SubData[5] = {5, 3};
    EXPECT_EQ(purse.GetCurrency(Kind::Egg, 5), 3);
    EXPECT_TRUE(purse.HasSufficientCurrency(Kind::Egg, 3, 5));
    EXPECT_FALSE(purse.HasSufficientCurrency(Kind::Egg, 0, 6));  // without an entry, not even 0 is enough
    // A plain number always exists, so 0 is enough for a need of 0 here. Ads aren't limited by the
    // purse at all, as the need of 99 shows.
    EXPECT_TRUE(purse.HasSufficientCurrency(Kind::SoftCurrency, 0, 0));
    EXPECT_TRUE(purse.HasSufficientCurrency(Kind::Ad, 99, 0));
    EXPECT_FALSE(purse.HasCurrencyOfType(Kind::SoftCurrency));

    engine::LogCapture log;
    EXPECT_EQ(purse.GetCurrency(Kind::Key, 0), 0);
    EXPECT_TRUE(log.Has("invalid type passed to CurrencyData.GetCurrency '26'"));
    // The queries don't support the same kinds. GetCurrency finds the 3 under PID 5 for this kind,
    // but HasSufficientCurrency rejects it, so the answer is false despite the 3.
    EXPECT_EQ(purse.GetCurrency(Kind::NewGachaTicket, 5), 3);
    EXPECT_FALSE(purse.HasSufficientCurrency(Kind::NewGachaTicket, 1, 5));
    EXPECT_TRUE(log.Has("invalid type passed to CurrencyData.HasSufficientCurrency"));
    // Eggs work in the two other queries but not in this one.
    EXPECT_FALSE(purse.HasCurrencyOfType(Kind::Egg));
    EXPECT_TRUE(log.Has("invalid type passed to CurrencyData.HasCurrencyOfType"));
}

TEST_F(UserCurrencyDataTest, RunesAndConsumablesAreToldApartByTheirContent) {
    // Being listed in the rune table is what makes PID 5 a rune. No consumable has this PID, so
    // the same count isn't taken for one.
    ContentLayer::Instance()->AddTable<ContentRuneData>().Add(5).Rarity = ContentRarity::Rare;
    UserCurrencyData purse;
    purse.AddSubCurrency<ContentRuneData>(5, 1);
    EXPECT_TRUE(purse.HasCurrencyOfType(Kind::Rune));
    EXPECT_FALSE(purse.HasCurrencyOfType(Kind::Consumable));
    EXPECT_EQ(purse.GetRuneCount(RuneType::All, ContentRarity::Rare), 1);
    // All matches a rune of whatever type, while Power needs a match, and the rune added above was
    // given just a rarity.
    EXPECT_EQ(purse.GetRuneCount(RuneType::Power, ContentRarity::Rare), 0);
}

TEST_F(UserCurrencyDataTest, CountsNeverFallBelowZero) {
    UserCurrencyData purse;
    auto* observer = Observe(purse);
    purse.AddMonsterToken(4, 3);
    // Removing 10 of 3 stops at 0, and the entry itself disappears, so the list is empty again.
    purse.RemoveMonsterTokens(4, 10);
    EXPECT_EQ(purse.GetCurrency(Kind::MonsterToken, 4), 0);
    EXPECT_TRUE(purse.MonsterTokens.Empty());
    purse.RemoveGachaTickets(1, 1);  // observers are told even though there was none
    purse.AddSubCurrency(5, 2, Kind::GetContentType(Kind::Consumable));
    // Sub currencies are announced under the name of their content type, so an observer can tell
    // consumables from other kinds.
    EXPECT_EQ(observer->Heard(), "MonsterTokens MonsterTokens GachaTickets ContentConsumableData ");
}

TEST_F(UserCurrencyDataTest, CountsDontOverflow) {
    constexpr int kMaxInt = std::numeric_limits<int>::max();
    UserCurrencyData purse;
    purse.AddMonsterToken(7, kMaxInt);
    // The sum would pass the largest int, which is undefined for signed numbers in C++, so the
    // count stays at the maximum.
    purse.AddMonsterToken(7, 2);
    EXPECT_EQ(GetCount(purse.MonsterTokens, 7), kMaxInt);
}

TEST_F(UserCurrencyDataTest, DailyBonusIsFreeFirstAndThenForAnAd) {
    const double t = 63800000000;
    UserCurrencyData purse;
    SetTime(t);
    EXPECT_EQ(purse.CanPlayDailyBonus(), DailyBonusCanPlayResult::True);
    purse.LastDailyBonusTime = t;
    EXPECT_EQ(purse.CanPlayDailyBonus(), DailyBonusCanPlayResult::Ad);
    // The later ad time must not delay the free bonus, which is counted from t alone.
    purse.LastDailyBonusAdTime = t + 5;
    // 79200 seconds are 22 hours. At that very second nothing remains to wait, yet the bonus is
    // still refused; it returns one second later.
    SetTime(t + 79200);
    EXPECT_EQ(purse.CanPlayDailyBonus(), DailyBonusCanPlayResult::False);
    EXPECT_EQ(purse.TimeUntilDailyBonusRefresh(), 0);
    SetTime(t + 79201);
    EXPECT_EQ(purse.CanPlayDailyBonus(), DailyBonusCanPlayResult::True);
}

TEST_F(UserCurrencyDataTest, DailyGachaIsFreeAgainBeforeTheWeeklyOne) {
    const std::int64_t t = 63800000000;
    ContentLayer::Instance()->AddTable<ContentGachaData>().Add(1).Type = GachaType::Daily;
    ContentLayer::Instance()->AddTable<ContentGachaData>().Add(2).Type = GachaType::Weekly;
    ContentLayer::Instance()->AddTable<ContentGachaData>().Add(3).Type = GachaType::Premium;
    UserCurrencyData purse;
    SetTime(double(t));
    EXPECT_EQ(purse.CanPlayGacha(1), GachaCanPlayResult::Free);
    EXPECT_EQ(purse.CanPlayGacha(2), GachaCanPlayResult::Free);
    EXPECT_EQ(purse.CanPlayGacha(3), GachaCanPlayResult::Skip);
    // There is no gacha 4, and it gets the same answer as the Premium one, which is never free
    // here.
    EXPECT_EQ(purse.CanPlayGacha(4), GachaCanPlayResult::Skip);

    // The two flags say how the roll was paid: free first, then by ad. Both uses are remembered
    // separately, and after both the gacha must be skipped.
    purse.GachaRoll(1, t, true, false);
    purse.GachaRoll(2, t, true, false);
    EXPECT_EQ(purse.CanPlayGacha(1), GachaCanPlayResult::Ad);
    purse.GachaRoll(1, t + 10, false, true);
    SetTime(double(t + 20));
    EXPECT_EQ(purse.CanPlayGacha(1), GachaCanPlayResult::Skip);
    // The daily gacha is free again after 22 hours and one second. The weekly one still waits, but
    // its ad roll hasn't been used.
    SetTime(double(t + 79201));
    EXPECT_EQ(purse.CanPlayGacha(1), GachaCanPlayResult::Free);
    EXPECT_EQ(purse.CanPlayGacha(2), GachaCanPlayResult::Ad);
    // Forgets the rolls of gacha 2, so it is free at once without waiting.
    purse.ResetGachaRoll(2);
    EXPECT_EQ(purse.CanPlayGacha(2), GachaCanPlayResult::Free);
}

TEST_F(UserCurrencyDataTest, DailyShopSellsEachItemOncePerPeriod) {
    // A whole number of days in seconds, so the offsets below are times of day: 79200 is 22:00.
    const double midnight = 738000.0 * 86400;
    UserCurrencyData purse;
    SetTime(midnight + 79200);  // still the first period of the day
    purse.MarkDailyItemPurchased(2);
    EXPECT_FALSE(purse.CanPurchaseDailyItem(2));
    EXPECT_TRUE(purse.CanPurchaseDailyItem(1));
    SetTime(midnight + 79201);
    EXPECT_FALSE(purse.CanPurchaseDailyItem(2));  // bought in the very second in which this period began
    // The period of the new day began at its midnight, after the purchase, so the item is for sale
    // again.
    SetTime(midnight + 86400 + 1);
    EXPECT_TRUE(purse.CanPurchaseDailyItem(2));

    purse.MarkBundlePurchased(9);
    // Marking a bundle twice must leave a single entry.
    purse.MarkBundlePurchased(9);
    EXPECT_EQ(*purse.PurchasedBundles, std::vector{9});
    EXPECT_TRUE(purse.HasPurchasedBundle(9));
}
