#pragma once
// What the player loses by giving up a creature whose runes are given back. The apothecary lists the smallest loss first,
// and a question names a creature that is precious.

#include <compare>

namespace game {

class MonsterData;

// The strength only matters if `rare` is the same.
struct Loss {
    int rare = 0, strength = 0;
    auto operator<=>(const Loss&) const = default;
};

namespace UtilityMethods {

Loss GetLoss(const MonsterData& monster);
bool IsPrecious(const MonsterData& monster);  // whether the creature would be hard to replace

}  // namespace UtilityMethods
}  // namespace game
