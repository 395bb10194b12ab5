#pragma once
// A chest with what is in it, one of several that open one after the other.

#include <string>
#include <vector>

#include "content/catalogue/reward_data.h"

namespace game {

struct SetData {
    std::string ChestTemplate;  // names its model and its icon
    std::vector<RewardData> Rewards;
    bool AdEffectedSet = false;        // its cards may say that an ad has raised them
    bool ShowAdditonalBanner = false;  // a banner above it says that it is a lucky chest
    int KeysUsed = 0;                  // spent on it: the player sees them go as one turns in the lock
    bool AutoCleanUp = true;           // the scene is cleared behind it
    bool OpensItself = false;          // soon after it has landed, if nobody has tapped it by then
};

}  // namespace game
