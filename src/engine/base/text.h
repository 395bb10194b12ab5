#pragma once
// Text: conversion of numbers, format strings with "{0}", and the usual helpers. Text is UTF-8. Numbers have a decimal
// point whatever the device's language, unless a caller passes other separators to FormatNumber.

#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

// ---- Numbers ----

// ParseNumber reads the text of a finite number back as the same number: "42", "-0.1", "1E+20".
std::string ToText(std::int64_t value);
std::string ToText(std::uint64_t value);
std::string ToText(double value);
std::string ToText(float value);
std::string ToText(bool value);  // "True", "False"
template <std::integral T>
std::string ToText(T value) {
    if constexpr (std::signed_integral<T>)
        return ToText(std::int64_t(value));
    else
        return ToText(std::uint64_t(value));
}

// Reads a number that has nothing but white space around it. Returns nullopt for any other text, and if the number
// doesn't fit the type. Integers consist of digits and an optional sign; the others may also have a decimal point and
// an exponent.
template <class T>
std::optional<T> ParseNumber(std::string_view text);  // T: int, unsigned, int64_t, uint64_t, float, double

std::optional<bool> ParseBool(std::string_view text);  // "true" and "false" in any case

// ---- Formats ----

struct Separators {
    std::string_view decimal = ".", group = ",";
};

// Formats a number by a pattern: "0" is a digit that is always shown, "#" one that is shown when needed, "." the
// decimal point, "," between digits groups them by three, "%" multiplies by 100. "%" and all other characters are
// copied. Short forms: "N2" (groups, two decimals), "F2" (two decimals), "D2" (at least two digits). Halves round away
// from zero.
std::string FormatNumber(double value, std::string_view pattern, Separators separators = {});
std::string FormatNumber(float value, std::string_view pattern, Separators separators = {});
std::string FormatNumber(std::int64_t value, std::string_view pattern, Separators separators = {});
template <std::integral T>
std::string FormatNumber(T value, std::string_view pattern, Separators separators = {}) {
    return FormatNumber(std::int64_t(value), pattern, separators);
}

// An argument of a format string. A missing text counts as an empty one.
class FormatArg {
public:
    FormatArg(std::string_view text) : value_(text) {}
    FormatArg(const std::string& text) : value_(std::string_view(text)) {}
    FormatArg(const char* text) : value_(text ? std::string_view(text) : std::string_view()) {}
    FormatArg(const std::optional<std::string>& text) : value_(text ? std::string_view(*text) : std::string_view()) {}
    FormatArg(bool value) : value_(value) {}
    FormatArg(float value) : value_(value) {}
    FormatArg(double value) : value_(value) {}
    FormatArg(std::unsigned_integral auto value) : value_(std::uint64_t(value)) {}
    FormatArg(std::signed_integral auto value) : value_(std::int64_t(value)) {}

    std::string Text(std::string_view pattern = {}) const;  // only numbers use the pattern
    void AppendTo(std::string& text) const;

private:
    std::variant<std::string_view, bool, std::int64_t, std::uint64_t, float, double> value_;
};

// Fills "{0}", "{1,5}" (at least five characters, aligned to the right; -5: to the left) and "{2:0.0}" (a number by a
// pattern); "{{" and "}}" are braces. Returns nullopt and logs it if the format is malformed or an argument missing.
std::optional<std::string> FormatList(std::string_view format, const std::vector<FormatArg>& args);
template <class... Args>
std::optional<std::string> Format(std::string_view format, const Args&... args) {
    return FormatList(format, {FormatArg(args)...});
}

// ---- Splitting, joining and searching ----

enum class Empty { Keep, Drop };
std::vector<std::string> Split(std::string_view text, char delimiter, Empty pieces = Empty::Keep);

template <class Texts>
std::string Join(const Texts& texts, std::string_view between) {
    std::string joined;
    bool first = true;
    for (const auto& text : texts) {
        if (!first) joined += between;
        joined += text;
        first = false;
    }
    return joined;
}

std::string_view Trim(std::string_view text);  // removes white space from both ends
std::string Replace(std::string_view text, std::string_view what, std::string_view with);  // every occurrence
inline bool Contains(std::string_view text, std::string_view part) {
    return text.find(part) != text.npos;
}

// These also know letters beyond ASCII, such as "ä". ToUpper turns "ß" into "SS".
std::string ToUpper(std::string_view text);
std::string ToLower(std::string_view text);
bool EqualIgnoringCase(std::string_view a, std::string_view b);

// These work with characters, not bytes. Invalid UTF-8 reads as U+FFFD.
char32_t NextCharacter(std::string_view text, size_t& place);  // the character at byte `place`; moves `place` past it
std::u32string ToCharacters(std::string_view text);
std::string ToUtf8(std::u32string_view characters);
std::u16string ToUtf16(std::string_view text);

}  // namespace engine
