#pragma once
// The screen on which a creature grows with mana stones.

#include <memory>

#include "core/base/singleton.h"
#include "engine/core/event.h"

namespace game {

class MonsterData;

class EnhanceSystem final : public MonoSingleton<EnhanceSystem> {
public:
    std::shared_ptr<MonsterData> TargetMonster;  // with which it opens
    void SetTargetMonster(std::shared_ptr<MonsterData> monster, bool refreshLockState) {
        TargetMonster = std::move(monster);
    }

    int CurrentProjectedLevelIncrementOverride = 0;  // by how many levels it is to grow; 0: as the screen thinks
    engine::Event<> LevelUpEnd, Refreshed;

    DESCRIBE(EnhanceSystem)
};

}  // namespace game
