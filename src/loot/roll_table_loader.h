#pragma once
// Reads the older loot tables: each loader one file, a flat list of the entries of all its tables.
//
//   class PondTables final : public ZXRollTableInteraface<PondTables> {
//       std::string RollTableSourceFileName() const override { return "roll_table_ponds.json"; }
//       DESCRIBE(PondTables)
//   };

#include "content/tables/table_file.h"
#include "core/base/singleton.h"
#include "loot/roll_table.h"

namespace game {

class RollTableLoader {
public:
    using Entries = std::vector<std::shared_ptr<const RollTableObjectBaseData>>;
    virtual ~RollTableLoader() = default;

    engine::OrderedMap<std::string, std::shared_ptr<RollTableBase>> Tables;  // by id, in the order of the file
    bool IsLoaded = false;                                                   // all of them

    std::shared_ptr<RollTableBase> GetTable(const std::string& id) const;  // null for an unknown one

    // Once; whoever asks again waits for the same load.
    engine::TaskHandle LoadTableAsync();
    void LoadTableAsyncFireAndForget() { LoadTableAsync(); }

protected:
    virtual std::string RollTableSourceFileName() const = 0;  // under roll/
    virtual void OnTableLoadComplete() {}
    virtual engine::Component& Host() = 0;  // of its tasks
    virtual engine::Routine Load();

    virtual Entries ParseEntries(std::string_view json, std::string_view source) const = 0;
    void CreateRollTables(const Entries& entries);
    // False when nothing can be made of it.
    virtual bool CreateObject(const RollTableObjectBaseData& data);

    bool CreateGameObject(const RollTableObjectBaseData& data);  // of the types that only this game has

private:
    engine::TaskHandle loading_;
};

// `Data`: what the entries of the file have to say.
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

// With the game's own types of entries.
template <class T, class Data = RollTableObjectBaseData>
class ZXRollTableInteraface : public RollTableInterfaceBase<T, Data> {
protected:
    bool CreateObject(const RollTableObjectBaseData& data) override {
        return this->GetTable(data.ParentTableID) &&
               (RollTableLoader::CreateObject(data) || this->CreateGameObject(data));
    }
};

// Reads page after page in the background. Whoever needs a certain page brings it forward.
class RollTablePages : public RollTableLoader {
public:
    SerialisableDataList<ManifestFileHashInfo> Manifest;
    std::vector<ManifestFileHashInfo> StreamStack;  // still to be read, the next one last
    std::vector<ManifestFileHashInfo> CompletedManifestEntries;
    bool ManifestPopulated = false;

    engine::TaskHandle WaitOnPrioritiseDataPage(const std::string& pageName);  // by its name without the ending
    void PrioritiseDataPage(const std::string& filename);                      // by its whole name, without waiting
    const ManifestFileHashInfo* GetManifstInfoForPID(int pid) const;           // null when no page has it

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
