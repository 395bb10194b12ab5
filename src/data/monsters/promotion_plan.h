#pragma once
// All steps on a creature's way to its next grade. Helpers with too low a grade must rise first, with helpers of their
// own. This only makes a plan, and changes nothing.

#include <unordered_map>
#include <vector>

namespace game {

class MonsterData;

// Creatures are given by their instance ids.
struct PromotionPlan {
    struct Step {
        int monster = 0;
        std::vector<int> helpers;  // given up for this step
    };
    std::vector<Step> steps;   // in this order; the last one raises the creature itself
    bool is_complete = false;  // false: the last step still lacks helpers, or there are no steps

    std::vector<int> Leaving() const;  // the helpers of all steps
};

namespace UtilityMethods {

using ReservedHelpers = std::unordered_map<int, int>;  // helpers, each with the creature that needs it

// Never gives up creatures that are shiny, locked, in a team or in `kept`, nor the player's first one. Rare ones and
// better are only given up for their own species. Prefers helpers that needn't rise first, then the smallest loss. The
// plan has no steps if `monster` can't rise, or if creatures of any element can help it.
PromotionPlan FindPromotionPlan(const MonsterData& monster, const ReservedHelpers& kept = {});

// Returns the helpers that members of the player's teams need for their next grades. The strongest chooses first.
ReservedHelpers FindHelpersOfTeams();

}  // namespace UtilityMethods
}  // namespace game
