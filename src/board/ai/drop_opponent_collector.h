#pragma once
// Plays on the board for the opponent, and for the player who lets it; and shows a good move to one who hesitates. It
// tries every move on the board itself (see core/simulation.h) and scores what that would take.

#include <array>
#include <map>

#include "engine/core/object.h"

namespace game {

class DropColumnContainer;
class DropGameBoard;
struct OpponentCollectorConfigEntry;

class DropOpponentCollector final : public engine::Component {
public:
    using Move = std::array<int, 4>;  // column of the first pick, of the second, whether to swap them, where to drop

    bool UseDebugAILevel = false;
    int DebugAILevel = 1;
    engine::Ref<DropGameBoard> GameBoardInstance;
    int HealingWeight = 0;
    Move BestMove{};
    std::map<int, Move> MoveList;  // by score
    engine::TaskHandle HintRoutine;

    engine::Routine Initialise(DropGameBoard* gameBoard);
    engine::Routine Collect();  // plays one move for whose turn it is
    void HighlightBestMove();
    void CancelHint();

    DESCRIBE(DropOpponentCollector, base(Component), fields(UseDebugAILevel, DebugAILevel))
};

}  // namespace game
