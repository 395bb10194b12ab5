#pragma once
// How somebody plays a battle. All see the same board; they differ in what they look for.

#include <array>

namespace game {

class CombatantBase;

// Leaves it to the game; drops any two blocks anywhere; takes the first match that he sees; looks for squares, crosses
// and cascades, for the creature that the enemy fears, and for the right moment of a special; waits for the hint, and
// taps what glows.
DESCRIBED_ENUM(Hand, Auto, Careless, Simple, Thinking, Hinted)

struct BoardMove {
    std::array<int, 3> columns = {-1, -1, -1};  // from where he takes one block and another, and where he drops them
    float worth = 0;  // what it adds to the blow, in shares of the creature's attack; 0 when nothing matches
};
BoardMove FindFirstMatch();
BoardMove FindBestMove();
bool IsHintDue();      // it will come, if he waits
BoardMove ReadHint();  // what the game shows; none when nothing fits

// Of those who wait, the one who ought to fight instead; null when the right one does.
CombatantBase* FindBetterFighter();

}  // namespace game
