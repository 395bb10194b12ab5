/*
 * Converts between numbers and text, cuts and replaces text, and handles UTF-8 by character.
 * Numbers go through std::to_chars and std::from_chars, which ignore the locale. Whatever looks at
 * characters decodes with NextCharacter, and what writes UTF-8 encodes with Append; the case
 * functions run both around a mapping, so invalid bytes come out as U+FFFD there.
 */
#include "engine/base/text.h"

#include <wctype.h>

#include <algorithm>
#include <charconv>
#include <clocale>
#include <cmath>

namespace engine {
namespace {

constexpr std::string_view kBlanks = " \t\r\n\v\f";

// Gives the fewest digits that read back as the same T. That is why float has its own overload:
// 0.1f gives "0.1", but widened to double it would give "0.10000000149011612". Sizes from 1e-5 to
// below 1e15 are written plainly, others with an exponent, such as "1E+20".
template <class T>
std::string Shortest(T value) {
    if (std::isnan(value)) return "NaN";
    if (std::isinf(value)) return value < 0 ? "-Infinity" : "Infinity";
    const T size = std::abs(value);
    const bool plain = size == 0 || (size >= T(1e-5) && size < T(1e15));
    char buffer[64];
    const auto end = std::to_chars(buffer, std::end(buffer), value,
                                   plain ? std::chars_format::fixed : std::chars_format::scientific);
    std::string text(buffer, end.ptr);
    std::ranges::replace(text, 'e', 'E');
    return text == "-0" ? "0" : text;
}

template <class T>
std::optional<T> Read(std::string_view text) {
    text = Trim(text);
    // std::from_chars takes a minus but no plus. "+-5" keeps its plus and is therefore refused.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    if constexpr (std::floating_point<T>) {
        if (text.find_first_not_of("0123456789.eE+-") != text.npos) return std::nullopt;  // no "inf", no "nan"
    }
    T value{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Refuses trailing characters, as in "12px". A number that is too large still gets past this,
    // since all its digits are consumed, and is caught by its error below.
    if (end != text.data() + text.size()) return std::nullopt;
    if constexpr (std::same_as<T, float>) {  // 1E-50 is read as 0, but 1E+50 is refused
        // The error is the same for too large and too small, so the value as a double tells them
        // apart.
        if (error == std::errc::result_out_of_range)
            if (const auto wide = Read<double>(text); wide && std::abs(*wide) < 1) return 0.0f;
    }
    if (error != std::errc()) return std::nullopt;
    return value;
}

}  // namespace

std::string ToText(std::int64_t value) {
    return std::to_string(value);
}
std::string ToText(std::uint64_t value) {
    return std::to_string(value);
}
std::string ToText(double value) {
    return Shortest(value);
}
std::string ToText(float value) {
    return Shortest(value);
}
std::string ToText(bool value) {
    return value ? "True" : "False";
}

template <class T>
std::optional<T> ParseNumber(std::string_view text) {
    return Read<T>(text);
}
// The template's body is visible only in this file, so other files can use just the types listed
// here. A new type needs its own line.
template std::optional<int> ParseNumber(std::string_view);
template std::optional<unsigned> ParseNumber(std::string_view);
template std::optional<long> ParseNumber(std::string_view);
template std::optional<unsigned long> ParseNumber(std::string_view);
template std::optional<long long> ParseNumber(std::string_view);
template std::optional<unsigned long long> ParseNumber(std::string_view);
template std::optional<float> ParseNumber(std::string_view);
template std::optional<double> ParseNumber(std::string_view);

std::optional<bool> ParseBool(std::string_view text) {
    text = Trim(text);
    if (EqualIgnoringCase(text, "true")) return true;
    if (EqualIgnoringCase(text, "false")) return false;
    return std::nullopt;
}

std::vector<std::string> Split(std::string_view text, char delimiter, Empty pieces) {
    std::vector<std::string> found;
    // `<=` lets a delimiter at the end produce a last empty piece: "a,,b," gives "a", "", "b", ""
    // with Keep, and "a", "b" with Drop. An empty text gives one empty piece with Keep.
    for (size_t start = 0; start <= text.size();) {
        const size_t end = std::min(text.find(delimiter, start), text.size());
        if (end > start || pieces == Empty::Keep) found.emplace_back(text.substr(start, end - start));
        start = end + 1;
    }
    return found;
}

// The result points into the caller's text and is valid only as long as that is.
std::string_view Trim(std::string_view text) {
    const size_t start = text.find_first_not_of(kBlanks);
    if (start == text.npos) return {};
    return text.substr(start, text.find_last_not_of(kBlanks) - start + 1);
}

// The search goes on behind each match in the original, so inserted text is never searched: "aaa"
// with "aa" replaced by "b" gives "ba". If `what` is empty, the text is returned unchanged.
std::string Replace(std::string_view text, std::string_view what, std::string_view with) {
    std::string replaced;
    size_t start = 0;
    while (!what.empty()) {
        const size_t found = text.find(what, start);
        if (found == text.npos) break;
        replaced.append(text, start, found - start).append(with);
        start = found + what.size();
    }
    return replaced.append(text.substr(start));
}

// ---- Characters ----

char32_t NextCharacter(std::string_view text, size_t& place) {
    constexpr char32_t kReplacementCharacter = 0xFFFD;
    const auto lead = static_cast<unsigned char>(text[place++]);
    if (lead < 0x80) return lead;
    const int more = lead >= 0xF0 ? 3 : lead >= 0xE0 ? 2 : 1;
    if (lead < 0xC2 || lead > 0xF4) return kReplacementCharacter;
    // Keeps the payload bits of the lead byte: five, four or three for 1, 2 or 3 more bytes. "€"
    // is E2 82 AC: 2, then 0x82, then 0x20AC.
    char32_t character = lead & (0x3F >> more);
    for (int i = 0; i < more; ++i) {
        // The byte that doesn't fit isn't consumed, because it may start the next character: C3 41
        // reads as U+FFFD and "A".
        if (place == text.size() || (text[place] & 0xC0) != 0x80) return kReplacementCharacter;
        character = character << 6 | (text[place++] & 0x3F);
    }
    // The smallest character that needs this many further bytes. Longer encodings than necessary
    // are refused, such as E0 80 80 for 0.
    constexpr char32_t kMinCharacter[] = {0, 0x80, 0x800, 0x10000};
    const bool surrogate = character >= 0xD800 && character < 0xE000;
    return character < kMinCharacter[more] || character > 0x10FFFF || surrogate ? kReplacementCharacter : character;
}

namespace {

// Writes the high bits with the lead byte and then six bits per `tail`: U+00E4 becomes C3 A4.
void Append(std::string& text, char32_t c) {
    const auto tail = [&](int shift) { text += char(0x80 | (c >> shift & 0x3F)); };
    if (c < 0x80) {
        text += char(c);
    } else if (c < 0x800) {
        text += char(0xC0 | c >> 6), tail(0);
    } else if (c < 0x10000) {
        text += char(0xE0 | c >> 12), tail(6), tail(0);
    } else {
        text += char(0xF0 | c >> 18), tail(12), tail(6), tail(0);
    }
}

std::string MapCharacters(std::string_view text, wint_t (*map)(wint_t, locale_t)) {
    // Created once and kept, so the result doesn't depend on the locale the process has set. If it
    // can't be created, characters are copied unmapped.
    static const locale_t unicode = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    std::string mapped;
    mapped.reserve(text.size());
    for (size_t place = 0; place < text.size();) {
        const char32_t c = NextCharacter(text, place);
        Append(mapped, unicode ? char32_t(map(wint_t(c), unicode)) : c);
    }
    return mapped;
}

}  // namespace

std::string ToUpper(std::string_view text) {
    // The mapping turns one character into one, so it can't make two letters of "ß"; that has to
    // happen before.
    return MapCharacters(Replace(text, "ß", "SS"), towupper_l);
}
std::string ToLower(std::string_view text) {
    return MapCharacters(text, towlower_l);
}
bool EqualIgnoringCase(std::string_view a, std::string_view b) {
    // Compares lower case, where "ß" stays as it is: "straße" doesn't equal "STRASSE".
    return ToLower(a) == ToLower(b);
}

std::u32string ToCharacters(std::string_view text) {
    std::u32string characters;
    for (size_t place = 0; place < text.size();) characters += NextCharacter(text, place);
    return characters;
}

std::string ToUtf8(std::u32string_view characters) {
    std::string text;
    for (char32_t c : characters) Append(text, c);
    return text;
}

// Characters from 0x10000 take two units. 0xD7C0 is 0xD800 less the 0x40 that 0x10000 >> 10 adds:
// U+1F600 becomes D83D DE00.
std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    for (char32_t c : ToCharacters(text)) {
        if (c < 0x10000)
            units += char16_t(c);
        else
            units += {char16_t(0xD7C0 + (c >> 10)), char16_t(0xDC00 | (c & 0x3FF))};
    }
    return units;
}

}  // namespace engine
