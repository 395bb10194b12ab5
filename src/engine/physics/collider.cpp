/*
 * Turns a collider's settings into a Box2D fixture, and finds the colliders within a circle.
 * Enabling hands the collider to PhysicsWorld2D, which picks the body and calls back Attach with
 * the matrix that leads from the object to that body. The fixture carries a pointer to its
 * collider, by which contacts and queries find their way back.
 */
#include "engine/physics/collider.h"

#include "engine/physics/world.h"

namespace engine {

REGISTER(Collider2D)

RigidBody2D* Collider2D::Body() const {
    return GetObject()->GetInParents<RigidBody2D>();
}

void Collider2D::OnEnable() {
    PhysicsWorld2D::Instance().Add(*this);
}
void Collider2D::OnDisable() {
    // Instance() would create a new world if the old one is already gone, so this asks first.
    if (PhysicsWorld2D::Exists()) PhysicsWorld2D::Instance().Remove(*this);
    fixture_ = nullptr;
}

void Collider2D::Attach(b2Body& body, const Matrix& to_body) {
    const Matrix shape = to_body * Matrix::Placed({offset.x, offset.y, 0}, Quaternion::Euler({0, 0, angle}), {1, 1, 1});
    const auto place = [&](Vec2 point) { return ToWorld((shape * Vec3(point.x, point.y, 0)).XY()); };

    b2CircleShape disc;
    b2PolygonShape polygon;
    if (radius > 0) {
        disc.m_p = place({});
        // A disc has one radius, so only the scale along the object's x axis counts: 0.5 on an
        // object scaled by 2 becomes 1.
        disc.m_radius = radius * std::hypot(shape.right.x, shape.right.y);
    } else {
        const Vec2 half = size / 2;
        std::vector<Vec2> points = corners;
        // Fewer than three corners enclose nothing, so the box is used: a size of 8 by 0.4 gives
        // corners at ±4 and ±0.2.
        if (points.size() < 3) points = {-half, {half.x, -half.y}, half, {-half.x, half.y}};
        points.resize(std::min<size_t>(points.size(), b2_maxPolygonVertices));
        b2Vec2 placed[b2_maxPolygonVertices];
        std::transform(points.begin(), points.end(), placed, place);
        polygon.Set(placed, int(points.size()));
    }

    b2FixtureDef definition;
    definition.shape = radius > 0 ? static_cast<const b2Shape*>(&disc) : &polygon;
    definition.density = is_zone ? 0 : density;
    definition.friction = friction;
    definition.restitution = bounce;
    definition.isSensor = is_zone;
    definition.userData.pointer = reinterpret_cast<uintptr_t>(this);
    layer_ = GetObject()->Layer();
    fixture_ = body.CreateFixture(&definition);
}

std::vector<Collider2D*> Physics2D::InCircle(Vec2 center, float radius, LayerMask layers) {
    struct Search final : b2QueryCallback {
        bool ReportFixture(b2Fixture* fixture) override {
            auto* collider = reinterpret_cast<Collider2D*>(fixture->GetUserData().pointer);
            // The query compares only bounding boxes, so b2TestOverlap has to check the real
            // shapes.
            if (!fixture->IsSensor() && layers.Has(collider->GetObject()->Layer()) &&
                b2TestOverlap(&circle, 0, fixture->GetShape(), 0, at, fixture->GetBody()->GetTransform()))
                found.push_back(collider);
            return true;
        }
        b2CircleShape circle;
        b2Transform at;
        LayerMask layers;
        std::vector<Collider2D*> found;
    } search;
    search.circle.m_radius = radius;
    search.at.Set(ToWorld(center), 0);
    search.layers = layers;
    const b2Vec2 reach(radius, radius);
    PhysicsWorld2D::Instance().world.QueryAABB(&search, {search.at.p - reach, search.at.p + reach});
    return search.found;
}

}  // namespace engine
