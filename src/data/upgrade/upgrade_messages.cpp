/*
 * Keeps upgrade messages in the preferences until they are shown. Each message is one text with
 * parts divided by '|', stored under its own id, and a list of ids gives the order. Queue writes
 * the text first and the list second; TakeNext takes ids from the front of the list and deletes
 * their texts.
 */
#include "data/upgrade/upgrade_messages.h"

#include <algorithm>

#include "content/localisation/localise.h"
#include "content/localisation/stored_text.h"
#include "engine/base/contains.h"
#include "engine/platform/preferences.h"

namespace game {
namespace {

constexpr const char* kPending = "PendingUpgradeMessages";  // preference with all ids; each id is a preference, too
constexpr const char* kEmptyValue = "##Empty##";

// Split drops empty parts, which would move a line into the place of the title, so they are stored
// as a marker.
std::string EncodeValue(const std::string& value) {
    return value.empty() ? kEmptyValue : value;
}
std::string ReadValue(const std::string& value) {
    return value == kEmptyValue ? "" : value;
}

void SetPending(const std::vector<std::string>& ids) {
    engine::Preferences::SetText(kPending, engine::Join(ids, "|"));
}

}  // namespace

std::string UpgradeMessage::ToString() const {
    std::string text = EncodeValue(TitleLocID);
    for (const std::string& line : BodyLocIDs) text += "|" + EncodeValue(line);
    return text;
}

void UpgradeMessage::FromString(std::string_view data) {
    std::vector<std::string> parts = engine::Split(data, '|', engine::Empty::Drop);
    // TakeNext relies on this: a broken text leaves the body empty, so it goes on to the next id.
    if (parts.size() < 2) return;
    std::ranges::transform(parts, parts.begin(), ReadValue);
    TitleLocID = parts.front();
    BodyLocIDs.assign(parts.begin() + 1, parts.end());
}

std::string UpgradeMessage::Evaluate(const std::string& line) {
    // "LOC_X<3<6" is looked up as "LOC_X"; the full line is still needed for the values.
    const std::string id = line.substr(0, line.find('<'));
    return LocaliseOr(id).empty() ? id : LocaliseStored(line);
}

// ---- The queue ----

std::vector<std::string> upgrade_messages::Pending() {
    return engine::Split(engine::Preferences::GetText(kPending), '|', engine::Empty::Drop);
}

void upgrade_messages::Queue(const std::string& id, const UpgradeMessage& message) {
    engine::Preferences::SetText(id, message.ToString());
    std::vector<std::string> ids = Pending();
    // A known id keeps its place in the queue but has its new text.
    if (!engine::Contains(ids, id)) ids.push_back(id);
    SetPending(ids);
}

UpgradeMessage upgrade_messages::TakeNext() {
    std::vector<std::string> ids = Pending();
    UpgradeMessage message;
    while (!ids.empty() && message.BodyLocIDs.empty()) {
        message.FromString(engine::Preferences::GetText(ids.front()));
        engine::Preferences::Delete(ids.front());
        ids.erase(ids.begin());
        SetPending(ids);
    }
    return message;
}

}  // namespace game
