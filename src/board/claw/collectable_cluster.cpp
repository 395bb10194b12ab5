/*
 * Passes Collect and ProcessCoroutine on to the gems a cluster carries, besides handling its own
 * effects and visibility.
 */
#include "board/claw/collectable_cluster.h"

#include "engine/scene/reference.h"

namespace game {

REGISTER(CollectableCluster)

void CollectableCluster::OnStart() {
    Renderer = Get<engine::SpriteRenderer>();
    RigidBody = Get<engine::RigidBody2D>();
    Collider = Get<engine::Collider2D>();
}

engine::Routine CollectableCluster::Collect() {
    if (Particles) Particles->Play();
    if (DisappearingDelay <= 0) {
        if (Renderer) Renderer->SetEnabled(false);
        if (Collider) Collider->SetEnabled(false);
    }
    // Loops over a copy, so a member's routine may change Collectables. The routines are started,
    // not awaited, so the members run side by side.
    for (const auto& member : std::vector(Collectables))
        if (member) member->Start(member->Collect());
    co_await engine::NextFrame();
}

engine::Routine CollectableCluster::ProcessCoroutine(bool) {
    for (const auto& member : std::vector(Collectables))
        if (member) member->Start(member->ProcessCoroutine(true));
    co_await ICollectable::ProcessCoroutine(true);
}

}  // namespace game
