#pragma once
// What ties the body of an object to another one, or to the place where it is. Tied bodies don't touch each other.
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
    // These count when it appears.
    Ref<RigidBody2D> to;       // null: the world
    Vec2 anchor;               // where it holds this body, as seen from its object
    std::optional<Vec2> hold;  // where it holds the other one; without it: there, as they are when it begins
    float break_force = 0;     // 0: it never breaks

    void OnDisable() override;
    void OnPhysicsStep() override;  // ties them as soon as both are there

protected:
    friend class PhysicsWorld2D;
    virtual b2Joint* Tie(b2Body& other, b2Body& mine) = 0;
    b2Joint* joint_ = nullptr;  // none while one of them is off

    DESCRIBE(Joint2D, base(Component), fields(to, anchor, hold, break_force))
};

// Told when a joint of the object breaks, just before that is destroyed.
class IJointBreakHandler2D {
public:
    virtual ~IJointBreakHandler2D() = default;
    virtual void OnJointBreak(Joint2D& joint) = 0;
};

// Pulls and pushes until the two places are so far apart. It holds the other body in its middle, unless told otherwise.
class SpringJoint2D final : public Joint2D {
public:
    SpringJoint2D() { hold = Vec2(); }
    float Distance() const { return distance_; }
    void SetDistance(float distance);
    float Frequency() const { return frequency_; }  // swings a second; 0: it is stiff
    void SetFrequency(float frequency);
    float damping = 0.7f;  // 1: it doesn't swing

private:
    b2Joint* Tie(b2Body& other, b2Body& mine) override;
    float distance_ = 1, frequency_ = 1;

    DESCRIBE(SpringJoint2D, base(Joint2D), property(Distance, "distance"), property(Frequency, "frequency"),
             fields(damping))
};

// Lets this body move along a line, and can drive it.
class SliderJoint2D final : public Joint2D {
public:
    float angle = 0;  // of the line, as the other body sees it; 0 is to the right
    std::optional<float> low, high;

    bool UsesMotor() const { return uses_motor_; }
    void SetUsesMotor(bool uses);
    float Speed() const { return speed_; }  // of the motor; at 0 it brakes
    void SetSpeed(float speed);
    float Force() const { return force_; }  // the most that the motor has
    void SetForce(float force);

private:
    b2Joint* Tie(b2Body& other, b2Body& mine) override;
    void ShowMotor();
    bool uses_motor_ = false;
    float speed_ = 0, force_ = 1000;

    DESCRIBE(SliderJoint2D, base(Joint2D), fields(angle, low, high), property(UsesMotor, "uses_motor"),
             property(Speed, "speed"), property(Force, "force"))
};

// Lets this body turn about one point.
class HingeJoint2D final : public Joint2D {
public:
    std::optional<float> low, high;  // degrees, from how it hangs when it begins

private:
    b2Joint* Tie(b2Body& other, b2Body& mine) override;

    DESCRIBE(HingeJoint2D, base(Joint2D), fields(low, high))
};

}  // namespace engine
