#pragma once
// What the player pays: the server's side of trade.

#include "data/messages/rewards.h"
#include "data/messages/shop.h"
#include "server/core/request_handler.h"

namespace game {

class DevServerShop final : public ServerClass<DevServerShop, MShopPurchase, MConvertCurrency, MUseCurrency> {
public:
    DESCRIBE(DevServerShop)

private:
    // Something of the catalogue, at the price that is written there.
    Reply<MShopPurchase> Serve(MShopPurchase::CMsg request, PlayerRecords player) override;
    // Gems for what is missing of another currency. No success where gems don't buy it, or there are too few.
    Reply<MConvertCurrency> Serve(MConvertCurrency::CMsg request, PlayerRecords player) override;
    // What he has used up, provisions in a battle for example. The client has taken it already.
    Reply<MUseCurrency> Serve(MUseCurrency::CMsg request, PlayerRecords player) override;
};

}  // namespace game
