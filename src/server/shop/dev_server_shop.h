#pragma once
// What the player pays: the server's side of trade.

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
    // Something of the catalogue, at the price that is written there.
    Reply<MShopPurchase> Serve(MShopPurchase::CMsg request, PlayerRecords player) override;
    // What a loot table gives.
    Reply<MShopRollablePurchase> Serve(MShopRollablePurchase::CMsg request, PlayerRecords player) override;
    // One of today's offers, or of yesterday's, if the player still saw that one. Each once.
    Reply<MDailyPurchase> Serve(MDailyPurchase::CMsg request, PlayerRecords player) override;
    // Gems for what is missing of another currency. No success where gems don't buy it, or there are too few.
    Reply<MConvertCurrency> Serve(MConvertCurrency::CMsg request, PlayerRecords player) override;
    // What he has used up, provisions in a battle for example. The client has taken it already.
    Reply<MUseCurrency> Serve(MUseCurrency::CMsg request, PlayerRecords player) override;

    // ---- What was paid in the device's store: store_purchases.cpp ----
    // Each transaction gives its goods once, however often it is delivered.
    Reply<MIAPPurchase> Serve(MIAPPurchase::CMsg request, PlayerRecords player) override;
    Reply<MIAPMetaCreate> Serve(MIAPMetaCreate::CMsg request, PlayerRecords player) override;
    Reply<MIAPMetaRemove> Serve(MIAPMetaRemove::CMsg request, PlayerRecords player) override;
    Reply<MIAPPurchaseConfirm> Serve(MIAPPurchaseConfirm::CMsg request, PlayerRecords player) override;
};

}  // namespace game
