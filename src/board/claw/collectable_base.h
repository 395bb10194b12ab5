#pragma once
// A thing that lies in the claw game and can be taken out: an orb, a special, a box.

#include "board/claw/collectable_casing.h"
#include "board/core/collectable.h"

namespace game {

class CollectableBase : public ICollectable, public engine::IContactHandler2D {
public:
    // Whether a hard impact breaks a part of a casing. Becomes false after that, or when the thing lies still.
    bool CanBreakCasings = false;
    float CasingBreakSpeed = 50, RestingSpeed = 0.1f;  // squares of speeds
    engine::Ref<CollectableCasing> Casing;
    engine::Ref<engine::Particles> Particles;  // played when the thing is collected
    // Seconds from the start of ProcessCoroutine until the thing disappears. 0: it disappears in Collect.
    float DisappearingDelay = 0;
    engine::Ref<engine::SpriteRenderer> Renderer;
    engine::Ref<engine::RigidBody2D> RigidBody;
    std::vector<engine::Ref<engine::Collider2D>> Colliders;  // also those of its children

    engine::Routine Collect() override;
    engine::Routine ProcessCoroutine(bool destroy) override;

    void OnStart() override;
    void Update() override;
    void OnContact(const engine::Contact2D& contact) override;

    DESCRIBE(CollectableBase, base(ICollectable),
             fields(CanBreakCasings, CasingBreakSpeed, RestingSpeed, Particles, DisappearingDelay))

private:
    void Disappear();
    void Break(const engine::Collider2D& hit);  // if `hit` is part of a casing
};

}  // namespace game
