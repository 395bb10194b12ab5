/*
 * Chooses and plays moves on the drop board for the acting team, and finds the move that is shown
 * to the player as a hint. A move takes two blocks and drops both into one column; it is stored as
 * the two source columns, a swap flag and the target column. GetBestMatch tries the possible moves
 * on the simulated board and lists their scores in MoveList, from which MakeMove draws one of the
 * best, while HighlightBestMove takes the first. Both set `simulating` around the search, which
 * ends by resetting the simulated board. The config table has to be loaded by Initialise before a
 * turn.
 */
#include "board/ai/drop_opponent_collector.h"

#include "board/core/drop_game_board.h"
#include "board/match/acting_combatant.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "content/tables/opponent_collector_config.h"
#include "data/monsters/monster_data.h"
#include "engine/base/number.h"
#include "engine/base/random.h"
#include "engine/scene/reference.h"
#include "navigation/busy.h"

namespace game {

REGISTER(DropOpponentCollector)

namespace {

// A missing combatant, or one without data, has level 0.
int LevelOf(const CombatantBase* combatant) {
    return combatant && combatant->MonsterData ? combatant->MonsterData->AICollectionLevel : 0;
}

// A level without a row gets a default entry. It is static, so the returned reference stays valid
// while the coroutines hold a pointer to it.
const OpponentCollectorConfigEntry& ConfigOf(int level) {
    if (const auto* config = OpponentCollectorConfig::Instance()->GetValue(level)) return *config;
    engine::LogError("OpponentCollectorConfig has no row for the AI level " + std::to_string(level));
    static const OpponentCollectorConfigEntry none;
    return none;
}

}  // namespace

engine::Routine DropOpponentCollector::Initialise(DropGameBoard* gameBoard) {
    GameBoardInstance = gameBoard;
    co_await OpponentCollectorConfig::Instance()->LoadTableAsync();
}

// ---- A turn ----

engine::Routine DropOpponentCollector::Collect() {
    const TeamBase* team = ActingTeam();
    if (!team) co_return;
    int level = UseDebugAILevel ? DebugAILevel : LevelOf(team->CurrentCombatant);
    // When the player's team acts, this replaces even the debug level.
    if (dynamic_cast<const PlayerTagTeam*>(team)) level = OpponentCollectorConfig::HelpingHand;
    co_await AdvancedAI(&ConfigOf(level));
}

engine::Routine DropOpponentCollector::AdvancedAI(const OpponentCollectorConfigEntry* config) {
    // WeighBlocks reads HealingWeight during the search, so it must be set before MakeMove.
    HealingWeight = engine::ToInt(GetHealingWeight(*config));
    co_await MakeMove(config);
}

// Scales the weight of healing blocks by the health of the acting combatant. With thresholds of 20
// and 60, a health of 40 lies at position 0.5; chances of 1 at the minimum and 0.5 at the maximum
// then give 0.75, and a HealingWeight of 4 becomes 3. Above the upper threshold, healing weighs 0.
float DropOpponentCollector::GetHealingWeight(const OpponentCollectorConfigEntry& config) const {
    const CombatantBase* combatant = ActingCombatant();
    if (!combatant || combatant->HealthMax() < 1) return 0;
    const float health = combatant->CurrentHealthPercentage();
    if (health > config.EnemyHealingThresholdMax) return 0;
    // A weight of 0 or less applies in full, without being scaled by health.
    if (config.HealingWeight < 1) return float(config.HealingWeight);
    const float range = config.EnemyHealingThresholdMax - config.EnemyHealingThresholdMin;
    // Equal thresholds would divide by zero, so they use the chance at the minimum.
    const float position = range > 0 ? std::clamp((health - config.EnemyHealingThresholdMin) / range, 0.0f, 1.0f) : 0;
    return std::lerp(config.EnemyHealingChanceAtMin, config.EnemyHealingChanceAtMax, position) *
           float(config.HealingWeight);
}

engine::Routine DropOpponentCollector::MakeMove(const OpponentCollectorConfigEntry* config) {
    const engine::Ref<DropCollectionSystem> system = DropCollectionSystem::TypedInstance();
    system->DisableUserInteraction();
    IsMoving = true;
    IsCalledOff = false;
    simulating = true;
    GetBestMatch();
    simulating = false;

    // Counts the leading moves that don't have a negative score, up to SampledMoves. With 3
    // samples and scores of 9, 4 and -2, `good` is 2, and the draw below picks index 0 or 1, since
    // the upper limit of RandomInt is exclusive.
    const auto& moves = MoveList.BestFirst();
    int good = 0;
    while (good < std::min(config->SampledMoves, int(moves.size())) && moves[size_t(good)].Key >= 0) ++good;
    if (good > 0) BestMove = moves[size_t(engine::RandomInt(0, good))].Move;

    const engine::Ref<DropController> controller = system->Controller();
    // Remembered so that a comparison after the move tells whether a drop took place.
    const int drops = controller ? controller->Drops : 0;
    // The random turn is only tried if the search found no good move. It fills BestMove itself,
    // and returns false if no move is possible.
    if (controller && (good > 0 || TakeRandomTurn())) {
        co_await controller->OpponentColumnSelect(BestMove[0]);
        co_await controller->OpponentColumnSelect(BestMove[1]);
        if (BestMove[2] != 0) co_await controller->OpponentBlockSwap();
        // Checked only now, because taking the blocks can make room in this very column.
        if (GameBoardInstance->Columns[size_t(BestMove[3])]->CanReceiveItems())
            co_await controller->OpponentColumnSelect(BestMove[3]);
    }
    IsMoving = false;
    // The flag can be set while the steps above are awaited; a move that was called off must not
    // be finished here.
    if (IsCalledOff) co_return;
    // In the player's turn, the drop itself ends the move.
    const bool has_dropped = controller && controller->Drops > drops;
    if (system->IsEnemyMove || !has_dropped) co_await system->FinishBoardMove();
}

bool DropOpponentCollector::TakeRandomTurn() {
    if (!GameBoardInstance) return false;
    const std::vector<DropColumnContainer*>& columns = GameBoardInstance->Columns;
    // A column appears once for each of its movable blocks, so one with three blocks is drawn
    // first three times as often as one with a single block.
    std::vector<int> movable;  // the column of each movable block
    for (const DropColumnContainer* column : columns)
        movable.insert(movable.end(), size_t(column->GetMovableItemCount()), column->ColumnIndex);
    if (movable.size() < 2) return false;
    for (const size_t pick : {0, 1}) {
        const auto drawn = movable.begin() + engine::RandomInt(0, int(movable.size()));
        BestMove[pick] = *drawn;
        // Removing the entry keeps a column with a single movable block from being picked twice.
        movable.erase(drawn);
    }
    std::vector<int> with_room;
    for (const DropColumnContainer* column : columns) {
        const int leaving = (BestMove[0] == column->ColumnIndex) + (BestMove[1] == column->ColumnIndex);
        if (leaving == 2) continue;  // the blocks would lie as before
        // A block taken from this column leaves its place free, so the column then needs room for
        // only one more.
        if (column->CanReceiveItems(2 - leaving)) with_room.push_back(column->ColumnIndex);
    }
    if (with_room.empty()) return false;
    BestMove[3] = with_room[size_t(engine::RandomInt(0, int(with_room.size())))];
    return true;
}

// ---- The search ----

namespace {

void Lift(const DropBlock* block) {
    block->OwningTile()->SetOccupyingItem(nullptr);
}

// Lists the free tiles from the bottom up, in the order in which dropped blocks fill them.
void FindFreeTiles(const DropColumnContainer& column, std::vector<GameBoardTile*>& tiles) {
    tiles.clear();
    // The highest row number is the bottom. Row 0 is left out.
    for (int row = column.TotalRows; row > 0; --row)
        if (GameBoardTile* tile = column.BoardTiles[size_t(row)]; !tile->OccupyingItem()) tiles.push_back(tile);
}

}  // namespace

// Tries each pair of source columns with each target, both ways round. With 6 columns, that is at
// most 6 * 6 * 6 * 2 = 432 tests. Both blocks may come from the same column.
void DropOpponentCollector::GetBestMatch() {
    MoveList.Clear();
    if (!GameBoardInstance) return;
    WeighBlocks();
    DropGameBoard& board = *GameBoardInstance;
    board.KeepCascades = false;
    const int count = int(board.Columns.size());
    free_tiles_.resize(size_t(count));
    for (int from = 0; from < count; ++from) {
        for (int second = 0; second < count; ++second) {
            // Puts back the blocks that the previous pair lifted.
            board.ResetSimulatedBoard(true);
            picks_.clear();
            for (const int column : {from, second}) {
                DropBlock* block = board.Columns[size_t(column)]->FirstMovable();
                if (!block) break;
                // The first block is lifted before the second is looked up, so that a column used
                // twice yields two different blocks.
                Lift(block);
                picks_.push_back(block);
            }
            if (picks_.size() < 2) continue;
            // The free tiles are listed after lifting, so that the places of the two blocks count
            // as free, and before TestMove puts blocks on them.
            for (int to = 0; to < count; ++to) FindFreeTiles(*board.Columns[size_t(to)], free_tiles_[size_t(to)]);
            for (int to = 0; to < count; ++to) {
                if (free_tiles_[size_t(to)].size() < 2) continue;
                for (const int flip : {0, 1}) TestMove({from, second, flip, to}, picks_, free_tiles_[size_t(to)]);
            }
        }
    }
    // SimulateBestMove needs the cascades, which the search does without.
    board.KeepCascades = true;
    ResetSimulation();
}

// Resets the simulated board to the real one.
void DropOpponentCollector::ResetSimulation() {
    GameBoardInstance->MatchedItems.clear();
    GameBoardInstance->ResetSimulatedBoard(true);
}

void DropOpponentCollector::TestMove(const Move& move, const std::vector<DropBlock*>& transitionItems,
                                     const std::vector<GameBoardTile*>& emptyTiles) {
    DropGameBoard& board = *GameBoardInstance;
    board.UpdateSimulatedBlocks();
    for (const DropBlock* block : transitionItems) Lift(block);
    // The second block drops first and lies below the other. UseCollectionQueue reverses that, and so does a swap.
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    // Two settings reverse the order, and both together cancel out. With UseCollectionQueue and no
    // swap, the first block lies below; with the queue and a swap, the second does.
    const bool first_below = (system && system->UseCollectionQueue) != (move[2] != 0);
    emptyTiles[0]->SetOccupyingItem(transitionItems[first_below ? 0 : 1]);
    emptyTiles[1]->SetOccupyingItem(transitionItems[first_below ? 1 : 0]);
    board.TransitionItems = transitionItems;
    board.CheckOpponentMatches();
    // A move that scores 0 isn't listed. If no move is listed, MakeMove falls back on a random
    // turn.
    if (const int score = GetHeuristicScore(); score != 0) MoveList.Add(score, move);
}

// Later lines overwrite earlier ones: if both combatants use the same blocks, ElementMatchWeight
// wins over OpponentWeight. Inactive comes last, so it weighs 0 in any case. The config is that of
// the right team's current combatant, or of the debug level, whichever team acts.
void DropOpponentCollector::WeighBlocks() {
    const CombatFlowBase* flow = CombatSystemBase::CurrentFlow();
    const TeamBase* enemies = flow ? flow->RightTeam.Get() : nullptr;
    const CombatantBase* combatant = ActingCombatant();
    const auto& config =
        ConfigOf(UseDebugAILevel ? DebugAILevel : LevelOf(enemies ? enemies->CurrentCombatant : nullptr));
    weights_.fill(config.NeutralWeight);
    weights_[size_t(BlockType::Healing)] = HealingWeight;
    weights_[size_t(BlocksOf(combatant ? combatant->Opponent : nullptr))] = config.OpponentWeight;
    weights_[size_t(BlocksOf(combatant))] = config.ElementMatchWeight;
    weights_[size_t(BlockType::Inactive)] = 0;
    danger_weight_ = config.DangerZoneWeight;
}

// For example, a danger weight of -5 with two pending blocks and three matched blocks of weight 4
// give -10 + 12 = 2.
int DropOpponentCollector::GetHeuristicScore() const {
    int score = danger_weight_ == 0 ? 0 : danger_weight_ * GameBoardInstance->GetPendingDangerZoneCount();
    for (const DropBlock* block : GameBoardInstance->MatchedItems) score += weights_[size_t(block->CurrentType())];
    return score;
}

// ---- Hints ----

void DropOpponentCollector::HighlightBestMove() {
    DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    if (!system || !GameBoardInstance || IsTutorialRunning()) return;
    // The search would lose the held blocks.
    if (system->Controller() && system->Controller()->HasStartedMove()) return;
    const CombatantBase* fighter = ActingCombatant();
    if (fighter && fighter->IsKnockedOut()) return;  // the player has to choose another creature first
    simulating = true;
    GetBestMatch();
    simulating = false;
    // No hint is shown if even the best move has a negative score.
    if (MoveList.Empty() || MoveList.BestFirst().front().Key < 0) return;
    BestMove = MoveList.BestFirst().front().Move;
    SimulateBestMove();

    if (const std::vector<GameBoardTile*>* first = GameBoardInstance->CascadeItems.Find(0)) {
        // A copy, because tiles are added and filtered out below.
        std::vector<GameBoardTile*> tiles = *first;
        for (const DropBlock* block : picks_) tiles.push_back(block->OwningTile());  // where the blocks lie now
        HomogenizeMove(tiles);
        system->ShowHint(std::move(tiles));
    }
    simulating = true;
    ResetSimulation();
    simulating = false;
}

// Simulates the best move once more, so that CascadeItems contains its matches.
void DropOpponentCollector::SimulateBestMove() {
    DropGameBoard& board = *GameBoardInstance;
    simulating = true;
    ResetSimulation();
    picks_.clear();
    for (const int column : {BestMove[0], BestMove[1]}) {
        // The search has found this move on the same board, so both columns still have a block to
        // lift.
        picks_.push_back(board.Columns[size_t(column)]->FirstMovable());
        Lift(picks_.back());
    }
    FindFreeTiles(*board.Columns[size_t(BestMove[3])], free_tiles_[0]);
    // This adds the move to MoveList again, which does no harm to BestMove, a copy; the next
    // search clears the list.
    TestMove(BestMove, picks_, free_tiles_[0]);
    simulating = false;
}

// Keeps only the tiles with the most frequent type of block. In a tie, the type that reaches the
// count first wins: for A, B, B, A that is B. If no type occurs twice, the list ends up empty.
void DropOpponentCollector::HomogenizeMove(std::vector<GameBoardTile*>& matchList) const {
    std::array<int, size_t(BlockType::Max) + 1> counts{};
    int most = 1;  // a single block is no group
    BlockType best = BlockType::Inactive;
    const auto type_on = [](const GameBoardTile* tile) {
        return tile->OccupyingItem() ? tile->OccupyingItem()->CurrentType() : BlockType::Inactive;
    };
    for (const GameBoardTile* tile : matchList) {
        const BlockType type = type_on(tile);
        if (type == BlockType::Inactive || ++counts[size_t(type)] <= most) continue;
        most = counts[size_t(type)];
        best = type;
    }
    std::erase_if(matchList,
                  [&](const GameBoardTile* tile) { return best == BlockType::Inactive || type_on(tile) != best; });
}

engine::Routine DropOpponentCollector::ColumnHint(DropColumnContainer* targetColumn, float waitTime) {
    co_await engine::Seconds(waitTime);
    DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    // Looked up after the wait, as the system may have gone in the meantime.
    if (!system || !targetColumn->TutorialHighlight) co_return;
    targetColumn->TutorialHighlight->SetActive(true);
    system->ActiveHighlight = targetColumn->TutorialHighlight;
}

// Stops a hint that is still waiting. A highlight that ColumnHint has already switched on isn't
// touched here.
void DropOpponentCollector::CancelHint() {
    HintRoutine.Stop();
    HintRoutine = {};
}

}  // namespace game
