#pragma once
// What the blocks that a move has taken are worth to a creature: what they add to its blow, in shares of its attack.

namespace game {

class CombatantBase;
class DropGameBoard;

// Squares, crosses and the cascade are in it. A healing block counts as much as somebody wounded wants it.
float WorthOfMatches(const DropGameBoard& board, const CombatantBase* fighter);

}  // namespace game
