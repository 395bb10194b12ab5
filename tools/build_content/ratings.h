#pragma once
// Calculates how strong a creature is at a level, by the rules of config/creature_upgrades.json. The ratings of battles
// are based on this.

#include <unordered_map>

#include "sources.h"

namespace builder {

class Ratings {
public:
    Ratings(const Table& monsters, const Json& upgrades);

    // Returns the rating of a creature as an enemy, with the grade that its rarity reaches at this level. Returns 0 if
    // there is no such creature, or if the rules are missing.
    int Of(const std::string& monster, int level) const;
    std::string ElementOf(const std::string& monster) const;
    std::vector<std::string_view> Monsters() const;

private:
    std::unordered_map<std::string, Json> monsters_;
    Json upgrades_;
};

}  // namespace builder
