/*
 * Converts an argument of whatever kind to the one that a method called by name takes. A value
 * stored in the wanted kind is mostly used as it stands; the rest goes through ArgumentNumber, on
 * which the other three fall back.
 */
#include "engine/data/method.h"

#include "engine/base/number.h"
#include "engine/base/text.h"

namespace engine {

double ArgumentNumber(const Argument& argument) {
    if (const auto* truth = std::get_if<bool>(&argument)) return *truth;
    if (const auto* whole = std::get_if<int64_t>(&argument)) return double(*whole);
    if (const auto* real = std::get_if<double>(&argument)) return *real;
    const auto* text = std::get_if<std::string>(&argument);
    return text ? ParseNumber<double>(*text).value_or(0) : 0;
}

int64_t ArgumentInt(const Argument& argument) {
    const auto* whole = std::get_if<int64_t>(&argument);
    // A whole number skips the way through double, which can't hold every integer above 2^53.
    return whole ? *whole : RoundToInt<int64_t>(ArgumentNumber(argument));
}

bool ArgumentBool(const Argument& argument) {
    const auto* text = std::get_if<std::string>(&argument);
    const std::optional<bool> truth = text ? ParseBool(*text) : std::nullopt;
    // A text that ParseBool refuses is true only if it is a number other than 0.
    return truth.value_or(ArgumentNumber(argument) != 0);
}

std::string ArgumentText(const Argument& argument) {
    if (const auto* text = std::get_if<std::string>(&argument)) return *text;
    if (const auto* truth = std::get_if<bool>(&argument)) return *truth ? "true" : "false";
    if (const auto* whole = std::get_if<int64_t>(&argument)) return ToText(*whole);
    return std::holds_alternative<std::monostate>(argument) ? "" : ToText(ArgumentNumber(argument));
}

}  // namespace engine
