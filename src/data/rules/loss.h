#pragma once
// What the player loses by giving up a creature. The game suggests the smallest loss first, and asks before the player
// gives up something rare.

#include <compare>

namespace game {

class MonsterData;
class MonsterInitData;

// Compared in this order: a rarer creature always outweighs runes and strength.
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
bool IsPrecious(const MonsterInitData& monster);

}  // namespace UtilityMethods
}  // namespace game
