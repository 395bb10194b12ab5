/*
 * Fills a container by letting spawners create things and then lifting them into play on the
 * piston. Both kinds of container pass their load from SpawnLoad to RaiseLoad in a shared vector.
 * The cluster kind keeps that vector between fills, so that it can destroy or collect what is
 * left, while the loaded kind makes a new one for each pass.
 */
#include "board/claw/piston_containers.h"

#include "content/util/object_extensions.h"
#include "engine/core/clock.h"
#include "engine/scene/reference.h"

namespace game {

REGISTER(PistonClusterContainer)
REGISTER(PistonLoadedContainer)

engine::Routine PistonContainer::SpawnLoad(std::shared_ptr<Load> load) {
    // The copy keeps the loop valid if the list changes while a spawner is awaited.
    for (const auto& spawner : std::vector(CollectableSpawners)) {
        if (!spawner || !spawner->Enabled()) continue;
        co_await spawner->Spawn(
            [load](const std::vector<engine::Object*>& spawned) { load->assign(spawned.begin(), spawned.end()); });
    }
}

engine::Routine PistonContainer::RaiseLoad(std::shared_ptr<Load> load) {
    const auto set = [&load](int layer, bool rides) {
        for (const auto& item : *load) {
            ExtensionMethods::SetLayerRecursively(item, layer);
            ExtensionMethods::Freeze2DRotationRecursively(item, rides);
        }
    };
    set(SpawnLayer, true);
    co_await RaisePiston();
    set(CollectableLayer, false);
    if (!Piston) co_return;
    engine::Object* plate = Piston->GetObject();
    plate->SetLocalPosition({plate->LocalPosition().x, PistonYExtents.x, plate->LocalPosition().z});
}

engine::Routine PistonContainer::RaisePiston() {
    // Epsilon keeps a tiny rounding shortfall from costing another step. At speed 1 and a physics
    // step of 0.02 s, each pass lifts the plate by 0.02 units.
    while (Piston && Piston->GetObject()->LocalPosition().y < PistonYExtents.y - Epsilon) {
        const engine::Vec2 step{0, PistonRaiseSpeed * engine::Clock::PhysicsStep()};
        Piston->MoveTo(Piston->GetObject()->Position().XY() + step);
        co_await engine::PhysicsStep();
    }
}

engine::Routine PistonClusterContainer::FillContainerInternalCoroutine() {
    for (const auto& item : *SpawnedCollectables)
        if (item) item->Destroy();
    SpawnedCollectables->clear();
    co_await SpawnLoad(SpawnedCollectables);
    if (SpawnedCollectables->empty()) {
        co_await engine::NextFrame();  // nothing has spawned; the next pass tries again
        co_return;
    }
    co_await RaiseLoad(SpawnedCollectables);
    // One load is enough, so the container reports its own limit; an empty load returns above and
    // leaves this unset.
    LimitHit = true;
}

void PistonClusterContainer::ContainerUnderLimit() {
    for (const auto& item : std::vector(*SpawnedCollectables))
        if (auto* remaining = item ? item->Get<ICollectable>() : nullptr) remaining->Start(remaining->Collect());
    ICollectableContainer::ContainerUnderLimit();
}

engine::Routine PistonLoadedContainer::FillContainerInternalCoroutine() {
    const auto load = std::make_shared<Load>();
    co_await SpawnLoad(load);
    if (!load->empty()) co_await RaiseLoad(load);
    // The pause also follows an empty load, so repeated passes can't spin within a frame.
    co_await engine::Seconds(0.5f);
}

}  // namespace game
