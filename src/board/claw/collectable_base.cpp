#include "board/claw/collectable_base.h"

#include "engine/scene/reference.h"

namespace game {

REGISTER(CollectableBase)

void CollectableBase::OnStart() {
    Renderer = Get<engine::SpriteRenderer>();
    RigidBody = Get<engine::RigidBody2D>();
}

void CollectableBase::Update() {
    ICollectable::Update();
    if (!CanBreakCasings || !RigidBody) return;
    const engine::Vec2 speed = RigidBody->Velocity();
    if (speed.x * speed.x + speed.y * speed.y < RestingSpeed) CanBreakCasings = false;
}

engine::Routine CollectableBase::Collect() {
    if (RigidBody) RigidBody->SetKind(engine::BodyKind::Static);
    if (Particles) Particles->Play();
    if (DisappearingDelay <= 0) Disappear();
    co_await engine::NextFrame();
}

engine::Routine CollectableBase::ProcessCoroutine(bool) {
    if (DisappearingDelay > 0) {
        co_await engine::Seconds(DisappearingDelay);
        Disappear();
    }
    co_await ICollectable::ProcessCoroutine(true);
}

void CollectableBase::Disappear() {
    if (Renderer) Renderer->SetEnabled(false);
    if (RigidBody) RigidBody->SetEnabled(false);
}

}  // namespace game
