#pragma once
// What the game notes about a purchase in the device's store, from its start until the store has confirmed it.

#include <string>

#include "engine/data/describe.h"

namespace game {

struct PurchaseMetaData {
    double Timestamp = 0;           // game time at which it was started; names the attempt
    std::string OwningTransaction;  // of the store; empty until it is known
    unsigned BundlePID = 0;         // the personal offer that is bought; 0: none

    DESCRIBE(PurchaseMetaData, fields(Timestamp, OwningTransaction, BundlePID))
};

}  // namespace game
