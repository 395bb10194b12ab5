// Items for coins and gems, with the content that ships.
#include "shop/shop.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "data/records/user_currency_data.h"
#include "engine/base/log.h"
#include "frame/pop_up_handler.h"
#include "game_test.h"
#include "loot/rollable_managers.h"
#include "online/orvane_accounts.h"
#include "server/core/player_records.h"

namespace game {
namespace {

// Buys through the client's Shop and checks both sides of the payment. The tests that pay fill the
// purse before the game starts, let the loop run until the purchase has ended, and then compare
// the purse in the client's data layer with one read afresh on the server. The last test covers a
// refusal, which arrives through the same TransactionComplete event as a success.
class ShopTest : public GameTest {
protected:
    static UserCurrencyData& Purse() { return *DataLayer::Instance()->UserCurrencyData; }
    static const ContentConsumableData& Tea() {
        return *ContentLayer::GetDataObject<ContentConsumableData>(2933146561);
    }
    static int Cups() { return Purse().GetCurrency(ZXObjectType::Consumable, Tea().PID); }
    // Loads the purse through the server's own access to the records and ends with Rollback, since
    // it only reads. As JSON, the whole record can be compared at once, not just the two
    // currencies.
    static std::string OnServer() {
        const PlayerRecords server(OrvaneAccounts::UserID());
        const auto purse = server.LoadData<UserCurrencyData>();
        EXPECT_TRUE(RunUntil([&] { return purse.IsDone(); }));
        const std::string text = engine::ToJson(*purse.Result());
        server.Rollback();
        return text;
    }
};

TEST_F(ShopTest, AnItemCostsItsPriceAndGemsReplaceMissingCoins) {
    player.purse->SoftCurrency = 200;
    player.purse->HardCurrency = 50;
    StartGame();
    Shop& shop = *Shop::Instance();
    const int before = Cups();
    shop.PurchaseItem(Tea());
    shop.PurchaseItem(Tea());  // ignored: one purchase at a time
    ASSERT_TRUE(RunUntil([&] { return !shop.TransactionPending; }));
    EXPECT_EQ(Cups(), before + 1);
    // One cup costs 150 coins: 200 - 150 = 50. For the next one the player is 100 coins short.
    EXPECT_EQ(Purse().SoftCurrency, 50);

    // For the next cup, gems replace the missing coins. A player who has declined can try again, and pays only once.
    shop.PurchaseItem(Tea());
    ASSERT_TRUE(RunUntil([] { return PopUpHandler::Instance()->HasActivePopup(); }));
    RunUntilCalm();
    Press("Cancel");
    RunUntilCalm();
    shop.PurchaseItem(Tea());
    RunUntilCalm();
    Press("Confirm");
    EXPECT_TRUE(RunUntil([&] { return Cups() == before + 2; }));
    EXPECT_EQ(Purse().SoftCurrency, 0);
    EXPECT_LT(Purse().HardCurrency, 50);
    EXPECT_EQ(engine::ToJson(Purse()), OnServer());
}

TEST_F(ShopTest, ARollOfALootTableCostsItsPrice) {
    player.purse->SoftCurrency = 500;
    StartGame();
    Shop& shop = *Shop::Instance();
    std::vector<RewardData> goods;
    shop.TransactionComplete.Add(&shop, [&](const TransactionEventArgs& args) { goods = args.Results; });
    shop.PurchaseRollable<TokenMonsterSummonRollableManager>("summon_common", 400, ZXObjectType::SoftCurrency, 0);
    // The rewards come from the event handler, so the wait covers them as well as the pending
    // flag.
    ASSERT_TRUE(RunUntil([&] { return !shop.TransactionPending && goods.size() == 2; }));
    EXPECT_EQ(goods[1].RewardType, ZXObjectType::Monster);
    EXPECT_EQ(Purse().SoftCurrency, 100);
    EXPECT_EQ(engine::ToJson(Purse()), OnServer());
}

TEST_F(ShopTest, AnItemThatIsntForSaleCantBeBought) {
    SignIn();
    bool done = false;
    Shop::Instance()->TransactionComplete.Add(Shop::Instance(), [&](const TransactionEventArgs& args) {
        done = true;
        EXPECT_FALSE(args.Success);
    });
    const engine::LogCapture log;
    Shop::Instance()->PurchaseItem(ContentConsumableData());
    // No frame runs between the call and this check, so the refusal must be reported before
    // PurchaseItem returns.
    EXPECT_TRUE(done);
    EXPECT_TRUE(log.Has("doesn't sell"));
}

}  // namespace
}  // namespace game
