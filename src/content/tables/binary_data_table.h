#pragma once
// Tables that are too large to be in memory as a whole, such as all battles. Their entries come in groups, a file each;
// the table always knows all groups, and loads those that are needed.
//
//   struct TaleGroup : BinaryTableGroup { DESCRIBE(TaleGroup, base(BinaryTableGroup)) };
//   struct TaleEntry : BinaryTableEntry { DESCRIBE(TaleEntry, base(BinaryTableEntry)) };
//   class TalesDataTable final : public BinaryDataTableBase<TalesDataTable, TaleGroup, TaleEntry> {
//       std::string ManifestFileName() const override { return "tales/tales.manifest.encrypted"; }
//       DESCRIBE(TalesDataTable)
//   };
//
// and a line in GroupedFiles() of tools/build_content/catalogue.cpp. Then:
//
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
    std::vector<int> PIDs;     // of its entries
    bool LoadOnStart = false;  // without being asked for

    bool Lists(int pid) const { return engine::Contains(PIDs, pid); }

    DESCRIBE(BinaryTableGroup, fields(GroupName, TableFiles, PIDs, LoadOnStart))
};

struct BinaryTableEntry {
    std::string EntryName;
    int PID = 0;
    std::shared_ptr<const BinaryTableGroup> OwningGroup;  // through which it came

    DESCRIBE(BinaryTableEntry, fields(EntryName, PID))
};

template <class T, class TGroup, class TEntry>
class BinaryDataTableBase : public MonoSingleton<T> {
public:
    using Group = std::shared_ptr<TGroup>;
    using Entry = std::shared_ptr<TEntry>;  // one object for all who read it; stays good when its group goes

    bool IsInitialised = false;                      // all groups are known, and those for the start loaded
    engine::OrderedMap<std::string, Group> Groups;   // all, by name
    engine::OrderedMap<std::string, Entry> Entries;  // of the loaded groups, by name
    Group LoadedGroup;                               // the one that took the place of all others
    std::vector<Group> LoadedGroups;                 // those that were added

    // Loads what the table knows of its groups, and either the named one or those for the start.
    engine::TaskHandle InitAsync(std::string initialGroupName = {}) {
        if (!IsInitialised && !initialising_) initialising_ = this->Start(Initialise(std::move(initialGroupName)));
        return initialising_;
    }

    // In place of everything that is loaded, or beside it. Who asks again while a group loads waits for the same load.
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
    void UnloadGroup(const std::string& groupName) {  // one that was added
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

    // Null for an entry that isn't loaded.
    Entry GetEntry(const std::string& entryName) const {
        const Entry* entry = Entries.Find(entryName);
        return entry ? *entry : nullptr;
    }
    Entry GetEntry(int pid) const {
        for (const auto& [name, entry] : Entries)
            if (entry->PID == pid) return entry;
        return nullptr;
    }
    std::vector<Entry> GetEntries(const std::vector<int>& PIDs) const {  // those that are loaded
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

    // The first group that has the entry, loaded or not; null when none has.
    const TGroup* FindGroup(int pid) const {
        for (const auto& [name, group] : Groups)
            if (group->Lists(pid)) return group.get();
        return nullptr;
    }
    bool ContainsEntry(int pid) const { return FindGroup(pid); }

protected:
    virtual std::string ManifestFileName() const = 0;
    virtual engine::TaskHandle LoadStartGroup(const std::string& groupName) { return LoadGroup(groupName); }
    virtual void LoadNonFileEntries(const Group& referencingGroup) {}  // adds those that stand in no file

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
        std::vector<engine::Async<Entry>> files;  // all on their way at once
        for (const std::string& path : group->TableFiles)
            files.push_back(ReadTableFileAs<TEntry>(engine::ToLower(path)));
        for (const engine::Async<Entry>& file : files) {
            const Entry entry = co_await file;
            const bool is_wanted = group == LoadedGroup || engine::Contains(LoadedGroups, group);
            if (!entry || !is_wanted) continue;  // meanwhile another group may have taken its place
            entry->OwningGroup = group;
            Entries.TryAdd(entry->EntryName, entry);
        }
    }

    engine::TaskHandle initialising_;
    engine::OrderedMap<std::string, engine::TaskHandle> loads_;  // the latest of each group
};

}  // namespace game
