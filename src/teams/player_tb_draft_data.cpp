/*
 * Converts a player's draft record to and from its database row, where the completed ids are one
 * text with a bar after each: 12 and 15 become "12|15|".
 */
#include "teams/player_tb_draft_data.h"

#include <nlohmann/json.hpp>

#include "data/util/parsing.h"

namespace game {

constexpr const char* kCompleted = "_CompletedPIDS";

engine::Json PlayerTBDraftData::ToDBDictionary() const {
    engine::Json row = ListDataObject::ToDBDictionary();
    std::string completed;
    for (const unsigned pid : *CompletedPIDS) completed += std::to_string(pid) + "|";
    row[kCompleted] = completed;
    return row;
}

bool PlayerTBDraftData::FromDBDictionary(const engine::Json& dictionary, std::string_view key) {
    if (!dictionary.is_object() || !dictionary.contains(kCompleted)) return false;
    engine::Json row = dictionary;
    // The copied row gets a list here, before the base class reads it.
    row[kCompleted] =
        UtilityMethods::SplitToUInts(UtilityMethods::GetStringValueFromDictionary(dictionary, kCompleted, ""), '|');
    return ListDataObject::FromDBDictionary(row, key);
}

}  // namespace game
