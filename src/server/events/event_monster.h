#pragma once
// Turns the guest of an event, which is a creature, into a reward for the player.

#include <string>

#include "content/catalogue/reward_data.h"
#include "data/records/monster_init_data.h"

namespace game {

// Returns null if the content doesn't have this species.
std::shared_ptr<MonsterInitData> MakeGuest(unsigned species, const std::string& background);
RewardData GuestReward(const MonsterInitData& guest, RewardSourceType source, const std::string& sourceData);

}  // namespace game
