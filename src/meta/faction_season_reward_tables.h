#pragma once
// What the houses pay at the end of a season: one loot table for the winners and one for the others.

#include <memory>
#include <string>

#include "core/base/singleton.h"
#include "engine/base/not_built.h"
#include "loot/roll_table.h"

namespace game {

class FactionSeasonRewardTables final : public MonoSingleton<FactionSeasonRewardTables> {
public:
    void LoadTableAsync() { NOT_BUILT("rewards of a season"); }
    static std::shared_ptr<RollTableBase> GetTable(const std::string&) {  // null for an unknown name
        NOT_BUILT("rewards of a season");
        return nullptr;
    }

    DESCRIBE(FactionSeasonRewardTables)
};

}  // namespace game
