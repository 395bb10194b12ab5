#pragma once
// The effect of a rune, in numbers and in words. Texts about runes use these functions, so that they say what a rune
// really adds in a fight.

#include <string>

namespace game {

class ContentRuneData;
class MonsterData;

struct RuneEffect {
    int value = 0;     // all that the rune adds for the wearer; without a wearer, what it adds for everyone
    int affinity = 0;  // extra for creatures of the rune's category; `value` includes this if the wearer is one
    bool is_percentage = true;
};

namespace UtilityMethods {

// Without a wearer, some runes have their highest value: the stronger a wearer's special, the less they add to it.
RuneEffect GetRuneEffect(const ContentRuneData& rune, const MonsterData* wearer = nullptr);

bool DoesAnythingFor(const ContentRuneData& rune, const MonsterData& wearer);  // some are for one element only
bool DoesMoreFor(const ContentRuneData& rune, const MonsterData& wearer);      // the wearer is of the rune's category

std::string WriteRuneEffect(const ContentRuneData& rune, const MonsterData& wearer);  // "+11%", or empty
std::string DescribeRune(const ContentRuneData& rune, const MonsterData* wearer = nullptr);
std::string DescribeRuneAffinity(const ContentRuneData& rune, const MonsterData* wearer = nullptr);

}  // namespace UtilityMethods
}  // namespace game
