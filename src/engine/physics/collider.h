#pragma once
// The shape of an object for collisions. It belongs to the body on its object, or on the nearest object above that has
// one. Without a body it stays where it was when it was enabled.
//
//   "Collider2D": { "radius": 0.5, "bounce": 0.3 }                       a disc
//   "Collider2D": { "size": [8, 0.4], "lets_through": "rising" }         a box: a floor for all but one layer
//   "Collider2D": { "corners": [[0, 0], [1, 0], [0, 2]] }                the convex shape around up to eight corners
//   "Collider2D": { "size": [3, 3], "is_zone": true }                    blocks nothing, but reports what is in it

#include "engine/core/object.h"
#include "engine/physics/rigid_body.h"
#include "engine/scene/layers.h"

class b2Fixture;

namespace engine {

class Collider2D final : public Component {
public:
    // Changes to these take effect when the collider or its body is next enabled.
    float radius = 0;
    Vec2 size{1, 1};
    std::vector<Vec2> corners;
    Vec2 offset;      // relative to its object
    float angle = 0;  // of the box or the corners, in degrees
    bool is_zone = false;
    float friction = 0.4f, bounce = 0, density = 1;
    LayerMask lets_through{0};  // layers of objects that pass through it; a change applies to new contacts at once

    RigidBody2D* Body() const;  // null if there is none

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class PhysicsWorld2D;
    void Attach(b2Body& body, const Matrix& to_body);

    b2Fixture* fixture_ = nullptr;  // null while the collider or its body is disabled
    // The object's layer at the last step. After a change, the collider's contacts are checked again, if it has a body.
    int layer_ = 0;

    DESCRIBE(Collider2D, base(Component),
             fields(radius, size, corners, offset, angle, is_zone, friction, bounce, density, lets_through))
};

// ---- Interfaces for components on the object of a collider or of its body. They are called after the step ----

// Only called on the zone's side: components of the object that enters the zone aren't called.
class IZoneHandler2D {
public:
    virtual ~IZoneHandler2D() = default;
    virtual void OnZoneEntered(Collider2D& other) = 0;
    virtual void OnZoneLeft(Collider2D& other) {}  // also if `other` was disabled in the zone, but not if destroyed
};

struct Contact2D {
    Collider2D &mine, &other;
    Vec2 speed;      // of `other` relative to `mine`, when they touched
    bool has_point;  // false: no point of contact is known, and the speed is less exact
};
class IContactHandler2D {
public:
    virtual ~IContactHandler2D() = default;
    virtual void OnContact(const Contact2D& contact) = 0;
};

namespace Physics2D {
// Returns all colliders of these layers that overlap the circle, except zones.
std::vector<Collider2D*> InCircle(Vec2 center, float radius, LayerMask layers = {});
}  // namespace Physics2D

}  // namespace engine
