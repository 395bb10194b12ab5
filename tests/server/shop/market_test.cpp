// Tests of the market, of purchases in the device's store, of offers for a creature, and of generators and keys.
#include <map>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/shop.h"
#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/messages/rewards.h"
#include "data/messages/shop.h"
#include "data/records/player_generator_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_key_data.h"
#include "data/rules/lookup.h"
#include "data/rules/shop_utilities.h"
#include "data/rules/stats.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "server/asking_test.h"
#include "shop/pending_bundles.h"

namespace game {

class MarketServerTest : public AskingTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        // The sums are large enough to buy two weeks of daily offers one after the other. They are
        // set before StartGame, so the game starts with them.
        player.purse->SoftCurrency = 1'000'000;
        player.purse->HardCurrency = 100'000;
        StartGame();
    }
};

TEST_F(MarketServerTest, EachDailyOfferIsSoldOnce) {
    for (int day = 0; day < 14; ++day) {
        // The argument of GetDailyStoreItems is counted from the current day, so the clock must be
        // moved before the offers are read.
        AdvanceTo(engine::DateTime::From(2027, 2, 1, 10).AddDays(day));
        const auto offers = ShopUtilities::GetDailyStoreItems(0);
        ASSERT_EQ(offers.size(), 6u);
        EXPECT_LE(std::ranges::count(offers, ZXObjectType::Free, &DailyStoreItemData::CostType), 1);
        for (int slot = 0; slot < int(offers.size()); ++slot) {
            const DailyStoreItemData& offer = offers[size_t(slot)];
            // The request names both the slot and the offer the player saw. The server needs the
            // offer as well, because the same slot holds something else on another day.
            const auto bought = Ask<MDailyPurchase>({.DailyIndex = slot, .DesiredItem = offer});
            ASSERT_FALSE(bought.Results.empty());
            EXPECT_EQ(bought.Results.back().Quantity, offer.Reward.Quantity);
            // Results list the price first and the goods last. Free offers and offers for an ad
            // have no price in currency to compare.
            if (offer.CostType != ZXObjectType::Free && offer.CostType != ZXObjectType::Ad)
                EXPECT_EQ(bought.Results.front().Quantity, -offer.CostValue) << "the first result must be the price";
        }
    }
    // The clock is still on the last day of the loop, so this is the same list and its first offer
    // was bought above.
    const auto offers = ShopUtilities::GetDailyStoreItems(0);
    const auto again = Ask<MDailyPurchase>({.DailyIndex = 0, .DesiredItem = offers[0]});
    EXPECT_EQ(again.DailyIndex, -1) << "the offer has been sold";
    EXPECT_TRUE(again.Results.empty());

    // A request from before midnight is handled after midnight. The new offer in the same slot is still for sale then.
    AdvanceTo(engine::DateTime::From(2027, 2, 15, 0, 1));
    // Both lists are read on the 15th. Seen from the 16th, today is then one day old and before is
    // two days old.
    const auto today = ShopUtilities::GetDailyStoreItems(0), before = ShopUtilities::GetDailyStoreItems(-1);
    AdvanceTo(engine::DateTime::From(2027, 2, 16, 0, 1));
    for (int slot = 0; slot < int(today.size()); ++slot) {
        // Yesterday's offer can be bought exactly once: the second request gets the index -1. The
        // sale must be recorded for yesterday only, since today's offer in the same slot has to
        // stay available.
        EXPECT_FALSE(Ask<MDailyPurchase>({.DailyIndex = slot, .DesiredItem = today[size_t(slot)]}).Results.empty());
        EXPECT_EQ(Ask<MDailyPurchase>({.DailyIndex = slot, .DesiredItem = today[size_t(slot)]}).DailyIndex, -1);
        EXPECT_TRUE(DataLayer::Instance()->UserCurrencyData->CanPurchaseDailyItem(slot));
    }
    EXPECT_EQ(Ask<MDailyPurchase>({.DailyIndex = 0, .DesiredItem = before[0]}).DailyIndex, -1)
        << "the offer is two days old";
}

namespace {

// Returns the price of a single item in coins. A gem is worth the most coins that the market gives for one.
double PriceOfOne(int cost_type, double cost, int quantity) {
    // Takes the best rate and not the average. With packs of 1000 coins for 10 gems and 5000 for
    // 40, a gem is worth 125 coins. If no pack is for sale, the rate stays 0 and so does each
    // price in gems.
    double coins_for_gem = 0;
    for (const auto& [pid, pack] : ContentLayer::GetTableContents<ContentFreemiumData>())
        if (pack->AvailableShop)
            coins_for_gem = std::max(coins_for_gem, double(pack->QuantityValue()) / pack->GetCostValue());
    // Costs in anything but gems are taken as coins one to one. At 125 coins for a gem, 3 pieces
    // for 30 gems cost 125 * 30 / 3 = 1250 coins each.
    return (cost_type == ZXObjectType::HardCurrency ? coins_for_gem : 1) * cost / quantity;
}

}  // namespace

TEST_F(MarketServerTest, EachDayHasAGiftAndNoOfferIsMoreExpensiveThanUsual) {
    // The lowest usual price of one piece, in coins, by type and id. Packs and single items both
    // feed it, so a daily offer has to match the cheapest way to get the same thing.
    std::map<std::pair<int, unsigned>, double> shelves;
    const auto add = [&](int type, unsigned pid, double price) {
        // emplace leaves a known entry as it is, so the lower price is chosen afterwards: 120
        // followed by 90 and 100 ends as 90.
        const auto [known, is_new] = shelves.emplace(std::pair(type, pid), price);
        known->second = std::min(known->second, price);
    };
    for (const auto& [pid, pack] : ContentLayer::GetTableContents<ContentShopPackData>())
        for (const RewardData& goods : pack->ItemsInPack.GetRewards(RewardSourceType::Shop))
            add(goods.RewardType, goods.ObjectId,
                PriceOfOne(pack->GetCostType(), pack->GetCostValue(), goods.Quantity));
    for (const auto& [pid, item] : ContentLayer::GetTableContents<ContentConsumableData>())
        if (item->AvailableShop)
            add(ZXObjectType::Consumable, pid, PriceOfOne(item->GetCostType(), item->GetCostValue(), 1));
    // A coin costs one coin. An offer of coins for gems therefore passes only if it gives at least
    // as many coins for each gem as the best pack.
    add(ZXObjectType::SoftCurrency, 0, 1);

    // Looks at 1000 days by their distance from today, without moving the clock or buying
    // anything.
    for (int day = 0; day < 1000; ++day) {
        int gifts = 0;
        for (const DailyStoreItemData& offer : ShopUtilities::GetDailyStoreItems(day)) {
            gifts += offer.CostType == ZXObjectType::Free;
            const auto shelf = shelves.find({offer.Reward.RewardType, offer.Reward.ObjectId});
            // A gift has no price, and goods that aren't sold anywhere else have nothing to be
            // compared with. Both still count towards the day's total, because the gifts are added
            // up before this line.
            if (offer.CostType == ZXObjectType::Free || shelf == shelves.end()) continue;
            const double price = PriceOfOne(offer.CostType, offer.CostValue, offer.Reward.Quantity);
            EXPECT_LE(price, shelf->second)
                << "more expensive than usual on day " << day << ": " << ZXObjectType::ToString(offer.Reward.RewardType)
                << " " << offer.Reward.ObjectId;
        }
        EXPECT_EQ(gifts, 1) << "there must be one gift on day " << day;
    }
}

TEST_F(MarketServerTest, EachNestCostsMoreThanThePreviousOne) {
    // before starts at 0, so the first nest only has to have a price at all.
    for (int before = 0, incubator = 0; incubator < 3; ++incubator) {
        // The request is the same each time, so the rising price has to come from what the server
        // knows about the player.
        const auto bought = Ask<MShopPurchase>(
            {.TID = ContentIncubatorData::PurchaseableTID, .Type = ZXObjectType::Incubator, .CostParameter = 0});
        ASSERT_EQ(bought.Results.size(), 2u);
        const int price = -bought.Results[0].Quantity;
        // std::exchange returns the previous price and stores the new one for the next round. The
        // comparison is strict, so an equal price fails.
        EXPECT_GT(price, std::exchange(before, price));
    }
}

TEST_F(MarketServerTest, ATransactionGivesItsGoodsOnceEvenIfItIsDeliveredAgain) {
    auto& bundles = ContentLayer::Instance()->AddTable<ContentBundleData>();
    ContentBundleData& box = bundles.Add(4711);
    box.AvailableShop = true;
    box.ProductID = "duskmere.box";
    box.Rewards.Reward = "SoftCurrency,500";
    const MIAPPurchase::CMsg request = {.PID = 4711, .ProductID = "duskmere.box", .TransactionID = "t1"};
    // The two requests run in the order they are written, so again is the repeated delivery of t1.
    const auto first = Ask<MIAPPurchase>(request), again = Ask<MIAPPurchase>(request);
    EXPECT_EQ(first.Results.size(), 1u);
    // A repeated transaction gives nothing, but its receipt still counts as valid. Only the
    // unknown product below is reported as an invalid receipt.
    EXPECT_TRUE(again.Results.empty() && !again.InvalidReceipt);
    EXPECT_TRUE(Ask<MIAPPurchase>({.PID = 1, .ProductID = "nothing", .TransactionID = "t2"}).InvalidReceipt);
    // The id of a transaction is kept only until it is confirmed. After that the same request
    // counts as a new purchase and gives the goods again.
    Dispatcher::Send(MIAPPurchaseConfirm::CMsg{.UserID = OrvaneAccounts::UserID(), .TransactionID = "t1"});
    EXPECT_EQ(Ask<MIAPPurchase>(request).Results.size(), 1u) << "a confirmed transaction is forgotten";
}

// The device's clock may have been ahead, so a request that comes too early isn't refused.
TEST_F(MarketServerTest, ARequestThatComesTooEarlyReturnsTheRightTime) {
    const auto& keys = *DataLayer::Instance()->UserKeyData;
    // The booster is asked for right after the start, which is too early. The reply carries the
    // time from the player's record, so that the device can correct its own.
    EXPECT_EQ(Ask<MKeyRefill2xBooster>({.IsBoosterActivated = true}).LastRechargeTime, keys.lkrt);
    ASSERT_GT(DataLayer::Instance()->PlayerGenerators.Count(), 0);
    const unsigned quarry = (*DataLayer::Instance()->PlayerGenerators.begin()).second->PID;
    AdvanceTo(TimerManager::UtcNow().AddDays(2));
    // Both requests are made at nearly the same time. The first one empties the generator and sets
    // the next time, and the second must return that time without moving it.
    const auto first = Ask<MGeneratorCollect>({.GenPID = quarry}), again = Ask<MGeneratorCollect>({.GenPID = quarry});
    EXPECT_FALSE(first.Rewards.empty());
    EXPECT_TRUE(again.Rewards.empty());
    EXPECT_EQ(again.NextGeneratorCollectionTime, first.NextGeneratorCollectionTime);
    const double takes = ContentLayer::GetDataObject<ContentGeneratorData>(quarry)->GenerationTimeSec;
    // The next collection is counted from the moment of collecting. The 60 seconds allow for the
    // time that passes while the requests run.
    EXPECT_NEAR(first.NextGeneratorCollectionTime, TimerManager::GetTime() + takes, 60);

    AdvanceTo(TimerManager::UtcNow().AddDays(2));
    // Skipping the ad gives up the rewards, but the generator starts again all the same. Otherwise
    // the next time would still be the one from the last collection.
    const auto without_ad = Ask<MGeneratorCollect>({.GenPID = quarry, .AdSkipped = true});
    EXPECT_TRUE(without_ad.Rewards.empty());
    EXPECT_GT(without_ad.NextGeneratorCollectionTime, TimerManager::GetTime()) << "the generator has been restarted";
}

// The shipped content sells no gems for money, but other content could.
TEST_F(MarketServerTest, GemsFromTheDevicesStoreArrive) {
    ContentPremiumData& pack = ContentLayer::Instance()->AddTable<ContentPremiumData>().Add(4713);
    pack.AvailableShop = true;
    pack.ProductID = "duskmere.gems";
    pack.Quantity = 50;
    const auto bought = Ask<MIAPPurchase>({.PID = 4713, .ProductID = "duskmere.gems", .TransactionID = "t3"});
    // There is only one result because the price was paid in the device's store. Purchases with
    // gems or coins also list what was taken.
    ASSERT_EQ(bought.Results.size(), 1u);
    EXPECT_EQ(bought.Results[0].RewardType, ZXObjectType::HardCurrency);
    EXPECT_EQ(bought.Results[0].Quantity, 50);
}

// A repeatable offer starts again once it is over, but doesn't replace an offer for a rarer creature.
TEST_F(MarketServerTest, AnOfferForACreatureStartsAgainOnceItIsOver) {
    auto& offers = ContentLayer::Instance()->AddTable<ContentPersonalizedBundleData>();
    ContentPersonalizedBundleData& offer = offers.Add(4712);
    offer.MonsterPID = 1;  // an uncommon creature
    offer.TargetGrade = MonsterGrade::B;
    offer.CanRepeat = true;
    offer.Duration = 3600;
    const auto began = [] {
        // Returns the time at which the offer last began, or 0 if the player has never had it.
        const PAUSeenPair* seen = DataLayer::Instance()->UserCurrencyData->PersonalizedBundlesSeenTime.Find(4712);
        return seen ? seen->Time : 0;
    };
    const auto grows = [] {
        // Empties the list first, so that whatever is pending afterwards was caused by this
        // upgrade. The frames give the offer time to arrive before the test looks.
        SetPendingBundles({});
        Stats::LogStat(OrvaneAccounts::UserID(), StatType::UpgradeMonster, 1,
                       {Stats::PID(1), Stats::Grade(MonsterGrade::B)});
        engine::Loop::RunFrames(30);
    };
    grows();
    const double first = began();
    EXPECT_GT(first, 0);
    EXPECT_EQ(GetPendingBundles(), std::vector{4712u});
    // Half of the offer's 3600 seconds have passed, so another upgrade mustn't change the time at
    // which it began.
    AdvanceTo(TimerManager::UtcNow() + engine::TimeSpan::FromSeconds(1800));
    grows();
    EXPECT_EQ(began(), first) << "the offer is still running";
    // Together with the first step, 5400 seconds have passed, which is more than the 3600 that the
    // offer lasts.
    AdvanceTo(TimerManager::UtcNow() + engine::TimeSpan::FromSeconds(3600));
    grows();
    EXPECT_GT(began(), first);

    // This offer comes from the shipped content, which must contain one for creature 17, since the
    // result is used without a check.
    const auto& rare = *UtilityMethods::FirstRecord<ContentPersonalizedBundleData>(
        [](const auto& other) { return other.MonsterPID == 17; });
    SetPendingBundles({rare.PID});
    // The repeatable offer is over again and could restart. The upgrade is logged directly here,
    // because grows would first empty the list that this test is about.
    AdvanceTo(TimerManager::UtcNow() + engine::TimeSpan::FromSeconds(7200));
    Stats::LogStat(OrvaneAccounts::UserID(), StatType::UpgradeMonster, 1,
                   {Stats::PID(1), Stats::Grade(MonsterGrade::B)});
    engine::Loop::RunFrames(30);
    EXPECT_EQ(GetPendingBundles(), std::vector{rare.PID});
}

}  // namespace game
