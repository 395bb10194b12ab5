#pragma once
// How strong a creature is at a level, by the rules of config/creature_upgrades.json. Battles get their ratings from
// it.

#include <unordered_map>

#include "sources.h"

namespace builder {

class Ratings {
public:
    Ratings(const Table& creatures, const Json& upgrades);

    // Of a creature as an enemy, with the grade that its kind reaches at the level. 0 when there is none of that name.
    int Of(const std::string& creature, int level) const;
    std::string ElementOf(const std::string& creature) const;
    std::vector<std::string_view> Creatures() const;

private:
    std::unordered_map<std::string, Json> creatures_;
    Json upgrades_;
};

}  // namespace builder
