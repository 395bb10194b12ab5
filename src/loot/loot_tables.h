#pragma once
// All loot tables of the game. These here are the older ones; those of rollable_managers.h have taken the place of
// most.

#include "loot/roll_table_loader.h"
#include "loot/rollable_managers.h"

namespace game {

// The blocks that fall onto boards.
class CollectionRollTables final : public ZXRollTableInteraface<CollectionRollTables> {
    std::string RollTableSourceFileName() const override { return "roll_table_monster_drop_collectables.json"; }
    DESCRIBE(CollectionRollTables)
};

// Creatures of the computer that can join a battle, a page for each chapter.
class FriendlingRollTables final : public RollTablePaginatedInterfaceBase<FriendlingRollTables> {
    std::string RollTableSourceFileName() const override { return "friendlings/roll_table_friendlings.manifest"; }
    DESCRIBE(FriendlingRollTables)
};

#define GAME_ROLL_TABLES(Name, file)                                                      \
    class Name final : public ZXRollTableInteraface<Name, ZXRollTableMonsterObjectData> { \
        std::string RollTableSourceFileName() const override {                            \
            return file;                                                                  \
        }                                                                                 \
        DESCRIBE(Name)                                                                    \
    };
GAME_ROLL_TABLES(TeamBuildingRewardTables, "roll_table_team_building_rewards.json")
GAME_ROLL_TABLES(FounderRewardTables, "roll_table_founder_rewards.json")
// What the houses pay at the end of a season: "SeasonRewardsDefault_Winner", "SeasonRewardsDefault_Loser", and tables
// of single seasons.
GAME_ROLL_TABLES(FactionSeasonRewardTables, "roll_table_season_rewards.json")
// Nothing is rolled from these at present.
GAME_ROLL_TABLES(MonsterPoolRollTables, "roll_table_monster_pools.json")
GAME_ROLL_TABLES(BattleRewardTables, "roll_table_battle_rewards.json")
GAME_ROLL_TABLES(MysteryBoxTables, "mystery_box_tables.json")
GAME_ROLL_TABLES(DailyBonusMonsterPoolTable, "roll_table_dailybonus_monsters.json")
#undef GAME_ROLL_TABLES

class QuestTable final : public ZXRollTableInteraface<QuestTable, ZXRollTableQuestObjectData> {
    std::string RollTableSourceFileName() const override { return "roll_table_quests.json"; }
    DESCRIBE(QuestTable)
};

}  // namespace game
