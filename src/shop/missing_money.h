#pragma once
// Call this before you take money from the player. A player who doesn't have enough can first get the rest. As soon as
// they have it, the operation starts again with all its checks, because the price may have changed meanwhile, or the
// item may have been sold.
//
//   void HatchOptionsPopUp::InstantHatch() {
//       if (!GetFreeIncubator()) return;
//       if (OfferMissingCurrency({ZXObjectType::HardCurrency, price}, this, [this] { InstantHatch(); })) return;
//       ...

#include <functional>

#include "engine/core/life.h"

namespace game {

struct PriceTag {
    int type = 0;  // a ZXObjectType
    int amount = 0;
};

// Returns false, and does nothing else, if the player has enough. Otherwise returns true, and calls `retry` when the
// player has got what is missing, or `give_up` when they decline or the exchange fails. House tokens can't be bought,
// so for them it calls `give_up` at once. Neither is called if the owner is destroyed or the player leaves the screen
// first, for instance to get gems in the market.
bool OfferMissingCurrency(PriceTag price, const engine::RefTarget* owner, std::function<void()> retry,
                          std::function<void()> give_up = {});

}  // namespace game
