#pragma once
// The whole way of a creature to its next grade: helpers who are too small for it rise first, with helpers of their own.
// This only says who does what; nothing changes.

#include <unordered_map>
#include <vector>

namespace game {

class MonsterData;

// All by instance id.
struct PromotionWay {
    struct Step {
        int monster = 0;
        std::vector<int> helpers;  // who move out
    };
    std::vector<Step> steps;   // in their order; the last one is that of the creature itself
    bool leads_there = false;  // false: helpers are still missing for the last step

    std::vector<int> Leaving() const;
};

namespace UtilityMethods {

// Whoever is rare, shining, in a team or has a lock on stays, and so do those who are kept for somebody else. The weakest
// go.
using KeptFor = std::unordered_map<int, int>;  // helpers, each with the one who needs him
PromotionWay FindPromotionWay(const MonsterData& monster, const KeptFor& kept = {});

// Whom the members of the player's teams need for their next grades. The strongest choose first.
KeptFor FindHelpersOfTeams();

}  // namespace UtilityMethods
}  // namespace game
