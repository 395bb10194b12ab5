/*
 * Checks that the server changes a player's purse correctly when gems are converted, goods are
 * bought, and currencies or items are used. Each test starts from the 20 gems and two teas that
 * the fixture stores. Requests go out through Ask, which returns the reply, or through Tell, whose
 * refusals arrive as MDBAccessError messages at a listener that must be set up first. Held then
 * loads the purse again, so the tests compare what was saved and not only what was replied.
 */
#include "server/shop/dev_server_shop.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/types/object_type.h"
#include "data/records/user_currency_data.h"
#include "server/server_test.h"

namespace game {

class DevServerShopTest : public ServerTest {
protected:
    void SetUp() override {
        ServerTest::SetUp();
        Global::GConfig = std::make_shared<GlobalConfig>();
        // Held loads the purse through a PlayerRecords of its own, so the changes made here have
        // to be pushed before a test can count on them.
        const PlayerRecords player(user);
        const auto purse = Wait(player.LoadData<UserCurrencyData>());
        purse->HardCurrency = 20;
        purse->AddSubCurrency(kTea, 2, ZXObjectType::GetContentType(ZXObjectType::Consumable));
        Wait(player.PushData());
    }
    int Held(int type, unsigned pid = 0) const {
        return Wait(PlayerRecords(user).LoadData<UserCurrencyData>())->GetCurrency(type, pid);
    }
    static constexpr unsigned kTea = 7;
};

TEST_F(DevServerShopTest, GemsBuyOtherCurrencies) {
    const auto coins = Ask<MConvertCurrency>({.DesiredType = ZXObjectType::SoftCurrency, .DesiredQuantity = 1000});
    EXPECT_TRUE(coins.Success);
    ASSERT_EQ(coins.Results.size(), 2u);
    // The price comes first and is negative: 18 of the 20 gems are taken, which leaves 2.
    EXPECT_EQ(coins.Results[0].Quantity, -18);
    EXPECT_EQ(Held(ZXObjectType::HardCurrency), 2);
    EXPECT_EQ(Held(ZXObjectType::SoftCurrency), 1000);

    for (const int type : {ZXObjectType::SoftCurrency, ZXObjectType::RaidTicket}) {  // too expensive; not for sale
        const auto refused = Ask<MConvertCurrency>({.DesiredType = type, .DesiredQuantity = 1000});
        EXPECT_FALSE(refused.Success);
        EXPECT_TRUE(refused.Results.empty());
    }
    EXPECT_EQ(Held(ZXObjectType::HardCurrency), 2);
}

TEST_F(DevServerShopTest, OnlyItemsForSaleAreSoldAndOnlyForTheirPrice) {
    auto& teas = ContentLayer::Instance()->AddTable<ContentConsumableData>();
    // The two teas differ only in AvailableShop, so a refusal of the second one can't be due to
    // its price.
    for (const unsigned pid : {kTea, kTea + 1}) {
        ContentConsumableData& tea = teas.Add(pid);
        tea.AvailableShop = pid == kTea;
        tea.Quantity = 3;
        tea.PurchaseCostType = "HardCurrency";
        tea.PurchaseCostValue = 15;
    }
    const auto bought = Ask<MShopPurchase>({.TID = kTea, .Type = ZXObjectType::Consumable});
    ASSERT_EQ(bought.Results.size(), 2u);
    // The pack's 3 teas are added to the 2 already held, and 20 - 15 leaves 5 gems.
    EXPECT_EQ(Held(ZXObjectType::Consumable, kTea), 5);
    EXPECT_EQ(Held(ZXObjectType::HardCurrency), 5);

    auto& refusals = Listen<MDBAccessError>();
    // The three requests fail for different reasons: 5 gems don't pay a price of 15, the second
    // tea isn't for sale, and the table has this id as a consumable but not as a rune.
    Tell<MShopPurchase>({.TID = kTea, .Type = ZXObjectType::Consumable});
    Tell<MShopPurchase>({.TID = kTea + 1, .Type = ZXObjectType::Consumable});
    Tell<MShopPurchase>({.TID = kTea, .Type = ZXObjectType::Rune});
    ASSERT_EQ(refusals.Messages.size(), 3u);
    EXPECT_EQ(refusals.Messages[0].Error, ErrorType::InsufficientCurrency);
    EXPECT_EQ(refusals.Messages[1].Error, ErrorType::ItemNotAvailableForPurchase);
    EXPECT_EQ(refusals.Messages[2].Error, ErrorType::ItemNotAvailableForPurchase);
    EXPECT_EQ(Held(ZXObjectType::HardCurrency), 5);
}

TEST_F(DevServerShopTest, AmountsOfZeroOrLessAreRefused) {
    const int coins = Held(ZXObjectType::SoftCurrency), gems = Held(ZXObjectType::HardCurrency);
    for (const int quantity : {0, -1, -1000})
        EXPECT_FALSE(
            Ask<MConvertCurrency>({.DesiredType = ZXObjectType::SoftCurrency, .DesiredQuantity = quantity}).Success);
    auto& refusals = Listen<MDBAccessError>();
    // Simply subtracting -50 would add 50 coins, so the sign has to be checked before the purse is
    // touched.
    Tell<MUseCurrency>({.RewardType = ZXObjectType::SoftCurrency, .AmountUsed = -50});
    Tell<MUseCurrency>({.RewardType = ZXObjectType::HardCurrency, .AmountUsed = 0});
    EXPECT_EQ(refusals.Messages.size(), 2u);
    EXPECT_EQ(Held(ZXObjectType::SoftCurrency), coins);
    EXPECT_EQ(Held(ZXObjectType::HardCurrency), gems);
}

TEST_F(DevServerShopTest, UsedItemsAreRemoved) {
    auto& refusals = Listen<MDBAccessError>();
    const MUseCurrency::CMsg tea = {.RewardType = ZXObjectType::Consumable, .AmountUsed = 1, .PID = kTea};
    // The fixture gives two teas, so the second cup uses up the last one and neither request may
    // be refused.
    for (int cup = 0; cup < 2; ++cup) Tell<MUseCurrency>(tea);
    EXPECT_TRUE(refusals.Messages.empty());
    // The count is read after a restart, so it must come from what was stored.
    Restart();
    EXPECT_EQ(Held(ZXObjectType::Consumable, kTea), 0);
    auto& later = Listen<MDBAccessError>();
    Tell<MUseCurrency>(tea);
    ASSERT_EQ(later.Messages.size(), 1u);
    EXPECT_EQ(later.Messages[0].Error, ErrorType::InsufficientCurrency);
}

}  // namespace game
