/*
 * Ties two bodies together with Box2D joints that are made late and made again when needed.
 * Joint2D::OnPhysicsStep tries until both bodies exist, then lets the subclass build the joint in
 * Tie and keeps it in joint_. Setters store their value in the component, where Tie reads it, and
 * also change or drop a joint that exists already.
 */
#include "engine/physics/joint.h"

#include "engine/physics/world.h"

namespace engine {

REGISTER(SpringJoint2D)
REGISTER(SliderJoint2D)
REGISTER(HingeJoint2D)

namespace {

// Needs `hold` to be filled, which OnPhysicsStep sees to before it calls Tie.
template <class Definition>
Definition Between(b2Body& other, b2Body& mine, const Joint2D& joint) {
    Definition definition;
    definition.bodyA = &other;
    definition.bodyB = &mine;
    definition.localAnchorA = ToWorld(*joint.hold);
    definition.localAnchorB = ToWorld(joint.anchor);
    return definition;
}

b2Joint* Make(const b2JointDef& definition) {
    return PhysicsWorld2D::Instance().world.CreateJoint(&definition);
}

}  // namespace

void Joint2D::OnPhysicsStep() {
    if (joint_) return;
    PhysicsWorld2D& physics = PhysicsWorld2D::Instance();
    b2Body* mine = physics.BodyOf(Get<RigidBody2D>());
    b2Body* other = to ? physics.BodyOf(to.Get()) : physics.Ground();
    if (!mine || !other) return;
    // It is kept from then on, so a joint that is made again holds the other body at the same
    // place. The ground body lies at the origin, so for the world these are world coordinates.
    if (!hold) hold = FromWorld(other->GetLocalPoint(mine->GetWorldPoint(ToWorld(anchor))));
    joint_ = Tie(*other, *mine);
    joint_->GetUserData().pointer = reinterpret_cast<uintptr_t>(this);
}

void Joint2D::OnDisable() {
    // If a body was destroyed first, it took the joint along and SayGoodbye has cleared joint_, so
    // nothing is destroyed twice.
    if (joint_ && PhysicsWorld2D::Exists()) PhysicsWorld2D::Instance().world.DestroyJoint(joint_);
    joint_ = nullptr;
}

// ---- A spring ----

b2Joint* SpringJoint2D::Tie(b2Body& other, b2Body& mine) {
    auto definition = Between<b2DistanceJointDef>(other, mine, *this);
    definition.length = distance_;
    // The stiffness for a frequency depends on the masses of both bodies. At 0, equal limits make
    // a rod of it instead.
    if (frequency_ > 0)
        b2LinearStiffness(definition.stiffness, definition.damping, frequency_, damping, &other, &mine);
    else
        definition.minLength = definition.maxLength = distance_;
    return Make(definition);
}

void SpringJoint2D::SetDistance(float distance) {
    distance_ = distance;
    if (!joint_) return;
    auto* spring = static_cast<b2DistanceJoint*>(joint_);
    spring->SetLength(distance);
    if (frequency_ <= 0) {
        spring->SetMaxLength(distance);
        spring->SetMinLength(distance);
    }
    // Sleeping bodies aren't simulated and wouldn't follow the new length.
    spring->GetBodyA()->SetAwake(true);
    spring->GetBodyB()->SetAwake(true);
}

void SpringJoint2D::SetFrequency(float frequency) {
    frequency_ = frequency;
    OnDisable();  // the next step creates the joint again
}

// ---- A slider ----

b2Joint* SliderJoint2D::Tie(b2Body& other, b2Body& mine) {
    auto definition = Between<b2PrismaticJointDef>(other, mine, *this);
    definition.localAxisA = {std::cos(angle / kToDegrees), std::sin(angle / kToDegrees)};
    definition.referenceAngle = mine.GetAngle() - other.GetAngle();
    // This asks only whether a limit is set, so one of 0 counts too. A missing side is put far out
    // of reach.
    definition.enableLimit = low || high;
    definition.lowerTranslation = low.value_or(-1e6f);
    definition.upperTranslation = high.value_or(1e6f);
    definition.enableMotor = uses_motor_;
    definition.motorSpeed = speed_;
    definition.maxMotorForce = force_;
    return Make(definition);
}

void SliderJoint2D::ApplyMotor() {
    if (!joint_) return;
    auto* slider = static_cast<b2PrismaticJoint*>(joint_);
    slider->EnableMotor(uses_motor_);
    slider->SetMotorSpeed(speed_);
    slider->SetMaxMotorForce(force_);
}
void SliderJoint2D::SetUsesMotor(bool uses) {
    uses_motor_ = uses;
    ApplyMotor();
}
void SliderJoint2D::SetSpeed(float speed) {
    speed_ = speed;
    ApplyMotor();
}
void SliderJoint2D::SetForce(float force) {
    force_ = force;
    ApplyMotor();
}

// ---- A hinge ----

b2Joint* HingeJoint2D::Tie(b2Body& other, b2Body& mine) {
    auto definition = Between<b2RevoluteJointDef>(other, mine, *this);
    definition.referenceAngle = mine.GetAngle() - other.GetAngle();
    definition.enableLimit = low || high;
    // With only `low` set, to -30, the hinge turns from about -0.52 radians up to one full turn.
    definition.lowerAngle = low.value_or(-360) / kToDegrees;
    definition.upperAngle = high.value_or(360) / kToDegrees;
    return Make(definition);
}

}  // namespace engine
