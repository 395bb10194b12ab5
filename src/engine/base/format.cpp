// Formats numbers by patterns, and fills format strings. It works on decimal digits, so that a price of 1.005 rounds to
// 1.01 as people expect, although its binary value is slightly less.
#include <algorithm>
#include <charconv>
#include <cmath>

#include "engine/base/log.h"
#include "engine/base/text.h"

namespace engine {
namespace {

// The number 0.DIGITS times ten to the power of `point`. The digits never end in zeros; zero has no digits at all.
struct Decimal {
    std::string digits;
    // Negative for small numbers: 0.05 is "5" with point -1, while 1200 is "12" with point 4.
    int point = 0;
    bool negative = false;

    // Rounds to this many decimals, halves away from zero.
    void Round(int decimals) {
        // The count of digits that stay: 1.005 has digits 1005 and point 1, so two decimals keep
        // 3, and the 5 behind them raises 100 to 101.
        const int keep = point + decimals;
        if (keep >= int(digits.size())) return;
        // With `keep` at 0 the first digit can still round up to a 1; below 0 the number is too
        // small and becomes zero.
        const bool up = keep >= 0 && digits[size_t(keep)] >= '5';
        digits.resize(size_t(std::max(keep, 0)));
        if (!up) return Tidy();
        while (!digits.empty() && digits.back() == '9') digits.pop_back();
        // A raised 9 would become 0 and carry, so the nines were dropped: 1.995 to two decimals
        // goes from 199 to 1, then to 2. The raised digit is never 0, so Tidy isn't needed.
        if (!digits.empty()) {
            ++digits.back();
        } else {  // 0.99 became 1
            digits = "1";
            ++point;
        }
    }
    // For zeros only, find_last_not_of returns npos, and adding 1 wraps it to 0, which empties the
    // string.
    void Tidy() {
        digits.resize(digits.find_last_not_of('0') + 1);
        if (digits.empty()) point = 0;
    }
    char At(int place) const { return place >= 0 && place < int(digits.size()) ? digits[size_t(place)] : '0'; }
};

template <class T>
Decimal ToDecimal(T value) {
    char buffer[64] = {};  // zeros, because std::atoi needs the text to end with one
    const auto end = std::to_chars(buffer, std::end(buffer), std::abs(value), std::chars_format::scientific);
    const std::string_view text(buffer, size_t(end.ptr - buffer));  // like 1.234e+05
    const size_t e = text.find('e');
    Decimal decimal{std::string(1, text[0]), std::atoi(text.data() + e + 1) + 1, std::signbit(value)};
    if (e > 2) decimal.digits += text.substr(2, e - 2);
    decimal.Tidy();
    return decimal;
}

// Takes the text of a whole number, because a double would lose digits of large 64-bit values.
// "-1200" becomes 12 with point 4, negative.
Decimal ToDecimal(std::string whole) {
    const bool negative = whole.starts_with('-');
    if (negative) whole.erase(0, 1);
    Decimal decimal{whole, int(whole.size()), negative};
    decimal.Tidy();
    return decimal;
}

// Expands "N2" and the other short forms.
std::string FullPattern(std::string_view pattern) {
    // A letter alone stands for two decimals. If no count up to 99 follows the first character,
    // the pattern stays as it is.
    const auto count = pattern.size() > 1 ? ParseNumber<unsigned>(pattern.substr(1)) : 2;
    if (pattern.empty() || !count || *count > 99) return std::string(pattern);
    const std::string decimals = *count ? "." + std::string(*count, '0') : "";
    switch (pattern[0]) {
        case 'N':
            return "#,##0" + decimals;
        case 'F':
            return "0" + decimals;
        case 'D':
            return std::string(pattern.size() > 1 ? std::max(*count, 1u) : 1, '0');
        default:
            return std::string(pattern);
    }
}

// Splits the pattern into text in front, digits and text behind. The number is rounded before its
// digits are counted, because rounding can add one: 9.99 with "0.0" becomes 10.0.
std::string Fill(Decimal number, std::string_view short_pattern, Separators separators) {
    const std::string pattern = FullPattern(short_pattern);
    const size_t start = std::min(pattern.find_first_of("0#."), pattern.size());
    const size_t end = std::min(pattern.find_first_not_of("0#.,", start), pattern.size());
    const size_t dot = std::min(pattern.find('.', start), end);
    const std::string_view before(pattern.data() + start, dot - start), behind(pattern.data() + dot, end - dot);

    // Moving the point multiplies by 100. It must come before rounding, so that 0.256 with "0%"
    // gives 26%. Zero keeps its point at 0.
    if (pattern.find('%') != pattern.npos && !number.digits.empty()) number.point += 2;
    number.Round(int(std::ranges::count_if(behind, [](char c) { return c == '0' || c == '#'; })));

    // The digits that are always shown reach from the first "0" to the point, and from there to the last "0".
    const std::string_view forced = before.substr(std::min(before.find('0'), before.size()));
    // "#,##0" forces one digit and "0,000" four. "#.##" forces none, so 0.5 becomes ".5".
    const int whole_digits =
        std::max(number.point, int(std::ranges::count_if(forced, [](char c) { return c != ','; })));
    // `behind` begins with the point, so the index of its last 0 is also the count of forced
    // decimals: 1.5 gives 1.50 with "0.00" but 1.5 with "0.0#".
    const int decimals = std::max(int(number.digits.size()) - number.point,
                                  behind.find('0') == behind.npos ? 0 : int(behind.rfind('0')));
    const bool grouped = before.find(',') != before.npos;

    // The sign goes in front of the pattern's own text: -5 with "$0" gives -$5. A number that was
    // rounded to zero has no sign.
    std::string text = number.negative && !number.digits.empty() ? "-" : "";
    text.append(pattern, 0, start);
    // `left` counts the digits still to come, this one included. A separator follows a digit if a
    // multiple of three remains behind it: in 1234567, after the 1 and the 4.
    for (int left = whole_digits; left > 0; --left) {
        text += number.At(number.point - left);
        if (grouped && left % 3 == 1 && left > 1) text += separators.group;
    }
    if (decimals > 0) text += separators.decimal;
    for (int i = 0; i < decimals; ++i) text += number.At(number.point + i);
    return text.append(pattern, end);
}

template <class T>
std::string FormatDecimal(T value, std::string_view pattern, Separators separators) {
    return std::isfinite(value) ? Fill(ToDecimal(value), pattern, separators) : ToText(value);
}

size_t Width(std::string_view text) {
    return ToCharacters(text).size();
}

// The inside of a pair of braces: number, width, pattern.
struct Placeholder {
    size_t index = 0;
    int width = 0;
    std::string_view pattern;
};

// Reads the likes of 0,8:N2. The colon is looked for first, because a pattern such as #,##0 has
// commas itself. The pattern remains a view into `text`.
std::optional<Placeholder> ReadPlaceholder(std::string_view text) {
    Placeholder placeholder;
    if (const size_t colon = text.find(':'); colon != text.npos) {
        placeholder.pattern = text.substr(colon + 1);
        text = text.substr(0, colon);
    }
    if (const size_t comma = text.find(','); comma != text.npos) {
        const auto width = ParseNumber<int>(text.substr(comma + 1));
        if (!width || std::abs(*width) > 1000) return std::nullopt;
        placeholder.width = *width;
        text = text.substr(0, comma);
    }
    const auto index = ParseNumber<unsigned>(text);
    if (!index) return std::nullopt;
    placeholder.index = *index;
    return placeholder;
}

std::nullopt_t Refuse(std::string_view format, std::string_view why) {
    LogError("The text \"" + std::string(format) + "\" can't be formatted: " + std::string(why));
    return std::nullopt;
}

}  // namespace

std::string FormatNumber(double value, std::string_view pattern, Separators separators) {
    return FormatDecimal(value, pattern, separators);
}
// The value isn't widened to double, because 0.1f would then show as 0.10000000149011612.
std::string FormatNumber(float value, std::string_view pattern, Separators separators) {
    return FormatDecimal(value, pattern, separators);
}
std::string FormatNumber(std::int64_t value, std::string_view pattern, Separators separators) {
    return Fill(ToDecimal(ToText(value)), pattern, separators);
}

// Strings and booleans ignore the pattern. An unsigned 64-bit value goes through its text, since
// it may be too large for the signed overload.
std::string FormatArg::Text(std::string_view pattern) const {
    return std::visit(
        [&](auto value) -> std::string {
            using T = decltype(value);
            if constexpr (std::same_as<T, std::string_view>)
                return std::string(value);
            else if constexpr (std::same_as<T, bool>)
                return ToText(value);
            else if (pattern.empty())
                return ToText(value);
            else if constexpr (std::same_as<T, std::uint64_t>)
                return Fill(ToDecimal(ToText(value)), pattern, {});
            else
                return FormatNumber(value, pattern);
        },
        value_);
}

void FormatArg::AppendTo(std::string& text) const {
    if (const auto* plain = std::get_if<std::string_view>(&value_)) {
        text += *plain;
    } else {
        text += Text();
    }
}

// Gives up at the first mistake, even if part of the text is done. Inserted values aren't searched
// for braces.
std::optional<std::string> FormatList(std::string_view format, const std::vector<FormatArg>& args) {
    std::string text;
    for (size_t i = 0; i < format.size(); ++i) {
        const char c = format[i];
        if (c != '{' && c != '}') {
            text += c;
            continue;
        }
        if (i + 1 < format.size() && format[i + 1] == c) {  // a doubled brace
            text += c;
            ++i;
            continue;
        }
        const size_t end = format.find('}', i);
        const auto placeholder =
            c == '{' && end != format.npos ? ReadPlaceholder(format.substr(i + 1, end - i - 1)) : std::nullopt;
        if (!placeholder) return Refuse(format, "expected a number between two braces, like {0}");
        if (placeholder->index >= args.size())
            return Refuse(format, "there is no value for {" + std::to_string(placeholder->index) + "}");
        const std::string filled = args[placeholder->index].Text(placeholder->pattern);
        // Text longer than the width isn't cut. A negative width puts the blanks behind: "ab" with
        // -5 gets three of them.
        const size_t blanks = size_t(std::max(0, std::abs(placeholder->width) - int(Width(filled))));
        text += placeholder->width < 0 ? filled + std::string(blanks, ' ') : std::string(blanks, ' ') + filled;
        i = end;
    }
    return text;
}

}  // namespace engine
