#pragma once
// Settings that only the game's server reads. They start as written here, and the content file changes them.

#include <vector>

#include "engine/data/describe.h"

namespace game {

struct ServerConfig {
    // A creature dropped in battle has the level of the player's third best, or is up to so many levels below.
    int MonsterDropBaseMonsterIndex = 2;
    int MonsterDropNegativeLevelVariation = 2;
    float MonsterRewardBattlePlusChance = 0.01f;  // of its plus form

    // Said by the file, but no rule needs them any more.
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
