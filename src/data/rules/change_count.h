#pragma once
// Applies a reward to a record that counts things by PID; a negative quantity reduces the count. Client and server both
// use this. A count never falls below 0, and at 0 its entry is removed.
//
//   ChangeCount(boosters, reward, &UserBoosterData::AddBooster, &UserBoosterData::RemoveBooster);

#include <type_traits>

#include "content/catalogue/reward_data.h"

namespace game {

template <class Record, class... Type>
void ChangeCount(Record& record, const RewardData& reward, void (Record::*add)(unsigned, int, Type...),
                 void (Record::*remove)(unsigned, int, Type...), std::type_identity_t<Type>... type) {
    if (reward.Quantity > 0)
        (record.*add)(reward.ObjectId, reward.Quantity, type...);
    else
        (record.*remove)(reward.ObjectId, -reward.Quantity, type...);
}

}  // namespace game
