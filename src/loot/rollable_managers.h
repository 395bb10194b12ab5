#pragma once
// Who keeps the loot tables: one manager for each thing that players do for loot.
//
//   const auto table = GachaRewardsRollableManager::Instance()->GetTable("warm_egg");

#include "core/base/singleton.h"
#include "loot/rollable_table.h"

namespace game {

template <class T>
class RollableManagerBase : public MonoSingleton<T> {
public:
    engine::OrderedMap<std::string, std::shared_ptr<RollableTable>> RollableTables;  // by name

    // Null when no such table is loaded.
    std::shared_ptr<RollableTable> GetTable(const std::string& tableName) const {
        if (RollableTables.Empty()) NOT_BUILT("loot tables are not loaded");
        const auto* table = RollableTables.Find(tableName);
        return table ? *table : nullptr;
    }
};

#define GAME_ROLLABLE_MANAGER(Name)                       \
    class Name final : public RollableManagerBase<Name> { \
        DESCRIBE(Name)                                    \
    };
GAME_ROLLABLE_MANAGER(BattleRewardsRollableManager)
GAME_ROLLABLE_MANAGER(TeamBuildingRollableManager)
GAME_ROLLABLE_MANAGER(TokenMonsterSummonRollableManager)
GAME_ROLLABLE_MANAGER(SeasonalEventRollableManager)
GAME_ROLLABLE_MANAGER(GachaRewardsRollableManager)
GAME_ROLLABLE_MANAGER(ObjectivesRollableManager)
#undef GAME_ROLLABLE_MANAGER

}  // namespace game
