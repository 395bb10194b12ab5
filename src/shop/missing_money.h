#pragma once
// Code that is about to take money from the player calls this first. A player who lacks some is offered it. Once he has
// it, the operation begins anew with all its checks: meanwhile the price can have changed, or the thing can be gone.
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

// False if the player has enough; then nothing happens. Else one of the two callbacks runs later, unless the owner has
// gone or the player leaves the screen.
bool AskForMissing(PriceTag price, const engine::Mortal* owner, std::function<void()> again,
                   std::function<void()> given_up = {});

}  // namespace game
