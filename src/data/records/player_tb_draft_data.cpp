/*
 * Answers whether a draft is still open and whether all of its challenges are done, and converts
 * its record to and from a row. The draft's own expiry takes precedence over the catalogue's. In
 * memory the completed challenges are a list, in a row one text, so both conversions swap that one
 * field around the base class's work.
 */
#include "data/records/player_tb_draft_data.h"

#include <nlohmann/json.hpp>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/util/parsing.h"
#include "online/clock/timer_manager.h"

namespace game {

constexpr const char* kCompleted = "_CompletedPIDS";

const ContentTBDraftData* PlayerTBDraftData::Content() const {
    return ContentLayer::GetDataObject<ContentTBDraftData>(PID);
}

double PlayerTBDraftData::TimeRemaining() const {
    if (HasExpiry) return Expiry - TimerManager::GetTime();
    const ContentTBDraftData* content = Content();
    return content ? content->TimeRemaining() : 0;
}

bool PlayerTBDraftData::Available() const {
    if (HasExpiry) return TimeRemaining() > 0;
    const ContentTBDraftData* content = Content();
    return content && content->Available();
}

bool PlayerTBDraftData::IsAnswered() const {
    const ContentTBDraftData* content = Content();
    // Compares only the numbers of challenges, not their PIDs.
    return content && CompletedPIDS->size() >= content->ChallengePIDS.size();
}

engine::Json PlayerTBDraftData::ToDBDictionary() const {
    engine::Json row = ListDataObject::ToDBDictionary();
    std::string completed;
    for (const unsigned pid : *CompletedPIDS) completed += std::to_string(pid) + "|";
    // Replaces what the base class stored under this key. Without completed challenges the text is
    // empty.
    row[kCompleted] = completed;
    return row;
}

bool PlayerTBDraftData::FromDBDictionary(const engine::Json& dictionary, std::string_view key) {
    if (!dictionary.is_object() || !dictionary.contains(kCompleted)) return false;
    // Works on a copy because the input is const; the base class then reads a list of numbers
    // where the row had text.
    engine::Json row = dictionary;
    row[kCompleted] =
        UtilityMethods::SplitToUInts(UtilityMethods::GetStringValueFromDictionary(dictionary, kCompleted, ""), '|');
    return ListDataObject::FromDBDictionary(row, key);
}

}  // namespace game
