#include "shape.h"

#include "engine/base/text.h"

namespace builder {
namespace {

// Returns which type the source should have; null if its type is right. The game would convert a value of another type,
// but code that reads the sources directly expects the type that the class has.
const char* ExpectedType(const Json& written, const Json& source) {
    const std::string text = source.is_string() ? source.get<std::string>() : "";
    if (written.is_string() && (source.is_boolean() || (source.is_number() && !IsFilledIn(source)))) return "a text";
    if (written.is_number() && (source.is_boolean() || engine::ParseNumber<double>(text))) return "a number";
    if (written.is_number_integer() && source.is_number_float() && written != source) return "a whole number";
    if (written.is_boolean() && (source.is_number() || engine::ParseBool(text))) return "true or false";
    return nullptr;
}

}  // namespace

void CheckKinds(const Json& written, const Json& source, const std::string& place) {
    if (const char* expected = ExpectedType(written, source))
        Report(place, "", std::string("expected ") + expected + ", found " + source.dump());
    if (written.is_array() && source.is_array() && written.size() == source.size())
        for (size_t i = 0; i < written.size(); ++i)
            CheckKinds(written[i], source[i], place + "[" + std::to_string(i) + "]");
    if (!written.is_object() || !source.is_object()) return;
    // As in "creatures.json: newt.Rarity": the first name follows ": ", all others a full stop.
    const std::string start = place + (place.find(": ") == place.npos ? ": " : ".");
    for (const auto& [key, value] : written.items())
        if (source.contains(key)) CheckKinds(value, source[key], start + key);
}

Json Kept(const Json& written, const Json& source) {
    if (written.is_array() && source.is_array() && written.size() == source.size()) {
        Json kept = Json::array();
        for (size_t i = 0; i < written.size(); ++i) kept.push_back(Kept(written[i], source[i]));
        return kept;
    }
    if (!written.is_object() || !source.is_object()) return written;
    Json kept = Json::object();
    for (const auto& [key, value] : written.items()) {
        if (source.contains(key)) {
            kept[key] = Kept(value, source[key]);
        } else if (key == "$type") {
            kept[key] = value;
        }
    }
    return kept;
}

}  // namespace builder
