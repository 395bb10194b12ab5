/*
 * Checks bodies, colliders, zones, layers and joints by running the game loop and looking at where
 * objects end up. The tests set up objects, run a number of frames and compare positions with
 * values that follow from speeds, sizes and gravity. Thirty frames are one second here. A watcher
 * component records what the physics reports to its object.
 */
#include "engine/physics/rigid_body.h"

#include "engine/core/engine_test.h"
#include "engine/physics/collider.h"
#include "engine/physics/joint.h"

using namespace engine;

namespace {

class RigidBodyTest : public EngineTest {
protected:
    static RigidBody2D* Add(const char* name, Vec3 place, float radius = 0, Vec2 size = {1, 1}) {
        // The object stays inactive until the collider has its shape, so the body never takes part
        // with default sizes.
        Object* object = Object::CreateInactive(name);
        object->SetPosition(place);
        auto* collider = object->Add<Collider2D>();
        collider->radius = radius;
        collider->size = size;
        auto* body = object->Add<RigidBody2D>();
        object->SetActive(true);
        return body;
    }
    static float Angle(const RigidBody2D* body) { return body->GetObject()->LocalAngles().z; }
};

}  // namespace

TEST_F(RigidBodyTest, ABoxTiltsOnAnEdgeUnlessItsRotationIsFrozen) {
    for (const bool freezes : {false, true}) {
        // The ledge reaches from 0.15 to 0.65, so it hits the box only to the right of its centre
        // and makes it turn.
        RigidBody2D* ledge = Add("Ledge", {0.4f, 0, 0}, 0, {0.5f, 0.1f});
        ledge->SetKind(BodyKind::Static);
        RigidBody2D* box = Add("Box", {0, 2, 5});
        box->SetFreezesRotation(freezes);
        Loop::RunFrames(10);
        // After a third of a second the box is still falling, and it lands after about half a
        // second.
        EXPECT_LT(box->Velocity().y, -1);
        Loop::RunFrames(20);
        EXPECT_EQ(std::abs(Angle(box)) < 1, freezes);
        // Physics works in two dimensions and must leave the depth of an object as it was.
        EXPECT_EQ(box->GetObject()->Position().z, 5);
        Loop::Restart();
    }
}

TEST_F(RigidBodyTest, ABodyWithoutAColliderFallsAndCanBePushed) {
    auto* body = Object::Create("Carriage")->Add<RigidBody2D>();
    body->SetFreezesRotation(true);
    Loop::RunFrames(10);
    EXPECT_LT(body->Velocity().y, -1);
    body->Push({2, 0});
    Loop::RunFrames(1);
    // The push of 2 shows up as a speed of 2, and without a collider nothing slows the body down.
    EXPECT_NEAR(body->Velocity().x, 2, 0.01f);
}

TEST_F(RigidBodyTest, ABodyFollowsAnObjectThatCodeMoves) {
    RigidBody2D* ball = Add("Ball", {0, 0, 0}, 0.5f);
    ball->SetKind(BodyKind::Kinematic);
    ball->SetVelocity({3, 0});
    Loop::RunFrames(30);
    EXPECT_NEAR(ball->GetObject()->Position().x, 3, 0.1f);
    ball->GetObject()->SetPosition({-10, 4, 0});
    // The body goes on from its new place with its old speed: -10 + 3 in one second gives -7.
    Loop::RunFrames(30);
    EXPECT_NEAR(ball->GetObject()->Position().x, -7, 0.1f);
    // An inactive object has to stay where it is, although its body still has a speed.
    ball->GetObject()->SetActive(false);
    Loop::RunFrames(30);
    EXPECT_NEAR(ball->GetObject()->Position().x, -7, 0.1f);
}

namespace {

struct Watcher final : Component, IZoneHandler2D, IContactHandler2D, IJointBreakHandler2D {
    std::vector<std::string> inside;
    float hardest = 0;
    bool broke = false;
    void OnZoneEntered(Collider2D& other) override { inside.push_back(other.Name()); }
    void OnZoneLeft(Collider2D& other) override { std::erase(inside, other.Name()); }
    void OnContact(const Contact2D& contact) override {
        hardest = std::max(hardest, std::hypot(contact.speed.x, contact.speed.y));
    }
    void OnJointBreak(Joint2D&) override { broke = true; }
};

}  // namespace

TEST_F(RigidBodyTest, AZoneReportsWhatEntersAndLeaves) {
    RigidBody2D* zone = Add("Zone", {0, 0, 0}, 0, {2, 2});
    zone->SetKind(BodyKind::Static);
    // The zone is switched off while its collider and its watcher are set up, so it begins its
    // work with both in place.
    zone->GetObject()->SetActive(false);
    zone->Get<Collider2D>()->is_zone = true;
    auto* watcher = zone->GetObject()->Add<Watcher>();
    zone->GetObject()->SetActive(true);
    Add("Ball", {0, 3, 0}, 0.5f);
    EXPECT_TRUE(Loop::RunUntil([&] { return watcher->inside == std::vector<std::string>{"Ball"}; }, 60));
    EXPECT_TRUE(Loop::RunUntil([&] { return watcher->inside.empty(); }, 60));  // the ball falls through the zone
}

TEST_F(RigidBodyTest, AFloorLetsObjectsOfALayerPassThrough) {
    Object* floor = Object::CreateInactive("Floor");
    floor->Add<Collider2D>()->size = {10, 0.5f};
    // Bit 7 stands for layer 7, which the ghost is moved to below.
    floor->Get<Collider2D>()->lets_through.bits = 1u << 7;
    floor->SetActive(true);
    RigidBody2D *ghost = Add("Ghost", {-2, 2, 0}), *ball = Add("Ball", {2, 2, 0}, 0.5f);
    auto* watcher = ball->GetObject()->Add<Watcher>();
    ghost->GetObject()->SetLayer(7);
    Loop::RunFrames(60);
    EXPECT_LT(ghost->GetObject()->Position().y, -3);
    // The ball rests on the floor: half the thickness of 0.25 and a radius of 0.5 give 0.75.
    EXPECT_NEAR(ball->GetObject()->Position().y, 0.75f, 0.05f);
    // It has fallen from 2 to 0.75, so it hits the floor with about 4.95. The tolerance allows for
    // the steps of the simulation.
    EXPECT_NEAR(watcher->hardest, std::sqrt(2 * 9.81f * 1.25f), 0.4f);
    // The top of the ball is at 1.25. A circle around (2, 2) with radius 1 reaches down to 1 and
    // touches it, one with radius 0.5 ends at 1.5.
    EXPECT_EQ(Physics2D::InCircle({2, 2}, 1).size(), 1u);
    EXPECT_TRUE(Physics2D::InCircle({2, 2}, 0.5f).empty());
    // The new layer has to count for a ball that already lies on the floor, too.
    ball->GetObject()->SetLayer(7);
    Loop::RunFrames(60);
    EXPECT_LT(ball->GetObject()->Position().y, -3);
}

TEST_F(RigidBodyTest, AMotorDrivesASliderASpringKeepsItsLengthAndAHingeBreaks) {
    RigidBody2D* lift = Add("Lift", {0, 0, 0});
    auto* slider = lift->GetObject()->Add<SliderJoint2D>();
    // At 90 degrees the slider runs straight up, so the limits 0 and 2 are heights above the
    // start.
    slider->angle = 90;
    slider->low = 0, slider->high = 2;
    slider->SetUsesMotor(true);
    slider->SetSpeed(3);
    RigidBody2D* lamp = Add("Lamp", {0, -2, 0}, 0.3f);
    auto* spring = lamp->GetObject()->Add<SpringJoint2D>();
    spring->to = lift;
    spring->SetDistance(1.5f);
    spring->SetFrequency(4);
    Loop::RunFrames(90);
    // At a speed of 3 the lift needs less than a second, and then its upper limit holds it against
    // the motor.
    EXPECT_NEAR(lift->GetObject()->Position().y, 2, 0.05f);
    // The lamp hangs 1.5 below the lift, at 2 - 1.5 = 0.5.
    EXPECT_NEAR(lamp->GetObject()->Position().y, 0.5f, 0.1f);
    slider->SetUsesMotor(false);
    Loop::RunFrames(60);
    // Without the motor, gravity pulls the lift down to its lower limit.
    EXPECT_NEAR(lift->GetObject()->Position().y, 0, 0.05f);

    RigidBody2D* weight = Add("Weight", {8, 0, 0});
    auto* hinge = weight->GetObject()->Add<HingeJoint2D>();
    // The hinge sits 1 above the centre of the weight, which therefore hangs still right below it
    // and doesn't swing.
    hinge->anchor = {0, 1};
    hinge->break_force = 60;
    auto* watcher = weight->GetObject()->Add<Watcher>();
    Loop::RunFrames(30);
    EXPECT_NEAR(weight->GetObject()->Position().y, 0, 0.05f);
    // The hinge carries the resting weight, but this push away from it needs more than the force
    // of 60.
    weight->Push({0, -20});
    Loop::RunFrames(30);
    EXPECT_TRUE(watcher->broke);
    EXPECT_LT(weight->GetObject()->Position().y, -3);
}

TEST_F(RigidBodyTest, ABodyBelowAnotherInTheHierarchyMovesOnItsOwn) {
    RigidBody2D* cart = Add("Cart", {0, 0, 0});
    cart->SetKind(BodyKind::Kinematic);
    RigidBody2D* ball = Add("Ball", {5, 0, 0}, 0.5f);
    ball->GetObject()->SetParent(cart->GetObject());
    cart->SetVelocity({10, 0});
    Loop::RunFrames(30);
    EXPECT_NEAR(cart->GetObject()->Position().x, 10, 0.3f);
    // The ball has to fall by its own motion and not be held at the height of its parent.
    EXPECT_LT(ball->GetObject()->Position().y, -3);
    const float x = cart->GetObject()->Position().x;
    cart->MoveTo({x - 1, 0});
    Loop::RunFrames(2);
    // The cart has to stop at its target. Its earlier speed of 10 would carry it a third of a unit
    // further in each frame.
    EXPECT_NEAR(cart->GetObject()->Position().x, x - 1, 0.01f);
}
