/*
 * Passes settings, speeds and pushes on to the Box2D body that PhysicsWorld2D creates when the
 * component is enabled. Kind, freezing and fixed rotation are also remembered here, so they can be
 * set before there is a body; speeds and pushes are lost without one.
 */
#include "engine/physics/rigid_body.h"

#include "engine/physics/world.h"

namespace engine {

REGISTER(RigidBody2D)

void RigidBody2D::OnEnable() {
    PhysicsWorld2D::Instance().Add(*this);
}
void RigidBody2D::OnDisable() {
    if (body_ && PhysicsWorld2D::Exists()) PhysicsWorld2D::Instance().Remove(*this);
    body_ = nullptr;
}

void RigidBody2D::ApplyKind() {
    if (!body_) return;
    // Freezing overrides the kind without changing it, so unfreezing brings the old one back.
    const bool is_static = frozen_ || kind_ == BodyKind::Static;
    body_->SetType(is_static ? b2_staticBody : kind_ == BodyKind::Kinematic ? b2_kinematicBody : b2_dynamicBody);
    body_->SetAwake(true);
}
void RigidBody2D::SetKind(BodyKind kind) {
    kind_ = kind;
    ApplyKind();
}
void RigidBody2D::SetFrozen(bool frozen) {
    frozen_ = frozen;
    ApplyKind();
}
void RigidBody2D::SetFreezesRotation(bool freezes) {
    freezes_rotation_ = freezes;
    if (body_) body_->SetFixedRotation(freezes);
}

Vec2 RigidBody2D::Velocity() const {
    return body_ ? FromWorld(body_->GetLinearVelocity()) : Vec2();
}
void RigidBody2D::SetVelocity(Vec2 velocity) {
    if (body_) body_->SetLinearVelocity(ToWorld(velocity));
}
void RigidBody2D::Push(Vec2 impulse) {
    if (body_) body_->ApplyLinearImpulseToCenter(ToWorld(impulse), true);
}
void RigidBody2D::Spin(float impulse) {
    if (body_) body_->ApplyAngularImpulse(impulse, true);
}
void RigidBody2D::MoveTo(Vec2 position) {
    if (!body_) return;
    // With a step of 0.02 seconds, a place 0.1 units away needs a speed of 5. MoveObjects sets it
    // to 0 after that step.
    SetVelocity((position - GetObject()->Position().XY()) / Clock::PhysicsStep());
    moves_once_ = true;
}

}  // namespace engine
