#include "loot/loot_tables.h"

namespace game {

SYSTEM(CollectionRollTables)
SYSTEM(TeamBuildingRewardTables)
SYSTEM(FriendlingRollTables)

}  // namespace game
