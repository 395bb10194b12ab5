#include "content/catalogue/letters.h"

#include "content/catalogue/content_layer.h"
#include "engine/base/text.h"

namespace game {

REGISTER(ContentLetterData)

namespace {

constexpr std::string_view kLetter = "letter_";

}  // namespace

void ContentLetterData::OnPreProcess() {
    Localise(Sender);
    Localise(Words);
}

std::string ContentLetterData::MessageID() const {
    return std::string(kLetter) + engine::ToText(PID);
}

const ContentLetterData* ContentLetterData::Find(std::string_view messageID) {
    if (!messageID.starts_with(kLetter)) return nullptr;
    const auto pid = engine::ParseNumber<unsigned>(messageID.substr(kLetter.size()));
    return pid ? ContentLayer::GetDataObject<ContentLetterData>(*pid) : nullptr;
}

}  // namespace game
