// Components that show results: counters and skippable animations in a timeline, and flying coins.
#include "engine/anim/clip.h"
#include "engine/core/engine_test.h"
#include "ui/hud/skippable_animation.h"
#include "ui/hud/timeline_source_destination_particle_counter.h"
#include "ui/hud/transform_lerp.h"

using namespace game;
using engine::Director;
using engine::Object;
namespace Loop = engine::Loop;

class ResultFilmTest : public EngineTest {
protected:
    // The base SetUp comes first because objects can only be created in a running test engine.
    // Every test gets its own director, so the tracks of one test don't reach the next.
    void SetUp() override {
        EngineTest::SetUp();
        director = Object::Create("Film")->Add<Director>();
    }
    // Puts a new T on an object of its own and binds one track to it. A clip is written as {start,
    // duration}: {1, 2} covers the seconds 1 to 3.
    template <class T>
    T* AddToTimeline(const char* name, std::vector<engine::TimelineClip> clips) {
        T* target = Object::Create(name)->Add<T>();
        director->timeline.tracks.push_back({.binding = target, .clips = std::move(clips)});
        return target;
    }
    // Steps to this time of the timeline.
    void GoTo(double seconds) { Loop::Step(seconds - director->Time()); }

    Director* director;
};

TEST_F(ResultFilmTest, ACounterMovesItsAmountInSteps) {
    auto* counter = AddToTimeline<SourceDestinationRewardCounter>("Counter", {{1, 2}});
    // The arguments begin with source 500, destination 20, amount 100 and 4 steps. So each step
    // moves 100 / 4 = 25, and a clip of 2 seconds has room for one step every 0.5 seconds.
    counter->SetTimelineDrivenValues(500, 20, 100, 4, 1);
    const auto values = [&] { return std::pair(counter->SourceValue(), counter->DestinationValue()); };
    director->Play();
    GoTo(0.9);
    EXPECT_EQ(values(), std::pair(500, 20));
    GoTo(1.1);
    EXPECT_EQ(values(), std::pair(475, 20));  // the source has dropped, the destination rises later
    GoTo(1.55);
    EXPECT_EQ(values(), std::pair(450, 45));
    GoTo(3.1);
    EXPECT_EQ(values(), std::pair(400, 120));
    EXPECT_FALSE(director->IsPlaying());
}

TEST_F(ResultFilmTest, SkippingShowsTheFinalAmounts) {
    auto* counter = AddToTimeline<SourceDestinationRewardCounter>("Counter", {{1, 2}});
    counter->SetTimelineDrivenValues(500, 20, 100, 4, 3);
    auto* nothing = AddToTimeline<SourceDestinationRewardCounter>("Nothing", {{4, 5}});
    nothing->SetTimelineDrivenValues(0, 0, 0, 1, 1);
    director->Play();
    GoTo(1.1);
    // This jumps from 1.1 over the end of the first clip at 3, so most of its steps are never
    // played. The next frame must still show the full 20 + 100 = 120.
    director->SetTime(3.5);
    Loop::Step();
    EXPECT_EQ(counter->DestinationValue(), 120);
    GoTo(4.1);  // the second counter has nothing to show: the timeline jumps to the end of its clip
    // The clip {4, 5} ends at 4 + 5 = 9, which is also the end of the timeline, so one more frame
    // stops the director.
    EXPECT_EQ(director->Time(), 9);
    Loop::Step();
    EXPECT_FALSE(director->IsPlaying());
}

TEST_F(ResultFilmTest, CompletingAParticleCounterMovesTheWholeAmount) {
    auto* counter = Object::Create("Counter")->Add<TimelineSourceDestinationParticleCounter>();
    counter->SetValues(25, 100, 25, 10);
    counter->Activate();
    EXPECT_TRUE(counter->Active);
    // No frame has run since Activate, so the totals can't come from particles that have landed:
    // 25 - 25 = 0 and 100 + 25 = 125.
    counter->ForceComplete();
    EXPECT_EQ(std::pair(counter->SourceValue(), counter->DestinationValue()), std::pair(0, 125));
    EXPECT_FALSE(counter->Active);
}

TEST_F(ResultFilmTest, AClipPlaysOnceAndSkippingShowsItsEnd) {
    engine::ClipSet::Define("medal", R"({"clips": {
        "Idle": {}, "win": { "moves": [{ "move": "x", "from": 0, "to": 100, "for": 1 }] } }})");
    auto* medal = AddToTimeline<SkippableAnimation>("Medal", {{1, 2}});
    auto* animator = medal->GetObject()->Add<engine::Animator>();
    animator->SetClips("medal");
    medal->AnimatorComponent = animator;
    medal->ClipToPlay = "win";
    director->Play();
    GoTo(1.1);
    Loop::Step();
    EXPECT_EQ(animator->StateName(), "win");
    EXPECT_TRUE(medal->SkippingEnabled());  // no other clip overlaps
    // The move takes 1 second and has only just begun. Three frames couldn't bring it to 100, so x
    // can only be there if skipping jumps to the last pose.
    director->Skip();
    Loop::RunFrames(3);
    EXPECT_FLOAT_EQ(medal->GetObject()->WorldMatrix().origin.x, 100);

    // An inactive object has nothing to play, so on entering its clip the director goes straight
    // to the end, 1 + 2 = 3.
    medal->GetObject()->SetActive(false);
    director->Play();
    GoTo(1.1);
    EXPECT_EQ(director->Time(), 3);
}

TEST_F(ResultFilmTest, TransformLerpMovesAnObjectToItsDestination) {
    auto* carrier = Object::Create("Carrier")->Add<TransformLerp>();
    carrier->AnimatedObject = Object::Create("Coin");
    carrier->DestinationTransform = Object::Create("Purse");
    carrier->DestinationTransform->SetPosition({100, 0});
    carrier->Speed = 100;
    int arrived = 0;
    carrier->ObjectAtDestinationEvent.Add(carrier, [&](TransformLerp*) { ++arrived; });
    carrier->Start(carrier->LerpToDestination());
    // Fifteen frames are half a second, which at a speed of 100 makes 50 units. The tolerance of 5
    // leaves room for a frame more or less, about 3.3 units.
    Loop::RunFrames(15);
    EXPECT_NEAR(carrier->AnimatedObject->Position().x, 50, 5);
    Loop::RunFrames(17);
    EXPECT_EQ(arrived, 1);
    EXPECT_FALSE(carrier->AnimatedObject->ActiveSelf());
}
