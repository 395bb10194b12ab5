#pragma once
// A chest and its contents. Several chests can be opened one after the other.

#include <string>
#include <vector>

#include "content/catalogue/reward_data.h"

namespace game {

struct SetData {
    std::string ChestTemplate;  // names its model and its icon
    std::vector<RewardData> Rewards;
    bool AdEffectedSet = false;        // an ad can double some of the rewards; their cards may show this
    bool ShowAdditonalBanner = false;  // a banner above it says that it is a lucky chest
    int KeysUsed = 0;                  // spent on it; the number on screen drops when the key turns in the lock
    bool AutoCleanUp = true;           // removes the chest and its cards once the player continues
};

}  // namespace game
