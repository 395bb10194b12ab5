#pragma once
// Zones of the claw game that know which things are in them: one reports when there is no more room, the other whether
// a place for new things is free.

#include "board/core/collectable.h"
#include "engine/physics/collider.h"

namespace game {

class TriggerContainerLimit final : public IContainerLimit, public engine::IZoneHandler2D {
public:
    std::vector<engine::Ref<ICollectable>> CollectablesInTrigger;

    void OnZoneEntered(engine::Collider2D& collider) override;
    void OnZoneLeft(engine::Collider2D& collider) override;

    DESCRIBE(TriggerContainerLimit, base(IContainerLimit))
};

class TriggerSpawnPoint final : public engine::Component, public engine::IZoneHandler2D {
public:
    bool IsOccupied = false;
    std::vector<engine::Ref<ICollectable>> OccupyingObjects;

    void OnStart() override { IsOccupied = false; }
    void OnZoneEntered(engine::Collider2D& collider) override;
    void OnZoneLeft(engine::Collider2D& collider) override;

    DESCRIBE(TriggerSpawnPoint, base(Component))
};

}  // namespace game
