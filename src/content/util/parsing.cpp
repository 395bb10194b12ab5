/*
 * Turns texts and JSON entries into numbers, enum values and loot types. The Split functions skip
 * pieces that they can't convert. The Get functions for numbers and bools use the default only if
 * the key is missing, and throw std::invalid_argument if the entry is there but can't be parsed.
 * They all pass through Read() and TextOf(), so a number may be stored as 5 or as "5".
 * GetStringValueFromDictionary() has no parsing step and takes the text as it is.
 */
#include "content/util/parsing.h"

#include <nlohmann/json.hpp>
#include <stdexcept>

#include "content/types/object_type.h"
#include "content/types/sound_event.h"

namespace game::UtilityMethods {
namespace {

template <class T>
std::vector<T> SplitToNumbers(std::string_view input, char delimiter) {
    std::vector<T> numbers;
    for (const std::string& piece : SplitToStrings(input, delimiter))
        if (const auto number = engine::ParseNumber<T>(piece)) numbers.push_back(*number);
    return numbers;
}

// Strings are handled first because dump() would put them in quotes. Integers, arrays and objects
// do reach dump(): 5 becomes "5", and a list becomes its JSON text.
std::string TextOf(const engine::Json& value) {
    if (value.is_string()) return value.get<std::string>();
    if (value.is_boolean()) return engine::ToText(value.get<bool>());
    if (value.is_number_float()) return engine::ToText(value.get<double>());
    return value.is_null() ? "" : value.dump();
}

// T is also the type of the default, which is returned without being parsed. The parse function
// reports a failure through an empty optional, so a valid 0 or false isn't mistaken for one.
template <class T, class Parse>
T Read(const engine::Json& dict, const std::string& key, T otherwise, Parse parse) {
    const auto entry = dict.find(key);
    if (entry == dict.end()) return otherwise;
    const std::string text = TextOf(*entry);
    if (const std::optional<T> value = parse(text)) return *value;
    throw std::invalid_argument("\"" + text + "\" isn't a valid value for " + key);
}

}  // namespace

std::vector<unsigned> SplitToUInts(std::string_view input, char delimiter) {
    return SplitToNumbers<unsigned>(input, delimiter);
}

std::vector<float> SplitToFloats(std::string_view input, char delimiter) {
    return SplitToNumbers<float>(input, delimiter);
}

// Invalid doubles as the mark of a failed parse, so a piece that names Invalid itself is skipped,
// too.
std::vector<SoundEvent> SplitToSoundEvents(std::string_view input, char delimiter) {
    std::vector<SoundEvent> events;
    for (const std::string& piece : SplitToStrings(input, delimiter))
        if (const SoundEvent event = ParseEnum(piece, SoundEvent::Invalid); event != SoundEvent::Invalid)
            events.push_back(event);
    return events;
}

// A piece for which FromString() returns 0 is dropped; any other number is kept.
std::vector<int> SplitToLootTypes(std::string_view input, char delimiter) {
    std::vector<int> types;
    for (const std::string& piece : SplitToStrings(input, delimiter))
        if (const int type = ZXObjectType::FromString(piece)) types.push_back(type);
    return types;
}

int GetIntValueFromDictionary(const engine::Json& dict, const std::string& key, int defaultValue) {
    return Read(dict, key, defaultValue, engine::ParseNumber<int>);
}
unsigned GetUintValueFromDictionary(const engine::Json& dict, const std::string& key, unsigned defaultValue) {
    return Read(dict, key, defaultValue, engine::ParseNumber<unsigned>);
}
std::int64_t GetLongValueFromDictionary(const engine::Json& dict, const std::string& key, std::int64_t defaultValue) {
    return Read(dict, key, defaultValue, engine::ParseNumber<std::int64_t>);
}
float GetFloatValueFromDictionary(const engine::Json& dict, const std::string& key, float defaultValue) {
    return Read(dict, key, defaultValue, engine::ParseNumber<float>);
}
bool GetBoolValueFromDictionary(const engine::Json& dict, const std::string& key, bool defaultValue) {
    return Read(dict, key, defaultValue, engine::ParseBool);
}
std::string GetStringValueFromDictionary(const engine::Json& dict, const std::string& key,
                                         const std::string& defaultValue) {
    // A null entry counts as present: it gives an empty text, not the default.
    const auto entry = dict.find(key);
    return entry == dict.end() ? defaultValue : TextOf(*entry);
}

}  // namespace game::UtilityMethods
