#pragma once
// Settings of the server. Values start as written here, and the content file changes them.

#include <vector>

#include "engine/data/describe.h"

namespace game {

struct ServerConfig {
    // For DevServerMonsters::GetLevelForMonsterDrop(), which nothing calls at present: a new creature has the third
    // highest level of the player's creatures (index 2), or up to 2 less.
    int MonsterDropBaseMonsterIndex = 2;
    int MonsterDropNegativeLevelVariation = 2;
    float MonsterRewardBattlePlusChance = 0.01f;  // that a creature from a battle is shiny

    // Accepted in the file, but without effect.
    double HardClientDisconnectionTime = 300;
    std::vector<unsigned> StarterMonsters = {0, 1, 2};
    std::vector<unsigned> StartingNewMonsters;
    int MonstersPerStarter = 2;
    int NumPlayerConfigurations = 3;
    int ServerTimePollingInterval = 1800;

    DESCRIBE(ServerConfig, fields(HardClientDisconnectionTime, StarterMonsters), array(StartingNewMonsters),
             fields(MonstersPerStarter, NumPlayerConfigurations, MonsterDropBaseMonsterIndex,
                    MonsterDropNegativeLevelVariation, ServerTimePollingInterval, MonsterRewardBattlePlusChance))
};

}  // namespace game
