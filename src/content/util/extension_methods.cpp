/*
 * Splits texts, cuts byte lists, handles bits and compares elements. GetStrongerElement() and
 * GetWeakerElement() read the fixed tables below, while IsStrongerElement() and IsWeakerElement()
 * compare a damage factor from Global::CConfig with 1, so a change to one pair doesn't reach the
 * other. The configuration must be there before the second pair is asked about two elements from
 * Light to Water.
 */
#include "content/util/extension_methods.h"

#include <algorithm>

#include "content/config/client_config.h"
#include "content/global.h"
#include "core/text/string_util.h"
#include "engine/base/date.h"
#include "engine/base/log.h"
#include "engine/base/math.h"

namespace game::ExtensionMethods {

float Remap(float value, float from1, float to1, float from2, float to2) {
    return engine::Lerp(from2, to2, engine::InverseLerp(from1, to1, value));
}

std::vector<std::string> SplitToStrings(std::string_view input, char delimiter) {
    return engine::Split(input, delimiter, engine::Empty::Drop);
}

// The result has no gaps: "3||x|5" gives {3, 5}, so an index in it needn't match the position in
// the text.
std::vector<int> SplitToInts(std::string_view input, char delimiter) {
    std::vector<int> numbers;
    for (const std::string& piece : SplitToStrings(input, delimiter))
        if (const auto number = engine::ParseNumber<int>(piece)) numbers.push_back(*number);
    return numbers;
}

std::string URLAntiCacheRandomizer(const std::string& url) {
    // Don't draw from the shared generator: a download would then change what a battle with a fixed seed rolls.
    static engine::Random chance(int(engine::UtcNow().ticks % 1'000'000'007));
    // Both numbers have seven digits and are joined without a separator: 1234567 and 7654321 give
    // "?p=12345677654321".
    const int first = chance.Next(1000000, 8000000), second = chance.Next(1000000, 8000000);
    return StringUtil::BuildString(url, "?p=", first, second);
}

std::vector<std::uint8_t> Extract(const std::vector<std::uint8_t>& src, int start, int count) {
    if (src.empty()) return {};
    const int size = int(src.size());
    // With 10 bytes, a start of 8 and a count of 5, first is 8 and taken is 2. A start of 12
    // becomes 9, which leaves one byte. An empty list has to return earlier, because std::clamp
    // needs an upper limit that isn't below the lower one.
    const int first = std::clamp(start, 0, size - 1);
    const int taken = std::clamp(count, 0, size - first);
    return {src.begin() + first, src.begin() + first + taken};
}

int GetHighestSetBit(const BitArray& bits) {
    for (int i = int(bits.size()) - 1; i >= 0; --i)
        if (bits[size_t(i)]) return i;
    return -1;
}

int GetNumBitSet(const BitArray& bits) {
    return int(std::count(bits.begin(), bits.end(), true));
}

bool GetBitSafe(const BitArray& bits, int bit) {
    return bit >= 0 && bit < int(bits.size()) && bits[size_t(bit)];
}

void SetBitSafe(BitArray& bits, int bit) {
    if (bit < 0) return engine::LogError("A bit can't have a negative number: " + engine::ToText(bit));
    // Bits between the old end and the new one become false: setting bit 5 in a list of 3 makes it
    // 6 long.
    if (bit >= int(bits.size())) bits.resize(size_t(bit) + 1);
    bits[size_t(bit)] = true;
}

namespace {

using enum ElementType;
constexpr int kRelatedElements = 5;  // from Light to Water
// Both tables are indexed by ElementType, so they must follow its order: kStronger[2] is Water,
// which beats Fire, and kWeaker[4] is Fire.
constexpr ElementType kStronger[kRelatedElements] = {Dark, Water, Water, Fire, Earth};
constexpr ElementType kWeaker[kRelatedElements] = {Water, Light, Earth, Water, Fire};

bool IsRelated(ElementType element) {
    return int(element) >= 0 && int(element) < kRelatedElements;
}

float Factor(ElementType element, ElementType target) {
    // A factor of 1 makes both IsStrongerElement() and IsWeakerElement() false.
    if (!IsRelated(element) || !IsRelated(target)) return 1;
    return Global::CConfig->ElementRelationshipModifers[size_t(element)][size_t(target)];
}

}  // namespace

ElementType GetStrongerElement(ElementType element) {
    return IsRelated(element) ? kStronger[int(element)] : None;
}
ElementType GetWeakerElement(ElementType element) {
    return IsRelated(element) ? kWeaker[int(element)] : None;
}
bool IsStrongerElement(ElementType element, ElementType target) {
    return Factor(element, target) > 1;
}
bool IsWeakerElement(ElementType element, ElementType target) {
    return Factor(element, target) < 1;
}

}  // namespace game::ExtensionMethods
