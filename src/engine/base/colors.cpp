/*
 * Turns a colour written as text into floats from 0 to 1. Names are compared exactly, capitals
 * included, and other text must be "#" and hexadecimal digits. Both ways end in one 32-bit number,
 * red in the top byte and alpha in the lowest, which FromRgba splits.
 */
#include "engine/base/colors.h"

#include <charconv>

namespace engine {
namespace {

struct NamedColor {
    std::string_view name;
    uint32_t rgb;
};
constexpr NamedColor kNamedColors[] = {
    {"white", 0xffffff},  {"black", 0x000000},  {"red", 0xff0000},    {"green", 0x008000}, {"blue", 0x0000ff},
    {"yellow", 0xffff00}, {"orange", 0xffa500}, {"purple", 0x800080}, {"grey", 0x808080},  {"gray", 0x808080},
};

Color FromRgba(uint32_t rgba) {
    return {float(rgba >> 24) / 255, float(rgba >> 16 & 255) / 255, float(rgba >> 8 & 255) / 255,
            float(rgba & 255) / 255};
}

}  // namespace

std::optional<Color> ParseColor(std::string_view text) {
    for (const NamedColor& named : kNamedColors)
        if (text == named.name) return FromRgba(named.rgb << 8 | 255);
    if (!text.starts_with('#')) return std::nullopt;

    text.remove_prefix(1);
    uint32_t value = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
    // from_chars stops at the first character that is no digit, so "#12g" fails here, as do "#"
    // alone and numbers over 32 bits.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    if (text.size() <= 4) {  // each digit stands for two
        uint32_t wide = 0;
        // Goes from the highest digit down. Times 17 doubles a digit: "#f80" becomes 0xff8800.
        for (size_t i = text.size(); i-- > 0;) wide = wide << 8 | (value >> (4 * i) & 15) * 17;
        value = wide;
    }
    if (text.size() == 3 || text.size() == 6) return FromRgba(value << 8 | 255);
    if (text.size() == 4 || text.size() == 8) return FromRgba(value);
    return std::nullopt;
}

}  // namespace engine
