#pragma once
// What the game records about a purchase in the device's store, from the player's tap until the store knows that it has
// been delivered.

#include <string>

#include "engine/data/describe.h"

namespace game {

struct PurchaseMetaData {
    double Timestamp = 0;           // when the purchase was started, in server time; identifies it
    std::string OwningTransaction;  // the store's id of the purchase; empty until it is known
    unsigned BundlePID = 0;         // the personal offer that the player buys; 0: none

    DESCRIBE(PurchaseMetaData, fields(Timestamp, OwningTransaction, BundlePID))
};

}  // namespace game
