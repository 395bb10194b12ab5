#pragma once
// A team that somebody else sends into the arena, as it came: creatures that the player doesn't own.

#include <memory>
#include <vector>

#include "monsters/monster_init_data.h"

namespace game {

struct Team {
    std::vector<std::shared_ptr<MonsterInitData>> MonsterDataList;  // in their order
    DESCRIBE(Team, fields(MonsterDataList))
};

}  // namespace game
