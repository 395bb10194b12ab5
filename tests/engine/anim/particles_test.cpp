/*
 * Launches coins at a purse and counts two signals: one per arriving particle and one at the end
 * of the flight. Further tests follow plain emission: how long an emitter counts as alive, loops,
 * curves over a particle's life and the trail of a moving emitter. The fixture's callbacks check
 * the order themselves, since all_arrived may come only when the arrival count equals the burst.
 * The counters belong to the fixture, so a test with several flights has to reset them.
 */
#include "engine/anim/particles.h"

#include "engine/core/engine_test.h"

using namespace engine;

namespace {

class ParticlesTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        Animated::SetHurry(Animated::Hurry::Nothing);
        coins = Object::Create("Coins")->Add<Particles>();
        purse = Object::Create("Purse");
        purse->SetPosition({300, 500, 0});
        coins->burst = 5;
        coins->arrived.Add(&guard, [this](Particle coin) {
            ++arrived;
            // The reference turns empty when a case destroys the purse. The coins still have to
            // arrive, but there is no place left to compare.
            if (purse) EXPECT_LT(Length(coin.position - purse->Position()), 0.01f);
        });
        coins->all_arrived.Add(&guard, [this] {
            EXPECT_EQ(arrived, coins->burst);
            ++flights;
        });
    }
    SubscriptionOwner guard;
    Particles* coins;
    Ref<Object> purse;
    int arrived = 0, flights = 0;
};

TEST_F(ParticlesTest, AFlightReportsEveryArrivalAndThenItsEnd) {
    const Async<void> flight = coins->FlyTo(purse);
    EXPECT_TRUE(coins->IsAlive());
    Loop::Step();
    EXPECT_EQ(coins->Live().size(), 5u);
    EXPECT_EQ(arrived, 0);
    purse->SetPosition({-200, 100, 0});  // the target may move during the flight
    ASSERT_TRUE(Loop::RunUntil([&] { return flights == 1; }, 60));
    EXPECT_TRUE(flight.IsDone());
    EXPECT_FALSE(coins->IsAlive());
}

TEST_F(ParticlesTest, EveryFlightEndsWithAllArrivals) {
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"a frame longer than the flight", [] { Loop::Step(100); }},
        {"animations are hurried", [] { Animated::SetHurry(Animated::Hurry::Everything); }},
        {"Arrive is called", [this] { coins->Arrive(); }},
        {"the emitter is hidden during the flight", [this] { coins->GetObject()->SetActive(false); }},
        {"the target is destroyed", [this] { purse->DestroyLater(0.1f); }},
        {"the emitter is hidden before the flight",
         [this] {
             coins->GetObject()->SetActive(false);
             // Hiding the emitter ends the flight that the loop below started, with its own
             // arrivals. The count starts over so that just the flight begun while hidden is
             // measured.
             arrived = flights = 0;
             coins->FlyTo(purse);
         }},
    };
    for (const auto& [what, happens] : cases) {
        SCOPED_TRACE(what);
        // Gives each case a new emitter and purse, and turns hurrying off again after the case
        // that switched it on.
        SetUp();
        arrived = flights = 0;
        const Async<void> flight = coins->FlyTo(purse);
        Loop::Step();
        happens();
        Loop::RunFrames(60);
        EXPECT_EQ(arrived, 5);
        EXPECT_EQ(flights, 1);
        EXPECT_TRUE(flight.IsDone());
    }
}

TEST_F(ParticlesTest, IsAliveIncludesChildren) {
    auto* sparks = Object::Create("Sparks", coins->GetObject())->Add<Particles>();
    sparks->burst = 0;
    sparks->rate = 20;
    sparks->duration = 2;
    coins->Play();
    // The coins themselves are gone within this time, while the child goes on emitting for 2
    // seconds.
    EXPECT_TRUE(Loop::RunUntil([&] { return !coins->IsAlive(false); }, 45));
    EXPECT_TRUE(coins->IsAlive());
    EXPECT_GT(sparks->Live().size(), 0u);
    coins->Stop();
    EXPECT_TRUE(coins->IsAlive());
    EXPECT_TRUE(Loop::RunUntil([&] { return !coins->IsAlive(); }, 45));
    coins->Play();
    Loop::Step();
    coins->Clear();
    EXPECT_FALSE(coins->IsAlive());
    EXPECT_EQ(arrived + flights, 0);
}

TEST_F(ParticlesTest, LoopsEmitUntilStopped) {
    coins->loop = true;
    coins->duration = 0.5f;
    coins->Play();
    Loop::RunFrames(300);
    EXPECT_TRUE(coins->IsAlive());
    coins->Stop();
    Loop::RunFrames(60);
    EXPECT_FALSE(coins->IsAlive());
}

TEST_F(ParticlesTest, ParticlesCanPlayOnAppearingAndDestroyTheirObject) {
    Object* object = Object::CreateInactive("Sparks");
    auto* sparks = object->Add<Particles>();
    sparks->plays = sparks->once = true;
    sparks->life_spread = sparks->size_spread = 0;
    sparks->sizes = Curve::Line(0, 1, 1, 3);
    sparks->colors = ColorGradient::Between({1, 0, 0}, {0, 0, 1, 0});
    const Ref<Object> kept = object;
    object->SetActive(true);
    // The size runs from 1 to 3 and the alpha from 1 to 0, so 2 and 0.5 mean that 0.4 seconds are
    // half of the particle's life. The 15 frames below take it past the end at 0.8.
    Loop::Step(0.4);
    ASSERT_EQ(sparks->Live().size(), 12u);
    const Particle& spark = sparks->Live()[0];
    EXPECT_NEAR(spark.size, 2, 0.01f);
    EXPECT_NEAR(spark.color.a, 0.5f, 0.01f);
    Loop::RunFrames(15);
    EXPECT_FALSE(kept);
}

TEST_F(ParticlesTest, EmittersUseDifferentRandomNumbers) {
    auto* others = Object::Create("Others")->Add<Particles>();
    coins->Play();
    others->Play();
    Loop::Step();
    EXPECT_NE(coins->Live()[0].velocity, others->Live()[0].velocity);
}

TEST_F(ParticlesTest, AFastEmitterLeavesAnEvenTrail) {
    coins->in_world = coins->loop = true;
    coins->burst = 0;
    coins->rate = 300;
    coins->duration = 10;
    coins->launch = 0;
    coins->Play();
    coins->GetObject()->SetPosition({300, 0});
    Loop::Step();
    ASSERT_GE(coins->Live().size(), 9u);
    // At 300 per second, a frame of 1/30 second emits about 10 particles over a way of 300, so
    // they lie about 30 apart and the sixth belongs near the middle.
    EXPECT_NEAR(coins->Live()[5].position.x, 150, 35);
}

}  // namespace
