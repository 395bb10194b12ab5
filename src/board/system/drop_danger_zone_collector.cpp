/*
 * Collect() takes the blocks of the danger zone off the board in stages, each finished before the
 * next starts: EnterDangerZone() on the blocks, then Collect() on them, then their processing.
 * Collection tracks the last stage: Collect() fills it, ProcessCollectables() hooks
 * CollectableProcessed() to the entries, and that handler erases them until the closing wait ends.
 * Intialise() has to come first, or Collect() returns at once. The tile methods at the end handle
 * the look of the zone's cells and their warning flash.
 */
#include "board/system/drop_danger_zone_collector.h"

#include "board/core/drop_game_board.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(DropDangerZoneCollector)
REGISTER(DangerZoneTile)

namespace {

// Checks the blocks one after another, so the wait lasts as long as the slowest one, and a block
// that is already done costs no frame. The vector is taken by value because the coroutine still
// reads it after suspending.
engine::Routine WaitForCollection(std::vector<DropBlock*> items) {
    for (const DropBlock* item : items)
        while (item->IsCollecting()) co_await engine::NextFrame();
}

}  // namespace

void DropDangerZoneCollector::Intialise(DropGameBoard* gameBoard) {
    GameBoardInstance = gameBoard;
    IsInitialised = true;
}

engine::Routine DropDangerZoneCollector::Collect() {
    if (!IsInitialised || !GameBoardInstance) co_return;
    Collection.clear();
    std::vector<DropBlock*> items = GameBoardInstance->GetDangerZoneItems();
    // Highest Y first. Blocks with the same Y keep the order the board gave them.
    std::ranges::stable_sort(items, std::greater(), &DropBlock::Y);
    co_await PreCollect(items);
    co_await DangerZoneCollect(items);
    // Has to be filled before ProcessCollectables() starts, which takes both its count and its
    // copy from here.
    for (const DropBlock* item : items) Collection.emplace_back(item->ActiveCollectable);
    Start(ProcessCollectables());
    while (!Collection.empty()) co_await engine::NextFrame();
}

// Bursts the ice around the blocks, before DangerZoneCollect() removes them.
engine::Routine DropDangerZoneCollector::PreCollect(std::vector<DropBlock*> dangerZoneItems) {
    for (const DropBlock* item : dangerZoneItems)
        item->ActiveCollectable->Start(item->ActiveCollectable->EnterDangerZone());
    co_await WaitForCollection(std::move(dangerZoneItems));
}

engine::Routine DropDangerZoneCollector::DangerZoneCollect(std::vector<DropBlock*> dangerZoneItems) {
    for (DropBlock* item : dangerZoneItems) {
        item->SetBlockType(BlockType::DangerZone);
        item->ActiveCollectable->Start(item->ActiveCollectable->Collect());
    }
    co_await WaitForCollection(std::move(dangerZoneItems));
}

engine::Routine DropDangerZoneCollector::ProcessCollectables() {
    InvokeProcessingEvent(int(Collection.size()));
    // Loops over a copy: CollectableProcessed() erases from Collection, which would break the
    // iteration if it ran meanwhile.
    for (const engine::Ref<ICollectable> item : std::vector(Collection)) {
        auto* collectable = dynamic_cast<BoardCollectableBase*>(item.Get());
        if (!collectable) continue;
        collectable->ProcessedEvent.Add(this, &DropDangerZoneCollector::CollectableProcessed);
        if (GameBoardTile* tile = collectable->OwningTile()) tile->SetOccupyingItem(nullptr);
        collectable->Start(collectable->ProcessCoroutine(true));
    }
    co_return;
}

void DropDangerZoneCollector::CollectableProcessed(ICollectable*, const ICollectable::CollectableEventargs& e) {
    e.Collectable->ProcessedEvent.Remove(this, &DropDangerZoneCollector::CollectableProcessed);
    std::erase_if(Collection, [&](const auto& item) { return item == e.Collectable; });
}

// ---- Tiles of the zone ----

void DangerZoneTile::SetSprite(int index) {
    if (CellRenderer) CellRenderer->SetSprite(index % 2 == 0 ? DangerZoneSprite1 : DangerZoneSprite2);
}

void DangerZoneTile::ShowWarning() {
    // DisableAnimation() may have switched the animator off, so it is switched on before the
    // trigger.
    EnableAnimation();
    if (FlashAnimation) FlashAnimation->Trigger("PlayFlash");
}

void DangerZoneTile::EnableAnimation() {
    if (FlashAnimation) FlashAnimation->SetEnabled(true);
}

void DangerZoneTile::DisableAnimation() {
    if (FlashAnimation) FlashAnimation->SetEnabled(false);
}

}  // namespace game
