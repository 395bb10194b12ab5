#pragma once
// How automated players play a battle. All of them see the same board; they differ in what they look for.

#include <array>

#include "engine/data/describe.h"

namespace game {

class CombatantBase;

// Auto leaves the battle to auto play. Careless drops any two blocks anywhere. Simple takes the first match. Thinking
// looks for large matches and cascades, for the best creature against this enemy, and for the right moment for a
// special. Hinted waits for the hint, and taps what glows.
DESCRIBED_ENUM(Hand, Auto, Careless, Simple, Thinking, Hinted)

struct BoardMove {
    std::array<int, 3> columns = {-1, -1, -1};  // where the two blocks are taken from, and where they are dropped
    float worth = 0;  // estimate of the added damage, as a share of the creature's attack; 0 if nothing matches
};
BoardMove FindFirstMatch();
BoardMove FindBestMove();
bool IsHintDue();      // whether a hint will appear if the player waits
BoardMove ReadHint();  // the move that the game suggests; columns of -1 if there is none

// Returns the teammate that should replace the creature on the field; null if none is better, or if it can't be
// replaced.
CombatantBase* FindBetterFighter();

}  // namespace game
