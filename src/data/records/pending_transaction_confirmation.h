#pragma once
// A purchase with the device's store that is under way: from the player's tap until the store knows that he got it.

#include <string>

#include "core/record/data_object.h"
#include "data/records/purchase_meta_data.h"

namespace game {

class PendingTransactionConfirmation final : public ListDataObject<PendingTransactionConfirmation> {
public:
    Property<int> ID{this, "ID"};                                // of the player's, from 1
    Property<std::string> TransactionID{this, "TransactionID"};  // the store's; empty until he has paid
    PurchaseMetaData MetaData;                                   // without a time: the store delivered it by itself

    std::string DBKey() const override { return std::to_string(ID); }

    DESCRIBE(PendingTransactionConfirmation, required(ID, "ID"), required(TransactionID, "TransactionID"),
             fields(MetaData))
};

}  // namespace game
