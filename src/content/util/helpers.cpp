/*
 * Implements the helpers that are neither templates nor inline: command line, remainders,
 * geometry, hashes and ids. They keep no state between calls.
 */
#include "content/util/helpers.h"

#include <cmath>
#include <stdexcept>

#include "engine/base/cipher.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/platform/device.h"

namespace game::UtilityMethods {

std::optional<std::string> ExtractParameterFromCommandLineArgs(const std::string& key) {
    const std::vector<std::string>& arguments = engine::Device().command_line;
    const auto found = std::ranges::find(arguments, key);
    // A key that is the last argument has no value and counts as missing.
    if (found == arguments.end() || found + 1 == arguments.end()) return std::nullopt;
    return found[1];
}

int TrueModulus(int a, int b) {
    // Rounds the quotient down, where int division would round towards zero: for -1 and 3 it is
    // -1, and -1 + 3 is 2.
    return engine::ToInt(a - std::floor(double(a) / b) * b);
}

engine::Vec3 NearestPointOnLine(engine::Vec3 linePnt, engine::Vec3 lineDir, engine::Vec3 pnt) {
    // The dot product is only the distance along the line if the direction has length 1.
    const engine::Vec3 direction = engine::Normalized(lineDir);
    return linePnt + direction * engine::Dot(pnt - linePnt, direction);
}

std::uint32_t To32BitFnv1aHash(std::string_view toHash, bool separateUpperByte) {
    std::string bytes;
    for (char16_t unit : engine::ToUtf16(toHash)) {
        // U+20AC becomes the bytes 0x20 and 0xAC here, but throws without separateUpperByte.
        if (separateUpperByte) {
            bytes += char(unit >> 8);
        } else if (unit > 0xFF) {
            throw std::overflow_error("A character is too large for one byte: " + std::string(toHash));
        }
        bytes += char(unit & 0xFF);
    }
    return engine::Fnv1a32(bytes);
}

std::string Md5Sum(std::string_view strToEncrypt) {
    return engine::Md5(strToEncrypt);
}

std::string Hack_EncryptID(std::string_view id) {
    std::u32string characters = engine::ToCharacters(id);
    std::ranges::reverse(characters);
    // "abcde" has been reversed to "edcba"; rotating it by 2 gives "cbaed".
    std::ranges::rotate(characters, characters.begin() + long(characters.size() / 2));
    return engine::ToUtf8(characters);
}

}  // namespace game::UtilityMethods
