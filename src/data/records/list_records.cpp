// Functions of small records: those that need the clock, and those for database rows that differ from DESCRIBE.

#include <nlohmann/json.hpp>

#include "data/records/pending_rewards_data.h"
#include "data/records/player_generator_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/player_pau_conversion_data.h"
#include "data/records/user_message.h"
#include "engine/base/cipher.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "online/clock/timer_manager.h"

namespace game {

// ---- Rewards and messages: the key of a row is the record's id ----

std::string PendingRewardsData::NewPID() {
    return engine::NewGuid(engine::SharedRandom());
}

bool PendingRewardsData::FromDBDictionary(const engine::Json& dictionary, std::string_view key) {
    // Members that the row leaves out must not keep the values of an earlier reward.
    RewardData old_reward = std::exchange(PendingReward, {});
    std::string old_message = Message;
    Message.SetSilently("");
    if (ListDataObject::FromDBDictionary(dictionary, key)) {
        PID.SetSilently(std::string(key));
        return true;
    }
    PendingReward = std::move(old_reward);
    Message.SetSilently(std::move(old_message));
    return false;
}

bool UserMessage::FromDBDictionary(const engine::Json& dictionary, std::string_view key) {
    if (!ListDataObject::FromDBDictionary(dictionary, key)) return false;
    ID.SetSilently(std::string(key));
    return true;
}

// ---- Generators and incubators ----

bool PlayerGeneratorData::Finished() const {
    return TimerManager::GetTime() > EndTime;
}
double PlayerGeneratorData::TimeRemaining() const {
    return EndTime - TimerManager::GetTime();
}
std::string PlayerGeneratorData::DBKey() const {
    return engine::ToText(*ID);
}

bool PlayerIncubatorData::Finished() const {
    return TimerManager::GetTime() > EndTime;
}
double PlayerIncubatorData::TimeRemaining() const {
    return EndTime - TimerManager::GetTime();
}

// ---- Counters ----

std::string PlayerPAUConversionData::DBKey() const {
    return std::string(engine::EnumName(*Condition));
}

engine::Json PlayerPAUConversionData::ToDBDictionary() const {
    engine::Json row = ListDataObject::ToDBDictionary();
    row["_Condition"] = DBKey();
    return row;
}

bool PlayerPAUConversionData::FromDBDictionary(const engine::Json& dictionary, std::string_view key) {
    engine::Json row = dictionary;
    if (row.is_object() && row.contains("_Condition") && row["_Condition"].is_string())
        row["_Condition"] =
            int(engine::ParseEnum(row["_Condition"].get<std::string>(), PAUConversionCondition::Invalid));
    return ListDataObject::FromDBDictionary(row, key);
}

}  // namespace game
