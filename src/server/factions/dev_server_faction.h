#pragma once
// The two houses, as the cloud counts them: members, and points of each season.

#include "engine/core/task.h"
#include "meta/faction_data.h"
#include "server/core/player_records.h"

namespace game {

class DevServerFaction {
public:
    // The latest seasons first. None before anybody has won points in the present one.
    static engine::Async<std::shared_ptr<FactionData>> GetFactionData();
    static engine::Async<void> AddFactionMember(unsigned faction);
    // To the player's house, and to what he has done for it this season. The smaller house gets more for the same.
    static engine::Async<void> AddFactionReputation(PlayerRecords player, int amount);
};

}  // namespace game
