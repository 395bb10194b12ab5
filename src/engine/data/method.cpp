#include "engine/data/method.h"

#include <charconv>
#include <cmath>

namespace engine {

double ArgumentNumber(const Argument& argument) {
    if (const auto* truth = std::get_if<bool>(&argument)) return *truth;
    if (const auto* whole = std::get_if<int64_t>(&argument)) return double(*whole);
    if (const auto* real = std::get_if<double>(&argument)) return *real;
    double number = 0;
    if (const auto* text = std::get_if<std::string>(&argument))
        std::from_chars(text->data(), text->data() + text->size(), number);
    return number;
}

int64_t ArgumentInt(const Argument& argument) {
    if (const auto* whole = std::get_if<int64_t>(&argument)) return *whole;
    const double number = std::nearbyint(ArgumentNumber(argument));
    return std::abs(number) < 9.2e18 ? int64_t(number) : 0;
}

bool ArgumentBool(const Argument& argument) {
    if (const auto* text = std::get_if<std::string>(&argument))
        return *text == "true" || *text == "True" || *text == "1";
    return ArgumentNumber(argument) != 0;
}

std::string ArgumentText(const Argument& argument) {
    if (const auto* text = std::get_if<std::string>(&argument)) return *text;
    if (const auto* truth = std::get_if<bool>(&argument)) return *truth ? "true" : "false";
    if (const auto* whole = std::get_if<int64_t>(&argument)) return std::to_string(*whole);
    if (!std::holds_alternative<double>(argument)) return "";
    char text[32];
    return std::string(text, std::to_chars(text, text + sizeof text, std::get<double>(argument)).ptr);
}

}  // namespace engine
