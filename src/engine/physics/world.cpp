/*
 * Runs the Box2D simulation and keeps objects and bodies together. A physics step first carries
 * outside changes of objects over to their bodies, then simulates, writes the results back to the
 * objects, and last breaks joints and calls handlers. While Box2D is at work, bodies can't be
 * created or destroyed, so contacts are only noted in news_ and told at the end. Bodies, fixtures
 * and joints point to their components through Box2D's user data.
 */
#include "engine/physics/world.h"

#include <algorithm>

#include "engine/core/event.h"
#include "engine/core/scene.h"

namespace engine {
namespace {

Collider2D& ColliderOf(b2Fixture& fixture) {
    return *reinterpret_cast<Collider2D*>(fixture.GetUserData().pointer);
}

int Depth(const Object* object) {
    int depth = 0;
    while ((object = object->Parent())) ++depth;
    return depth;
}

float AngleOf(const Object& object) {
    return object.Rotation().EulerAngles().z;
}

}  // namespace

PhysicsWorld2D& PhysicsWorld2D::Instance() {
    if (!instance_) instance_ = Object::Create("Physics", *Scene::Boot())->Add<PhysicsWorld2D>();
    return *instance_;
}

void PhysicsWorld2D::Awake() {
    world.SetContactListener(this);
    world.SetContactFilter(this);
    world.SetDestructionListener(this);
}

void PhysicsWorld2D::OnPhysicsStep() {
    constexpr int kVelocityRounds = 10, kPositionRounds = 6;
    MoveBodies();
    world.Step(Clock::PhysicsStep(), kVelocityRounds, kPositionRounds);
    MoveObjects();
    BreakJoints();
    CallHandlers();
}

// ---- Bodies and shapes ----

void PhysicsWorld2D::Add(RigidBody2D& body) {
    bodies_.push_back(&body);
    is_sorted_ = false;
    // Noted here so that the next MoveBodies doesn't take the new body for one that was moved.
    body.place_ = body.GetObject()->Position();
    body.angle_ = AngleOf(*body.GetObject());
    b2BodyDef definition;
    definition.position.Set(body.place_.x, body.place_.y);
    definition.angle = body.angle_ / kToDegrees;
    definition.fixedRotation = body.freezes_rotation_;
    definition.gravityScale = body.gravity;
    definition.linearDamping = body.drag;
    definition.angularDamping = body.spin_drag;
    definition.userData.pointer = reinterpret_cast<uintptr_t>(&body);
    body.body_ = world.CreateBody(&definition);
    for (Collider2D* collider : body.GetObject()->GetAllInChildren<Collider2D>())
        if (collider->IsActiveAndEnabled() && collider->Body() == &body) {
            // The collider may already have a fixture elsewhere, such as on the static body it
            // gets without a RigidBody2D. Add would then return at once, so that fixture has to go
            // first.
            Remove(*collider);
            Add(*collider);
        }
    body.ApplyKind();
}

void PhysicsWorld2D::Remove(RigidBody2D& body) {
    for (b2Fixture* fixture = body.body_->GetFixtureList(); fixture; fixture = fixture->GetNext())
        ColliderOf(*fixture).fixture_ = nullptr;
    // This destroys the body's joints too. SayGoodbye tells their components, which then wait for
    // a new body.
    world.DestroyBody(body.body_);
    body.body_ = nullptr;
    std::erase(bodies_, &body);
}

void PhysicsWorld2D::Add(Collider2D& collider) {
    if (collider.fixture_) return;
    const Matrix placed = collider.GetObject()->WorldMatrix();
    const RigidBody2D* mine = collider.Body();
    if (mine && !mine->body_) return;  // it is added together with its body
    if (mine) {
        const Object& object = *mine->GetObject();
        const Matrix body = Matrix::Placed(object.Position(), object.Rotation(), {1, 1, 1});
        // Box2D bodies have no scale, so the body's matrix leaves it out. The inverse cancels
        // place and rotation, but the scale remains for Attach to work into the shape.
        return collider.Attach(*mine->body_, body.Inverse() * placed);
    }
    const b2BodyDef ground;
    collider.Attach(*world.CreateBody(&ground), placed);
}

void PhysicsWorld2D::Remove(Collider2D& collider) {
    b2Fixture* fixture = std::exchange(collider.fixture_, nullptr);
    if (!fixture) return;
    b2Body* body = fixture->GetBody();
    // A body without a pointer was created for this collider alone, so it goes with it.
    if (body->GetUserData().pointer)
        body->DestroyFixture(fixture);
    else
        world.DestroyBody(body);
}

b2Body* PhysicsWorld2D::Ground() {
    const b2BodyDef still;
    if (!ground_) ground_ = world.CreateBody(&still);
    return ground_;
}

// Moves the bodies of objects that other code has moved since the last step.
void PhysicsWorld2D::MoveBodies() {
    // MoveObjects needs parents first: placing a parent also shifts its children, which are then
    // put where their own bodies are.
    if (!is_sorted_)
        std::stable_sort(bodies_.begin(), bodies_.end(), [](const RigidBody2D* a, const RigidBody2D* b) {
            return Depth(a->GetObject()) < Depth(b->GetObject());
        });
    is_sorted_ = true;
    for (const RigidBody2D* rigid_body : bodies_) {
        const Object& object = *rigid_body->GetObject();
        b2Body& body = *rigid_body->body_;
        for (b2Fixture* fixture = body.GetFixtureList(); fixture; fixture = fixture->GetNext()) {
            Collider2D& collider = ColliderOf(*fixture);
            if (std::exchange(collider.layer_, collider.GetObject()->Layer()) != collider.layer_) fixture->Refilter();
        }
        // Without a solid collider a body has no mass, and neither gravity nor a push would move it. So give it some.
        if (body.GetType() == b2_dynamicBody && body.GetMass() == 0) {
            // Mass 1 without rotational inertia: an impulse of 3 adds 3 units per second, but Spin
            // doesn't turn it.
            const b2MassData weight{1, {0, 0}, 0};
            body.SetMassData(&weight);
        }
        const Vec3 place = object.Position();
        const float angle = AngleOf(object);
        if (place == rigid_body->place_ && angle == rigid_body->angle_) continue;
        body.SetTransform({place.x, place.y}, angle / kToDegrees);
        body.SetAwake(true);
    }
}

void PhysicsWorld2D::MoveObjects() {
    for (RigidBody2D* rigid_body : bodies_) {
        b2Body& body = *rigid_body->body_;
        Object& object = *rigid_body->GetObject();
        if (std::exchange(rigid_body->moves_once_, false)) body.SetLinearVelocity({0, 0});
        object.SetPosition({body.GetPosition().x, body.GetPosition().y, object.Position().z});
        object.SetRotation(Quaternion::Euler({0, 0, body.GetAngle() * kToDegrees}));
    }
    // This waits until all have moved, since a parent moves its children. It reads the objects
    // rather than the bodies because MoveBodies compares exactly, and an angle of 370 degrees may
    // come back as 10.
    for (RigidBody2D* rigid_body : bodies_) {
        rigid_body->place_ = rigid_body->GetObject()->Position();
        rigid_body->angle_ = AngleOf(*rigid_body->GetObject());
    }
}

// ---- Contacts ----

void PhysicsWorld2D::BeginContact(b2Contact* contact) {
    b2Fixture *a = contact->GetFixtureA(), *b = contact->GetFixtureB();
    if (a->IsSensor() || b->IsSensor()) {
        // From here on `a` is the zone and `b` is what entered it, as CallHandlers expects.
        if (b->IsSensor()) std::swap(a, b);
        return news_.push_back({&ColliderOf(*a), &ColliderOf(*b), News::Entered});
    }
    b2WorldManifold touching;
    contact->GetWorldManifold(&touching);
    const bool has_point = contact->GetManifold()->pointCount > 0;
    const b2Vec2 point = has_point ? touching.points[0] : b->GetBody()->GetPosition();
    // Speeds at a point include the spin of the bodies. If `a` is a resting floor and `b` falls on
    // it at 5, this is (0, -5); CallHandlers reverses it for the side of `b`.
    const b2Vec2 speed =
        b->GetBody()->GetLinearVelocityFromWorldPoint(point) - a->GetBody()->GetLinearVelocityFromWorldPoint(point);
    news_.push_back({&ColliderOf(*a), &ColliderOf(*b), News::Touched, FromWorld(speed), has_point});
}

// Box2D also calls this outside a step, when a touching fixture is destroyed. The news then waits
// for the end of the next step.
void PhysicsWorld2D::EndContact(b2Contact* contact) {
    b2Fixture *a = contact->GetFixtureA(), *b = contact->GetFixtureB();
    if (!a->IsSensor() && !b->IsSensor()) return;
    if (b->IsSensor()) std::swap(a, b);
    news_.push_back({&ColliderOf(*a), &ColliderOf(*b), News::Left});
}

bool PhysicsWorld2D::ShouldCollide(b2Fixture* a, b2Fixture* b) {
    if (a->IsSensor() && b->IsSensor()) return false;
    const Collider2D &first = ColliderOf(*a), &second = ColliderOf(*b);
    // One side is enough: a floor that lets a layer through is passed by its objects, whatever
    // they let through themselves.
    return !first.lets_through.Has(second.GetObject()->Layer()) && !second.lets_through.Has(first.GetObject()->Layer());
}

// Calls `tell` for the object of the collider, and for that of its body.
void PhysicsWorld2D::Tell(Collider2D& collider, const std::function<void(Object&)>& tell) {
    const RigidBody2D* body = collider.Body();
    // Null if both are the same object, so that its handlers aren't called twice. It is a Ref
    // because the first handlers may destroy the object above.
    const Ref<Object> above = body && body->GetObject() != collider.GetObject() ? body->GetObject() : nullptr;
    tell(*collider.GetObject());
    if (above) tell(*above);
}

namespace {
// Exceptions are caught for each handler, so one that fails doesn't keep the others from being
// called.
template <class Handler, class Call>
void TellAll(Object& object, const Call& call) {
    for (Handler* handler : object.GetAll<Handler>()) try {
            call(*handler);
        } catch (...) {
            event::LogFailure();
        }
}
}  // namespace

void PhysicsWorld2D::CallHandlers() {
    // The list is emptied first. If a handler disables a collider, EndContact may add news, which
    // then goes to the next step and not into the list being walked through.
    for (const News& news : std::exchange(news_, {})) {
        if (!news.a || !news.b) continue;
        if (news.what == News::Touched) {
            Tell(*news.a, [&](Object& object) {
                const Contact2D contact{*news.a, *news.b, news.speed, news.has_point};
                TellAll<IContactHandler2D>(object, [&](IContactHandler2D& handler) { handler.OnContact(contact); });
            });
            // The handlers of the first side may have destroyed either collider.
            if (!news.a || !news.b) continue;
            Tell(*news.b, [&](Object& object) {
                const Contact2D contact{*news.b, *news.a, news.speed * -1, news.has_point};
                TellAll<IContactHandler2D>(object, [&](IContactHandler2D& handler) { handler.OnContact(contact); });
            });
        } else {
            Tell(*news.a, [&](Object& object) {
                TellAll<IZoneHandler2D>(object, [&](IZoneHandler2D& handler) {
                    news.what == News::Entered ? handler.OnZoneEntered(*news.b) : handler.OnZoneLeft(*news.b);
                });
            });
        }
    }
}

// ---- Joints ----

void PhysicsWorld2D::BreakJoints() {
    // Joints are collected first, because destroying one would disturb the walk through Box2D's
    // list. A handler may destroy other joints as well, which their Refs then show.
    std::vector<Ref<Joint2D>> broken;
    for (b2Joint* joint = world.GetJointList(); joint; joint = joint->GetNext()) {
        auto* mine = reinterpret_cast<Joint2D*>(joint->GetUserData().pointer);
        // Box2D knows the impulse of the last step, and dividing by the step's length gives the
        // force: 2 in 0.02 seconds is 100, which breaks a joint with a break_force of 80.
        if (mine->break_force > 0 && joint->GetReactionForce(1 / Clock::PhysicsStep()).Length() > mine->break_force)
            broken.push_back(mine);
    }
    for (const Ref<Joint2D>& joint : broken) {
        if (!joint) continue;
        TellAll<IJointBreakHandler2D>(*joint->GetObject(),
                                      [&](IJointBreakHandler2D& handler) { handler.OnJointBreak(*joint); });
        if (joint) joint->Destroy();
    }
}

// Called when a body takes its joints along, not when DestroyJoint is called directly. With joint_
// cleared, OnPhysicsStep makes the joint again once both bodies are back.
void PhysicsWorld2D::SayGoodbye(b2Joint* joint) {
    reinterpret_cast<Joint2D*>(joint->GetUserData().pointer)->joint_ = nullptr;
}
void PhysicsWorld2D::SayGoodbye(b2Fixture* fixture) {
    ColliderOf(*fixture).fixture_ = nullptr;
}

}  // namespace engine
