#pragma once

#include <memory>

#include "content/types/vocabulary.h"

namespace game {

class MonsterInitData;

// A creature as it is after an upgrade.
struct AutoUpgradeMonster {
    std::shared_ptr<MonsterInitData> NewInitData;
    MonsterAttribute AttributeBoosted = MonsterAttribute::Max;  // set even if luck failed and nothing was boosted
};

}  // namespace game
