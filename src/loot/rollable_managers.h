#pragma once
// Who keeps the loot tables: one manager for each thing that players do for loot.
//
//   const auto table = GachaRewardsRollableManager::Instance()->GetTable("warm_egg");

#include "core/base/singleton.h"
#include "loot/rollable_table.h"

namespace game {

class RollableManager {
public:
    void InitAsync() { NOT_BUILT("loot tables are not loaded"); }

    engine::OrderedMap<std::string, std::shared_ptr<RollableTable>> RollableTables;  // by name

    // Null when no such table is loaded.
    std::shared_ptr<RollableTable> GetTable(const std::string& tableName) const {
        const auto* table = RollableTables.Find(tableName);
        return table ? *table : nullptr;
    }
};

template <class T>
class RollableManagerBase : public MonoSingleton<T>, public RollableManager {};

#define GAME_ROLLABLE_MANAGER(Name)                       \
    class Name final : public RollableManagerBase<Name> { \
        DESCRIBE(Name)                                    \
    };
GAME_ROLLABLE_MANAGER(BattleRewardsRollableManager)
GAME_ROLLABLE_MANAGER(EggHatchingRollableManager)
GAME_ROLLABLE_MANAGER(MonthlyBundlesRollableManager)
GAME_ROLLABLE_MANAGER(GeneratorRollableManager)
GAME_ROLLABLE_MANAGER(ObjectivesRollableManager)
GAME_ROLLABLE_MANAGER(TokenMonsterSummonRollableManager)
GAME_ROLLABLE_MANAGER(DailySpinRewardsRollableManager)
GAME_ROLLABLE_MANAGER(SeasonalEventRollableManager)
GAME_ROLLABLE_MANAGER(ShopDailyItemsRollableManager)
GAME_ROLLABLE_MANAGER(GachaRewardsRollableManager)
GAME_ROLLABLE_MANAGER(TeamBuildingRollableManager)
#undef GAME_ROLLABLE_MANAGER

}  // namespace game
