/*
 * Names each table class of the header once in SYSTEM, so a new table there needs its line here.
 */
#include "loot/loot_tables.h"

namespace game {

SYSTEM(CollectionRollTables)
SYSTEM(FriendlingRollTables)
SYSTEM(TeamBuildingRewardTables)
SYSTEM(FounderRewardTables)
SYSTEM(FactionSeasonRewardTables)
SYSTEM(MonsterPoolRollTables)
SYSTEM(BattleRewardTables)
SYSTEM(MysteryBoxTables)
SYSTEM(DailyBonusMonsterPoolTable)
SYSTEM(QuestTable)

}  // namespace game
