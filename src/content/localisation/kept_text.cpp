/*
 * Rebuilds a text from an id and its values, joined by '<'. Unlike LocaliseStored, it lets no
 * value choose between singular and plural.
 */
#include "content/localisation/kept_text.h"

#include "content/localisation/localise.h"
#include "engine/base/text.h"

namespace game {

std::string LocaliseKept(const std::string& text) {
    std::vector<std::string> parts = engine::Split(text, '<');
    const std::string format = LocaliseOr(parts.front());
    if (format.empty()) return text;
    if (parts.size() == 1) return format;
    for (std::string& part : parts) part = LocaliseOr(part, part);
    return engine::FormatList(format, {parts.begin() + 1, parts.end()}).value_or(format);
}

}  // namespace game
