#pragma once
// Checks what the members of records say, so that mistakes are found here and not by a player. The game would treat an
// unknown name as "none", and use an absurd number as it is.
//
// The rules are a table in rules.cpp, by the names of the members. rule_kinds.h has the kinds of rules.

#include <string>
#include <unordered_set>

#include "sources.h"

namespace builder {

// Names to which records can refer.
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
