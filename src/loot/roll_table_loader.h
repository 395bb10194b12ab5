#pragma once
// Reads the older loot tables. Each loader reads a flat list of the entries of all its tables, from one file or from
// several pages.
//
//   class PondTables final : public ZXRollTableInteraface<PondTables> {
//       std::string RollTableSourceFileName() const override { return "roll_table_ponds.json"; }
//       DESCRIBE(PondTables)
//   };
//   SYSTEM(PondTables)  // in the .cpp

#include "content/tables/table_file.h"
#include "core/base/singleton.h"
#include "loot/roll_table.h"

namespace game {

class RollTableLoader {
public:
    using Entries = std::vector<std::shared_ptr<const RollTableObjectBaseData>>;
    virtual ~RollTableLoader() = default;

    engine::OrderedMap<std::string, std::shared_ptr<RollTableBase>> Tables;  // by id, in the order of the file
    bool IsLoaded = false;                                                   // all tables are loaded

    std::shared_ptr<RollTableBase> GetTable(const std::string& id) const;  // null if there is none

    // Loads the tables. While this runs, further calls return the same task.
    engine::TaskHandle LoadTableAsync();
    void LoadTableAsyncFireAndForget() { LoadTableAsync(); }

protected:
    virtual std::string RollTableSourceFileName() const = 0;  // relative to roll/
    virtual void OnTableLoadComplete() {}
    virtual engine::Component& Host() = 0;  // runs the loader's tasks
    virtual engine::Routine Load();

    virtual Entries ParseEntries(std::string_view json, std::string_view source) const = 0;
    void CreateRollTables(const Entries& entries);
    // Adds the entry to its table. Returns false if the entry is invalid. Returns true, but adds nothing, if the entry
    // stands for an unknown table.
    virtual bool CreateObject(const RollTableObjectBaseData& data);

    bool CreateGameObject(const RollTableObjectBaseData& data);  // for the types of ZXRollType

private:
    engine::TaskHandle loading_;
};

// `Data` is the struct for an entry of the file.
template <class T, class Data = RollTableObjectBaseData, class Loader = RollTableLoader>
class RollTableInterfaceBase : public MonoSingleton<T>, public Loader {
protected:
    engine::Component& Host() override { return *this; }
    RollTableLoader::Entries ParseEntries(std::string_view json, std::string_view source) const override {
        RollTableLoader::Entries entries;
        for (Data& data : ParseDataList<Data>(json, source))
            entries.push_back(std::make_shared<const Data>(std::move(data)));
        return entries;
    }
};

// Also knows the game's own types of entries (ZXRollType).
template <class T, class Data = RollTableObjectBaseData>
class ZXRollTableInteraface : public RollTableInterfaceBase<T, Data> {
protected:
    bool CreateObject(const RollTableObjectBaseData& data) override {
        return this->GetTable(data.ParentTableID) &&
               (RollTableLoader::CreateObject(data) || this->CreateGameObject(data));
    }
};

// Reads page after page in the background: LoadTableAsync() only waits for the list of pages. Callers can move a page
// that they need now to the front.
class RollTablePages : public RollTableLoader {
public:
    SerialisableDataList<ManifestFileHashInfo> Manifest;
    std::vector<ManifestFileHashInfo> StreamStack;  // pages that are still to be read; the next one is at the end
    std::vector<ManifestFileHashInfo> CompletedManifestEntries;
    bool ManifestPopulated = false;

    engine::TaskHandle WaitOnPrioritiseDataPage(const std::string& pageName);  // by PageName
    void PrioritiseDataPage(const std::string& filename);                      // by Filename; doesn't wait
    const ManifestFileHashInfo* GetManifstInfoForPID(int pid) const;           // null if no page lists it

protected:
    engine::Routine Load() override;

private:
    engine::Routine StreamDataChunks();
    engine::Routine WaitFor(std::string filename);
    bool IsCompleted(const std::string& filename) const;
    void BringForward(const ManifestFileHashInfo& page);
};

template <class T, class Data = RollTableObjectBaseData>
using RollTablePaginatedInterfaceBase = RollTableInterfaceBase<T, Data, RollTablePages>;

}  // namespace game
