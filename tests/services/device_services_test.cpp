// Tests of the services of a device: store, ads, notifications and so on.
#include "engine/base/date.h"
#include "engine/platform/http.h"
#include "engine/platform/refusals.h"
#include "services/ads.h"
#include "services/analytics.h"
#include "services/files.h"
#include "services/injected_fault.h"
#include "services/notifications.h"
#include "services/services_test.h"
#include "services/store.h"

namespace services {
namespace {

using DeviceServicesTest = ServicesTest;

// A purchase stays open until Confirm() receives its transaction, so a crash between payment and
// reward can't cost the player anything. The test buys twice, confirms one purchase, and expects
// only the other after a restart.
TEST_F(DeviceServicesTest, APurchaseIsDeliveredAtEachStartUntilItIsConfirmed) {
    backend::SetProducts({{.id = "gems", .price = "4.99 €", .currency = "EUR", .cents = 499}});
    Store& store = Store::Instance();
    // An id that the store doesn't know is left out of the result and doesn't fail the call. Two
    // ids give one product here, so callers must match products by id and not by position.
    const std::vector<Product> known = Wait(store.Products({"gems", "unknown"}));
    ASSERT_EQ(known.size(), 1u);
    EXPECT_EQ(known[0].price, "4.99 €");

    std::vector<Purchase> delivered;
    const auto deliver = [&](Purchase purchase) { delivered.push_back(purchase); };
    Subscription subscription = store.OnPurchase(deliver);
    EXPECT_NE(Failure(store.Buy("unknown")), "");
    {
        // The fault ends with this block. The cancelled purchase must not be delivered either,
        // which the count of two deliveries below confirms.
        const InjectedFault trouble(store, {.player_cancels = true});
        EXPECT_THROW(Wait(store.Buy("gems")), Cancelled);
    }
    Wait(store.Buy("gems"));
    Wait(store.Buy("gems"));
    // Wait() returns as soon as Buy() has completed, and the delivery may come in a later frame.
    engine::Loop::RunFrames(2);
    ASSERT_EQ(delivered.size(), 2u);
    EXPECT_EQ(delivered[0].product.cents, 499);
    Wait(store.Confirm(delivered[0].transaction));
    Wait(store.Confirm(delivered[0].transaction));  // again, as if the first reply had been lost

    data_.Open();
    // The transaction is copied first, because clear() destroys the purchase that holds it.
    const std::string open = delivered[1].transaction;
    delivered.clear();
    // Subscribing anew, as a program does when it starts, brings back the purchase that is still
    // open.
    subscription = store.OnPurchase(deliver);
    engine::Loop::RunFrames(2);
    ASSERT_EQ(delivered.size(), 1u);
    EXPECT_EQ(delivered[0].transaction, open);
}

// Show() has three outcomes: it fails if no ad is loaded, returns true if the ad was watched, and
// returns false if the player skipped it. Only true may earn a reward.
TEST_F(DeviceServicesTest, AnAdMustBeLoadedEachTimeItIsShown) {
    Ads& ads = Ads::Instance();
    EXPECT_NE(Failure(ads.Show("DailySpin")), "");
    Wait(ads.Load("DailySpin"));
    EXPECT_TRUE(ads.IsLoaded("DailySpin"));
    EXPECT_TRUE(Wait(ads.Show("DailySpin")));
    EXPECT_FALSE(ads.IsLoaded("DailySpin"));

    Wait(ads.Load("DailySpin"));
    // The fault begins after Load(), so that it affects only the showing.
    const InjectedFault trouble(ads, {.player_cancels = true});
    EXPECT_FALSE(Wait(ads.Show("DailySpin"))) << "the player has skipped the ad";
}

TEST_F(DeviceServicesTest, NotificationsStayScheduledUntilTheyAreDueOrCancelled) {
    // Notifications take their time as seconds since the Unix epoch, so the engine's time is
    // converted first.
    const double now = (engine::UtcNow() - engine::kUnixEpoch).TotalSeconds();
    Notifications& notifications = Notifications::Instance();
    EXPECT_EQ(notifications.Schedule({.channel = "news"}), 0) << "this channel doesn't exist yet";
    notifications.AddChannel({.id = "news", .name = "News"});
    // This time passed a second ago, so the notification must not appear in the list: three are
    // scheduled on the channel, but two are expected below.
    notifications.Schedule({.channel = "news", .title = "gone by", .time = now - 1});
    const int keys = notifications.Schedule({.channel = "news", .title = "Keys", .time = now + 60, .intent = "Map"});
    const int eggs = notifications.Schedule({.channel = "news", .title = "Eggs", .time = now + 90});

    data_.Open();
    ASSERT_EQ(notifications.Scheduled().size(), 2u);
    EXPECT_EQ(notifications.Scheduled()[0].intent, "Map");
    // The id from before the restart still names the same notification, so callers may store it
    // and cancel later.
    notifications.Cancel(keys);
    ASSERT_EQ(notifications.Scheduled().size(), 1u);
    EXPECT_EQ(notifications.Scheduled()[0].id, eggs);
}

TEST_F(DeviceServicesTest, NotificationsDoNotFailOnAFullDisk) {
    Notifications& notifications = Notifications::Instance();
    notifications.AddChannel({.id = "news", .name = "News"});
    const double soon = (engine::UtcNow() - engine::kUnixEpoch).TotalSeconds() + 60;
    const int first = notifications.Schedule({.channel = "news", .title = "Keys", .time = soon});
    {
        const FullDisk disk;
        // A notification that can't be stored is reported by the id 0, as with an unknown channel,
        // and not by an exception.
        EXPECT_EQ(notifications.Schedule({.channel = "news", .title = std::string(20'000, 'y'), .time = soon}), 0);
        notifications.Cancel(first);
        EXPECT_GT(Wait(Functions::Of().Call("requestTime", {})).get<int64_t>(), 0)
            << "the time is returned even if it can't be stored";
    }
    // The disk has room again after the block, and scheduling must work without a restart.
    EXPECT_NE(notifications.Schedule({.channel = "news", .title = "Eggs", .time = soon}), 0);
}

TEST_F(DeviceServicesTest, AnalyticsWritesALineForEachEvent) {
    Analytics::Instance().SetUser("7");
    Analytics::Instance().SetUserProperty("Level", "12");
    Analytics::Instance().Log("BattleFinish", {{"BattleID", 3}, {"Won", "True"}});
    // parse() accepts exactly one JSON value and throws if more text follows. So this also checks
    // that the two calls that describe the user write no lines of their own.
    const Json line = Json::parse(engine::PlayerData().Read("analytics.log").bytes);
    EXPECT_EQ(line["event"], "BattleFinish");
    EXPECT_EQ(line["parameters"]["BattleID"], 3);
    // The user's properties are repeated within the event, so a line can be understood without the
    // lines before it.
    EXPECT_EQ(line["user"]["Level"], "12");
}

TEST_F(DeviceServicesTest, AMissingFileIsNulloptAndAFailedDownloadIsAnException) {
    ASSERT_TRUE(engine::PlayerData().Write("bucket/table.json", "[]"));
    // The files are fetched from the test's own folder through an address. The slash is added here
    // because the names are appended directly.
    const std::string bucket = engine::FileAddress(data_.Root() / "bucket") + '/';
    const auto fetch = [](const std::string& address) {
        // Wait() reports an error if its frames end before the call does. This loop instead steps
        // until the other thread has finished, however many frames that takes.
        const Async<std::optional<std::string>> file = Files::Instance().Get(address);
        while (!file.IsDone()) engine::Loop::Step();  // another thread fetches it
        return file.Result();
    };
    EXPECT_EQ(fetch(bucket + "table.json"), "[]");
    EXPECT_EQ(fetch(bucket + "missing.json"), std::nullopt);
    // Nothing normally listens at this port of the own machine, so the connection is refused
    // without any need for a network. The caller can tell this from a missing file, which gives
    // nullopt.
    EXPECT_THROW(fetch("http://127.0.0.1:1/table.json"), ServiceError);
}

}  // namespace
}  // namespace services
