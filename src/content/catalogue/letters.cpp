#include "content/catalogue/letters.h"

#include "content/catalogue/content_layer.h"
#include "engine/base/text.h"

namespace game {

REGISTER(ContentLetterData)

namespace {

constexpr std::string_view kLetter = "letter";

// Returns a number from a message ID. "letter_7" is letter 7; "letter_7_12" is the same letter from a creature of
// species 12. The day on which it was written may follow.
std::optional<unsigned> NumberIn(std::string_view messageID, size_t place) {
    const std::vector<std::string> parts = engine::Split(messageID, '_');
    if (parts.front() != kLetter || parts.size() <= place) return {};
    return engine::ParseNumber<unsigned>(parts[place]);
}

}  // namespace

void ContentLetterData::OnPreProcess() {
    Localise(Sender);
    WordsID = Words;
    Localise(Words);
}

std::string ContentLetterData::MessageID(std::optional<unsigned> writer) const {
    const std::string id = std::string(kLetter) + "_" + engine::ToText(PID);
    return writer ? id + "_" + engine::ToText(*writer) : id;
}

const ContentLetterData* ContentLetterData::Find(std::string_view messageID) {
    const auto pid = NumberIn(messageID, 1);
    return pid ? ContentLayer::GetDataObject<ContentLetterData>(*pid) : nullptr;
}

std::optional<unsigned> ContentLetterData::WriterOf(std::string_view messageID) {
    return NumberIn(messageID, 2);
}

}  // namespace game
