#pragma once
// Turns the texts of content tables and records into values: names, lists, rules, loosely typed rows.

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

// The member with exactly that name, else the default: ParseEnum(text, ElementType::None).
using engine::ParseEnum;

// ---- Lists in one text ----

// Empty pieces are dropped, and so is what is no number or no known name.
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

// ---- Rules ----

// Contains and DoesntContain compare single values as Equals does.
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

// Every operator but Contains means DoesntContain.
template <class T>
bool CheckConditionalList(const std::vector<T>& x, const T& y, ConditionalOperator op) {
    const bool contains = engine::Contains(x, y);
    return contains == (op == ConditionalOperator::Contains);
}

// ---- Rows ----

// The value under a key, whether it stands there as a text or as itself; the default when the key is absent. Throws
// std::invalid_argument for a value of another kind: a default would hide the damage.
int GetIntValueFromDictionary(const engine::Json& dict, const std::string& key, int defaultValue);
unsigned GetUintValueFromDictionary(const engine::Json& dict, const std::string& key, unsigned defaultValue);
std::int64_t GetLongValueFromDictionary(const engine::Json& dict, const std::string& key, std::int64_t defaultValue);
float GetFloatValueFromDictionary(const engine::Json& dict, const std::string& key, float defaultValue);
bool GetBoolValueFromDictionary(const engine::Json& dict, const std::string& key, bool defaultValue);
std::string GetStringValueFromDictionary(const engine::Json& dict, const std::string& key,
                                         const std::string& defaultValue);

}  // namespace game::UtilityMethods
