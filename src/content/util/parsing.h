#pragma once
// Converts texts from content tables and records into values: names, lists, conditions, and loosely typed rows.

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "content/types/vocabulary.h"
#include "content/util/extension_methods.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "engine/data/enums.h"
#include "engine/data/reader.h"

namespace game {
enum class SoundEvent;
}

namespace game::UtilityMethods {

// Returns the member with exactly this name, or else the default: ParseEnum(text, ElementType::None).
using engine::ParseEnum;

// ---- Lists in one text ----

// These skip empty pieces, and pieces that aren't numbers or known names.
using ExtensionMethods::SplitToInts;
using ExtensionMethods::SplitToStrings;
std::vector<unsigned> SplitToUInts(std::string_view input, char delimiter);
std::vector<float> SplitToFloats(std::string_view input, char delimiter);
std::vector<SoundEvent> SplitToSoundEvents(std::string_view input, char delimiter);
std::vector<int> SplitToLootTypes(std::string_view input, char delimiter);  // kinds of ZXObjectType

template <class T>
std::string ListToString(const std::vector<T>& input, char delimiter) {
    std::string text;
    for (size_t i = 0; i < input.size(); ++i) {
        if (i > 0) text += delimiter;
        engine::FormatArg(input[i]).AppendTo(text);
    }
    return text;
}

// ---- Conditions ----

// For single values, Contains and DoesntContain mean Equals.
template <class T>
bool CheckConditional(const T& x, const T& y, ConditionalOperator op) {
    switch (op) {
        case ConditionalOperator::GreaterThan:
            return x > y;
        case ConditionalOperator::GreaterThanOrEqual:
            return x >= y;
        case ConditionalOperator::LessThan:
            return x < y;
        case ConditionalOperator::LessThanOrEqual:
            return x <= y;
        case ConditionalOperator::NotEqual:
            return x != y;
        default:
            return x == y;
    }
}

// All operators except Contains mean DoesntContain.
template <class T>
bool CheckConditionalList(const std::vector<T>& x, const T& y, ConditionalOperator op) {
    const bool contains = engine::Contains(x, y);
    return contains == (op == ConditionalOperator::Contains);
}

// ---- Values in dictionaries ----

// These return the value of a key, which may be stored as a text. If the key is absent, they return the default. If the
// value can't be converted, they throw std::invalid_argument: with a default, the damage would go unnoticed.
int GetIntValueFromDictionary(const engine::Json& dict, const std::string& key, int defaultValue);
unsigned GetUintValueFromDictionary(const engine::Json& dict, const std::string& key, unsigned defaultValue);
std::int64_t GetLongValueFromDictionary(const engine::Json& dict, const std::string& key, std::int64_t defaultValue);
float GetFloatValueFromDictionary(const engine::Json& dict, const std::string& key, float defaultValue);
bool GetBoolValueFromDictionary(const engine::Json& dict, const std::string& key, bool defaultValue);
std::string GetStringValueFromDictionary(const engine::Json& dict, const std::string& key,
                                         const std::string& defaultValue);

}  // namespace game::UtilityMethods
