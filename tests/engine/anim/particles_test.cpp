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
            if (purse) EXPECT_LT(Length(coin.position - purse->Position()), 0.01f);
        });
        coins->all_arrived.Add(&guard, [this] {
            EXPECT_EQ(arrived, coins->burst);
            ++flights;
        });
    }
    Guard guard;
    Particles* coins;
    Ref<Object> purse;
    int arrived = 0, flights = 0;
};

TEST_F(ParticlesTest, AFlightReportsEveryArrivalThenAll) {
    const Async<void> flight = coins->FlyTo(purse);
    EXPECT_TRUE(coins->IsAlive());
    Loop::Step();
    EXPECT_EQ(coins->Live().size(), 5u);
    EXPECT_EQ(arrived, 0);
    purse->SetPosition({-200, 100, 0});  // it may move meanwhile
    ASSERT_TRUE(Loop::RunUntil([&] { return flights == 1; }, 60));
    EXPECT_TRUE(flight.IsDone());
    EXPECT_FALSE(coins->IsAlive());
}

TEST_F(ParticlesTest, AFlightEndsWhateverHappens) {
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"a frame longer than the flight", [] { Loop::Step(100); }},
        {"hurry", [] { Animated::SetHurry(Animated::Hurry::Everything); }},
        {"forced", [this] { coins->Arrive(); }},
        {"hidden on the way", [this] { coins->GetObject()->SetActive(false); }},
        {"the target goes", [this] { purse->DestroyLater(0.1f); }},
        {"hidden before",
         [this] {
             coins->GetObject()->SetActive(false);
             arrived = flights = 0;
             coins->FlyTo(purse);
         }},
    };
    for (const auto& [what, happens] : cases) {
        SCOPED_TRACE(what);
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

TEST_F(ParticlesTest, AliveIncludesChildren) {
    auto* sparks = Object::Create("Sparks", coins->GetObject())->Add<Particles>();
    sparks->burst = 0;
    sparks->rate = 20;
    sparks->duration = 2;
    coins->Play();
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

TEST_F(ParticlesTest, LoopsGoOnUntilStopped) {
    coins->loop = true;
    coins->duration = 0.5f;
    coins->Play();
    Loop::RunFrames(300);
    EXPECT_TRUE(coins->IsAlive());
    coins->Stop();
    Loop::RunFrames(60);
    EXPECT_FALSE(coins->IsAlive());
}

}  // namespace
