#pragma once
// The older loot tables of the game, except for sets (set_tables.h). Those in rollable_managers.h, which this header
// includes, have replaced most of them.

#include "loot/roll_table_loader.h"
#include "loot/rollable_managers.h"

namespace game {

// The blocks that fall onto boards.
class CollectionRollTables final : public ZXRollTableInteraface<CollectionRollTables> {
    std::string RollTableSourceFileName() const override { return "roll_table_monster_drop_collectables.json"; }
    DESCRIBE(CollectionRollTables)
};

// Creatures that can lend the player's team their ability in a battle, with a page for each chapter.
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
// The rewards of the houses at the end of a season: "SeasonRewardsDefault_Winner", "SeasonRewardsDefault_Loser", and
// tables for certain seasons.
GAME_ROLL_TABLES(FactionSeasonRewardTables, "roll_table_season_rewards.json")
// The game doesn't roll from the following tables at present.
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
