#pragma once
// The records of all players, as the server keeps them in the cloud: here is known where each type of record lies.
//
//   const auto keys = co_await RemoteDataSaver::Instance()->LoadData<UserKeyData>();    // null: he has none
//
// Nobody takes a failed read for an absent record: absent is an answer, a failure throws, and so does a record of which
// anything can't be read: a DamagedRecord. Nothing is tried twice here; see DataSaver and ExponentialFallOff for that.

#include <functional>
#include <map>
#include <optional>
#include <stdexcept>

#include "core/base/singleton.h"
#include "core/record/serialisable_data_list.h"
#include "services/record_store.h"

namespace game {

// Nobody can read what is stored there, however often he tries. The next start goes back to records that could be read.
struct DamagedRecord : std::runtime_error {
    explicit DamagedRecord(const std::string& what);
};

class RemoteDataSaver final : public MonoSingleton<RemoteDataSaver> {
public:
    void Initialise();                                 // picks the database of this version of the game
    services::RecordStore* DefaultDatabase = nullptr;  // null until then

    // Where the signed-in player's records of a type lie: "user_keys/7/". Throws for a type that has no place there.
    static std::string PathOf(std::string_view type);
    template <class T>
    static std::string PathOf() {
        return PathOf(engine::TypeOf<T>().Name());
    }

    static std::vector<std::string_view> StoredTypes();  // all that have a place

    // ---- Writing ----
    // Each ends when it is stored. While OrvaneAccounts::ProhibitDataPersistance is set, nothing is, and they succeed.

    // The player's record of a type: all of it, or some of its children, where null removes one. The additional path
    // leads further down.
    engine::Async<void> SaveData(std::string type, std::string jsonData, std::string additionalPath = {});
    engine::Async<void> SaveListChanges(std::string type, engine::Json children, std::string additionalPath = {});
    engine::Async<void> ClearData(std::string type);
    // Changes in several records, each under its whole path. All of them are stored, or none.
    engine::Async<void> SaveChanges(engine::Json changesByPath);

    // ---- Reading ----

    // What lies at a path; none when there is nothing.
    engine::Async<std::optional<engine::Json>> LoadDataDictionary(std::string path);
    // The rows of a list, as they are stored.
    engine::Async<std::optional<engine::Json>> LoadDataListDictionary(std::string path);

    // A record; null when there is none.
    template <class T>
    engine::Async<std::shared_ptr<T>> LoadData(std::string path = PathOf<T>()) {
        const std::string text = co_await LoadText(path);
        if (text.empty()) co_return nullptr;
        std::shared_ptr<T> record = RecordFromJson<T>(text, path);
        if (!record) throw DamagedRecord(path);
        co_return record;
    }
    // The items of a list. Those that lack what they need are left out.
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

    // ---- News ----
    // Each tells first what is at the path now. One handler for each type of listener and path: the first one.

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
