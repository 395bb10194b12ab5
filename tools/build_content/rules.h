#pragma once
// What the members of records must say, so that a slip of the pen is found here and not by a player. The game takes an
// unknown name for "none", and an absurd number as it is.
//
// The rules are a table: one line for each member, in rules.cpp. What a rule can ask for is in rule_kinds.h.

#include <string>
#include <unordered_set>

#include "sources.h"

namespace builder {

// What there is to name.
struct Names {
    const Sources& rows;
    std::unordered_set<std::string> texts, loot, blocks, fixed_blocks, friendlings;
    std::unordered_set<std::string> pictures;  // "atlas/picture"
    std::unordered_set<std::string> assets;    // "templates/card", "scenes/map_low_water", "bundles/notices"
    std::unordered_set<std::string> objects;   // in templates and scenes
    std::unordered_set<std::string> bodies;    // of creatures and people
    std::unordered_set<std::string> speakers;
};

// Checks all members below the value. `place` names the row.
void CheckMembers(const Json& value, const std::string& file, const std::string& place, const Names& names);

}  // namespace builder
