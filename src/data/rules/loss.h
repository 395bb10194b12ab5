#pragma once
// What the player loses when a creature leaves him: who would be missed the least is proposed first, and nobody rare
// goes without a question.

#include <compare>

namespace game {

class MonsterData;
class MonsterInitData;

// The worst first.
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

// The player may not find another one soon.
bool IsPrecious(const MonsterInitData& monster);

}  // namespace UtilityMethods
}  // namespace game
