#include "engine/physics/rigid_body.h"

#include "engine/core/engine_test.h"

using namespace engine;

namespace {

class RigidBodyTest : public EngineTest {
protected:
    static RigidBody2D* Add(const char* name, Vec3 place) {
        Object* object = Object::Create(name);
        object->SetPosition(place);
        return object->Add<RigidBody2D>();
    }
    static float Angle(const RigidBody2D* body) { return body->GetObject()->LocalAngles().z; }
};

}  // namespace

TEST_F(RigidBodyTest, ABoxFallsOntoAnEdgeAndTurnsUnlessItMayNot) {
    for (const bool freezes : {false, true}) {
        RigidBody2D* ledge = Add("Ledge", {0.4f, 0, 0});
        ledge->SetKind(BodyKind::Static);
        ledge->SetSize({0.5f, 0.1f});
        RigidBody2D* box = Add("Box", {0, 2, 5});
        box->SetFreezesRotation(freezes);
        Loop::RunFrames(10);
        EXPECT_LT(box->Velocity().y, -1);
        Loop::RunFrames(20);
        EXPECT_EQ(std::abs(Angle(box)) < 1, freezes);
        EXPECT_EQ(box->GetObject()->Position().z, 5);
        Loop::Restart();
    }
}

TEST_F(RigidBodyTest, ABodyGoesWhereItsObjectIsPut) {
    RigidBody2D* ball = Add("Ball", {0, 0, 0});
    ball->SetRadius(0.5f);
    ball->SetKind(BodyKind::Kinematic);
    ball->SetVelocity({3, 0});
    Loop::RunFrames(30);
    EXPECT_NEAR(ball->GetObject()->Position().x, 3, 0.1f);
    ball->GetObject()->SetPosition({-10, 4, 0});
    Loop::RunFrames(30);
    EXPECT_NEAR(ball->GetObject()->Position().x, -7, 0.1f);
    ball->GetObject()->SetActive(false);
    Loop::RunFrames(30);
    EXPECT_NEAR(ball->GetObject()->Position().x, -7, 0.1f);
}
