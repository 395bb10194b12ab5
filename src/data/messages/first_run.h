#pragma once
// The choices of a new player.

#include <string>
#include <vector>

#include "data/messages/define.h"
#include "data/records/user_data.h"
#include "rewards/reward_data.h"

namespace game {

// clang-format off

MESSAGE(MUserSelection,
    REQUEST(std::string UserID; int GenderIndex = 0;)
    REPLY(game::Gender Gender = game::Gender::Male;))
MESSAGE(MMonsterSelection,
    REQUEST(std::string UserID; int MonsterIndex = 0;)
    REPLY(std::vector<int> MonstersRemoved; std::vector<unsigned> MonsterPIDsRemoved; int StarterPID = 0;
          std::string Team; RewardData StartingMonsters;))
MESSAGE(MFactionSelection,
    REQUEST(std::string UserID; int FactionIndex = 0;)
    REPLY(unsigned FactionPID = 0;))

// clang-format on

}  // namespace game
