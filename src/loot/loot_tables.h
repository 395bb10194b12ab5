#pragma once
// All tables of loot, by what they are rolled for. Each reads its file in the background.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "loot/rollable_managers.h"  // those with conditions and values that come from the player

namespace game {

// ---- Of the older kind ----

class CollectionRollTables final : public MonoSingleton<CollectionRollTables> {
public:
    void LoadTableAsync() { NOT_BUILT("loot"); }
    DESCRIBE(CollectionRollTables)
};
class TeamBuildingRewardTables final : public MonoSingleton<TeamBuildingRewardTables> {
public:
    void LoadTableAsync() { NOT_BUILT("loot"); }
    DESCRIBE(TeamBuildingRewardTables)
};
class FriendlingRollTables final : public MonoSingleton<FriendlingRollTables> {
public:
    void LoadTableAsync() { NOT_BUILT("loot"); }
    DESCRIBE(FriendlingRollTables)
};

}  // namespace game
