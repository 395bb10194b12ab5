#pragma once
// The containers of the claw game. New things drop onto a piston below the floor, which lifts them into the play area.

#include "board/core/collectable.h"
#include "engine/physics/rigid_body.h"

namespace game {

class PistonContainer : public ICollectableContainer {
public:
    engine::Ref<engine::RigidBody2D> Piston;
    engine::Vec2 PistonYExtents;                 // how high it stands: at rest, and raised
    float PistonRaiseSpeed = 1;                  // units a second
    int SpawnLayer = 16, CollectableLayer = 13;  // of things that are lifted, and of those in play
    float Epsilon = 0.001f;                      // it counts as raised when no more than this is missing

    DESCRIBE(PistonContainer, base(ICollectableContainer),
             fields(Piston, PistonYExtents, PistonRaiseSpeed, SpawnLayer, CollectableLayer, Epsilon))

protected:
    using Load = std::vector<engine::Ref<engine::Object>>;
    engine::Routine SpawnLoad(std::shared_ptr<Load> load);  // the last spawner's things; it stays as it was without any
    engine::Routine RaiseLoad(std::shared_ptr<Load> load);

private:
    engine::Routine RaisePiston();
};

// Gives one load a fill. What is left of the one before goes.
class PistonClusterContainer final : public PistonContainer {
public:
    std::shared_ptr<Load> SpawnedCollectables = std::make_shared<Load>();

    DESCRIBE(PistonClusterContainer, base(PistonContainer))

private:
    engine::Routine FillContainerInternalCoroutine() override;
    void ContainerUnderLimit() override;
};

// Gives load after load until its limit says that there is no more room.
class PistonLoadedContainer final : public PistonContainer {
    engine::Routine FillContainerInternalCoroutine() override;

    DESCRIBE(PistonLoadedContainer, base(PistonContainer))
};

}  // namespace game
