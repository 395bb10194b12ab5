#pragma once
// The server's copy of a player's records, encrypted in memory, with one entry for each type of record. To change a
// record, get it as a new object, and store it again:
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
        engine::Bytes EncryptedData;  // empty: no record is stored
        bool WritingToDB = false;
        std::vector<std::string> KeysRemoved;  // of a list: rows removed since it was last saved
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

    // Returns null if there is none. Throws std::runtime_error if it can't be read, so that a damaged record isn't
    // mistaken for a missing one.
    template <class T>
    std::shared_ptr<T> GetData() const {
        return Read<T>(Key<T>());
    }
    template <class T>
    SerialisableDataList<T> GetDataList() const {
        const auto list = Read<SerialisableDataList<T>>(Key<T>());
        return list ? std::move(*list) : SerialisableDataList<T>();
    }

    // Items that have been removed from a list, and must also be removed from the database.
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

    // The same by class name, as JSON. An empty text means that the player has no such record.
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
