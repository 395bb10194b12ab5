#pragma once
// Texts and numbers in records that must name something: a text of the game, a loot table, a member of an enumeration,
// a row of another table. The game takes an unknown name for "none" without a word, so a slip of the pen is found here
// or not at all.

#include <string>
#include <unordered_set>

#include "sources.h"

namespace builder {

// What there is to name.
struct Names {
    const Sources& rows;
    std::unordered_set<std::string> texts, loot, blocks;
    std::unordered_set<std::string> pictures;  // "atlas/picture", and "atlas/" for the atlas itself
};

// Checks all members below the value. `place` names the row.
void CheckWords(const Json& value, const std::string& file, const std::string& place, const Names& names);

}  // namespace builder
