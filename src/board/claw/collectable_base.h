#pragma once
// A thing that lies in the claw game and can be taken out: an orb, a special, a box.

#include "board/core/collectable.h"
#include "engine/anim/particles.h"
#include "engine/physics/rigid_body.h"
#include "engine/view/renderer.h"

namespace game {

class CollectableBase : public ICollectable {
public:
    bool CanBreakCasings = false;                      // it falls, and breaks what it hits
    float CasingBreakSpeed = 50, RestingSpeed = 0.1f;  // squares of speeds
    engine::Ref<engine::Particles> Particles;          // when it is collected
    float DisappearingDelay = 0;  // 0: it is gone as soon as it is collected; else so many seconds after
    engine::Ref<engine::SpriteRenderer> Renderer;
    engine::Ref<engine::RigidBody2D> RigidBody;

    engine::Routine Collect() override;
    engine::Routine ProcessCoroutine(bool destroy) override;

    void OnStart() override;
    void Update() override;

    DESCRIBE(CollectableBase, base(ICollectable),
             fields(CanBreakCasings, CasingBreakSpeed, RestingSpeed, Particles, DisappearingDelay))

private:
    void Disappear();
};

}  // namespace game
