#pragma once
// Estimates moves on the board: the worth of a match is roughly the damage that it adds to a creature's next attack, as
// a share of its Attack value.

namespace game {

class CombatantBase;
class DropGameBoard;

// Includes the bonus for large matches and cascades. Healing blocks count, too, and more so for a wounded creature.
float WorthOfMatches(const DropGameBoard& board, const CombatantBase* fighter);

}  // namespace game
