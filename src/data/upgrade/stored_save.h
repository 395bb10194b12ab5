#pragma once
// A player's records as they are stored in the cloud, while an older save is upgraded. Each step changes them here;
// then all changes of that step are stored together.
//
//   save.Change<UserCurrencyData>([](UserCurrencyData& purse) { purse.HardCurrency += 800; });
//   for (auto& [key, monster] : save.Rows<MonsterInitData>()) monster["_locked"] = true;
//
// Everything that a step doesn't change stays as it is, including fields of a record that its class no longer has.

#include <map>
#include <nlohmann/json.hpp>

#include "data/records/pending_rewards_data.h"
#include "data/storage/remote_data_saver.h"
#include "data/upgrade/upgrade_messages.h"
#include "engine/base/random.h"

namespace game {

class StoredSave {
public:
    using Json = engine::Json;

    StoredSave(std::map<std::string, Json> records, int seed)
        : Chance(seed), before_(records), records_(std::move(records)) {}

    engine::Random Chance;  // rolls the same numbers if a step is repeated for this player

    // Returns a record as it is stored; an empty object if the player has none.
    template <class T>
    Json& Of() {
        Json& record = records_[RemoteDataSaver::PathOf<T>()];
        if (record.is_null()) record = Json::object();
        if (!record.is_object()) ReportDamage<T>();
        return record;
    }
    template <class T>
    bool Has() {
        return !Of<T>().empty();
    }
    template <class T>
    void Clear() {
        Of<T>() = Json::object();
    }

    // Parses a record with its current class. Throws if any part can't be read, because a change would overwrite it.
    template <class T>
    std::shared_ptr<T> Read() {
        std::shared_ptr<T> record = RecordFromJson<T>(Of<T>().dump());
        if (!record) ReportDamage<T>();
        return record;
    }
    template <class T, class Call>
    void Change(Call change) {
        const std::shared_ptr<T> record = Read<T>();
        const Json before = Json::parse(engine::ToJson(*record));
        change(*record);
        Merge(Of<T>(), before, Json::parse(engine::ToJson(*record)));
    }

    // ---- Lists ----

    // Returns the rows with their keys. To remove a row, set it to null.
    template <class T>
    std::vector<std::pair<std::string, Json&>> Rows() {
        std::vector<std::pair<std::string, Json&>> rows;
        for (auto& [key, row] : Of<T>().template get_ref<Json::object_t&>())
            if (row.is_object() && key != "DebugEntry") rows.emplace_back(key, row);
        return rows;
    }
    // Changes one row as an object of its current class. Creates the row if there is none.
    template <class T, class Call>
    void ChangeRow(const std::string& key, Call change) {
        Json& row = Of<T>()[key];
        const bool is_new = !row.is_object();
        T record;
        if (is_new)
            row = Json::object();
        else
            record.FromDBDictionary(row, key);
        const Json before = is_new ? Json::object() : record.ToDBDictionary();
        change(record);
        Merge(row, before, record.ToDBDictionary());
    }
    void AddToStash(const std::string& pid, const std::string& message, const RewardData& reward);

    // ---- At the end of a step ----

    void Tell(UpgradeMessage message) { messages.push_back(std::move(message)); }
    std::vector<UpgradeMessage> messages;  // shown once the player is in the game
    Json TakeChanges();                    // by path, for DataSaver::WriteChangesToSave

private:
    template <class T>
    [[noreturn]] static void ReportDamage() {
        throw std::runtime_error("the player's " + std::string(engine::TypeOf<T>().Name()) + " can't be read");
    }
    static void Merge(Json& stored, const Json& before, const Json& after);

    std::map<std::string, Json> before_, records_;  // by path
};

// Returns a whole number, which may be stored as a text, as PIDs are. Returns `missing` if there is none.
std::int64_t NumberIn(const engine::Json& record, const char* key, std::int64_t missing = 0);
float FloatIn(const engine::Json& record, const char* key);
bool IsSet(const engine::Json& record, const char* key);
engine::Json Stored(float value);

}  // namespace game
