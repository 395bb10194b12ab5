#pragma once
// All that a player has in the cloud, as it is stored there, while an older save is brought up to date. Steps change it
// here; then all changes are stored together.
//
//   save.Change<UserCurrencyData>([](UserCurrencyData& purse) { purse.HardCurrency += 800; });
//   for (auto& [key, creature] : save.Rows<MonsterInitData>()) creature["_locked"] = true;
//
// What a step leaves alone stays as it is, also what today's classes don't know.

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

    engine::Random Chance;  // the same for a player each time

    // One record as it is stored. An empty object when he has none.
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

    // As today's class sees it. Throws when any of it can't be read: the change of a step would take its place.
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

    // The items by their key. To remove one, set it to null.
    template <class T>
    std::vector<std::pair<std::string, Json&>> Rows() {
        std::vector<std::pair<std::string, Json&>> rows;
        for (auto& [key, row] : Of<T>().template get_ref<Json::object_t&>())
            if (row.is_object() && key != "DebugEntry") rows.emplace_back(key, row);
        return rows;
    }
    // One item as today's class sees it, made when there is none.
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
    std::vector<UpgradeMessage> messages;  // for the player, when he is in the game
    Json TakeChanges();                    // by path, for RemoteDataSaver::SaveChanges

private:
    template <class T>
    [[noreturn]] static void ReportDamage() {
        throw std::runtime_error("the player's " + std::string(engine::TypeOf<T>().Name()) + " can't be read");
    }
    static void Merge(Json& stored, const Json& before, const Json& after);

    std::map<std::string, Json> before_, records_;  // by path
};

// A number as it is stored: ids of items stand as texts.
std::int64_t NumberIn(const engine::Json& record, const char* key, std::int64_t missing = 0);
float FloatIn(const engine::Json& record, const char* key);
bool IsSet(const engine::Json& record, const char* key);
engine::Json Stored(float value);

}  // namespace game
