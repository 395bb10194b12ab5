#pragma once
// What the game records about a purchase in the device's store, from its start until the store has confirmed it.

#include <string>

#include "engine/data/describe.h"

namespace game {

struct PurchaseMetaData {
    double Timestamp = 0;           // when it was started, in server time; identifies the purchase
    std::string OwningTransaction;  // the store's id; empty until it is known
    unsigned BundlePID = 0;         // the personal offer that the player buys; 0: none

    DESCRIBE(PurchaseMetaData, fields(Timestamp, OwningTransaction, BundlePID))
};

}  // namespace game
