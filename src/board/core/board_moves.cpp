// The steps of a move: blocks are picked up, then dropped or returned.

#include <cmath>
#include <numbers>

#include "battle/battle_sound.h"
#include "board/cells/board_clear_anim_handler.h"
#include "board/core/drop_game_board.h"
#include "board/fx/collection_vfx_controller.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/hud/flying_numbers.h"
#include "combat/system/combat_system_base.h"

namespace game {

bool DropGameBoard::IsInTransition() const {
    return std::ranges::any_of(Columns, &DropColumnContainer::IsInTransition);
}

namespace {

const DropController* Controller() {
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    return system ? system->Controller() : nullptr;
}

}  // namespace

// Null means that no drop has begun. FlipTransitionItems and CancelTransition rely on this to tell
// whether the held blocks may still be changed.
DropColumnContainer* DropGameBoard::GetDestinationColumn() const {
    return Controller() ? Controller()->DestinationColumn : nullptr;
}

DropColumnContainer* DropGameBoard::GetTargetColumn() const {
    return Controller() ? Controller()->TargetColumn : nullptr;
}

// Returns a column for each held block that has a last playable tile, repeats included: three
// blocks from one column give it three times. It may also reorder TransitionItems, highest y
// first, so 3, 5, 4 becomes 5, 4, 3. That happens only if the columns are all the same, so a block
// still matches the column at its index.
std::vector<DropColumnContainer*> DropGameBoard::GetTargetColumns() {
    const auto columns_of_held = [this] {
        std::vector<DropColumnContainer*> columns;
        for (const DropBlock* block : TransitionItems)
            if (block->LastPlayableOwningTile) columns.push_back(block->LastPlayableOwningTile->ParentColumn);
        return columns;
    };
    std::vector<DropColumnContainer*> columns = columns_of_held();
    // Blocks that all came from one column return in the order in which they lay there.
    if (std::ranges::adjacent_find(columns, std::not_equal_to()) == columns.end())
        std::ranges::stable_sort(TransitionItems, std::greater(), [](const DropBlock* block) {
            return block->LastPlayableOwningTile ? block->LastPlayableOwningTile->y : 0;
        });
    return columns;
}

// ---- Picking up ----

engine::Routine DropGameBoard::SelectTargetColumn(DropColumnContainer* targetColumn) {
    // A second pick-up would add to TransitionItems while the bucket is still working on it.
    if (PickUpRoutine) co_return;
    const std::vector<DropBlock*> items = targetColumn->GetTransitionItems();
    TransitionItems.insert(TransitionItems.end(), items.begin(), items.end());
    targetColumn->BeginTransition(items, false);
    if (BlockBucket) {
        // The bucket works on the member itself, not on a copy. The handle is kept so that
        // ProcessTransition and ReturnTransitionItems can wait for the pick-up to end before they
        // touch the blocks.
        PickUpRoutine = BlockBucket->Start(BlockBucket->AddBlocks(&TransitionItems));
        co_await PickUpRoutine;
    }
    for (DropBlock* block : TransitionItems) block->OnTransitionRowReached();
    ShowTransitionProxies(TransitionItems);
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    // The reversal comes last because the bucket and the proxies use the order in which the blocks
    // were picked up.
    if (system && !system->UseCollectionQueue) std::ranges::reverse(TransitionItems);
}

void DropGameBoard::FlipTransitionItems() {
    // Once blocks are moving or a destination is set, a new order would no longer match what is
    // under way.
    if (!IsInTransition() && !GetDestinationColumn()) std::ranges::reverse(TransitionItems);
}

void DropGameBoard::ShowTransitionProxies(const std::vector<DropBlock*>& items) {
    // Spreads the proxies evenly over a circle. With four blocks the step is a quarter turn: the
    // first proxy sits at (radius, 0) and the last at (0, radius). With no blocks the division
    // gives infinity, but the loop doesn't run.
    const float step = 2 * std::numbers::pi_v<float> / float(items.size());
    for (size_t i = 0; i < items.size(); ++i) {
        const float angle = step * float(i + 1);
        const float radius = items[i]->ProxyOffset;
        items[i]->ShowProxy({std::sin(angle) * radius, std::cos(angle) * radius, 0});
    }
}

void DropGameBoard::HideTransitionProxies(const std::vector<DropBlock*>& items) {
    for (DropBlock* block : items) block->HideProxy();
}

// ---- Dropping and returning ----

engine::Routine DropGameBoard::FinishMove() {
    // Must come before ProcessTransition, which fills the list again with the blocks that report a
    // match.
    MatchedItems.clear();
    co_await ProcessTransition(false);
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    if (!system || !system->SingleMatchCheck) ProcessMatches(TransitionItems);
}

// Puts the held blocks into the destination column or, with resetCollector, back into the target
// column. The column receives them before the bucket animates, and a return ends the move here
// without any check for matches.
engine::Routine DropGameBoard::ProcessTransition(bool resetCollector) {
    while (PickUpRoutine) co_await engine::NextFrame();
    DropColumnContainer* column = resetCollector ? GetTargetColumn() : GetDestinationColumn();
    if (!column) co_return;
    column->ReceiveSwappedItem(TransitionItems, true);
    if (resetCollector) {
        if (BlockBucket) co_await BlockBucket->Start(BlockBucket->CancelPickUp());
        EndCancelledMove();
        co_return;
    }
    if (BlockBucket)
        co_await BlockBucket->Start(BlockBucket->PushBlocks(column->TransitionTile()->GetObject()->Position()));

    const std::vector<DropBlock*> dropped = TransitionItems;  // a copy: colour changers add the blocks that they change
    for (size_t i = 0; i < dropped.size(); ++i) {
        dropped[i]->OnDestinationReached(int(i));
        if (dropped[i]->ActiveCollectable->FinishItemMove()) MatchedItems.Add(dropped[i]);
    }
    // FinishMove looks for matches next and needs the final colours, so this also waits for blocks
    // that colour changers have added. The loop runs over a copy because the list could change
    // during a wait.
    for (const DropBlock* block : std::vector(TransitionItems))
        while (block->IsChangingColour) co_await engine::NextFrame();
}

engine::Routine DropGameBoard::CancelTransition() {
    if (GetDestinationColumn()) co_return;  // too late: the drop has begun
    if (TransitionItems.empty()) co_return;
    // The blocks must be back in their columns before the player regains control.
    co_await ReturnTransitionItems();
    EndCancelledMove();
}

engine::Routine DropGameBoard::ReturnTransitionItems() {
    while (PickUpRoutine) co_await engine::NextFrame();
    const std::vector<DropColumnContainer*> columns = GetTargetColumns();
    // Copied only after GetTargetColumns, which may have sorted the blocks; an earlier copy could
    // pair them with the wrong tiles.
    const std::vector<DropBlock*> items = TransitionItems;
    // The two lists are paired by index, and a block is handed back only if it still lies on that
    // column's transition tile.
    for (size_t i = 0; i < columns.size(); ++i)
        if (items[i]->OwningTile() == columns[i]->TransitionTile()) columns[i]->ReceiveSwappedItem({items[i]}, true);
    if (BlockBucket) co_await BlockBucket->Start(BlockBucket->CancelPickUp());
    ClearItems();
}

void DropGameBoard::EndCancelledMove() {
    if (DropCollectionSystem* system = DropCollectionSystem::TypedInstance()) {
        system->ResetController();
        system->EnableUserInteraction();
        system->CancelPlayerInput();
    }
    ClearItems();
}

// ---- Clearing the whole board ----

engine::Routine DropGameBoard::ForceClearBoard() {
    MatchedItems.clear();  // the loop below also clears the matched blocks
    for (const DropColumnContainer* column : Columns) {
        for (GameBoardTile* tile : column->BoardTiles) {
            DropBlock* block = tile->OccupyingItem();
            if (!block || !block->ActiveCollectable) continue;
            BoardCollectableBase* behaviour = block->ActiveCollectable;
            // The count and the subscription come before the type change starts, so that a change
            // which finishes at once is still counted down.
            ++BlocksPendingClear;
            block->TypeChangedEvent.Add(this, &DropGameBoard::OnBlockForceClear);
            tile->SetOccupyingItem(nullptr);
            if (behaviour->VFXController) behaviour->VFXController->PlayCollectionVFX();
            behaviour->Start(behaviour->DeferredTypeChange(BlockType::Inactive));
        }
    }
    // Waits at least one frame, even if the board was empty.
    do {
        co_await engine::NextFrame();
    } while (BlocksPendingClear > 0);
}

// Unsubscribes on the first change, so that a later change of the same block can't count down a
// second time.
void DropGameBoard::OnBlockForceClear(DropBlock* sender, const DropBlock::TypeChangeEventArgs&) {
    --BlocksPendingClear;
    sender->TypeChangedEvent.Remove(this, &DropGameBoard::OnBlockForceClear);
}

// The sound and the combat event don't depend on the banner, so they come before the test for it.
void DropGameBoard::OnBoardClear(CollectionSystemBase*, const CollectionEventArgs&) {
    PlayBattleSound(SoundEvent::BoardClear);
    AddBoardEvent(BoardEvent::BoardClear);
    auto* banner = ClearBoardFX ? ClearBoardFX->Get<BoardClearAnimHandler>() : nullptr;
    if (!banner) return;  // only the banner resets IsBoardClearBannerActive; without it the turn would hang
    // Set before the animation starts, so that this line can't undo a reset made by the banner.
    IsBoardClearBannerActive = true;
    if (flyingText) flyingText->Hush();
    engine::Play(ClearBoardFX, "Play", banner);
}

void DropGameBoard::AddBoardEvent(BoardEvent type) {
    // Without a combat system the event is simply dropped.
    if (!CombatSystemBase::IsNull()) CombatSystemBase::Instance()->AddBoardEvent(type, 1);
}

}  // namespace game
