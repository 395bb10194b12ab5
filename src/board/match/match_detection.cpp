// Finds matches: runs, the groups around them, squares and crosses.

#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "content/tables/drop_collection_config_data_table.h"

namespace game {

// Turns moved blocks into matched ones. Runs or chains give the first candidates, WidenCandidates
// adds the connected blocks, and the patterns add whole areas. The result goes to MatchedItems,
// which is added to and not cleared here, so a caller that wants only this step clears it first.
void DropGameBoard::ProcessMatches(const std::vector<DropBlock*>& transitionItems) {
    CollectionCandidates.clear();
    if (CheckChainMatches) {
        GetChainMatches(transitionItems, CollectionCandidates);
        // A chain board stops here without touching the combo count or the matched blocks.
        if (int(CollectionCandidates.size()) < MatchLength) return;
    } else {
        CheckMatches(transitionItems, CollectionCandidates);
        if (int(CollectionCandidates.size()) < MatchLength && CheckAdjacentMatches) {
            // Second try: a moved block may touch a run of its colour without being in it, so the
            // whole groups of the moved blocks are searched.
            std::vector<DropBlock*> connected;
            for (const DropBlock* block : transitionItems) {
                const BlockSet& group = GroupOf(block);
                connected.insert(connected.end(), group.begin(), group.end());
            }
            CollectionCandidates.clear();
            CheckMatches(connected, CollectionCandidates);
        }
    }
    // Goes on even without a run, because DetectSquareMatch can still find a square elsewhere on
    // the board.
    WidenCandidates();

    DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    int combo = 0;
    std::array<bool, size_t(BlockType::Max) + 1> seen{};
    // The exchange returns the old flag, so a type adds 1 the first time it is seen. Fire and
    // Water runs with two Fire crosses give 2, and DetectPatterns adds 1 for the second cross,
    // which makes 3.
    for (const GameBoardTile* tile : CollectionCandidates)
        combo += !std::exchange(seen[size_t(tile->OccupyingItem()->CurrentType())], true);
    if (CollectionConfig && CollectionConfig->CheckPatterns) combo += DetectPatterns();
    // Raised after WidenCandidates, which uses the old count as the key of this cascade.
    if (system) system->IncreaseComboCount(combo);

    // Sorts the tiles by row, from the top. Within a row they stay in the order in which they were found.
    ordered_.clear();
    for (GameBoardTile* tile : CollectionCandidates) {
        const auto place = std::ranges::upper_bound(ordered_, tile->y, {}, &GameBoardTile::y);
        ordered_.insert(place, tile);
    }
    // CollectItems relies on this order: it pauses when the row changes from one block to the
    // next.
    for (const GameBoardTile* tile : ordered_) MatchedItems.Add(tile->OccupyingItem());
    if (simulating)
        SimulateCollapseColumns();
    else
        MatchFeedBack(ordered_);
}

// ---- Runs and groups ----

void DropGameBoard::CheckMatches(const std::vector<DropBlock*>& transitionItems, TileSet& found) {
    const auto add_run = [&](GameBoardTile* tile, bool check, void (GameBoardTile::*walk)(TileSet&) const) {
        if (!check) return;
        run_.clear();
        (tile->*walk)(run_);
        // The starting tile is added separately, so with a MatchLength of 3 the walk must find two
        // others. Each direction has to reach this by itself.
        if (int(run_.size()) < MatchLength - 1) return;
        found.Add(tile);
        found.AddAll(run_);
    };
    for (const DropBlock* block : transitionItems) {
        GameBoardTile* tile = block ? block->OwningTile() : nullptr;
        if (!tile || !block->CanInitiateMatch()) continue;
        add_run(tile, CheckVerticalMatches, &GameBoardTile::CheckVerticalMatches);
        add_run(tile, CheckHorizontalMatches, &GameBoardTile::CheckHorizonatlMatches);
    }
}

// Fills the shared group_, so the result holds only until the next call. Without a block or a
// collectable it is empty.
const DropGameBoard::BlockSet& DropGameBoard::GroupOf(const DropBlock* block) {
    group_.clear();
    if (block && block->ActiveCollectable) block->ActiveCollectable->GetMatchingNeighbours(false, group_);
    return group_;
}

void DropGameBoard::GetChainMatches(const std::vector<DropBlock*>& transitionItems, TileSet& found) {
    for (DropBlock* block : transitionItems) {
        if (!block || !block->OwningTile()) continue;
        GroupOf(block);
        group_.Add(block);
        // Rocks and currency beside a chain don't count towards its length.
        const auto counts = [](const DropBlock* member) {
            return member->CurrentType() != BlockType::Rock && !member->IsCurrency();
        };
        // With a ChainMatchLength of 3, two Fire blocks and a rock count as 2 and are no match. In
        // a chain that is long enough, the rock is collected too.
        if (std::ranges::count_if(group_, counts) < ChainMatchLength) continue;
        found.Add(block->OwningTile());
        for (const DropBlock* member : group_) found.Add(member->OwningTile());
    }
}

// Adds all blocks of the same colour that are connected with a run, and the rocks and currency beside them.
void DropGameBoard::WidenCandidates() {
    // A separate set, because adding to CollectionCandidates would change it during the loop.
    widening_.clear();
    for (const GameBoardTile* tile : CollectionCandidates)
        for (const DropBlock* block : GroupOf(tile->OccupyingItem())) widening_.Add(block->OwningTile());
    CollectionCandidates.AddAll(widening_);

    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    const int combo = system ? system->BoardComboCount : 0;
    // The first result for a combo count stays. If no run was found, the entry is empty, and
    // CheckSquare may fill it.
    if (KeepCascades && !CascadeItems.Contains(combo)) CascadeItems[combo] = widening_.Items();
}

// ---- Patterns ----

int DropGameBoard::DetectPatterns() {
    // Squares come first: the blocks they add to the candidates can then be centres of crosses.
    PatternCounts patterns{};
    DetectSquareMatch(patterns);
    DetectCrossMatch(patterns);
    int more = 0;  // patterns beyond the first of each colour
    // Three Fire patterns and one Water pattern give 2 + 0.
    for (const int count : patterns) more += std::max(count - 1, 0);
    return more;
}

void DropGameBoard::IncrementPatternCombo(const GameBoardTile& candidate, PatternCounts& distinctPatterns) {
    ++distinctPatterns[size_t(candidate.OccupyingItem()->CurrentType())];
}

void DropGameBoard::AddPattern(engine::Vec3 position, BlockPatternType type) {
    if (simulating) return;
    SpecialPatternOrigins.push_back({position, type});
    AddBoardEvent(type == BlockPatternType::Square ? BoardEvent::SquareStrike : BoardEvent::CrossCut);
}

void DropGameBoard::DetectSquareMatch(PatternCounts& distinctPatterns) {
    if (CheckChainMatches) {
        // Copied, because CheckSquare adds to CollectionCandidates.
        starts_ = CollectionCandidates.Items();
        for (const GameBoardTile* tile : starts_) CheckSquare(*tile, distinctPatterns);
        return;
    }
    for (const auto& blocks : BoardItems) {
        for (const DropBlock* block : blocks) {
            const GameBoardTile* tile = block->OwningTile();
            if (tile && tile->OccupyingItem() == block && !tile->isSpawnPreview) CheckSquare(*tile, distinctPatterns);
        }
    }
}

// Checks the square that has this tile in its lower left corner.
void DropGameBoard::CheckSquare(const GameBoardTile& start, PatternCounts& distinctPatterns) {
    const int length = CollectionConfig->SquarePatternLength;
    const DropBlock& first = *start.OccupyingItem();
    // Ice is matched by the type of the block inside it.
    BlockType type = first.CurrentType() == BlockType::Ice ? first.PreviousType : first.GetColour();
    square_.clear();
    // Rows count from the top, so y falls to reach the upper rows of the square.
    for (int y = start.y; y > start.y - length; --y) {
        for (int x = start.x; x < start.x + length; ++x) {
            const DropColumnContainer* column = (*this)[x];
            GameBoardTile* tile = column ? (*column)[y] : nullptr;
            if (!tile || !tile->OccupyingItem()) return;
            // A Chromatic corner doesn't fix the colour: the square takes the type of the first
            // other block that isn't Chromatic.
            if (type == BlockType::Chromatic) type = tile->OccupyingItem()->CurrentType();
            if (!tile->IsElementalMatch(type)) return;
            square_.push_back(tile);
        }
    }
    if (square_.empty()) return;
    // Without a run, the square is the first match of the move, and a hint shows it.
    if (std::vector<GameBoardTile*>* first = KeepCascades ? CascadeItems.Find(0) : nullptr; first && first->empty())
        *first = square_;

    // A square also collects all blocks around it.
    IncrementPatternCombo(*square_[0], distinctPatterns);
    burst_.clear();
    burst_.AddAll(square_);
    // Goes one tile beyond the square on every side. With a length of 2 and a start at x 3, y 5,
    // this covers x 2 to 5 and y 3 to 6. Missing columns and rows are skipped.
    for (int x = start.x - 1; x <= start.x + length; ++x) {
        const DropColumnContainer* column = (*this)[x];
        for (int y = start.y + 1; column && y >= start.y - length; --y)
            if (GameBoardTile* tile = y <= column->TotalRows ? (*column)[y] : nullptr; tile && tile->OccupyingItem())
                burst_.Add(tile);
    }
    for (const GameBoardTile* tile : burst_) tile->OccupyingItem()->FlagForPatternModifier(false);
    AddPattern(simulating ? engine::Vec3() : GetAverageBlockLocation(square_), BlockPatternType::Square);
    CollectionCandidates.AddAll(burst_);
}

void DropGameBoard::DetectCrossMatch(PatternCounts& distinctPatterns) {
    // The centres are gathered before a cross adds its row and column, so the added blocks don't
    // become centres themselves.
    starts_.clear();
    for (GameBoardTile* tile : CollectionCandidates) {
        if (!tile->TileMatch(tile->GetWestNeighbour()) || !tile->TileMatch(tile->GetNorthNeighbour()) ||
            !tile->TileMatch(tile->GetEastNeighbour()) || !tile->TileMatch(tile->GetSouthNeighbour()))
            continue;
        starts_.push_back(tile);
        IncrementPatternCombo(*tile, distinctPatterns);
    }
    for (const GameBoardTile* centre : starts_) {  // a cross collects its whole column and row
        burst_.clear();
        for (int row = 1; row <= centre->ParentColumn->TotalRows; ++row)
            if (GameBoardTile* tile = (*centre->ParentColumn)[row]; tile->OccupyingItem()) burst_.Add(tile);
        // A column without a tile in this row is skipped.
        for (const DropColumnContainer* column : Columns)
            if (GameBoardTile* tile = (*column)[centre->y]; tile && tile->OccupyingItem()) burst_.Add(tile);
        for (const GameBoardTile* tile : burst_) tile->OccupyingItem()->FlagForPatternModifier(true);
        CollectionCandidates.AddAll(burst_);
        centre->OccupyingItem()->FlagForPatternVFX(true, true);
        AddPattern(centre->OccupyingItem()->GetObject()->Position(), BlockPatternType::Cross);
    }
}

// ---- The whole board ----

engine::Routine DropGameBoard::CheckWholeBoard(bool collect) {
    TransitionItems.clear();
    for (const DropColumnContainer* column : Columns)
        for (const GameBoardTile* tile : column->GetOccupiedTiles()) TransitionItems.push_back(tile->OccupyingItem());
    ProcessMatches(TransitionItems);
    if (collect) co_await Collect();
}

engine::Vec3 DropGameBoard::GetAverageBlockLocation(const std::vector<GameBoardTile*>& tiles) const {
    engine::Vec3 sum;
    for (const GameBoardTile* tile : tiles) sum = sum + tile->GetObject()->Position();
    // Avoids a division by zero for an empty list.
    return tiles.empty() ? sum : sum / float(tiles.size());
}

}  // namespace game
