#pragma once
// What a rune does, in numbers and in words. Whatever tells the player about runes asks here: it is what a fight adds.

#include <string>

namespace game {

class ContentRuneData;
class MonsterData;

struct RuneEffect {
    int value = 0;     // for a wearer all that it adds, else what it adds for anybody
    int affinity = 0;  // only for creatures of its category; a wearer who is one has it in the value, too
    bool is_percentage = true;
};

namespace UtilityMethods {

// Without a wearer it is the most that some do: the higher his grade, the less they add to his special.
RuneEffect GetRuneEffect(const ContentRuneData& rune, const MonsterData* wearer = nullptr);

bool DoesAnythingFor(const ContentRuneData& rune, const MonsterData& wearer);  // some need blocks of his element
bool DoesMoreFor(const ContentRuneData& rune, const MonsterData& wearer);      // he is of its category

std::string WriteRuneEffect(const ContentRuneData& rune, const MonsterData& wearer);  // "+11%", or nothing
std::string DescribeRune(const ContentRuneData& rune, const MonsterData* wearer = nullptr);
std::string DescribeRuneAffinity(const ContentRuneData& rune, const MonsterData* wearer = nullptr);

}  // namespace UtilityMethods
}  // namespace game
