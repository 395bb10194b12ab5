/*
 * Lets a moving thing crack casings and makes it vanish once it is taken. OnContact breaks parts
 * only while CanBreakCasings is set, which Update clears when the thing comes to rest. Collect
 * freezes it and plays the effects; Disappear is called there or, with a positive
 * DisappearingDelay, later in ProcessCoroutine.
 */
#include "board/claw/collectable_base.h"

#include "engine/scene/reference.h"

namespace game {
namespace {

float Square(engine::Vec2 v) {
    return v.x * v.x + v.y * v.y;
}

bool HasTag(const engine::Collider2D& collider, std::string_view tag) {
    const engine::RigidBody2D* body = collider.Body();
    // A collider without the tag still matches if its body's object has it.
    return collider.GetObject()->Tag() == tag || (body && body->GetObject()->Tag() == tag);
}

}  // namespace

REGISTER(CollectableBase)

void CollectableBase::OnStart() {
    Renderer = Get<engine::SpriteRenderer>();
    RigidBody = Get<engine::RigidBody2D>();
    for (engine::Collider2D* collider : GetObject()->GetAllInChildren<engine::Collider2D>())
        Colliders.emplace_back(collider);
}

void CollectableBase::Update() {
    if (CanBreakCasings && RigidBody && Square(RigidBody->Velocity()) < RestingSpeed) CanBreakCasings = false;
}

void CollectableBase::OnContact(const engine::Contact2D& contact) {
    if (!CanBreakCasings || !contact.has_point || HasTag(contact.other, "Claw")) return;
    // With the default 50, a contact speed of (5, 5) gives 25 + 25 = 50 and can break a casing;
    // (5, 4) gives 41 and can't.
    if (Square(contact.speed) < CasingBreakSpeed) return;
    Break(contact.other);
    Break(contact.mine);
}

void CollectableBase::Break(const engine::Collider2D& hit) {
    if (hit.GetObject()->Tag() != CollectableCasingPart::kTag) return;
    if (auto* part = hit.Get<CollectableCasingPart>()) part->DisableCollectablePart();
    // Reached only for a casing part, so a hard hit on anything else doesn't use up the ability.
    CanBreakCasings = false;
}

engine::Routine CollectableBase::Collect() {
    if (RigidBody) RigidBody->SetFrozen(true);
    if (Casing) Casing->DisableAllParts();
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
    for (const auto& collider : Colliders)
        if (collider) collider->SetEnabled(false);
}

}  // namespace game
