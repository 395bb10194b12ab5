#pragma once
// Small operations on plain values: lists, bits, elements, kinds of battles. Those on scene objects are in
// object_extensions.h, those on loot in loot/loot_extensions.h.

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

// From one range to another, and never beyond its ends. An empty range of origin gives `from2`.
float Remap(float value, float from1, float to1, float from2, float to2);

constexpr int LetterToNumber(char letter) {  // "A" is 27
    return letter - 38;
}

// The pieces that aren't empty; as numbers, those that are one.
std::vector<std::string> SplitToStrings(std::string_view input, char delimiter = '|');
std::vector<int> SplitToInts(std::string_view input, char delimiter = '|');

// So that no cache on the way answers in place of the server.
std::string URLAntiCacheRandomizer(const std::string& url);

// `count` bytes from `start`, as far as there are any.
std::vector<std::uint8_t> Extract(const std::vector<std::uint8_t>& src, int start, int count);

// ---- Bits ----

int GetHighestSetBit(const BitArray& bits);  // -1 without any
int GetNumBitSet(const BitArray& bits);
bool GetBitSafe(const BitArray& bits, int bit);  // false beyond the end
void SetBitSafe(BitArray& bits, int bit);        // lengthens them where needed

// ---- Elements and battles ----

// Each element's neighbours, by which the board chooses blocks: the one that beats it, and the one that it beats. None
// for what is no element. What a blow is worth stands in the configuration:
ElementType GetStrongerElement(ElementType element);
ElementType GetWeakerElement(ElementType element);
// Whether an attacker of the second element hits the first one harder, or less hard, than others do.
bool IsStrongerElement(ElementType element, ElementType target);
bool IsWeakerElement(ElementType element, ElementType target);

constexpr bool IsMainNode(BattleType type) {
    return type == BattleType::Normal || type == BattleType::MiniBoss || type == BattleType::Boss;
}
constexpr bool IsSideNode(BattleType type) {
    return type == BattleType::Side || type == BattleType::SideBranch;
}

// ---- Lists ----

// Of values or of records, whose list then shares nothing with the old one.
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

// In a new order, all orders being as likely.
template <class T>
void RandomSort(std::vector<T>& list) {
    engine::Random random(engine::RandomSeed());
    for (int n = int(list.size()); n > 1; --n) std::swap(list[size_t(random.Next(n))], list[size_t(n - 1)]);
}

}  // namespace ExtensionMethods
}  // namespace game
