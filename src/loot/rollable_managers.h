#pragma once
// The managers that load and keep the loot tables: one for each way in which players get loot.
//
//   const auto table = GachaRewardsRollableManager::Instance()->GetTable("good_hatch");
//
// All are loaded while the game starts. The tables are written in assets/content/loot, a file for each manager.

#include "core/base/singleton.h"
#include "loot/rollable_table.h"

namespace game {

class RollableManager {
public:
    virtual ~RollableManager() = default;

    bool IsInitialised = false;
    engine::OrderedMap<std::string, std::shared_ptr<RollableTableGroup>> RollableTableGroups;
    engine::OrderedMap<std::string, std::shared_ptr<RollableTable>> RollableTables;  // of all loaded groups, by name

    virtual std::string FileName() const = 0;

    // Loads one group, or without a name all groups with LoadOnStart. Further calls return the same task.
    engine::TaskHandle InitAsync(std::string initialGroupName = {});
    void InitAsyncFireAndForget(std::string initialGroupName = {}) { InitAsync(std::move(initialGroupName)); }

    // Does nothing for an unknown group. Skips tables whose names are already taken.
    engine::TaskHandle LoadGroup(const std::string& groupName, bool clearCurrentGroup);

    // Returns null if no such table is loaded.
    std::shared_ptr<RollableTable> GetTable(const std::string& tableName) const;

protected:
    virtual engine::Component& Host() = 0;  // runs the manager's tasks

private:
    engine::Routine Initialise(std::string initialGroupName);
    engine::Routine LoadTables(std::shared_ptr<RollableTableGroup> group);
    void LinkReferences();

    engine::TaskHandle initialising_;
};

template <class T>
class RollableManagerBase : public MonoSingleton<T>, public RollableManager {
protected:
    engine::Component& Host() override { return *this; }
};

#define GAME_ROLLABLE_MANAGER(Name, set)                           \
    class Name final : public RollableManagerBase<Name> {          \
        std::string FileName() const override {                    \
            return "rollabletables/" set "/" set ".rtm.encrypted"; \
        }                                                          \
        DESCRIBE(Name)                                             \
    };
GAME_ROLLABLE_MANAGER(EggHatchingRollableManager, "egghatching")
GAME_ROLLABLE_MANAGER(MonthlyBundlesRollableManager, "monthlybundles")
GAME_ROLLABLE_MANAGER(GeneratorRollableManager, "generator")
GAME_ROLLABLE_MANAGER(ObjectivesRollableManager, "objectives")
GAME_ROLLABLE_MANAGER(TokenMonsterSummonRollableManager, "tokenmonstersummon")
GAME_ROLLABLE_MANAGER(DailySpinRewardsRollableManager, "dailyspinrewards")
GAME_ROLLABLE_MANAGER(SeasonalEventRollableManager, "seasonalevent")
GAME_ROLLABLE_MANAGER(ShopDailyItemsRollableManager, "shopdailyitems")
GAME_ROLLABLE_MANAGER(GachaRewardsRollableManager, "gacharewards")
GAME_ROLLABLE_MANAGER(TeamBuildingRollableManager, "teambuilding")
#undef GAME_ROLLABLE_MANAGER

class BattleRewardsRollableManager final : public RollableManagerBase<BattleRewardsRollableManager> {
public:
    std::string FileName() const override { return "rollabletables/battlerewards/battlerewards.rtm.encrypted"; }

    // Replaces all loaded tables with those of one chapter. Nothing calls this: battles use the tables that are loaded
    // when the game starts.
    engine::TaskHandle LoadGroupForChapter(int chapterIndex) {
        return LoadGroup("Chapter_" + engine::ToText(std::max(chapterIndex, 1)), true);
    }
    void LoadGroupForChapterFireAndForget(int chapterIndex) { LoadGroupForChapter(chapterIndex); }

    DESCRIBE(BattleRewardsRollableManager)
};

}  // namespace game
