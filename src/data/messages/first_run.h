#pragma once
// The choices of a new player, each the number of what he picked among those shown.

#include "content/catalogue/reward_data.h"
#include "core/messages/define.h"

namespace game {

enum class Gender;

// clang-format off

MESSAGE(MUserSelection, REQUEST(int GenderIndex = 0;) REPLY(game::Gender Gender = {};))
// The starter comes with a whole team, and takes the place of all creatures that were there.
MESSAGE(MMonsterSelection,
    REQUEST(int MonsterIndex = 0;)
    REPLY(std::vector<int> MonstersRemoved; std::vector<unsigned> MonsterPIDsRemoved; int StarterPID = 0;
          std::string Team; RewardData StartingMonsters;))
MESSAGE(MFactionSelection, REQUEST(int FactionIndex = 0;) REPLY(unsigned FactionPID = 0;))

// clang-format on

}  // namespace game
