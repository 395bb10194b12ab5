#pragma once
// Tables of designed data, such as levels, chapters and boards. They contain records, which are found by their number,
// the PID. To add a table, declare a record and a class:
//
//   struct ToolData : DataTableEntryBase {
//       std::string Name;
//       DESCRIBE(ToolData, base(DataTableEntryBase), fields(Name))
//   };
//   class ToolsDataTable final : public SimpleDataTableBase<ToolsDataTable, ToolData> {
//       std::string TableFilePath() const override { return "config/tools.json"; }
//       DESCRIBE(ToolsDataTable)
//   };
//   SYSTEM(ToolsDataTable)  // in the .cpp
//
// Also add a line for its file in tools/build_content/catalogue.cpp. To use the table:
//
//   ToolsDataTable::Instance()->LoadTableAsync();
//   if (const ToolData* hammer = ToolsDataTable::Instance()->GetValue(7)) ...
//
// Records that need to parse some of their texts do so in an after_read function. Pointers to records stay valid until
// the game is reloaded. GetValue() doesn't wait for the file, so check IsLoaded first. Tables that are loaded in groups
// are in multi_data_table.h and binary_data_table.h.

#include "content/tables/table_file.h"
#include "core/base/singleton.h"
#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/base/ordered_map.h"
#include "engine/base/text.h"

namespace game {

struct DataTableEntryBase {
    int PID = 0;
    DESCRIBE(DataTableEntryBase, fields(PID))
};

// The common part of the two kinds of tables below.
template <class T, class U>
class RecordTable : public MonoSingleton<T> {
public:
    bool IsLoaded = false;  // all records that could be read are there
    engine::OrderedMap<int, std::unique_ptr<U>> Data;

    const U* GetValue(int pid) const {  // null if it doesn't exist or isn't loaded yet
        const std::unique_ptr<U>* record = Data.Find(pid);
        return record ? record->get() : nullptr;
    }

    // Adds a record that isn't in any file, for tests.
    U& Add(int pid) {
        std::unique_ptr<U>& record = Data[pid] = std::make_unique<U>();
        record->PID = pid;
        return *record;
    }

    // Adds all records of a text like {"DataList":[...]}, and completes the table.
    void Fill(std::string_view json, std::string_view source = {}) {
        AddRecords(json, source, source);
        Finish();
    }

protected:
    virtual void OnTableLoadComplete() {}  // called after the last record is added

    // If two records have the same PID, the first one stays.
    void AddRecords(std::string_view json, std::string_view source, std::string_view table) {
        for (std::unique_ptr<U>& record : ParseDataList<std::unique_ptr<U>>(json, source)) {
            if (!record) continue;
            const int pid = record->PID;
            if (!Data.TryAdd(pid, std::move(record)))
                engine::LogError("Duplicate PID found: " + engine::ToText(pid) + " in table: " + std::string(table));
        }
    }
    void Finish() {
        OnTableLoadComplete();
        IsLoaded = true;
    }
};

// ---- A table in one file ----

template <class T, class U>
class SimpleDataTableBase : public RecordTable<T, U> {
public:
    // Reads the file on every call; records that are already there stay. Await the result, or check IsLoaded.
    engine::TaskHandle LoadTableAsync() { return this->Start(Load()); }

protected:
    virtual std::string TableFilePath() const = 0;

private:
    engine::Routine Load() {
        const std::string path = TableFilePath();
        this->Fill(co_await ReadTableFile(path), path);
    }
};

// ---- A table in many pages, which are read one after the other ----

template <class T, class U>
class DataTableBase : public RecordTable<T, U> {
public:
    std::vector<ManifestFileHashInfo> Manifest;  // the list of pages
    bool ManifestPopulated = false;

    engine::TaskHandle LoadTableAsync() {
        if (!this->IsLoaded && !loading_) loading_ = this->Start(Load());
        return loading_;
    }

    std::vector<const U*> GetValues(const std::vector<int>& pids) const {  // leaves out those that aren't loaded
        std::vector<const U*> values;
        for (int pid : pids)
            if (const U* value = this->GetValue(pid)) values.push_back(value);
        return values;
    }
    const ManifestFileHashInfo* GetManifstInfoForPID(int pid) const {
        return FindPage([&](const ManifestFileHashInfo& page) { return page.Lists(pid); });
    }

    // Reads this page next. The name is the whole file name here, but the page name in the next two functions.
    void PrioritiseDataPage(std::string_view filename) {
        ReadNext(FindPage([&](const ManifestFileHashInfo& page) { return page.Filename == filename; }));
    }
    bool ManifestCompleted(std::string_view pageName) const { return IsCompleted(FindByName(pageName)); }
    // Completes when the page is loaded, or at once if the manifest isn't loaded yet or doesn't list it.
    engine::TaskHandle WaitOnPrioritiseDataPage(std::string_view pageName) {
        return this->Start(WaitFor(FindByName(pageName)));
    }
    // Waits until LoadTableAsync() has loaded the page with the record. Returns null if there is no such record.
    engine::Task<const U*> GetValueAsync(int pid) {
        if (!this->GetValue(pid)) co_await this->Start(WaitForPageOf(pid));
        co_return this->GetValue(pid);
    }

protected:
    virtual std::string ManifestFilePath() const = 0;

private:
    engine::Routine Load() {
        const std::string path = ManifestFilePath();
        Manifest = ParseDataList<ManifestFileHashInfo>(co_await ReadTableFile(path), path);
        for (auto page = Manifest.rbegin(); page != Manifest.rend(); ++page) to_read_.push_back(&*page);
        ManifestPopulated = true;
        while (!to_read_.empty()) {
            const ManifestFileHashInfo* page = to_read_.back();
            to_read_.pop_back();
            if (IsCompleted(page)) continue;  // this page was needed earlier, and is loaded already
            this->AddRecords(co_await ReadTableFile(page->Filename), page->Filename, path);
            completed_.push_back(page);
        }
        this->Finish();
    }
    engine::Routine WaitFor(const ManifestFileHashInfo* page) {
        ReadNext(page);
        co_await engine::Until([this, page] { return !page || IsCompleted(page); });
    }
    engine::Routine WaitForPageOf(int pid) {
        co_await engine::Until([this] { return ManifestPopulated; });
        const ManifestFileHashInfo* page = GetManifstInfoForPID(pid);
        if (!page) engine::LogError("tried to obtain an entry from pid that is not listed in the manifest");
        co_await WaitFor(page);
    }

    template <class Condition>
    const ManifestFileHashInfo* FindPage(Condition condition) const {
        const auto found = std::ranges::find_if(Manifest, condition);
        return found == Manifest.end() ? nullptr : &*found;
    }
    const ManifestFileHashInfo* FindByName(std::string_view pageName) const {
        return FindPage([&](const ManifestFileHashInfo& page) { return page.PageName() == pageName; });
    }
    bool IsCompleted(const ManifestFileHashInfo* page) const { return page && engine::Contains(completed_, page); }
    void ReadNext(const ManifestFileHashInfo* page) {
        if (page && !IsCompleted(page)) to_read_.push_back(page);
    }

    std::vector<const ManifestFileHashInfo*> to_read_;  // the next one is at the end
    std::vector<const ManifestFileHashInfo*> completed_;
    engine::TaskHandle loading_;
};

}  // namespace game
