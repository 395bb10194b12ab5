/*
 * Reads a manager's groups, then the table files of the wanted groups, and connects tables that
 * refer to each other. InitAsync has to finish first, because LoadGroup only finds groups that
 * Initialise has read. Later groups add to the loaded tables or replace them, and the references
 * are linked anew each time.
 */
#include "loot/rollable_managers.h"

#include "content/tables/binary_table_file.h"
#include "content/tables/table_file.h"

namespace game {

SYSTEM(BattleRewardsRollableManager)
SYSTEM(EggHatchingRollableManager)
SYSTEM(MonthlyBundlesRollableManager)
SYSTEM(GeneratorRollableManager)
SYSTEM(ObjectivesRollableManager)
SYSTEM(TokenMonsterSummonRollableManager)
SYSTEM(DailySpinRewardsRollableManager)
SYSTEM(SeasonalEventRollableManager)
SYSTEM(ShopDailyItemsRollableManager)
SYSTEM(GachaRewardsRollableManager)
SYSTEM(TeamBuildingRollableManager)

engine::TaskHandle RollableManager::InitAsync(std::string initialGroupName) {
    if (!IsInitialised && !initialising_) initialising_ = Host().Start(Initialise(std::move(initialGroupName)));
    return initialising_;
}

engine::Routine RollableManager::Initialise(std::string initialGroupName) {
    using Groups = engine::OrderedMap<std::string, std::shared_ptr<RollableTableGroup>>;
    const auto groups = co_await ReadTableFileAs<Groups>(FileName());
    if (!groups) co_return;  // DataLoader has reported the error
    RollableTableGroups = std::move(*groups);
    if (!initialGroupName.empty()) co_await LoadGroup(initialGroupName, true);
    // The groups load one after another, so if two have a table of the same name, the earlier
    // group's table stays.
    for (size_t i = 0; initialGroupName.empty() && i < RollableTableGroups.Size(); ++i)
        if (RollableTableGroups.At(i).second->LoadOnStart)
            co_await LoadGroup(std::string(RollableTableGroups.At(i).first), false);
    // Set last, so that the tables are there once this is true.
    IsInitialised = true;
}

engine::TaskHandle RollableManager::LoadGroup(const std::string& groupName, bool clearCurrentGroup) {
    const auto* group = RollableTableGroups.Find(groupName);
    if (!group) return {};
    // The old tables go at once, but the new ones only come when their files are read.
    if (clearCurrentGroup) RollableTables.Clear();
    return Host().Start(LoadTables(*group));
}

// Takes the pointer by value, because the routine can outlive the call of LoadGroup.
engine::Routine RollableManager::LoadTables(std::shared_ptr<RollableTableGroup> group) {
    std::vector<engine::Async<std::shared_ptr<RollableTable>>> files;  // all are loaded in parallel
    for (const std::string& path : group->TableFiles)
        files.push_back(ReadTableFileAs<RollableTable>(engine::ToLower(path)));
    // Waits in the order of the list, not of completion, so the first of two equal names wins
    // every time.
    for (const auto& file : files) {
        const std::shared_ptr<RollableTable> table = co_await file;
        if (!table) continue;
        table->OwningGroup = group;
        RollableTables.TryAdd(table->TableName, table);
    }
    LinkReferences();
}

// Runs for all tables after each new group, because tables of earlier groups can refer to the new ones.
void RollableManager::LinkReferences() {
    // A reference whose table is no longer loaded becomes null again here.
    for (const auto& [name, table] : RollableTables)
        for (const auto& object : table->Rollables)
            if (auto* reference = dynamic_cast<TableReferenceRollableObject*>(object.get()))
                reference->Table = GetTable(reference->Value);
}

std::shared_ptr<RollableTable> RollableManager::GetTable(const std::string& tableName) const {
    const auto* table = RollableTables.Find(tableName);
    return table ? *table : nullptr;
}

}  // namespace game
