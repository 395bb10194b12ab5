#pragma once
// Statistics for tuning boards: turns played, blocks collected, blocks lost in the danger zone.

#include "board/core/collection_system_base.h"
#include "engine/ui/text.h"

namespace game {

class DropCollectionStats final : public engine::Component {
public:
    engine::Ref<engine::Text> TurnCount, CollectedCount, DangerCollectedCount;
    engine::Ref<engine::Object> GameBoard;  // has the board; the DropDangerZoneCollector is on it or on a parent
    int TurnsElapsed = 0, ItemsCollect = 0, ItemsDestroyed = 0;

    void OnStart() override;
    void OnTurnComplete(CollectionSystemBase* sender, const CollectionEventArgs& args);
    void OnBoardItemsCollected(int count);
    void OnDangerItemsCollected(int count);
    void OnDebugOptionsChanged();  // resets all counts

    DESCRIBE(DropCollectionStats, base(Component), fields(TurnCount, CollectedCount, DangerCollectedCount, GameBoard),
             method(OnDebugOptionsChanged))

private:
    engine::Routine Subscribe();
};

}  // namespace game
