#pragma once
// The server's copy of a player's records, encrypted in memory, with one entry for each type of record. Requests to the
// server use it through PlayerRecords (server/core/player_records.h). To change a record without that, get it as a new
// object, and store it again:
//
//   const auto keys = cache.GetData<UserKeyData>();
//   keys->keys = 5;
//   cache.AddData(*keys);

#include <memory>
#include <stdexcept>
#include <string>
#include <vector>

#include "content/util/helpers.h"
#include "core/record/serialisable_data_list.h"
#include "engine/base/cipher.h"
#include "engine/base/ordered_map.h"

namespace game {

class CachedUserData {
public:
    struct DataCache {
        engine::Bytes EncryptedData;  // empty until something is stored. A missing record is stored as an empty text
        bool WritingToDB = false;
        std::vector<std::string> KeysRemoved;  // of a list: rows that must still be removed from the database
        std::vector<std::string> KeysLeftOut;  // of a list: unreadable rows, which stay in the database
    };
    engine::OrderedMap<std::string, DataCache> CachedData;  // by the name of the record's class

    template <class T>
    void AddData(const T& data) {
        StoreText(Key<T>(), engine::ToJson(data));
    }
    template <class T>
    void AddDataList(const SerialisableDataList<T>& data) {
        StoreText(Key<T>(), engine::ToJson(data));
    }

    // These return null or an empty list if the player has no such record, or if it isn't cached. They throw
    // std::runtime_error if it can't be read, so that a damaged record isn't mistaken for a missing one.
    template <class T>
    std::shared_ptr<T> GetData() const {
        return Read<T>(Key<T>());
    }
    template <class T>
    SerialisableDataList<T> GetDataList() const {
        const auto list = Read<SerialisableDataList<T>>(Key<T>());
        return list ? std::move(*list) : SerialisableDataList<T>();
    }

    // These remember which items have been removed from a list, but not yet from the database. PlayerRecords doesn't
    // use them: it compares the keys.
    template <class T>
    void RegisterRemovedKey(const std::string& key) {
        UtilityMethods::AddUnique(CachedData[Key<T>()].KeysRemoved, key);
    }
    template <class T>
    std::vector<std::string> GetRemovedKeys() const {
        const DataCache* cache = CachedData.Find(Key<T>());
        return cache ? cache->KeysRemoved : std::vector<std::string>();
    }
    template <class T>
    void ClearRemovedKeys() {
        if (DataCache* cache = CachedData.Find(Key<T>())) cache->KeysRemoved.clear();
    }

    // The records as JSON, by class name. If Has() is true, an empty text means that the player has no such record.
    bool Has(std::string_view type) const { return CachedData.Contains(std::string(type)); }
    std::string LoadText(std::string_view type) const;
    void StoreText(std::string_view type, const std::string& json);

private:
    template <class T>
    static std::string Key() {
        return std::string(engine::TypeOf<T>().Name());
    }
    template <class T>
    std::shared_ptr<T> Read(const std::string& key) const {
        const std::string json = LoadText(key);
        if (json.empty()) return nullptr;
        std::shared_ptr<T> data = engine::FromJson<T>(json, key);
        if (!data) throw std::runtime_error(key + ": the stored record can't be read");
        return data;
    }
};

}  // namespace game
