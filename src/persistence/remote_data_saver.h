#pragma once
// The records of all players, as the server keeps them in the cloud: here is known where each type of record lies.
//
// Nobody takes a failed read for an absent record: absent is none, a failure throws. Nothing is tried twice here; see
// DataSaver for that.

#include <functional>
#include <map>
#include <optional>

#include "core/base/singleton.h"
#include "data/records/serialisable_data_list.h"
#include "services/record_store.h"

namespace game {

class RemoteDataSaver final : public MonoSingleton<RemoteDataSaver> {
public:
    void Initialise();  // picks the database of this version of the game

    // Where the signed-in player's records of a type lie: "user_keys/7/". Throws for a type that has no place there.
    static std::string PathOf(std::string_view type);

    // The player's record of a type: all of it, or some of its children, where null removes one.
    engine::Async<void> SaveData(std::string type, std::string jsonData);
    engine::Async<void> SaveListChanges(std::string type, engine::Json children);
    engine::Async<void> ClearData(std::string type);
    // Changes in several records, each under its whole path. All of them are stored, or none.
    engine::Async<void> SaveChanges(engine::Json changesByPath);

    // What lies at a path; none when there is nothing.
    engine::Async<std::optional<engine::Json>> LoadDataDictionary(std::string path);
    // The items of a list. Those that can't be read are left out.
    template <class T>
    engine::Async<SerialisableDataList<T>> LoadDataList(std::string path) {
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

    // Tells of every child that is at the path now, and of each that is added. Once for each listener and path.
    using Added = std::function<void(std::string key, engine::Json value)>;
    void RegisterForDBAdditions(const std::string& listener, const std::string& path, Added call);
    void UnregisterForDBAdditions(const std::string& listener, const std::string& path);

    DESCRIBE(RemoteDataSaver)

private:
    static void ForEachRow(const std::optional<engine::Json>& rows,
                           const std::function<void(const std::string& key, const engine::Json& row)>& call);

    services::RecordStore* DefaultDatabase = nullptr;
    std::map<std::string, services::Subscription> RegisteredAdditionListeners;
};

}  // namespace game
