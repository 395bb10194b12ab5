#pragma once
// Plays on the board for the opponent, and for the player who lets it; and shows a good move to one who hesitates. It
// tries every move on the board itself (see board/core/simulation.h) and scores what that would take.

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
    int HealingWeight = 0;  // what a healing block is worth to whoever moved last
    Move BestMove{};
    game::MoveList MoveList;  // of the last search
    engine::TaskHandle HintRoutine;

    engine::Routine Initialise(DropGameBoard* gameBoard);

    // ---- A turn ----
    bool IsMoving = false;      // from its first look at the board until it has dropped: nobody else may touch it
    bool IsCalledOff = false;   // the player's turn has ended meanwhile
    engine::Routine Collect();  // plays one move for whose turn it is
    engine::Routine AdvancedAI(const OpponentCollectorConfigEntry* config);
    engine::Routine MakeMove(const OpponentCollectorConfigEntry* config);
    float GetHealingWeight(const OpponentCollectorConfigEntry& config) const;
    bool TakeRandomTurn();  // false: there is none

    // ---- The search; only while moves are simulated ----
    void GetBestMatch();
    // Both blocks go to the first two free tiles, and what that takes is scored.
    void TestMove(const Move& move, const std::vector<DropBlock*>& transitionItems,
                  const std::vector<GameBoardTile*>& emptyTiles);
    int GetHeuristicScore() const;

    // ---- Hints ----
    engine::Ref<engine::Object> LiftSign;  // over the block that the hint would take next
    void HighlightBestMove();
    // The player does what is shown: the rest of it stays. False when he does something else.
    bool FollowHint(const DropColumnContainer& column);
    void HomogenizeMove(std::vector<GameBoardTile*>& matchList) const;  // its largest group of one type stays
    engine::Routine ColumnHint(DropColumnContainer* targetColumn, float waitTime);  // to be kept as HintRoutine
    void CancelHint();

    DESCRIBE(DropOpponentCollector, base(Component), fields(UseDebugAILevel, DebugAILevel, LiftSign))

private:
    struct HintStep {
        int column;
        GameBoardTile* lifted;  // null: it drops there
    };
    void ShowHintStep(float wait);
    void SayWhatIsInIt() const;
    void ThinkBestMoveThrough();
    std::vector<HintStep> hint_;  // what is left of it
    bool is_hinting_ = false;     // the search leaves out what the player would have to turn
    void WeighBlocks();
    void ForgetThoughts();

    std::array<int, size_t(BlockType::Max) + 1> weights_{};  // what a block of each type is worth
    int danger_weight_ = 0;
    std::vector<DropBlock*> picks_;
    std::vector<std::vector<GameBoardTile*>> free_tiles_;  // by column, with both picks gone
};

}  // namespace game
