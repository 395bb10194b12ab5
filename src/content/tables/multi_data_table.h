#pragma once
// Tables in several files of which only some are needed at a time, such as the texts of the game. Each file is a
// sub-table, named like the file without its folders and extension. A manifest lists the files and their groups:
//
//   Persistent   loaded together with the table
//   Initial      comes with the program, so LoadFiles() can read it before the manifest is loaded
//   others       loaded on request
//
//   co_await TalesDataTable::Instance()->LoadGroup("Winter");
//   if (const auto* table = TalesDataTable::Instance()->GetTable("snow")) table->GetValue(7) ...

#include "content/tables/data_table.h"
#include "engine/base/contains.h"

namespace game {

template <class T, class U>
class MultiDataTableBase : public MonoSingleton<T> {
public:
    struct SubTable {
        bool IsInitialTable = false;
        engine::OrderedMap<int, std::unique_ptr<U>> Data;

        const U* GetValue(int pid) const {
            const std::unique_ptr<U>* record = Data.Find(pid);
            return record ? record->get() : nullptr;
        }
    };
    using Files = std::vector<ManifestFileHashInfo>;

    bool IsLoaded = false;                           // the persistent files are loaded
    engine::OrderedMap<std::string, SubTable> Data;  // loaded sub-tables, by name
    Files Manifest;
    Files LoadedManifestEntries;

    engine::TaskHandle LoadTableAsync() {
        if (!IsLoaded && !loading_table_) loading_table_ = this->Start(LoadPersistent());
        return loading_table_;
    }

    // These only load files that aren't loaded yet. Simultaneous loads wait for each other.
    engine::TaskHandle LoadFiles(Files files) { return loading_ = this->Start(Load(loading_, std::move(files))); }
    engine::TaskHandle LoadTable(std::string_view tableName) {
        const ManifestFileHashInfo* file = GetManifestInfoForSubTable(tableName);
        return file ? LoadFiles({*file}) : engine::TaskHandle();
    }
    engine::TaskHandle LoadGroup(std::string groupName) { return this->Start(LoadWhole(std::move(groupName))); }
    void UnloadGroup(const std::string& groupName) {
        for (const ManifestFileHashInfo& file : FilesOf(groupName)) UnloadTable(file.Filename);
        OnGroupUnloaded(groupName);
    }
    void UnloadTable(std::string_view filename) {  // takes the whole file name
        const auto file = std::ranges::find(LoadedManifestEntries, filename, &ManifestFileHashInfo::Filename);
        if (file == LoadedManifestEntries.end()) return;
        Data.Remove(file->PageName());
        LoadedManifestEntries.erase(file);
    }

    // Returns null if the sub-table isn't loaded.
    const SubTable* GetTable(const std::string& tableName) const { return Data.Find(tableName); }
    const ManifestFileHashInfo* GetManifestInfoForSubTable(std::string_view subTableName) const {
        const auto found = std::ranges::find(Manifest, subTableName, &ManifestFileHashInfo::PageName);
        return found == Manifest.end() ? nullptr : &*found;
    }
    bool IsManifestEntryLoaded(std::string_view id) const {  // takes the whole file name
        return engine::Contains(LoadedManifestEntries, id, &ManifestFileHashInfo::Filename);
    }

protected:
    virtual std::string ManifestFilePath() const = 0;
    virtual void OnSubTableLoadComplete(SubTable& subtable) {}
    virtual void OnTableLoadComplete() {}
    virtual void OnGroupLoaded(const std::string& group) {}
    virtual void OnGroupUnloaded(const std::string& group) {}

private:
    engine::Routine LoadPersistent() {
        const std::string path = ManifestFilePath();
        Manifest = ParseDataList<ManifestFileHashInfo>(co_await ReadTableFile(path), path);
        Files files = FilesOf("Persistent");
        std::ranges::reverse(files);
        co_await LoadFiles(std::move(files));
        OnTableLoadComplete();
        IsLoaded = true;
    }
    engine::Routine LoadWhole(std::string group) {
        if (group.empty()) co_return;
        co_await LoadTableAsync();  // the list of files must be loaded first
        co_await LoadFiles(FilesOf(group));
        OnGroupLoaded(group);
    }
    engine::Routine Load(engine::TaskHandle before, Files files) {
        co_await before;
        std::erase_if(files, [this](const auto& file) { return IsManifestEntryLoaded(file.Filename); });
        std::vector<engine::Async<std::string>> texts;  // start all reads before waiting for the first one
        for (const ManifestFileHashInfo& file : files)
            texts.push_back(IsInitial(file) ? ReadPackagedTableFile(file.Filename) : ReadTableFile(file.Filename));
        for (size_t i = 0; i < files.size(); ++i) {
            AddSubTable(co_await texts[i], files[i]);
            LoadedManifestEntries.push_back(files[i]);
        }
    }
    void AddSubTable(std::string_view json, const ManifestFileHashInfo& file) {
        if (json.empty()) return;
        SubTable& table = Data[file.PageName()] = SubTable{.IsInitialTable = IsInitial(file)};
        for (std::unique_ptr<U>& record : ParseDataList<std::unique_ptr<U>>(json, file.Filename))
            if (const int pid = record ? record->PID : 0; record) table.Data.TryAdd(pid, std::move(record));
        OnSubTableLoadComplete(table);
    }

    static bool IsInitial(const ManifestFileHashInfo& file) { return file.Group == "Initial"; }
    Files FilesOf(const std::string& group) const {
        Files files;
        std::ranges::copy_if(Manifest, std::back_inserter(files),
                             [&](const auto& file) { return file.Group == group; });
        return files;
    }

    engine::TaskHandle loading_table_, loading_;  // loading_: the latest call of LoadFiles()
};

}  // namespace game
