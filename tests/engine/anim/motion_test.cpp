/*
 * Drives one card through movements, fades, arrivals, a hurried coroutine and a stage zoom, and
 * compares its place and alpha after a set number of frames. A test starts a motion, advances the
 * loop, then looks at the object and at the Async handle that the motion returned. The frame
 * counts rely on 30 frames per second, so 15 frames are half a second. The stored local position
 * and the pose laid over it are checked separately, since temporary movements may change only what
 * is shown.
 */
#include "engine/anim/motion.h"

#include "engine/anim/animated.h"
#include "engine/anim/arrival.h"
#include "engine/anim/skeleton.h"
#include "engine/anim/stage.h"
#include "engine/core/engine_test.h"
#include "engine/core/sequence.h"

using namespace engine;

namespace {

// A component with one number that Motion::Change reads and writes through its accessors. Its
// extent reaches from -50 to 50 on both axes, which gives the card the lower edge that the squash
// test measures.
class Bar : public Component {
public:
    float Filled() const { return filled_; }
    void SetFilled(float filled) { filled_ = filled; }
    const Rect* Extent() const override { return &room_; }

private:
    float filled_ = 0;
    Rect room_{-50, -50, 100, 100};
};

class MotionTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        // The setting is static, so a value left by an earlier test could otherwise end motions
        // early.
        Animated::SetHurry(Animated::Hurry::Nothing);
        card = Object::Create("Card");
        bar = card->Add<Bar>();
    }
    float X() const { return card->LocalPosition().x; }
    Vec3 Shown(Vec3 point = {}) const { return card->LocalMatrix() * point; }

    Object* card;
    Bar* bar;
};

TEST_F(MotionTest, MotionsEndWithTheirTargetValue) {
    const Async<void> there = Motion::Move(card, {300, 60}, {1, Ease::Linear, 0.5f});
    Motion::Change(bar, &Bar::Filled, &Bar::SetFilled, 0.8f, 0.5f);
    Motion::Fade(card, 0.5f, 0.2f);
    Loop::RunFrames(15);
    EXPECT_FLOAT_EQ(X(), 0);  // the delay ends now
    Loop::RunFrames(15);
    EXPECT_NEAR(X(), 150, 1);
    EXPECT_FLOAT_EQ(bar->Filled(), 0.8f);
    EXPECT_FLOAT_EQ(card->PoseAlpha(), 0.5f);
    EXPECT_FALSE(there.IsDone());
    Loop::RunFrames(16);
    EXPECT_TRUE(there.IsDone());
    EXPECT_EQ(card->LocalPosition(), Vec3(300, 60));
}

TEST_F(MotionTest, ANewMotionReplacesTheOldOneOfTheSameKind) {
    const Async<void> first = Motion::Move(card, {300, 0}, {1, Ease::Linear});
    // A different kind of motion, which has to survive the second Move. It lasts 60 frames, and
    // the test ends after 31.
    const Async<void> other = Motion::Scale(card, {2, 2}, 2);
    Loop::RunFrames(15);
    const Async<void> second = Motion::Move(card, {0, 0}, {0.5f, Ease::Linear});
    EXPECT_TRUE(first.IsDone());
    EXPECT_NEAR(X(), 150, 1);  // the second movement begins here, without a jump
    Loop::RunFrames(16);
    EXPECT_TRUE(second.IsDone());
    EXPECT_FLOAT_EQ(X(), 0);
    EXPECT_FALSE(other.IsDone());
}

TEST_F(MotionTest, TemporaryMovementsAddUpAndLeaveNothingBehind) {
    card->SetLocalPosition({10, 0, 0});
    // The pose is stored under its owner, here the test, so that an empty pose under the same key
    // can remove it at the end.
    card->SetPose(this, {.offset = {0, 5}, .scale = {1, 2}});
    Motion::Recoil(card, {40, 0}, 0.3f);
    Motion::Squash(card, 0.2f, 0.5f);
    Loop::RunFrames(2);
    // Two frames into the recoil of 40, the card is shown more than 20 to the right of its stored
    // x of 10, while that stored x stays the same.
    EXPECT_GT(Shown().x, 30);
    EXPECT_FLOAT_EQ(X(), 10);
    // The pose above doubles the card's height, so its lower edge is at -100. The squash must leave it there.
    EXPECT_NEAR(Shown({0, -50}).y - 5, -100, 3);
    Loop::RunFrames(20);
    EXPECT_EQ(Shown(), Vec3(10, 5));
    card->SetPose(this, {});
    EXPECT_EQ(card->LocalMatrix().up, Vec3(0, 1));
}

TEST_F(MotionTest, MotionsEndWhenTheirObjectIsHiddenOrDestroyed) {
    const Async<void> hidden = Motion::Move(card, {300, 0}, 1);
    Loop::RunFrames(2);
    card->SetActive(false);
    // The motion notices the hidden object in the next step, then jumps to its target of 300
    // rather than stopping part of the way.
    Loop::Step();
    EXPECT_TRUE(hidden.IsDone());
    EXPECT_FLOAT_EQ(X(), 300);
    EXPECT_TRUE(Motion::Move(card, {100, 0}, 1).IsDone());
    EXPECT_FLOAT_EQ(X(), 100);
    card->SetActive(true);
    // The callback fails the test if the tween still calls it once the card is destroyed. The
    // handle must end all the same, or awaiting code would never resume.
    const Async<void> gone = Motion::Tween(card, "count", 1, [this](float) { EXPECT_TRUE(card->Exists()); });
    Motion::Arrive(card);
    card->Destroy();
    EXPECT_TRUE(Motion::Leave(Ref<Bar>()).IsDone());  // without a target, it mustn't find the destroyed card's motion
    Loop::Step();
    EXPECT_TRUE(gone.IsDone());
    EXPECT_TRUE(Motion::Punch(Ref<Bar>()).IsDone());
}

TEST_F(MotionTest, ARepeatedMovementDoesntCountAsMoving) {
    Motion::Repeat(card, "float", 1, [](float way) { return Pose{.offset = {0, way}}; });
    EXPECT_FALSE(Motion::FindMoving());
    Motion::Hop(card);
    EXPECT_EQ(Motion::FindMoving(), card);
    Loop::RunFrames(20);
    EXPECT_FALSE(Motion::FindMoving());
}

TEST_F(MotionTest, AFlightFollowsAMovingTarget) {
    Object* far = Object::Create("Far");
    // The parent's scale of 2 makes the coin's local and world coordinates differ, so a flight
    // that mixed them up would miss the card.
    far->SetLocalScale({2, 2, 1});
    Object* coin = Object::Create("Coin", far);
    coin->SetLocalPosition({500, 500});
    const Async<void> flight = Motion::FlyTo(coin, card, 80, 0.5f);
    Loop::RunFrames(5);
    card->SetLocalPosition({-300, 40});
    Loop::RunFrames(12);
    EXPECT_TRUE(flight.IsDone());
    EXPECT_NEAR(Distance(coin->Position(), card->Position()), 0, 0.01f);
}

TEST_F(MotionTest, AFallingObjectAcceleratesAndIsSquashedOnLanding) {
    card->SetLocalPosition({20, 1000});
    const Async<void> landed = Motion::Fall(card, {20, 0}, 0, 2000);  // the fall takes a second
    Loop::RunFrames(15);
    // Half a second covers 2000 * 0.5 * 0.5 / 2 = 250, which leaves 750. The speed is then 1000
    // per second, so the tolerance of 40 is slightly more than one frame's way.
    EXPECT_NEAR(card->LocalPosition().y, 750, 40);
    EXPECT_GT(card->LocalMatrix().up.y, 1);
    Loop::RunFrames(16);
    EXPECT_TRUE(landed.IsDone());
    EXPECT_EQ(card->LocalPosition().y, 0);
    EXPECT_LT(card->LocalMatrix().up.y, 1);
    Loop::RunFrames(15);
    EXPECT_EQ(card->LocalMatrix().up.y, 1);
}

TEST_F(MotionTest, ChildrenArriveOneAfterAnotherAndMayReturnWhileTheyLeave) {
    Object* list = Object::CreateInactive("List");
    for (const char* name : {"First", "Second", "Third"}) Object::Create(name, list);
    const Async<void> there = Motion::ArriveInTurn(list);
    EXPECT_TRUE(list->ActiveInHierarchy());
    // The rows are invisible from the call itself, before any frame, so they can't flash up at
    // full alpha first.
    for (const Object* row : list->Children()) EXPECT_EQ(row->PoseAlpha(), 0);
    Loop::RunFrames(5);
    EXPECT_GT(list->Children()[0]->PoseAlpha(), list->Children()[2]->PoseAlpha());
    EXPECT_TRUE(Loop::RunUntil([&] { return there.IsDone(); }, 20));
    for (const Object* row : list->Children()) EXPECT_EQ(row->LocalMatrix().origin, Vec3());

    // The player reopens the list while it is still leaving.
    Motion::LeaveInTurn(list);
    Loop::RunFrames(5);
    const float half = list->Children()[0]->PoseAlpha();
    Motion::ArriveInTurn(list);
    EXPECT_FLOAT_EQ(list->Children()[0]->PoseAlpha(), half);
    Loop::RunFrames(30);
    // The interrupted leaving would have hidden the list at its end; the new arrival has to cancel
    // that too.
    EXPECT_TRUE(list->ActiveSelf());

    const Async<void> left = Motion::LeaveInTurn(list);
    EXPECT_TRUE(Loop::RunUntil([&] { return left.IsDone(); }, 15));
    EXPECT_FALSE(list->ActiveSelf());
    // The rows have their full alpha back once the list is inactive, so leaving doesn't make them
    // invisible for good.
    EXPECT_EQ(list->Children()[0]->PoseAlpha(), 1);
}

TEST_F(MotionTest, AnArrivalComponentAnimatesItsObjectEvenWhilePaused) {
    card->SetActive(false);
    auto* arrival = card->Add<Arrival>();
    arrival->in_turn = false;
    const Clock::TimeFactor paused(0);  // a pause menu must also arrive and leave
    card->SetActive(true);
    EXPECT_EQ(card->PoseAlpha(), 0);
    Loop::RunFrames(15);
    EXPECT_EQ(card->PoseAlpha(), 1);
    EXPECT_TRUE(CallMethod(*arrival, "Leave"));
    Loop::RunFrames(10);
    EXPECT_FALSE(card->ActiveSelf());
    Object::Create("Row", card);
    arrival->in_turn = true;
    card->SetActive(true);
    Loop::RunFrames(15);
    arrival->Leave();
    Loop::RunFrames(10);
    EXPECT_FALSE(card->ActiveSelf());
}

// ---- Hurrying a sequence ----

class Show : public Component {
public:
    Routine Run() {
        co_await Motion::Move(GetObject(), {100, 0}, 2);
        Start(Twinkle());
        Motion::Fade(GetObject(), 0.5f, 5);
        co_await Seconds(3);
        co_await Get<Skeleton>()->Set("hop");
        co_await Count();
        ended = true;
    }
    Routine Count() {
        for (int i = 0; i < 5; ++i) {
            co_await RealSeconds(1);
            ++counted;
        }
    }
    Routine Twinkle() {
        for (;;) {
            co_await Seconds(1);
            ++twinkles;
        }
    }
    int counted = 0, twinkles = 0;
    bool ended = false;
};

TEST_F(MotionTest, AHurriedSequenceSkipsItsPausesAndMotions) {
    ClipSet::Define("hopper", R"({"clips": {"idle": {"length": 1, "loop": true}, "hop": {"length": 4}}})");
    card->Add<Skeleton>()->SetClips("hopper");
    auto* show = card->Add<Show>();
    const Async<void> apart = Motion::Scale(card, {2, 2}, 3);  // not a part of the sequence
    Sequence running(show, show->Run());
    Loop::RunFrames(10);
    EXPECT_GT(X(), 0);
    running.Hurry();
    ASSERT_TRUE(Loop::RunUntil([&] { return !running; }, 15));
    EXPECT_TRUE(show->ended);
    EXPECT_FLOAT_EQ(X(), 100);
    EXPECT_EQ(show->counted, 5);
    EXPECT_FLOAT_EQ(card->PoseAlpha(), 0.5f);
    EXPECT_FALSE(apart.IsDone());
    running.Hurry();
    // An endless task that the sequence has started continues at its normal pace.
    const int before = show->twinkles;
    // 62 frames are just over two seconds, so about two twinkles are due; a hurried loop would add
    // far more.
    Loop::RunFrames(62);
    EXPECT_NEAR(show->twinkles - before, 2, 1);
}

// ---- The stage ----

TEST_F(MotionTest, AStageZoomsInAndShakesWhileTheGameStopsForAHit) {
    auto* stage = card->Add<Stage>();
    Object* field = Object::Create("Field", card);
    field->Add<StageLayer>();
    Object* hero = Object::Create("Hero", field);
    hero->SetLocalPosition({200, 100});
    const Async<void> near = stage->Focus(hero, 2, 0.2f);
    Loop::RunFrames(8);
    EXPECT_TRUE(near.IsDone());
    EXPECT_EQ(hero->WorldMatrix().origin, Vec3(200, 100));  // the focus stays in place; everything else moves away
    // At a zoom of 2 around the hero, a point 200 to its left ends up 400 to its left: 200 - 400 =
    // -200.
    EXPECT_EQ(field->WorldMatrix() * Vec3(0, 100), Vec3(-200, 100));

    stage->Shake(0.8f);
    Clock::Slow(0, 0.2f);
    Loop::RunFrames(2);
    EXPECT_GT(Distance(hero->WorldMatrix().origin, Vec3(200, 100)), 1);
    Loop::RunFrames(20);
    EXPECT_EQ(hero->WorldMatrix().origin, Vec3(200, 100));
    stage->Release(0.2f);
    Loop::RunFrames(8);
    EXPECT_EQ(field->WorldMatrix() * Vec3(7, 7), Vec3(7, 7));
}

}  // namespace
