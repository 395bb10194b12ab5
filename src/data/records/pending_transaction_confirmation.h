#pragma once
// A pending purchase in the device's store: from the player's tap until the store knows that it has been delivered.

#include <string>

#include "core/record/data_object.h"
#include "data/records/purchase_meta_data.h"

namespace game {

class PendingTransactionConfirmation final : public ListDataObject<PendingTransactionConfirmation> {
public:
    Property<int> ID{this, "ID"};                                // from 1; unique among the player's pending purchases
    Property<std::string> TransactionID{this, "TransactionID"};  // the store's; empty until the player has the goods
    PurchaseMetaData MetaData;                                   // Timestamp is 0 without an earlier MIAPMetaCreate

    std::string DBKey() const override { return std::to_string(ID); }

    DESCRIBE(PendingTransactionConfirmation, required(ID, "ID"), required(TransactionID, "TransactionID"),
             fields(MetaData))
};

}  // namespace game
