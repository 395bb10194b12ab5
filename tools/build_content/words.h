#pragma once
// Texts in records that must name something: a text of the game, a loot table, a member of an enumeration, rewards. The
// game takes an unknown name for "none" without a word, so a slip of the pen is found here or not at all.

#include <functional>
#include <string>

#include "sources.h"

namespace builder {

enum class Naming { Text, Loot, Blocks, Thing };  // a thing by its number

// Answers whether there is something of that kind and name.
using Lookup = std::function<bool(Naming kind, const std::string& name)>;

// Checks all members below the value. `place` names the row.
void CheckWords(const Json& value, const std::string& file, const std::string& place, const Lookup& exists);

}  // namespace builder
