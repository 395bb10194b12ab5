#pragma once
// The containers of the claw game. New things drop onto a piston below the floor, which lifts them into the play area.

#include "board/core/collectable.h"
#include "engine/physics/rigid_body.h"

namespace game {

class PistonContainer : public ICollectableContainer {
public:
    engine::Ref<engine::RigidBody2D> Piston;
    engine::Vec2 PistonYExtents;                 // its height at rest, and when raised
    float PistonRaiseSpeed = 1;                  // units per second
    int SpawnLayer = 16, CollectableLayer = 13;  // of things that are being lifted, and of things in play
    float Epsilon = 0.001f;                      // tolerance for the raised height

    DESCRIBE(PistonContainer, base(ICollectableContainer),
             fields(Piston, PistonYExtents, PistonRaiseSpeed, SpawnLayer, CollectableLayer, Epsilon))

protected:
    using Load = std::vector<engine::Ref<engine::Object>>;
    engine::Routine SpawnLoad(std::shared_ptr<Load> load);  // `load` gets what the last spawner creates
    engine::Routine RaiseLoad(std::shared_ptr<Load> load);

private:
    engine::Routine RaisePiston();
};

// Brings one load per fill. What is left of the previous load is removed.
class PistonClusterContainer final : public PistonContainer {
public:
    std::shared_ptr<Load> SpawnedCollectables = std::make_shared<Load>();

    DESCRIBE(PistonClusterContainer, base(PistonContainer))

private:
    engine::Routine FillContainerInternalCoroutine() override;
    void ContainerUnderLimit() override;
};

// Brings load after load until its limit reports that there is no more room.
class PistonLoadedContainer final : public PistonContainer {
    engine::Routine FillContainerInternalCoroutine() override;

    DESCRIBE(PistonLoadedContainer, base(PistonContainer))
};

}  // namespace game
