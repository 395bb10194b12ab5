#pragma once
// The two houses, as the cloud counts them: members, and points of each season.

#include "engine/core/task.h"
#include "meta/faction_data.h"

namespace game {

class DevServerFaction {
public:
    // The latest seasons first. None before anybody has won points in the present one.
    static engine::Async<std::shared_ptr<FactionData>> GetFactionData();
    static engine::Async<void> AddFactionMember(unsigned faction);
};

}  // namespace game
