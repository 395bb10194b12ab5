#pragma once
// Makes a container of the claw game refill when few of its things are left, or after several empty grabs in a row.

#include "board/core/collectable.h"
#include "engine/physics/collider.h"

namespace game {

class CollectableCountLimit final : public IContainerLimit, public engine::IZoneHandler2D {
public:
    int MinCollectableCount = 0;  // the container is refilled when only this many things are left
    int MaxEmptyGrabsBeforeReset = 3;
    std::vector<engine::Ref<ICollectable>> CollectablesInTrigger;  // entered since the last refill; not collected yet
    int EmptyCollectionCount = 0;                                  // empty grabs in a row

    void CollectableProcessed(ICollectable* sender, const ICollectable::CollectableEventargs& e);
    void ProcessingCollectables(int CollectableCount);
    void Limit();

    void OnStart() override;
    void OnZoneEntered(engine::Collider2D& collider) override;

    DESCRIBE(CollectableCountLimit, base(IContainerLimit), fields(MinCollectableCount, MaxEmptyGrabsBeforeReset))
};

}  // namespace game
