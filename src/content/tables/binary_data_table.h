#pragma once
// Tables that can be too large to be kept in memory as a whole, such as all battles. Their entries are divided into
// groups, and each entry is a file. InitAsync() reads the list of all groups, and the entries of those that are needed
// at the start. Other entries are loaded on request.
//
//   struct TaleGroup : BinaryTableGroup { DESCRIBE(TaleGroup, base(BinaryTableGroup)) };
//   struct TaleEntry : BinaryTableEntry { DESCRIBE(TaleEntry, base(BinaryTableEntry)) };
//   class TalesDataTable final : public BinaryDataTableBase<TalesDataTable, TaleGroup, TaleEntry> {
//       std::string ManifestFileName() const override { return "tales/tales.manifest.encrypted"; }
//       DESCRIBE(TalesDataTable)
//   };
//   SYSTEM(TalesDataTable)  // in the .cpp
//
// Also add a line to kGroups in tools/build_content/catalogue.cpp. To use the table:
//
//   co_await TalesDataTable::Instance()->InitAsync();
//   co_await TalesDataTable::Instance()->LoadGroup("Winter");
//   if (const auto tale = TalesDataTable::Instance()->GetEntry(7)) ...

#include "content/tables/binary_table_file.h"
#include "content/tables/table_file.h"
#include "core/base/singleton.h"
#include "engine/base/contains.h"
#include "engine/base/ordered_map.h"
#include "engine/base/text.h"

namespace game {

struct BinaryTableGroup {
    std::string GroupName;
    std::vector<std::string> TableFiles;
    std::vector<int> PIDs;     // of the entries in this group
    bool LoadOnStart = false;  // loaded together with the table

    bool Lists(int pid) const { return engine::Contains(PIDs, pid); }

    DESCRIBE(BinaryTableGroup, fields(GroupName, TableFiles, PIDs, LoadOnStart))
};

struct BinaryTableEntry {
    std::string EntryName;
    int PID = 0;
    std::shared_ptr<const BinaryTableGroup> OwningGroup;  // the group with which it was loaded

    DESCRIBE(BinaryTableEntry, fields(EntryName, PID))
};

template <class T, class TGroup, class TEntry>
class BinaryDataTableBase : public MonoSingleton<T> {
public:
    using Group = std::shared_ptr<TGroup>;
    using Entry = std::shared_ptr<TEntry>;  // shared by all readers, and still valid after its group is unloaded

    bool IsInitialised = false;                      // the list of groups and the groups for the start are loaded
    engine::OrderedMap<std::string, Group> Groups;   // all groups, by name
    engine::OrderedMap<std::string, Entry> Entries;  // the entries of loaded groups, by name
    Group LoadedGroup;                               // set by LoadGroup(), before its entries are loaded
    std::vector<Group> LoadedGroups;                 // extended by LoadGroupAdditive(), before the entries are loaded

    // Loads the list of groups, then the given group; without a name, all groups with LoadOnStart.
    engine::TaskHandle InitAsync(std::string initialGroupName = {}) {
        if (!IsInitialised && !initialising_) initialising_ = this->Start(Initialise(std::move(initialGroupName)));
        return initialising_;
    }

    // LoadGroup() replaces all loaded entries, LoadGroupAdditive() adds to them. Repeated calls return the same task.
    // Both do nothing if the group doesn't exist.
    engine::TaskHandle LoadGroup(const std::string& groupName) {
        const Group* found = Groups.Find(groupName);
        if (!found) return {};
        if (*found != LoadedGroup) {
            const Group group = *found;
            UnloadAll();
            LoadedGroup = group;
            loads_[groupName] = this->Start(LoadEntries(group));
        }
        return loads_[groupName];
    }
    engine::TaskHandle LoadGroupAdditive(const std::string& groupName) {
        const Group* found = Groups.Find(groupName);
        if (!found) return {};
        if (!engine::Contains(LoadedGroups, *found)) {
            const Group group = *found;
            LoadedGroups.push_back(group);
            loads_[groupName] = this->Start(LoadEntries(group));
            LoadNonFileEntries(group);
        }
        return loads_[groupName];
    }
    void UnloadGroup(const std::string& groupName) {  // no effect on the group of LoadGroup()
        const Group* group = Groups.Find(groupName);
        if (!group || !std::erase(LoadedGroups, *group)) return;
        for (size_t i = Entries.Size(); i-- > 0;)
            if (Entries.At(i).second->OwningGroup == *group) Entries.Remove(std::string(Entries.At(i).first));
    }
    void UnloadAll() {
        LoadedGroup = nullptr;
        LoadedGroups.clear();
        Entries.Clear();
    }

    // Returns null if the entry isn't loaded.
    Entry GetEntry(const std::string& entryName) const {
        const Entry* entry = Entries.Find(entryName);
        return entry ? *entry : nullptr;
    }
    Entry GetEntry(int pid) const {
        for (const auto& [name, entry] : Entries)
            if (entry->PID == pid) return entry;
        return nullptr;
    }
    std::vector<Entry> GetEntries(const std::vector<int>& PIDs) const {  // leaves out entries that aren't loaded
        std::vector<Entry> entries;
        for (int pid : PIDs)
            if (Entry entry = GetEntry(pid)) entries.push_back(std::move(entry));
        return entries;
    }
    std::vector<Entry> LoadedEntries() const {
        std::vector<Entry> entries;
        for (const auto& [name, entry] : Entries) entries.push_back(entry);
        return entries;
    }

    // Returns the first group that contains the entry, loaded or not, or null if there is none.
    const TGroup* FindGroup(int pid) const {
        for (const auto& [name, group] : Groups)
            if (group->Lists(pid)) return group.get();
        return nullptr;
    }
    bool ContainsEntry(int pid) const { return FindGroup(pid); }

protected:
    virtual std::string ManifestFileName() const = 0;
    // Override if several groups have LoadOnStart: LoadGroup() would keep only the last one.
    virtual engine::TaskHandle LoadStartGroup(const std::string& groupName) { return LoadGroup(groupName); }
    // Override to add entries that aren't in any file. Called by LoadGroupAdditive().
    virtual void LoadNonFileEntries(const Group& referencingGroup) {}

    virtual engine::Routine Initialise(std::string initialGroupName) {
        using AllGroups = engine::OrderedMap<std::string, Group>;
        if (auto groups = co_await ReadTableFileAs<AllGroups>(ManifestFileName())) Groups = std::move(*groups);
        if (!initialGroupName.empty()) co_await LoadGroup(initialGroupName);
        for (size_t i = 0; initialGroupName.empty() && i < Groups.Size(); ++i)
            if (Groups.At(i).second->LoadOnStart) co_await LoadStartGroup(Groups.At(i).first);
        IsInitialised = true;
    }

private:
    engine::Routine LoadEntries(Group group) {
        std::vector<engine::Async<Entry>> files;  // start all reads before waiting for the first one
        for (const std::string& path : group->TableFiles)
            files.push_back(ReadTableFileAs<TEntry>(engine::ToLower(path)));
        for (const engine::Async<Entry>& file : files) {
            const Entry entry = co_await file;
            const bool is_wanted = group == LoadedGroup || engine::Contains(LoadedGroups, group);
            if (!entry || !is_wanted) continue;  // another group may have replaced this one in the meantime
            entry->OwningGroup = group;
            Entries.TryAdd(entry->EntryName, entry);
        }
    }

    engine::TaskHandle initialising_;
    engine::OrderedMap<std::string, engine::TaskHandle> loads_;  // the latest load of each group
};

}  // namespace game
