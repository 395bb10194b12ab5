#pragma once
// The simulation of all bodies. Only for the files of this folder.

#include <box2d/box2d.h>

#include <functional>
#include <limits>
#include <vector>

#include "engine/physics/collider.h"
#include "engine/physics/joint.h"

namespace engine {

inline b2Vec2 ToWorld(Vec2 v) {
    return {v.x, v.y};
}
inline Vec2 FromWorld(b2Vec2 v) {
    return {v.x, v.y};
}

class PhysicsWorld2D final : public Component, b2ContactListener, b2ContactFilter, b2DestructionListener {
public:
    static PhysicsWorld2D& Instance();
    static bool Exists() { return bool(instance_); }

    void Awake() override;
    void OnPhysicsStep() override;  // runs after the OnPhysicsStep of all other components
    int UpdateOrder() const override { return std::numeric_limits<int>::max(); }

    void Add(RigidBody2D& body);
    void Remove(RigidBody2D& body);
    void Add(Collider2D& collider);
    void Remove(Collider2D& collider);
    static b2Body* BodyOf(const RigidBody2D* body) { return body ? body->body_ : nullptr; }
    b2Body* Ground();  // a static body, for joints that hold a body at a place

    b2World world{b2Vec2(0, -9.81f)};

private:
    void MoveBodies();
    void MoveObjects();
    void CallHandlers();
    void BreakJoints();
    void Tell(Collider2D& collider, const std::function<void(Object&)>& tell);

    void BeginContact(b2Contact* contact) override;
    void EndContact(b2Contact* contact) override;
    bool ShouldCollide(b2Fixture* a, b2Fixture* b) override;
    void SayGoodbye(b2Joint* joint) override;
    void SayGoodbye(b2Fixture* fixture) override;

    // What happened during a step. Handlers are called after it, because they may change bodies.
    struct News {
        Ref<Collider2D> a, b;
        enum { Touched, Entered, Left } what;
        Vec2 speed;
        bool has_point;
    };
    std::vector<News> news_;
    b2Body* ground_ = nullptr;
    std::vector<RigidBody2D*> bodies_;  // parents before their children, once sorted
    bool is_sorted_ = true;
    static inline Ref<PhysicsWorld2D> instance_;
};

}  // namespace engine
