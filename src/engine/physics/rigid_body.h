#pragma once
// Bodies fall, roll and bump into each other in the plane of the screen. A body moves its object. Code that moves the
// object also moves the body, and the bodies of the object's children.
//
//   Object* object = Object::CreateInactive("Ball");
//   object->Add<Collider2D>()->radius = 0.5f;      // its shape, see collider.h; for joints see joint.h
//   auto* ball = object->Add<RigidBody2D>();
//   object->SetActive(true);                       // last, because the collider takes its shape now
//   ball->SetVelocity({0, 5});

#include "engine/core/object.h"

class b2Body;

namespace engine {

// Dynamic bodies fall and can be pushed. Kinematic ones move at their set speed, and nothing stops them.
DESCRIBED_ENUM(BodyKind, Dynamic, Kinematic, Static)

class RigidBody2D final : public Component {
public:
    BodyKind Kind() const { return kind_; }
    void SetKind(BodyKind kind);
    bool FreezesRotation() const { return freezes_rotation_; }
    void SetFreezesRotation(bool freezes);
    bool Frozen() const { return frozen_; }  // doesn't move, whatever its kind
    void SetFrozen(bool frozen);

    // While the body is disabled, its velocity is 0, and the other functions of this group do nothing.
    Vec2 Velocity() const;  // units per second
    void SetVelocity(Vec2 velocity);
    void Push(Vec2 impulse);     // at its centre; heavy bodies gain less speed
    void Spin(float impulse);    // counter-clockwise
    void MoveTo(Vec2 position);  // in the next step, by up to 2 units, pushing others aside; for kinematic bodies

    // Changes to these take effect when the body is next enabled.
    float gravity = 1;              // factor for the world's gravity
    float drag = 0, spin_drag = 0;  // rates at which its speeds decrease, per second

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class PhysicsWorld2D;
    void ApplyKind();

    BodyKind kind_ = BodyKind::Dynamic;
    bool freezes_rotation_ = false, frozen_ = false;

    b2Body* body_ = nullptr;  // null while it is disabled
    // Where its object was after the last step. If it is elsewhere now, other code has moved it.
    Vec3 place_;
    float angle_ = 0;          // degrees
    bool moves_once_ = false;  // MoveTo was called: the body stops after the next step

    DESCRIBE(RigidBody2D, base(Component), property(Kind, "kind"), property(FreezesRotation, "freezes_rotation"),
             property(Frozen, "frozen"), fields(gravity, drag, spin_drag))
};

}  // namespace engine
