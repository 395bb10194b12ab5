#pragma once
// One body that carries several collectables. Collecting it collects all of them.

#include "board/core/collectable.h"
#include "engine/anim/particles.h"
#include "engine/physics/collider.h"
#include "engine/view/renderer.h"

namespace game {

class CollectableCluster final : public ICollectable {
public:
    std::vector<engine::Ref<engine::Object>> CollectableTransforms;  // the places of the collectables
    engine::Ref<engine::Particles> Particles;                        // played when the cluster is collected
    float DisappearingDelay = 0;  // 0: the cluster disappears when it is collected; otherwise when it is destroyed
    bool SingleElement = false;   // all gems of the cluster are alike
    engine::Ref<engine::SpriteRenderer> Renderer;
    engine::Ref<engine::RigidBody2D> RigidBody;
    engine::Ref<engine::Collider2D> Collider;
    std::vector<engine::Ref<ICollectable>> Collectables;

    void AddCollectable(ICollectable* Collectable) { Collectables.emplace_back(Collectable); }
    engine::Routine Collect() override;
    engine::Routine ProcessCoroutine(bool destroy) override;

    void OnStart() override;

    DESCRIBE(CollectableCluster, base(ICollectable),
             fields(CollectableTransforms, Particles, DisappearingDelay, SingleElement))
};

}  // namespace game
