/*
 * Rebuilds a stored text in the current language from its id and values.
 */
#include "content/localisation/stored_text.h"

#include "content/localisation/localise_count.h"
#include "engine/base/text.h"

namespace game {

std::string LocaliseStored(const std::string& text) {
    std::vector<std::string> parts = engine::Split(text, '<');
    std::string format = LocaliseOr(parts.front());
    if (format.empty()) return text;
    if (parts.size() == 1) return format;
    // A number as first value also chooses the form. This must precede the loop, which overwrites
    // the id in parts[0] with its text.
    if (const auto count = engine::ParseNumber<int>(parts[1])) format = LocaliseForm(parts.front(), *count);
    for (std::string& part : parts) part = LocaliseOr(part, part);
    return engine::FormatList(format, {parts.begin() + 1, parts.end()}).value_or(format);
}

}  // namespace game
