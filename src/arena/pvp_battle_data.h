#pragma once
// Whom the player meets in the arena next.

#include "core/base/singleton.h"
#include "engine/base/not_built.h"

namespace game {

class PvPBattleData final : public MonoSingleton<PvPBattleData> {
public:
    void ClearBattleData() {}  // nobody yet

    DESCRIBE(PvPBattleData)
};

}  // namespace game
