#pragma once
// One slot of the daily store. Client and server compute the same offers independently.

#include "content/catalogue/reward_data.h"

namespace game {

struct DailyStoreItemData {
    RewardData Reward;
    int CostType = 0;  // a ZXObjectType: a currency, an ad, or free
    int CostValue = 0;
};

}  // namespace game
