#pragma once
// An opponent's team in the arena: creatures that the player doesn't own.

#include <memory>
#include <vector>

#include "data/records/monster_init_data.h"

namespace game {

struct Team {
    std::vector<std::shared_ptr<MonsterInitData>> MonsterDataList;  // the leader first

    void AddMonster(std::shared_ptr<MonsterInitData> monster) { MonsterDataList.push_back(std::move(monster)); }
    void AddMonsters(const std::vector<std::shared_ptr<MonsterInitData>>& monsters) {
        MonsterDataList.insert(MonsterDataList.end(), monsters.begin(), monsters.end());
    }
    const std::shared_ptr<MonsterInitData>& GetMonster(int index) const { return MonsterDataList.at(size_t(index)); }

    DESCRIBE(Team, fields(MonsterDataList))
};

}  // namespace game
