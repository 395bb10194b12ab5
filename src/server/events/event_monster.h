#pragma once
// The guest whom an event brings, as a reward.

#include <string>

#include "content/catalogue/reward_data.h"
#include "data/records/monster_init_data.h"
#include "server/core/player_records.h"

namespace game {

// Null for a species that isn't there.
std::shared_ptr<MonsterInitData> MakeGuest(unsigned species, const std::string& background);
RewardData GuestReward(const MonsterInitData& guest, RewardSourceType source, const std::string& sourceData);

// For a guest who came in while the player was away: he waits in Lost Property.
engine::Async<void> StashGuest(PlayerRecords player, const MonsterInitData& guest, RewardSourceType source,
                               const std::string& sourceData);

}  // namespace game
