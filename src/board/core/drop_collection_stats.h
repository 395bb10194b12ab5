#pragma once
// For those who tune boards: how many turns were played, how many blocks collected, how many lost.

#include "board/core/collection_system_base.h"
#include "engine/ui/text.h"

namespace game {

class DropCollectionStats final : public engine::Component {
public:
    engine::Ref<engine::Text> TurnCount, CollectedCount, DangerCollectedCount;
    engine::Ref<engine::Object> GameBoard;  // with the board; the collector of the danger zone is there or above
    int TurnsElapsed = 0, ItemsCollect = 0, ItemsDestroyed = 0;

    void OnStart() override;
    void OnTurnComplete(CollectionSystemBase* sender, const CollectionEventArgs& args);
    void OnBoardItemsCollected(int count);
    void OnDangerItemsCollected(int count);
    void OnDebugOptionsChanged();  // begins anew

    DESCRIBE(DropCollectionStats, base(Component), fields(TurnCount, CollectedCount, DangerCollectedCount, GameBoard),
             method(OnDebugOptionsChanged))

private:
    engine::Routine Subscribe();
};

}  // namespace game
