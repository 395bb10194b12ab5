#pragma once
// Joints connect the body of their object to another body, or to a place in the world. Connected bodies don't collide
// with each other.
//
//   "SpringJoint2D": { "to": "Claw", "anchor": [0, -1], "distance": 2, "frequency": 3 }
//   "SliderJoint2D": { "to": "Rail", "angle": 90, "uses_motor": true, "speed": 2, "force": 500, "low": 0, "high": 8 }
//   "HingeJoint2D": { "to": "Arm", "anchor": [0, 1], "low": -30, "high": 30, "break_force": 80 }

#include <optional>

#include "engine/physics/rigid_body.h"
#include "engine/scene/reference.h"

class b2Joint;

namespace engine {

class Joint2D : public Component {
public:
    // Changes to the first three take effect when the joint is next created.
    Ref<RigidBody2D> to;       // null: the world
    Vec2 anchor;               // where it holds this body, relative to its object
    std::optional<Vec2> hold;  // where it holds the other body; empty: becomes the place of `anchor` when first created
    float break_force = 0;     // 0: it never breaks

    void OnDisable() override;
    void OnPhysicsStep() override;  // creates the joint as soon as both bodies are enabled

protected:
    friend class PhysicsWorld2D;
    virtual b2Joint* Tie(b2Body& other, b2Body& mine) = 0;
    b2Joint* joint_ = nullptr;  // null while the joint or one of the bodies is disabled

    DESCRIBE(Joint2D, base(Component), fields(to, anchor, hold, break_force))
};

// Interface for components on the object of a joint. Called when the joint breaks, just before it is destroyed.
class IJointBreakHandler2D {
public:
    virtual ~IJointBreakHandler2D() = default;
    virtual void OnJointBreak(Joint2D& joint) = 0;
};

// Pulls and pushes until both places are `distance` apart. By default it holds the other body at the position of that
// body's object, or without another body at the origin of the world.
class SpringJoint2D final : public Joint2D {
public:
    SpringJoint2D() { hold = Vec2(); }
    float Distance() const { return distance_; }
    void SetDistance(float distance);
    float Frequency() const { return frequency_; }  // oscillations per second; 0: it is stiff
    void SetFrequency(float frequency);
    float damping = 0.7f;  // damping ratio; at 1 it doesn't swing

private:
    b2Joint* Tie(b2Body& other, b2Body& mine) override;
    float distance_ = 1, frequency_ = 1;

    DESCRIBE(SpringJoint2D, base(Joint2D), property(Distance, "distance"), property(Frequency, "frequency"),
             fields(damping))
};

// Lets this body move only along a line, and can drive it with a motor.
class SliderJoint2D final : public Joint2D {
public:
    float angle = 0;                 // of the line, in degrees relative to the other body; 0 is to the right
    std::optional<float> low, high;  // limits along the line, in units from `hold`

    bool UsesMotor() const { return uses_motor_; }
    void SetUsesMotor(bool uses);
    float Speed() const { return speed_; }  // of the motor, in units per second; at 0 it brakes
    void SetSpeed(float speed);
    float Force() const { return force_; }  // maximum of the motor
    void SetForce(float force);

private:
    b2Joint* Tie(b2Body& other, b2Body& mine) override;
    void ApplyMotor();
    bool uses_motor_ = false;
    float speed_ = 0, force_ = 1000;

    DESCRIBE(SliderJoint2D, base(Joint2D), fields(angle, low, high), optional(to), property(UsesMotor, "uses_motor"),
             property(Speed, "speed"), property(Force, "force"))
};

// Lets this body only turn about one point.
class HingeJoint2D final : public Joint2D {
public:
    std::optional<float> low, high;  // limits, in degrees from the angle at which the joint is created

private:
    b2Joint* Tie(b2Body& other, b2Body& mine) override;

    DESCRIBE(HingeJoint2D, base(Joint2D), fields(low, high))
};

}  // namespace engine
