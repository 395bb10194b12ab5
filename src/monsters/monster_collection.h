#pragma once
// The creatures that the player owns. They are in the data layer, twice: as stored, and worked out. Changes go through
// here, so that both stay in step.

#include "core/base/singleton.h"
#include "monsters/monster_data.h"

namespace game {

class MonsterCollection final : public MonoSingleton<MonsterCollection> {
public:
    std::shared_ptr<MonsterData> GetMonsterData(int muid) const;  // null when he has none with that id

    std::vector<std::shared_ptr<MonsterData>> GetMonstersList() const;

    // Gives the new creature; null when he had it already, or when there is no such species.
    std::shared_ptr<MonsterData> AddMonsterData(std::shared_ptr<MonsterInitData> initData);
    void RemoveMonsterData(int muid);

    DESCRIBE(MonsterCollection)
};

}  // namespace game
