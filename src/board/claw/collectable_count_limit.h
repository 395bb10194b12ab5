#pragma once
// Has a container of the claw game refilled when few of its things are left, or when the claw came up empty too often.

#include "board/core/collectable.h"
#include "engine/physics/collider.h"

namespace game {

class CollectableCountLimit final : public IContainerLimit, public engine::IZoneHandler2D {
public:
    int MinCollectableCount = 0;  // the container is refilled when only this many things are left
    int MaxEmptyGrabsBeforeReset = 3;
    std::vector<engine::Ref<ICollectable>> CollectablesInTrigger;  // that entered the zone and weren't collected
    int EmptyCollectionCount = 0;                                  // empty grabs in a row

    void CollectableProcessed(ICollectable* sender, const ICollectable::CollectableEventargs& e);
    void ProcessingCollectables(int CollectableCount);
    void Limit();

    void OnStart() override;
    void OnZoneEntered(engine::Collider2D& who) override;

    DESCRIBE(CollectableCountLimit, base(IContainerLimit), fields(MinCollectableCount, MaxEmptyGrabsBeforeReset))
};

}  // namespace game
