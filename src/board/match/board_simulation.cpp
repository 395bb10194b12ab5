// Simulates moves on the board itself (see board/core/simulation.h).

#include "board/core/drop_game_board.h"
#include "board/match/changing_blocks.h"
#include "board/system/drop_collection_system.h"

namespace game {

// A partial reset keeps CascadeItems and the collection stats. CollapseColumns asks for one at the
// end of each fall, so the cascades recorded so far survive until a full reset.
void DropGameBoard::ResetSimulatedBoard(bool fullReset) {
    UpdateSimulatedBlocks();
    ClearItems();
    if (!fullReset) return;
    CascadeItems.Clear();
    if (DropCollectionSystem* system = DropCollectionSystem::TypedInstance()) system->ResetBoardCollectionStats();
}

void DropGameBoard::UpdateSimulatedBlocks() {
    for (const DropColumnContainer* column : Columns) {
        for (GameBoardTile* tile : column->BoardTiles) {
            // The reset comes first, so the pattern flags are cleared on the block that the tile
            // holds afterwards.
            tile->ResetSimulatedBlock();
            if (DropBlock* block = tile->OccupyingItem())
                block->UsePatternExplosion = block->IsCrossPatternCenter = false;
        }
    }
}

const DropGameBoard::BlockSet& DropGameBoard::CheckOpponentMatches() {
    MatchedItems.clear();
    // Recolouring comes before matching, because it appends the changed blocks to TransitionItems,
    // where ProcessMatches looks for the start of a run.
    SimulateColourChangers(TransitionItems);
    ProcessMatches(TransitionItems);
    return MatchedItems;
}

void DropGameBoard::SimulateCollapseColumns() {
    TransitionItems.clear();
    for (DropBlock* block : MatchedItems) {
        GameBoardTile* tile = block->OwningTile();
        // MatchedItems keeps growing from round to round. Blocks of earlier rounds have lost their
        // tile already and are skipped.
        if (!tile) continue;
        tile->SetOccupyingItem(nullptr);
        block->SetOwningTile(nullptr);
    }
    fallen_.clear();
    for (DropColumnContainer* column : Columns) column->Collapse(true, fallen_);
    // The recursion ends when a collapse reports no fallen block.
    if (!fallen_.empty()) ProcessMatches(fallen_);  // which can call this function again
}

void DropGameBoard::SimulateColourChangers(const std::vector<DropBlock*>& transitionItems) {
    const size_t count = transitionItems.size();  // SwitchItemElements adds changed blocks to the list
    for (size_t i = 0; i < count; ++i) {
        if (transitionItems[i]->CurrentType() != BlockType::ColourChanger) continue;
        auto* changer = dynamic_cast<ColourChangingOrb*>(transitionItems[i]->ActiveCollectable);
        if (changer && changer->SetTargetElement())
            SwitchItemElements(changer->TargetElement, changer->BlockType, true, true);
    }
}

bool DropGameBoard::SwitchItemElements(BlockType targetType, BlockType newType, bool simulation, bool processMatches) {
    if (ItemsOf(targetType).empty()) return false;
    switched_ = ItemsOf(targetType);  // a copy: blocks leave the original when they change
    for (DropBlock* block : switched_) {
        // Rows on the board start at 1. Blocks above them keep their colour, though the result is
        // still true.
        if (block->Y() <= 0) continue;
        if (simulation)
            block->SetCurrentType(newType);
        else
            block->SetBlockType(newType);
        // Lets the next ProcessMatches start runs from blocks that changed colour without moving.
        if (processMatches) TransitionItems.push_back(block);
    }
    return true;
}

bool DropGameBoard::AnyBlocksSwitchingColour() const {
    return std::ranges::any_of(
        BoardItems, [](const auto& blocks) { return std::ranges::any_of(blocks, &DropBlock::IsChangingColour); });
}

}  // namespace game
