#pragma once
// Finds moves for the opponent, for auto-play, and for hints to a player who hesitates. It simulates moves on the
// board itself (see board/core/simulation.h), and scores what they would lead to.

#include "board/ai/move_list.h"
#include "board/core/numbered_set.h"
#include "content/types/vocabulary.h"
#include "engine/core/object.h"

namespace game {

class DropBlock;
class DropColumnContainer;
class DropGameBoard;
class GameBoardTile;
struct OpponentCollectorConfigEntry;

class DropOpponentCollector final : public engine::Component {
public:
    using Move = MoveList::Move;

    bool UseDebugAILevel = false;
    int DebugAILevel = 1;
    engine::Ref<DropGameBoard> GameBoardInstance;
    int HealingWeight = 0;  // value of a healing block, as of the last Collect(); hints use it, too
    Move BestMove{};
    game::MoveList MoveList;  // results of the last search
    engine::TaskHandle HintRoutine;

    engine::Routine Initialise(DropGameBoard* gameBoard);

    // ---- A turn ----
    bool IsMoving = false;      // from the search until after the drop; meanwhile, IsAtRest() is false
    bool IsCalledOff = false;   // a special has ended the player's turn, so auto-play must stop its move
    engine::Routine Collect();  // plays one move for the side whose turn it is
    engine::Routine AdvancedAI(const OpponentCollectorConfigEntry* config);
    engine::Routine MakeMove(const OpponentCollectorConfigEntry* config);
    float GetHealingWeight(const OpponentCollectorConfigEntry& config) const;
    bool TakeRandomTurn();  // sets BestMove, except whether to swap; false if it finds none

    // ---- The search; only while `simulating` is set ----
    void GetBestMatch();
    // Puts both blocks on the first two free tiles, and adds the move to MoveList, unless its score is 0.
    void TestMove(const Move& move, const std::vector<DropBlock*>& transitionItems,
                  const std::vector<GameBoardTile*>& emptyTiles);
    int GetHeuristicScore() const;

    // ---- Hints ----
    void HighlightBestMove();
    // Keeps only the tiles with the most frequent type; none if no type occurs twice.
    void HomogenizeMove(std::vector<GameBoardTile*>& matchList) const;
    engine::Routine ColumnHint(DropColumnContainer* targetColumn, float waitTime);  // keep its handle in HintRoutine
    void CancelHint();

    DESCRIBE(DropOpponentCollector, base(Component), fields(UseDebugAILevel, DebugAILevel))

private:
    void SimulateBestMove();
    void WeighBlocks();
    void ResetSimulation();

    std::array<int, size_t(BlockType::Max) + 1> weights_{};  // value of a block, by type
    int danger_weight_ = 0;
    std::vector<DropBlock*> picks_;
    std::vector<std::vector<GameBoardTile*>> free_tiles_;  // by column; used by the search
};

}  // namespace game
