#pragma once
// Small functions for plain values: lists, bits, elements, kinds of battles. See object_extensions.h for scene objects,
// and loot/loot_extensions.h for loot.

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "content/types/vocabulary.h"
#include "engine/base/random.h"

namespace game {

using BitArray = std::vector<bool>;

namespace ExtensionMethods {

// ---- Numbers and texts ----

// Maps a value from the first range to the second, and clamps the result. If the first range is empty, returns `from2`.
float Remap(float value, float from1, float to1, float from2, float to2);

constexpr int LetterToNumber(char letter) {  // "A" is 27
    return letter - 38;
}

// Returns all pieces that aren't empty. SplitToInts also skips those that aren't numbers.
std::vector<std::string> SplitToStrings(std::string_view input, char delimiter = '|');
std::vector<int> SplitToInts(std::string_view input, char delimiter = '|');

// Adds a random parameter to an address. Otherwise a cache could answer instead of the server.
std::string URLAntiCacheRandomizer(const std::string& url);

// Returns up to `count` bytes from `start`. A `start` beyond the end means the last byte.
std::vector<std::uint8_t> Extract(const std::vector<std::uint8_t>& src, int start, int count);

// ---- Bits ----

int GetHighestSetBit(const BitArray& bits);  // -1 if none is set
int GetNumBitSet(const BitArray& bits);
bool GetBitSafe(const BitArray& bits, int bit);  // false beyond the end
void SetBitSafe(BitArray& bits, int bit);        // adds bits if necessary

// ---- Elements and battles ----

// For the board's blocks: return an element that beats `element`, or one that `element` beats. Light and Dark beat each
// other. So that the results always differ, GetWeakerElement(Light) and GetStrongerElement(Dark) return Water. Both
// functions return None for values after Water. They don't affect damage: ClientConfig does.
ElementType GetStrongerElement(ElementType element);
ElementType GetWeakerElement(ElementType element);
// Whether a creature of element `target` does more (or less) damage than usual to a creature of `element`.
bool IsStrongerElement(ElementType element, ElementType target);
bool IsWeakerElement(ElementType element, ElementType target);

constexpr bool IsMainNode(BattleType type) {
    return type == BattleType::Normal || type == BattleType::MiniBoss || type == BattleType::Boss;
}
constexpr bool IsSideNode(BattleType type) {
    return type == BattleType::Side || type == BattleType::SideBranch;
}

// ---- Lists ----

// Copies a list. Records in it are copied, too, so that the lists share nothing.
template <class T>
std::vector<T> Clone(const std::vector<T>& list) {
    std::vector<T> clones;
    for (const T& item : list) {
        if constexpr (requires { item->Clone(); })
            clones.push_back(item ? item->Clone() : nullptr);
        else
            clones.push_back(item.Clone());
    }
    return clones;
}

template <class T>
void RandomSort(std::vector<T>& list) {
    engine::Random random(engine::RandomSeed());
    for (int n = int(list.size()); n > 1; --n) std::swap(list[size_t(random.Next(n))], list[size_t(n - 1)]);
}

}  // namespace ExtensionMethods
}  // namespace game
