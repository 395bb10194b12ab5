#pragma once
// Things that fall, roll and bump into each other in the plane of the screen. A body moves its object; whoever moves
// the object moves the body, and those of objects below it.
//
//   auto* ball = object->Add<RigidBody2D>();
//   object->Add<Collider2D>()->radius = 0.5f;      // its shape: see collider.h. What ties bodies together: joint.h
//   ball->SetVelocity({0, 5});

#include "engine/core/object.h"

class b2Body;

namespace engine {

// A dynamic one falls and is pushed; a kinematic one goes its way, and nothing stops it; a static one stands.
DESCRIBED_ENUM(BodyKind, Dynamic, Kinematic, Static)

class RigidBody2D final : public Component {
public:
    BodyKind Kind() const { return kind_; }
    void SetKind(BodyKind kind);
    bool FreezesRotation() const { return freezes_rotation_; }
    void SetFreezesRotation(bool freezes);
    bool Frozen() const { return frozen_; }  // held where it is, whatever its kind
    void SetFrozen(bool frozen);

    Vec2 Velocity() const;  // units a second; 0 while it is off
    void SetVelocity(Vec2 velocity);
    void Push(Vec2 impulse);     // at its middle; the heavier it is, the less that does
    void Spin(float impulse);    // to the left
    void MoveTo(Vec2 position);  // in the next step, pushing what is in the way. For kinematic ones

    // These count when it appears.
    float gravity = 1;              // how much of it this body feels
    float drag = 0, spin_drag = 0;  // the part of its speed that it loses in a second

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class PhysicsWorld2D;
    void ShowKind();

    BodyKind kind_ = BodyKind::Dynamic;
    bool freezes_rotation_ = false, frozen_ = false;

    b2Body* body_ = nullptr;  // none while it is off
    Vec3 place_;              // of its object, and how that is turned, after the last step
    float angle_ = 0;
    bool moves_once_ = false;

    DESCRIBE(RigidBody2D, base(Component), property(Kind, "kind"), property(FreezesRotation, "freezes_rotation"),
             property(Frozen, "frozen"), fields(gravity, drag, spin_drag))
};

}  // namespace engine
