#include "shape.h"

namespace builder {

Json Kept(const Json& written, const Json& source, const std::string& place) {
    if (written.is_array() && source.is_array() && written.size() == source.size()) {
        Json kept = Json::array();
        for (size_t i = 0; i < written.size(); ++i)
            kept.push_back(Kept(written[i], source[i], place + "[" + std::to_string(i) + "]"));
        return kept;
    }
    if (written.is_number_integer() && source.is_number_float() && written != source)
        Report(place, "", "expected a whole number, found " + source.dump());
    if (!written.is_object() || !source.is_object()) return written;
    Json kept = Json::object();
    for (const auto& [key, value] : written.items()) {
        if (source.contains(key)) {
            kept[key] = Kept(value, source[key], place + "." + key);
        } else if (key == "$type") {
            kept[key] = value;
        }
    }
    return kept;
}

}  // namespace builder
