#pragma once
// Walks through UTF-8 text. Broken bytes read as characters of their own, never past the end.

#include <cstdint>
#include <string_view>

namespace engine {

inline char32_t NextCharacter(std::string_view text, size_t& at) {
    const auto lead = uint8_t(text[at++]);
    int more = lead >= 0xf0 ? 3 : lead >= 0xe0 ? 2 : lead >= 0xc0 ? 1 : 0;
    char32_t c = more ? lead & (0x3f >> more) : lead;
    while (more-- > 0 && at < text.size() && (uint8_t(text[at]) & 0xc0) == 0x80) c = c << 6 | (text[at++] & 0x3f);
    return c;
}

}  // namespace engine
