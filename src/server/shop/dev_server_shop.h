#pragma once
// The server's side of the market, and of purchases for real money.

#include "data/messages/rewards.h"
#include "data/messages/shop.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerShop final : public ServerClass<DevServerShop, MShopConfig, MShopPurchase, MShopRollablePurchase,
                                               MDailyPurchase, MConvertCurrency, MUseCurrency, MIAPPurchase,
                                               MIAPMetaCreate, MIAPMetaRemove, MIAPPurchaseConfirm> {
public:
    static inline bool IsOpen = true;

    DESCRIBE(DevServerShop)

private:
    Reply<MShopConfig> Serve(MShopConfig::CMsg request, PlayerRecords player) override;
    // Sells an item of the catalogue at its price there.
    Reply<MShopPurchase> Serve(MShopPurchase::CMsg request, PlayerRecords player) override;
    // Sells what a loot table gives, at the price in the request.
    Reply<MShopRollablePurchase> Serve(MShopRollablePurchase::CMsg request, PlayerRecords player) override;
    // Sells one of today's offers, or one of yesterday's if the player still saw that one. Each is sold only once.
    Reply<MDailyPurchase> Serve(MDailyPurchase::CMsg request, PlayerRecords player) override;
    // Exchanges gems for another currency. Success is false if gems can't buy it, or if the player has too few of them.
    Reply<MConvertCurrency> Serve(MConvertCurrency::CMsg request, PlayerRecords player) override;
    // Takes what the player has used up, such as items in a battle. The client has already removed it from its copy.
    Reply<MUseCurrency> Serve(MUseCurrency::CMsg request, PlayerRecords player) override;

    // ---- Purchases in the device's store: store_purchases.cpp ----
    // Each transaction gives its goods only once, no matter how often the store delivers it.
    Reply<MIAPPurchase> Serve(MIAPPurchase::CMsg request, PlayerRecords player) override;
    Reply<MIAPMetaCreate> Serve(MIAPMetaCreate::CMsg request, PlayerRecords player) override;
    Reply<MIAPMetaRemove> Serve(MIAPMetaRemove::CMsg request, PlayerRecords player) override;
    Reply<MIAPPurchaseConfirm> Serve(MIAPPurchaseConfirm::CMsg request, PlayerRecords player) override;
};

}  // namespace game
