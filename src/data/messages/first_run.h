#pragma once
// The choices of a new player. Each request has the index of the chosen option.

#include "content/catalogue/reward_data.h"
#include "core/messages/define.h"

namespace game {

enum class Gender;

// clang-format off

MESSAGE(MUserSelection, REQUEST(int GenderIndex = 0;) REPLY(game::Gender Gender = {};))
// The starter replaces all creatures that the player has. If the request is repeated after the first tutorial, nothing
// changes, and the reply contains the earlier choice.
MESSAGE(MMonsterSelection,
    REQUEST(int MonsterIndex = 0;)
    REPLY(std::vector<int> MonstersRemoved; std::vector<unsigned> MonsterPIDsRemoved; int StarterPID = 0;
          std::string Team; RewardData StartingMonsters;))
MESSAGE(MFactionSelection, REQUEST(int FactionIndex = 0;) REPLY(unsigned FactionPID = 0;))

// clang-format on

}  // namespace game
