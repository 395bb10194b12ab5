/*
 * Keeps running totals for a board and writes them to optional labels. Once the collection system
 * is initialised, Subscribe connects the handlers to the events for finished player turns,
 * collected blocks and blocks lost in the danger zone, and each handler passes its increment to
 * Count.
 */
#include "board/core/drop_collection_stats.h"

#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_danger_zone_collector.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(DropCollectionStats)

namespace {

void Count(int& counter, int more, const engine::Ref<engine::Text>& label) {
    // The total is kept even if there is no label to show it.
    counter += more;
    if (label) label->SetContent(std::to_string(counter));
}

}  // namespace

void DropCollectionStats::OnStart() {
    Start(Subscribe());
}

engine::Routine DropCollectionStats::Subscribe() {
    const auto is_ready = [] {
        return !CollectionSystemBase::IsNull() && CollectionSystemBase::Instance()->Initialised;
    };
    co_await engine::Until(is_ready);
    DropCollectionSystem* system = DropCollectionSystem::TypedInstance();
    if (!system) co_return;
    system->PlayerCollectionCompleteEvent.Add(this, &DropCollectionStats::OnTurnComplete);
    // Turns come from the system and are counted even without a board; the other two totals need
    // GameBoard.
    if (!GameBoard) co_return;
    if (auto* board = GameBoard->Get<DropGameBoard>())
        board->ProcessingCollectablesEvent.Add(this, &DropCollectionStats::OnBoardItemsCollected);
    if (auto* danger = GameBoard->GetInParents<DropDangerZoneCollector>())
        danger->ProcessingCollectablesEvent.Add(this, &DropCollectionStats::OnDangerItemsCollected);
}

void DropCollectionStats::OnTurnComplete(CollectionSystemBase*, const CollectionEventArgs&) {
    Count(TurnsElapsed, 1, TurnCount);
}

void DropCollectionStats::OnBoardItemsCollected(int count) {
    Count(ItemsCollect, count, CollectedCount);
}

void DropCollectionStats::OnDangerItemsCollected(int count) {
    Count(ItemsDestroyed, count, DangerCollectedCount);
}

void DropCollectionStats::OnDebugOptionsChanged() {
    // Adding the negated total gives zero, for example 7 + -7, and refreshes the label in the same
    // step.
    Count(TurnsElapsed, -TurnsElapsed, TurnCount);
    Count(ItemsCollect, -ItemsCollect, CollectedCount);
    Count(ItemsDestroyed, -ItemsDestroyed, DangerCollectedCount);
}

}  // namespace game
