#include "engine/physics/rigid_body.h"

#include <box2d/box2d.h>

#include <limits>

#include "engine/core/scene.h"

namespace engine {

REGISTER(RigidBody2D)

// Steps all bodies together, after everybody else has had his physics step.
class PhysicsWorld2D final : public Component {
public:
    static PhysicsWorld2D& Instance() {
        if (!instance_) instance_ = Object::Create("Physics", *Scene::Boot())->Add<PhysicsWorld2D>();
        return *instance_;
    }
    static bool Exists() { return bool(instance_); }

    void OnPhysicsStep() override {
        constexpr int kVelocityRounds = 8, kPositionRounds = 3;  // as the library advises
        for (b2Body* body = world.GetBodyList(); body; body = body->GetNext()) TakePlace(*body);
        world.Step(Clock::PhysicsStep(), kVelocityRounds, kPositionRounds);
        for (b2Body* body = world.GetBodyList(); body; body = body->GetNext()) GivePlace(*body);
    }
    int UpdateOrder() const override { return std::numeric_limits<int>::max(); }

    b2World world{b2Vec2(0, -9.81f)};

private:
    static RigidBody2D& Of(b2Body& body) { return *reinterpret_cast<RigidBody2D*>(body.GetUserData().pointer); }

    // Somebody may have moved the object since the last step.
    static void TakePlace(b2Body& body) {
        const RigidBody2D& mine = Of(body);
        const Vec3 place = mine.GetObject()->Position();
        const float angle = mine.GetObject()->Rotation().EulerAngles().z;
        if (place == mine.place_ && angle == mine.angle_) return;
        body.SetTransform({place.x, place.y}, angle / kToDegrees);
        body.SetAwake(true);
    }
    static void GivePlace(b2Body& body) {
        RigidBody2D& mine = Of(body);
        Object& object = *mine.GetObject();
        if (body.IsAwake()) {
            object.SetPosition({body.GetPosition().x, body.GetPosition().y, object.Position().z});
            object.SetRotation(Quaternion::Euler({0, 0, body.GetAngle() * kToDegrees}));
        }
        mine.place_ = object.Position();
        mine.angle_ = object.Rotation().EulerAngles().z;
    }

    static inline Ref<PhysicsWorld2D> instance_;
};

// ---- A body ----

void RigidBody2D::Enter() {
    place_ = GetObject()->Position();
    angle_ = GetObject()->Rotation().EulerAngles().z;
    b2BodyDef definition;
    definition.type = kind_ == BodyKind::Dynamic     ? b2_dynamicBody
                      : kind_ == BodyKind::Kinematic ? b2_kinematicBody
                                                     : b2_staticBody;
    definition.position.Set(place_.x, place_.y);
    definition.angle = angle_ / kToDegrees;
    definition.fixedRotation = freezes_rotation_;
    definition.userData.pointer = reinterpret_cast<uintptr_t>(this);
    body_ = PhysicsWorld2D::Instance().world.CreateBody(&definition);

    b2CircleShape disc;
    disc.m_radius = radius_;
    b2PolygonShape box;
    box.SetAsBox(size_.x / 2, size_.y / 2);
    constexpr float kDensity = 1;
    body_->CreateFixture(radius_ > 0 ? static_cast<const b2Shape*>(&disc) : &box, kDensity);
}

void RigidBody2D::Leave() {
    if (body_ && PhysicsWorld2D::Exists()) PhysicsWorld2D::Instance().world.DestroyBody(body_);
    body_ = nullptr;
}

void RigidBody2D::Renew() {
    if (!body_) return;
    const Vec2 velocity = Velocity();
    Leave();
    Enter();
    SetVelocity(velocity);
}

void RigidBody2D::SetKind(BodyKind kind) {
    kind_ = kind;
    Renew();
}
void RigidBody2D::SetRadius(float radius) {
    radius_ = radius;
    Renew();
}
void RigidBody2D::SetSize(Vec2 size) {
    size_ = size;
    Renew();
}

void RigidBody2D::SetFreezesRotation(bool freezes) {
    freezes_rotation_ = freezes;
    if (body_) body_->SetFixedRotation(freezes);
}

Vec2 RigidBody2D::Velocity() const {
    if (!body_) return {};
    return {body_->GetLinearVelocity().x, body_->GetLinearVelocity().y};
}
void RigidBody2D::SetVelocity(Vec2 velocity) {
    if (body_) body_->SetLinearVelocity({velocity.x, velocity.y});
}

}  // namespace engine
