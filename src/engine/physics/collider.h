#pragma once
// The shape of a thing that others touch. It belongs to the body of its object, or of the nearest object above; without
// one it stands still where it appeared.
//
//   "Collider2D": { "radius": 0.5, "bounce": 0.3 }                       a disc
//   "Collider2D": { "size": [8, 0.4], "lets_through": "rising" }         a box: a floor for all but one layer
//   "Collider2D": { "corners": [[0, 0], [1, 0], [0, 2]] }                up to eight, counter-clockwise, no dents
//   "Collider2D": { "size": [3, 3], "is_zone": true }                    touches nothing, but knows who is in it

#include "engine/core/object.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/layers.h"

class b2Fixture;

namespace engine {

class Collider2D final : public Component {
public:
    // All of these count when it appears.
    float radius = 0;
    Vec2 size{1, 1};
    std::vector<Vec2> corners;
    Vec2 offset;      // from its object
    float angle = 0;  // of the box, in degrees
    bool is_zone = false;
    float friction = 0.4f, bounce = 0, density = 1;
    LayerMask lets_through{0};  // of objects that it doesn't touch

    RigidBody2D* Body() const;  // null: it stands for itself

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class PhysicsWorld2D;
    void Attach(b2Body& body, const Matrix& to_body);

    b2Fixture* fixture_ = nullptr;  // none while it is off
    int layer_ = 0;

    DESCRIBE(Collider2D, base(Component),
             fields(radius, size, corners, offset, angle, is_zone, friction, bounce, density, lets_through))
};

// ---- For components beside a collider, or beside the body that it belongs to. They are told after the step ----

class IZoneHandler2D {
public:
    virtual ~IZoneHandler2D() = default;
    virtual void OnZoneEntered(Collider2D& who) = 0;
    virtual void OnZoneLeft(Collider2D& who) {}  // also when it was switched off there; not when it was destroyed
};

struct Contact2D {
    Collider2D &mine, &other;
    Vec2 speed;  // of the other one against this one, as they met
    bool has_point;
};
class IContactHandler2D {
public:
    virtual ~IContactHandler2D() = default;
    virtual void OnContact(const Contact2D& contact) = 0;
};

namespace Physics2D {
// Whatever of these layers reaches into the circle, zones excepted.
std::vector<Collider2D*> InCircle(Vec2 center, float radius, LayerMask layers = {});
}  // namespace Physics2D

}  // namespace engine
