#include "devtools/hand.h"

#include "board/ai/drop_opponent_collector.h"
#include "board/core/drop_game_board.h"
#include "board/match/acting_combatant.h"
#include "board/system/drop_collection_system.h"
#include "devtools/blow_worth.h"
#include "engine/base/random.h"

namespace game {
namespace {

constexpr size_t kThinksThrough = 5;     // number of the best moves that are compared more closely
constexpr float kWorthTheChange = 1.2f;  // a teammate must be this many times as suitable to take over

using Columns = std::array<int, 3>;

// Tries a move on the simulated board, which then stays as the move has left it. Returns the worth of the move: 0 if
// nothing matches, or if the move isn't possible.
float Try(DropGameBoard& board, const Columns& columns, const CombatantBase* fighter) {
    DropCollectionSystem& system = *DropCollectionSystem::TypedInstance();
    board.MatchedItems.clear();
    board.ClearItems();
    system.ResetBoardCollectionStats();
    std::vector<DropBlock*> held;
    for (const int from : {columns[0], columns[1]}) {
        DropBlock* block = board.Columns[size_t(from)]->FirstMovable();
        if (!block) return 0;
        block->OwningTile()->SetOccupyingItem(nullptr);
        held.push_back(block);
    }
    std::vector<GameBoardTile*> free;
    const DropColumnContainer& to = *board.Columns[size_t(columns[2])];
    for (int row = to.TotalRows; row > 0 && free.size() < 2; --row)
        if (GameBoardTile* tile = to.BoardTiles[size_t(row)]; !tile->OccupyingItem()) free.push_back(tile);
    if (free.size() < 2) return 0;
    // Without a queue, the block that was picked up last is dropped first.
    free[0]->SetOccupyingItem(held[system.UseCollectionQueue ? 0 : 1]);
    free[1]->SetOccupyingItem(held[system.UseCollectionQueue ? 1 : 0]);
    board.TransitionItems = held;
    board.CheckOpponentMatches();
    return board.MatchedItems.empty() ? 0 : WorthOfMatches(board, fighter);
}

// While an instance exists, moves are only simulated. Afterwards the board is as it was before.
class SimulatedMoves {
public:
    explicit SimulatedMoves(DropGameBoard& board) : board_(board) {
        simulating = true;
        board_.KeepCascades = false;
    }
    ~SimulatedMoves() {
        board_.KeepCascades = true;
        Reset();
        simulating = false;
    }
    void Reset() {
        board_.MatchedItems.clear();
        board_.ResetSimulatedBoard(true);
    }

private:
    DropGameBoard& board_;
};

// Returns every choice of columns in random order, including impossible ones.
std::vector<Columns> AllMoves(const DropGameBoard& board) {
    const int count = int(board.Columns.size());
    std::vector<Columns> moves;
    for (int first = 0; first < count; ++first)
        for (int second = 0; second < count; ++second)
            for (int to = 0; to < count; ++to) moves.push_back({first, second, to});
    for (size_t i = moves.size(); i > 1; --i) std::swap(moves[i - 1], moves[size_t(engine::RandomInt(0, int(i)))]);
    return moves;
}

}  // namespace

BoardMove FindFirstMatch() {
    DropGameBoard& board = *DropCollectionSystem::TypedInstance()->GameBoardInstance;
    SimulatedMoves simulation(board);
    for (const Columns& columns : AllMoves(board)) {
        simulation.Reset();
        if (const float worth = Try(board, columns, ActingCombatant()); worth > 0) return {columns, worth};
    }
    return {};
}

bool IsHintDue() {
    const CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
    return (flow && !flow->HasTurnBegun) || DropCollectionSystem::TypedInstance()->HighlightMoveHandle;
}

BoardMove ReadHint() {
    const DropCollectionSystem& system = *DropCollectionSystem::TypedInstance();
    // In a StandaloneBattle no timers run, so the hint never appears by itself.
    if (system.HintTiles.empty()) system.OpponentCollector->HighlightBestMove();
    if (system.HintTiles.empty()) return {};
    const auto& [first, second, flip, to] = system.OpponentCollector->BestMove;
    return {flip != 0 ? Columns{second, first, to} : Columns{first, second, to}, 1};
}

BoardMove FindBestMove() {
    const DropCollectionSystem& system = *DropCollectionSystem::TypedInstance();
    DropGameBoard& board = *system.GameBoardInstance;
    const CombatantBase* fighter = ActingCombatant();
    const CombatantBase* enemy = fighter ? fighter->Opponent.Get() : nullptr;
    SimulatedMoves simulation(board);
    const std::vector<Columns> all = AllMoves(board);
    std::vector<BoardMove> moves;
    for (const Columns& columns : all) {
        simulation.Reset();
        // Each cleared block adds a little, because blocks do damage when they no longer fit on the board.
        if (const float worth = Try(board, columns, fighter); worth > 0)
            moves.push_back({columns, worth + 0.05f * float(board.MatchedItems.size())});
    }
    if (moves.empty() || !enemy) return {};

    // Damage beyond the enemy's health is wasted. What a move leaves on the board counts, too: the enemy's turn may use
    // it, or the player's next one.
    const float strength =
        float(std::max(fighter->Attack, 1)) * ElementFactor(enemy->CombatantElement, fighter->CombatantElement);
    const float needed = float(enemy->CurrentHealth() + enemy->CurrentShield()) / strength - 1;
    const auto useful = [needed](float worth) { return worth < needed ? worth : needed + 2 + 0.1f * (worth - needed); };
    std::ranges::stable_sort(moves, std::greater(), [&](const BoardMove& move) { return useful(move.worth); });
    moves.resize(std::min(moves.size(), kThinksThrough));
    const bool enemy_plays = system.ShouldDoEnemyCollection();
    BoardMove best;
    float most = -1000;
    for (const BoardMove& move : moves) {
        float next = 0;
        for (size_t i = 0; i < all.size(); i += 3) {  // tries only every third move, to save time
            simulation.Reset();
            Try(board, move.columns, fighter);
            next = std::max(next, Try(board, all[i], enemy_plays ? enemy : fighter));
        }
        const float value = useful(move.worth) + (enemy_plays ? -0.5f : 0.3f) * std::min(next, 6.0f);
        if (value <= most) continue;
        most = value;
        best = move;
    }
    return best;
}

CombatantBase* FindBetterFighter() {
    const CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
    const TeamBase* team = flow ? flow->LeftTeam.Get() : nullptr;
    const CombatantBase* fighter = team ? team->CurrentCombatant.Get() : nullptr;
    const CombatantBase* enemy = flow && flow->RightTeam ? flow->RightTeam->CurrentCombatant.Get() : nullptr;
    if (!fighter || !enemy || !(fighter->CanTag || fighter->IsKnockedOut())) return nullptr;
    // Damage that a creature does to the enemy, in relation to what the enemy does to it.
    const auto fitness = [enemy](const CombatantBase& combatant) {
        return float(combatant.Attack) * ElementFactor(enemy->CombatantElement, combatant.CombatantElement) /
               ElementFactor(combatant.CombatantElement, enemy->CombatantElement);
    };
    CombatantBase* best = nullptr;
    float most = fighter->IsKnockedOut() ? 0 : fitness(*fighter) * kWorthTheChange;
    for (const engine::Ref<CombatantBase>& combatant : team->Combatants) {
        if (!combatant || combatant == fighter || combatant->IsKnockedOut() || combatant->IsFeared ||
            combatant->IsStunned)
            continue;
        if (const float fits = fitness(*combatant); fits > most) {
            most = fits;
            best = combatant;
        }
    }
    return best;
}

}  // namespace game
