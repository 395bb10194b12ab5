#pragma once
// Removes the blocks that lie in the danger zone after a refill. In a fight, each of them does damage.

#include "board/cells/game_board_tile.h"
#include "board/core/collector.h"
#include "engine/anim/animator.h"

namespace game {

class DropDangerZoneCollector final : public ICollector {
public:
    engine::Ref<DropGameBoard> GameBoardInstance;
    bool IsInitialised = false;

    void Intialise(DropGameBoard* gameBoard);
    engine::Routine Collect() override;
    engine::Routine PreCollect(std::vector<DropBlock*> dangerZoneItems);
    engine::Routine DangerZoneCollect(std::vector<DropBlock*> dangerZoneItems);
    engine::Routine ProcessCollectables() override;
    void CollectableProcessed(ICollectable* sender, const ICollectable::CollectableEventargs& e) override;

    DESCRIBE(DropDangerZoneCollector, base(ICollector))
};

class DangerZoneTile final : public GameBoardTile {
public:
    engine::Ref<engine::Animator> FlashAnimation;
    engine::Ref<engine::SpriteRenderer> CellRenderer;
    engine::Sprite DangerZoneSprite1, DangerZoneSprite2;  // alternate from tile to tile

    void SetSprite(int index);
    void ShowWarning();
    void EnableAnimation();
    void DisableAnimation();

    DESCRIBE(DangerZoneTile, base(GameBoardTile),
             fields(FlashAnimation, CellRenderer, DangerZoneSprite1, DangerZoneSprite2))
};

}  // namespace game
