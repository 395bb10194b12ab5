#pragma once
// Reads and writes the cloud database, which all players share, and knows the paths of the player's records.
//
//   const auto keys = co_await RemoteDataSaver::Instance()->LoadData<UserKeyData>();    // null if there is none
//
// A missing record is a valid answer, but a failed read throws, so that it isn't mistaken for a missing record.
// A record that can't be parsed throws a DamagedRecord. For retries, see DataSaver and ExponentialFallOff.

#include <functional>
#include <map>
#include <optional>
#include <stdexcept>

#include "core/base/singleton.h"
#include "core/record/serialisable_data_list.h"
#include "services/record_store.h"

namespace game {

// The stored record can't be parsed, so a retry won't help. The next start returns to a backup, if there is one.
struct DamagedRecord : std::runtime_error {
    explicit DamagedRecord(const std::string& what);
};

class RemoteDataSaver final : public MonoSingleton<RemoteDataSaver> {
public:
    void Initialise();                                 // selects the database of the current environment
    services::RecordStore* DefaultDatabase = nullptr;  // null before Initialise

    // Returns the path of the signed-in player's records of a type: "user_keys/7/". Throws if this type isn't stored.
    static std::string PathOf(std::string_view type);
    template <class T>
    static std::string PathOf() {
        return PathOf(engine::TypeOf<T>().Name());
    }

    static std::vector<std::string_view> StoredTypes();  // all types that have a path

    // ---- Writing ----
    // These finish when the data is stored. While OrvaneAccounts::ProhibitDataPersistance is set, they are no-ops.

    // Write the player's record of a type: all of it, or some of its children, where null removes a child.
    // `additionalPath` leads to a part of the record.
    engine::Async<void> SaveData(std::string type, std::string jsonData, std::string additionalPath = {});
    engine::Async<void> SaveListChanges(std::string type, engine::Json children, std::string additionalPath = {});
    engine::Async<void> ClearData(std::string type);
    // Writes changes in several records, each under its full path. Either all of them are stored, or none.
    engine::Async<void> SaveChanges(engine::Json changesByPath);

    // ---- Reading ----

    // Returns the value at a path; nullopt if there is none.
    engine::Async<std::optional<engine::Json>> LoadDataDictionary(std::string path);
    // Returns the rows of a list as they are stored, but without the developers' "DebugEntry".
    engine::Async<std::optional<engine::Json>> LoadDataListDictionary(std::string path);

    // Returns a record; null if there is none.
    template <class T>
    engine::Async<std::shared_ptr<T>> LoadData(std::string path = PathOf<T>()) {
        const std::string text = co_await LoadText(path);
        if (text.empty()) co_return nullptr;
        std::shared_ptr<T> record = RecordFromJson<T>(text, path);
        if (!record) throw DamagedRecord(path);
        co_return record;
    }
    // Returns the items of a list. Rows that can't be read, or lack a required field, are left out.
    template <class T>
    engine::Async<SerialisableDataList<T>> LoadDataList(std::string path = PathOf<T>()) {
        if (path.empty()) co_return SerialisableDataList<T>();
        co_return ItemsFrom<T>(co_await LoadDataDictionary(path));
    }
    template <class T>
    static SerialisableDataList<T> ItemsFrom(const std::optional<engine::Json>& rows) {
        SerialisableDataList<T> list;
        ForEachRow(rows, [&](const std::string& key, const engine::Json& row) {
            auto item = std::make_shared<T>();
            if (item->FromDBDictionary(row, key)) list.DataList.push_back(std::move(item));
        });
        return list;
    }

    // ---- Listening to changes ----
    // A handler is first called with what is there already. Each type of listener can have one handler for a path;
    // further ones are ignored.

    using Added = std::function<void(std::string key, engine::Json value)>;
    template <class Listener>
    void RegisterForDBAdditions(const std::string& path, Added call) {
        AddListener(NameOf<Listener>() + path, path, std::move(call));
    }
    template <class Listener>
    void UnregisterForDBAdditions(const std::string& path) {
        RegisteredAdditionListeners.erase(NameOf<Listener>() + path);
    }
    using Changed = std::function<void(std::optional<engine::Json> value)>;
    template <class Listener>
    void RegisterForDBChanges(const std::string& path, Changed call) {
        AddListener(NameOf<Listener>() + path, path, std::move(call));
    }
    template <class Listener>
    void UnregisterForDBChanges(const std::string& path) {
        RegisteredChangeListeners.erase(NameOf<Listener>() + path);
    }

    DESCRIBE(RemoteDataSaver)

private:
    services::RecordStore& Database() const;  // throws before Initialise
    engine::Async<std::string> LoadText(std::string path);
    static void ForEachRow(const std::optional<engine::Json>& rows,
                           const std::function<void(const std::string& key, const engine::Json& row)>& call);
    void AddListener(const std::string& key, const std::string& path, Added call);
    void AddListener(const std::string& key, const std::string& path, Changed call);
    template <class Listener>
    static std::string NameOf() {
        return std::string(engine::TypeOf<Listener>().FullName());
    }

    std::map<std::string, services::Subscription> RegisteredAdditionListeners, RegisteredChangeListeners;
};

}  // namespace game
