#pragma once
// The client has records of its own. Most of them it changes itself, as the reply says. Others follow the server's as
// soon as these are stored, before the reply:
//
//   ChangeClientCopy(player, &DataLayer::UserCurrencyData, [pid](UserCurrencyData& purse) { ... });

#include "data/layer/data_layer.h"
#include "server/core/player_records.h"

namespace game {

// Does nothing when the game has begun to start again meanwhile: then it loads them afresh.
template <class Record, class Change>
void ChangeClientCopy(const PlayerRecords& player, std::shared_ptr<Record> DataLayer::*record, Change change) {
    player.AfterPush([=] {
        const std::shared_ptr<Record> copy = DataLayer::IsNull() ? nullptr : DataLayer::Instance()->*record;
        if (copy) change(*copy);
    });
}

}  // namespace game
