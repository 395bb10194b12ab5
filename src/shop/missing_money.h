#pragma once
// Whoever is about to take money from the player asks here first. A player who lacks some is offered it, and once he has
// it the operation begins anew, with all its checks: its price, or whether it is still to be had, can have changed.
//
//   void HatchOptionsPopUp::InstantHatch() {
//       if (!GetFreeIncubator()) return;
//       if (AskForMissing({ZXObjectType::HardCurrency, price}, this, [this] { InstantHatch(); })) return;
//       ...

#include <functional>

#include "engine/core/life.h"

namespace game {

struct PriceTag {
    int type = 0;  // a ZXObjectType
    int amount = 0;
};

// False when the player has enough, and nothing happens. Else one of the two is called later, unless the owner has gone
// or the player leaves the screen.
bool AskForMissing(PriceTag price, const engine::Mortal* owner, std::function<void()> again,
                   std::function<void()> given_up = {});

}  // namespace game
