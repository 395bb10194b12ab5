#pragma once
// Shows new creatures, with or without the egg that they come from. Fill in who comes, then change to State::Hatch.

#include "core/base/singleton.h"
#include "core/state/states.h"
#include "monsters/monster_data.h"

namespace game {

class HatchSystem final : public MonoSingleton<HatchSystem> {
public:
    std::vector<std::shared_ptr<MonsterData>> PendingMonsters;
    unsigned PendingEggPID = 0;                          // 0: no egg
    State::Type SourceStateOverride = State::Invalid();  // where to go afterwards, instead of back

    DESCRIBE(HatchSystem)
};

}  // namespace game
