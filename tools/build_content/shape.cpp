#include "shape.h"

#include <algorithm>

#include "engine/base/text.h"

namespace builder {
namespace {

// Texts with the numbers of rows: a single "@name" there is a number already.
constexpr std::string_view kListsOfRows[] = {"PID", "Subchapters", "UnlockNodeSet"};

// The game would understand it. Whoever else reads the source wants what the class says.
bool IsOfOtherKind(const Json& written, const Json& source, const std::string& place) {
    if (written.is_string() && source.is_number()) {
        const std::string member = place.substr(place.rfind('.') + 1);
        return std::ranges::none_of(kListsOfRows, [&](auto list) { return member.find(list) != member.npos; });
    }
    return written.is_number() && source.is_string() && engine::ParseNumber<double>(source.get<std::string>());
}

}  // namespace

Json Kept(const Json& written, const Json& source, const std::string& place) {
    if (written.is_array() && source.is_array() && written.size() == source.size()) {
        Json kept = Json::array();
        for (size_t i = 0; i < written.size(); ++i)
            kept.push_back(Kept(written[i], source[i], place + "[" + std::to_string(i) + "]"));
        return kept;
    }
    if (written.is_number_integer() && source.is_number_float() && written != source)
        Report(place, "", "expected a whole number, found " + source.dump());
    if (IsOfOtherKind(written, source, place))
        Report(place, "",
               std::string("expected a ") + (written.is_string() ? "text" : "number") + ", found " + source.dump());
    if (!written.is_object() || !source.is_object()) return written;
    const std::string start = place + (place.find(": ") == place.npos ? ": " : ".");  // a file's name, or more
    Json kept = Json::object();
    for (const auto& [key, value] : written.items()) {
        if (source.contains(key)) {
            kept[key] = Kept(value, source[key], start + key);
        } else if (key == "$type") {
            kept[key] = value;
        }
    }
    return kept;
}

}  // namespace builder
