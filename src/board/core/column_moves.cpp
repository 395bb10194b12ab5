// How blocks move within a column and between columns.

#include <utility>

#include "battle/battle_sound.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "core/curtain.h"
#include "engine/base/log.h"

namespace game {

// Only the first block from row 1 southwards counts. If it can't move, the result is null even
// when movable blocks lie behind it, so one stuck block locks the whole column.
DropBlock* DropColumnContainer::FirstMovable() const {
    for (int row = 1; row <= TotalRows; ++row)
        if (DropBlock* block = BoardTiles[size_t(row)]->OccupyingItem())
            return block->CanTransition() ? block : nullptr;
    return nullptr;
}

bool DropColumnContainer::CanSwapItems() const {
    return FirstMovable();
}

bool DropColumnContainer::CanReceiveItems() const {
    return CanReceiveItems(int(GameBoardReference->TransitionItems.size()));
}

std::vector<DropBlock*> DropColumnContainer::GetTransitionItems() const {
    DropBlock* first = FirstMovable();
    if (!first) return {};
    std::vector<DropBlock*> items = {first};
    const DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    const DropController* controller = system ? system->Controller() : nullptr;
    // Without a controller, or with more than one pick-up in the bank, a move takes just the first
    // block. For Fire, Fire, Water from row 1 on, an ItemBankCount of 1 takes both Fire blocks and
    // a count of 2 takes one.
    if (!controller || controller->ItemBankCount > 1) return items;

    // A move with only one pick-up takes the whole run of blocks of the same type.
    for (int row = first->OwningTile()->y + 1; row <= TotalRows; ++row) {
        DropBlock* next = BoardTiles[size_t(row)]->OccupyingItem();
        // An empty tile doesn't end the run; only a block of another type or one that can't move
        // does.
        if (!next) continue;
        if (next->CurrentType() != first->CurrentType() || !next->CanTransition()) break;
        items.push_back(next);
    }
    return items;
}

// Counts across types, unlike GetTransitionItems, and stops at the first block that can't move.
int DropColumnContainer::GetMovableItemCount() const {
    int count = 0;
    for (int row = 1; row <= TotalRows; ++row) {
        const DropBlock* block = BoardTiles[size_t(row)]->OccupyingItem();
        if (!block) continue;
        if (!block->CanTransition()) break;
        ++count;
    }
    return count;
}

void DropColumnContainer::BeginTransition(const std::vector<DropBlock*>& items, bool snapToTarget) {
    for (DropBlock* item : items) {
        TransitionRow->SetOccupyingItem(item);
        // A local position of zero is a block's resting place on its tile, the same point at which
        // PlayTransition ends.
        if (snapToTarget) item->GetObject()->SetLocalPosition({});
    }
}

void DropColumnContainer::ReceiveSwappedItem(const std::vector<DropBlock*>& items, bool snapToTarget) {
    // Fills free tiles from the south, in the order of the list. With five rows and blocks in rows
    // 4 and 5, the first item goes to row 3 and the second to row 2. The row isn't lowered after a
    // placement, since the loop then finds that tile taken.
    int row = TotalRows;
    for (DropBlock* item : items) {
        while (row > 0 && BoardTiles[size_t(row)]->OccupyingItem()) --row;
        if (row == 0)
            return engine::Log(engine::LogLevel::Error, "Board",
                               Name() + " has no room for a block that was moved there");
        BoardTiles[size_t(row)]->SetOccupyingItem(item);
        if (snapToTarget) item->GetObject()->SetLocalPosition({});
    }
}

std::vector<DropBlock*> DropColumnContainer::Collapse(bool skipTransition) {
    std::vector<DropBlock*> moved;
    Collapse(skipTransition, moved);
    return moved;
}

void DropColumnContainer::Collapse(bool skipTransition, std::vector<DropBlock*>& moved) {
    // The list may already hold blocks from earlier calls, so this marks where the blocks of this
    // column begin.
    const size_t first = moved.size();
    int free = TotalRows;  // the southernmost row that isn't taken yet
    // Going from south to north keeps the order of the blocks, and the target tile is free by the
    // time it is needed. With four rows and blocks in rows 1 and 3, row 3 moves to 4 and then row
    // 1 to 3.
    for (int row = TotalRows; row > 0; --row) {
        DropBlock* block = BoardTiles[size_t(row)]->OccupyingItem();
        if (!block) continue;
        if (row != free) {
            BoardTiles[size_t(free)]->SetOccupyingItem(block);
            moved.push_back(block);
        }
        --free;
    }
    // The blocks already belong to their new tiles here; the transition only brings their
    // positions along.
    if (skipTransition || moved.size() == first) return;
    std::vector<TransitionPair> pairs;
    for (size_t i = first; i < moved.size(); ++i) pairs.push_back({moved[i], moved[i]->OwningTile()});
    Start(PlayTransition(std::move(pairs), TransitionType::Collapse));
}

engine::Routine DropColumnContainer::PushNewItems(std::vector<DropBlock*> newItemList) {
    if (!Curtain::IsAnyDown()) PlayBattleSound(SoundEvent::ColumnRise);
    const int count = int(newItemList.size());
    for (GameBoardTile* tile : GetOccupiedTiles()) {
        if (tile->y - count <= 0) continue;
        DropBlock* block = tile->OccupyingItem();
        BoardTiles[size_t(tile->y - count)]->SetOccupyingItem(block);
        GameBoardReference->TransitionItems.push_back(block);
    }

    // New blocks start in a line that begins at the preview, so that all blocks travel equally far.
    const float height = BoardTiles[0]->GetHeight();
    if (FlipBoard) std::ranges::reverse(newItemList);
    for (int i = 0; i < count; ++i) {
        DropBlock* block = newItemList[size_t(i)];
        block->SetVisible(true);
        const float x = block->GetObject()->LocalPosition().x;
        // With a height of 100, three new blocks start at 0, -100 and -200, or at 0, 100 and 200
        // on a flipped board.
        block->GetObject()->SetLocalPosition({x, (FlipBoard ? height : -height) * float(i), 0});
        BoardTiles[size_t(TotalRows - count + 1 + i)]->SetOccupyingItem(block);
    }

    std::vector<TransitionPair> pairs;
    // Collected after all tiles are assigned, so that old and new blocks move in one transition. A
    // block already at rest completes in the first step.
    for (GameBoardTile* tile : GetOccupiedTiles()) pairs.push_back({tile->OccupyingItem(), tile});
    co_await PlayTransition(std::move(pairs), TransitionType::Spawn);
}

engine::Routine DropColumnContainer::PlayTransition(std::vector<TransitionPair> pairs, TransitionType type) {
    if (pairs.empty()) co_return;
    IsInTransition = true;
    // The type is used as the index, so this order has to match the values of TransitionType.
    const float accelerations[] = {SpawnAcceleration, CollapseAcceleration, SwapAcceleration};
    const float acceleration = accelerations[size_t(type)] * GameBoardReference->ItemSpeedModifier;
    float speed = 0;
    while (true) {
        // Finished pairs are removed one frame after they arrive, so the routine ends a frame
        // after the last block has landed.
        std::erase_if(pairs, [](const TransitionPair& pair) { return pair.TransitionComplete; });
        if (pairs.empty()) break;
        // All blocks share one speed that grows each frame. With an acceleration of 10 and frames
        // of 0.1 seconds, the steps are 0.1, 0.2 and 0.3.
        speed += acceleration * engine::Clock::Delta();
        const float step = speed * engine::Clock::Delta();
        for (TransitionPair& pair : pairs) {
            // The direction can change: another transition may have moved the block to a different tile.
            engine::Object* object = pair.TransitionItem->GetObject();
            const engine::Vec3 place = object->LocalPosition();
            const float distance = engine::Length(place);
            // A step that would reach or pass the tile ends exactly on it, so a block never
            // overshoots and swings back.
            pair.TransitionComplete = step >= distance;
            pair.Direction = engine::Normalized(-place);
            object->SetLocalPosition(pair.TransitionComplete ? engine::Vec3() : place + pair.Direction * step);
        }
        co_await engine::NextFrame();
    }
    IsInTransition = false;
}

}  // namespace game
