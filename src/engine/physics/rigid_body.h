#pragma once
// Things that fall, roll and bump into each other in the plane of the screen. A body moves its object; whoever moves
// the object moves the body.
//
//   auto* ball = object->Add<RigidBody2D>();
//   ball->SetRadius(0.5f);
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
    float Radius() const { return radius_; }  // of a disc; 0: it is a box
    void SetRadius(float radius);
    Vec2 Size() const { return size_; }  // of the box
    void SetSize(Vec2 size);
    bool FreezesRotation() const { return freezes_rotation_; }
    void SetFreezesRotation(bool freezes);
    Vec2 Velocity() const;  // units a second; 0 while it is off
    void SetVelocity(Vec2 velocity);

    void OnEnable() override { Enter(); }
    void OnDisable() override { Leave(); }

private:
    friend class PhysicsWorld2D;
    void Enter();
    void Leave();
    void Renew();  // when it is in the world

    BodyKind kind_ = BodyKind::Dynamic;
    float radius_ = 0;
    Vec2 size_{1, 1};
    bool freezes_rotation_ = false;

    b2Body* body_ = nullptr;  // none while it is off
    Vec3 place_;              // of its object, and how that is turned, after the last step
    float angle_ = 0;

    DESCRIBE(RigidBody2D, base(Component), property(Kind, "kind"), property(Radius, "radius"), property(Size, "size"),
             property(FreezesRotation, "freezes_rotation"))
};

}  // namespace engine
