/*
 * Finds out what a step has changed in a player's records. Edits made through a class are merged
 * field by field into the raw JSON, so fields unknown to the class survive; TakeChanges then
 * compares each record with its state at the last call. The free functions read loosely typed
 * fields and fall back to a default.
 */
#include "data/upgrade/stored_save.h"

#include "engine/base/text.h"

namespace game {

using engine::Json;

void StoredSave::AddToStash(const std::string& pid, const std::string& message, const RewardData& reward) {
    ChangeRow<PendingRewardsData>(pid, [&](PendingRewardsData& entry) {
        entry.PID = pid;
        entry.Message = message;
        entry.SetPendingReward(reward);
    });
}

void StoredSave::Merge(Json& stored, const Json& before, const Json& after) {
    // A key that `after` lacks isn't removed from `stored`.
    for (const auto& [key, value] : after.items())
        if (!before.contains(key) || before[key] != value) stored[key] = value;
}

// Returns the record without the rows that a step has set to null.
static Json Present(const Json& record) {
    Json present = Json::object();
    for (const auto& [key, value] : record.items())
        if (!value.is_null()) present.get_ref<Json::object_t&>().emplace_back(key, value);
    return present;
}

Json StoredSave::TakeChanges() {
    Json changes = Json::object();
    for (auto& [path, record] : records_) {
        if (record.is_object()) record = Present(record);
        Json& before = before_[path];
        // Of creates an empty object even for a mere read; without the second test, that would be
        // stored as a change.
        if (record == before || (record.empty() && before.is_null())) continue;
        // A record that has become empty is reported as null.
        changes[path] = record.empty() ? Json() : record;
        // The next step is compared with this state.
        before = record;
    }
    return changes;
}

std::int64_t NumberIn(const Json& record, const char* key, std::int64_t missing) {
    const auto value = record.find(key);
    if (value == record.end()) return missing;
    // A fraction loses its decimals; a text that isn't a number gives `missing`.
    if (value->is_number()) return value->get<std::int64_t>();
    return value->is_string() ? engine::ParseNumber<std::int64_t>(value->get<std::string>()).value_or(missing)
                              : missing;
}

float FloatIn(const Json& record, const char* key) {
    const auto value = record.find(key);
    return value != record.end() && value->is_number() ? value->get<float>() : 0;
}

bool IsSet(const Json& record, const char* key) {
    const auto value = record.find(key);
    return value != record.end() && value->is_boolean() && value->get<bool>();
}

// Returns the number as records store it: 0.1, not 0.10000000149.
Json Stored(float value) {
    return *engine::ParseNumber<double>(engine::ToText(value));
}

}  // namespace game
