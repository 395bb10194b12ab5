#pragma once
// Code that is about to take money from the player calls this first. A player who doesn't have enough is offered the
// rest. As soon as they have it, the operation starts again with all its checks: the price may have changed meanwhile,
// or the item may be sold.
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

// Returns false, and does nothing else, if the player has enough. Otherwise one of the two callbacks is called, unless
// the owner is destroyed or the player leaves the screen before that.
bool OfferMissingCurrency(PriceTag price, const engine::RefTarget* owner, std::function<void()> again,
                          std::function<void()> given_up = {});

}  // namespace game
