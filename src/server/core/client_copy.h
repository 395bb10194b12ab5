#pragma once
// The client has its own copy of the player's records, and updates most of it from the replies. Some changes are copied
// there by the server instead, after it has stored them and before it sends the reply:
//
//   ChangeClientCopy(player, &DataLayer::UserCurrencyData, [pid](UserCurrencyData& purse) { ... });

#include "data/layer/data_layer.h"
#include "server/core/player_records.h"

namespace game {

// Does nothing if the client hasn't loaded this record yet, as in a reload: it will load the record with the change.
template <class Record, class Change>
void ChangeClientCopy(const PlayerRecords& player, std::shared_ptr<Record> DataLayer::* record, Change change) {
    player.AfterPush([=] {
        const std::shared_ptr<Record> copy = DataLayer::IsNull() ? nullptr : DataLayer::Instance()->*record;
        if (copy) change(*copy);
    });
}

}  // namespace game
