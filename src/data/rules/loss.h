#pragma once
// What the player loses by giving up a creature. The game suggests the smallest loss first, and asks before the player
// gives up something rare.

#include <compare>

namespace game {

class MonsterData;
class MonsterInitData;

// The fields are compared in this order: runes and strength only matter if `rare` is the same.
struct Loss {
    int rare = 0, runes = 0, strength = 0;
    auto operator<=>(const Loss&) const = default;
    Loss operator+(const Loss& other) const {
        return {rare + other.rare, runes + other.runes, strength + other.strength};
    }
};

enum class FateOfRunes { Lost, GivenBack };

namespace UtilityMethods {

Loss GetLoss(const MonsterInitData& monster, FateOfRunes runes);
Loss GetLoss(const MonsterData& monster, FateOfRunes runes);

// Whether the creature would be hard to replace.
bool IsPrecious(const MonsterInitData& monster, FateOfRunes runes);

}  // namespace UtilityMethods
}  // namespace game
