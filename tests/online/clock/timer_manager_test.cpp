/*
 * Checks the game's clock and its timers against a server that runs in the same process. A test
 * puts an offset into `ahead`, which TimeServer adds to the real time in its reply, and Begin()
 * starts the clock with that reply. After that, time moves mainly through Step(), and Bell counts
 * the callbacks that have run. A correction takes two steps: change `ahead`, then call
 * ForceUpdateServerTime(). Tests that replace the device's clock put it back before they end.
 */
#include "online/clock/timer_manager.h"

#include "engine/base/log.h"
#include "engine/core/engine_test.h"
#include "online/clock/internal_manager.h"

using namespace game;
using engine::Object;
using engine::Loop::Step;

namespace {

// Counts from the start of year 1, not from 1970. It is exactly 738,425 days of 86,400 seconds, so
// StartOfDay() can be compared with it without rounding.
constexpr double kWednesday = 63'799'920'000;  // 2022-09-28 00:00

struct TimeServer final : ListenerHandlerComponent<IMessageHandler<MTime, MsgSender::Client>> {
    engine::Routine Handle(MTime::CMsg request) override {
        asked += request.ForceServerUpdate ? "now! " : "time ";
        // Delays the reply by a frame, so that a test can see the clock while it is still
        // starting.
        if (is_slow) co_await engine::NextFrame();
        Dispatcher::Send(MTime::SMsg{.CurrentTime = engine::Clock::RealNow() + ahead});
    }
    double ahead = kWednesday;
    bool is_slow = false;
    std::string asked;
};

struct Bell final : engine::Component {
    void Ring() { ++rings; }
    // Reading resets the count, so an extra call between two expectations would change the second
    // one.
    int Rings() { return std::exchange(rings, 0); }  // rings since the previous call
    int rings = 0;
};

class TimerManagerTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        server = Object::Create("Server")->Add<TimeServer>();
        bell = Object::Create("Bell")->Add<Bell>();
        clock = TimerManager::InternalManager::Instance();
    }
    // Needs no Step(), because the server replies at once unless is_slow is set.
    void Begin() {
        clock->Start(clock->Initialise());
        ASSERT_TRUE(TimerManager::IsInitialised());
    }
    // With `loops` at 0 the timer repeats until it is cleared.
    TimerManager::TimerHandle Ring(double seconds, int loops, bool ignore_corrections = false) {
        return TimerManager::AddTimer(seconds, loops, bell, &Bell::Ring, ignore_corrections);
    }

    TimeServer* server = nullptr;
    Bell* bell = nullptr;
    TimerManager::InternalManager* clock = nullptr;
};

}  // namespace

TEST_F(TimerManagerTest, ClockStartsWithTheServersTimeAndRunsInRealTime) {
    engine::SetDeviceClock([] { return engine::DateTime::From(2020, 1, 1); });
    Step(100);
    EXPECT_EQ(TimerManager::GetTime(), 0);
    EXPECT_EQ(TimerManager::UtcNow(), engine::DateTime::From(2020, 1, 1))
        << "the device's time must be used until the server has replied";

    server->is_slow = true;
    const engine::TaskHandle start = clock->Start(clock->Initialise());
    EXPECT_TRUE(start);
    Step();
    EXPECT_FALSE(start);
    const double begin = TimerManager::GetTime();
    // RealNow() is about 100 after the long step above, and the server adds kWednesday to it. The
    // tolerance covers the frame that the slow reply takes.
    EXPECT_NEAR(begin, kWednesday + 100, 1);

    engine::Clock::SetScale(0);  // as in a paused battle, which must not stop the clock
    Step(3);
    EXPECT_NEAR(TimerManager::GetTime(), begin + 3, 1e-3);
    EXPECT_EQ(server->asked, "time ");
    // Brings the time since the first request to about 5 seconds, past the four at which the next
    // one is due.
    Step(2);
    EXPECT_EQ(server->asked, "time time ") << "the server is asked every four seconds";
    engine::SetDeviceClock({});
}

TEST_F(TimerManagerTest, ClockIncludesTheTimeThatTheMachineWasAsleep) {
    Begin();
    const double before = TimerManager::GetTime();
    engine::Clock::AddTimeWithoutFrames(3);
    Step(0.25);
    EXPECT_DOUBLE_EQ(TimerManager::GetTime(), before + 3.25);
}

TEST_F(TimerManagerTest, TimerFromBeforeAReloadCanBeCleared) {
    Begin();
    const auto old = Ring(1, 1);
    // The handle now comes from a manager that is gone. Clearing it must empty it without relying
    // on the new manager to know the timer.
    MonoSingletonBase::ClearAllSingletons();
    TimerManager::InternalManager::Instance();
    TimerManager::ClearTimer(old);
    EXPECT_FALSE(old);
}

TEST_F(TimerManagerTest, DaysAndWeeksBeginAtMidnight) {
    // 12345 seconds is 03:25:45, which StartOfDay() has to drop.
    server->ahead = kWednesday + 12345;
    Begin();
    EXPECT_EQ(TimerManager::StartOfDay(), kWednesday);
    // Weeks begin on Sunday, three days before this Wednesday.
    EXPECT_EQ(TimerManager::StartOfWeek(), kWednesday - 3 * 86400);
    EXPECT_EQ(TimerManager::GetDateTimeUTCInDouble(-1), kWednesday - 86400);
    // One second into the Sunday after, where an error at the boundary would give the previous
    // week.
    server->ahead = kWednesday + 4 * 86400 + 1;
    TimerManager::ForceUpdateServerTime();
    EXPECT_EQ(TimerManager::StartOfWeek(), TimerManager::StartOfDay()) << "it is Sunday";
    EXPECT_EQ(server->asked, "time now! ");
}

TEST_F(TimerManagerTest, TimersRepeatButFireOnlyOnceAFrame) {
    Begin();
    TimerManager::TimerHandle always = Ring(1, 0), thrice = Ring(1, 3), at_once = Ring(0, 1);
    // Ids count from 0 in the order of adding, so the second timer has 1.
    EXPECT_EQ(thrice.HandleId(), 1);
    Step(0.5);
    // The timer with a delay of 0 fires on the next frame, not inside AddTimer().
    EXPECT_EQ(bell->Rings(), 1);
    EXPECT_FALSE(at_once);
    Step(10);
    // Ten periods have passed in one frame, but `always` and `thrice` ring once each. Missed
    // periods are not made up for.
    EXPECT_EQ(bell->Rings(), 2);
    EXPECT_EQ(TimerManager::GetTimeRemaining(always), 1) << "the next period is a full one";
    Step(1);
    Step(1);
    EXPECT_EQ(bell->Rings(), 4);
    EXPECT_FALSE(thrice.IsValid());

    EXPECT_EQ(Ring(5, 1).HandleId(), 1) << "the id is reused, and the old handle must stay empty";
    TimerManager::ClearTimer(thrice);
    EXPECT_EQ(TimerManager::GetTimeRemaining(thrice), 0);
    TimerManager::PauseTimer(always);
    // `always` is paused, so the one ring comes from the new 5 second timer. It would be missing
    // if clearing the old handle had removed the timer that now has its id.
    Step(5);
    EXPECT_EQ(bell->Rings(), 1);
    EXPECT_TRUE(TimerManager::IsTimerPaused(always));
    TimerManager::UnpauseTimer(always);
    Step(0.25);
    EXPECT_EQ(TimerManager::GetTimeElapsed(always), 0.25) << "the timer continues where it was paused";
    TimerManager::ClearTimer(always);
    EXPECT_FALSE(always);
    Step(5);
    EXPECT_EQ(bell->Rings(), 0);
    EXPECT_THROW(Ring(-1, 1), std::invalid_argument);
    EXPECT_THROW(Ring(1, -1), std::invalid_argument);
}

TEST_F(TimerManagerTest, TimersAreAdjustedWhenTheClockIsCorrected) {
    Begin();
    const auto moment = TimerManager::AddTimerAtSpecifiedTime(kWednesday + 60, bell, &Bell::Ring);
    // A moment in the past gives an empty handle and no ring.
    EXPECT_FALSE(TimerManager::AddTimerAtSpecifiedTime(kWednesday - 1, bell, &Bell::Ring)) << "that time is over";
    // Has no effect, because this timer is bound to a moment on the clock and not to a duration.
    TimerManager::PauseTimer(moment);
    EXPECT_FALSE(TimerManager::IsTimerPaused(moment));
    const auto moved = Ring(30, 1), unmoved = Ring(30, 1, true);

    server->ahead += 1.5;
    TimerManager::ForceUpdateServerTime();
    EXPECT_EQ(TimerManager::GetTimeRemaining(moved), 30) << "small corrections are ignored";
    server->ahead = kWednesday + 20;
    TimerManager::ForceUpdateServerTime();
    // The whole 20 seconds count, including the 1.5 that were ignored before: 30 - 20 = 10. The
    // timer for a fixed moment has 60 - 20 = 40 left.
    EXPECT_EQ(TimerManager::GetTimeRemaining(moved), 10);
    EXPECT_EQ(TimerManager::GetTimeRemaining(unmoved), 30);
    EXPECT_EQ(TimerManager::GetTimeRemaining(moment), 40);
    // Jumps 50 seconds further, past the end of both `moved` and `moment`, so the next frame rings
    // twice.
    server->ahead = kWednesday + 70;
    TimerManager::ForceUpdateServerTime();
    Step();
    EXPECT_EQ(bell->Rings(), 2);
    EXPECT_FALSE(moment);
    EXPECT_TRUE(unmoved);

    engine::SetDeviceClock([] { return engine::DateTime::From(1970, 1, 2); });
    EXPECT_EQ(TimerManager::GetTimeUTCEpoch(), 86'400) << "the device's own time is never corrected";
    engine::SetDeviceClock({});
}

TEST_F(TimerManagerTest, CallbacksCanChangeTimersAndThrow) {
    Begin();
    TimerManager::TimerHandle first, next;
    // Added first, so its exception comes before the other callback, which must still run.
    const auto broken = TimerManager::AddTimer(1, 1, bell, [] { throw std::runtime_error("out of order"); });
    first = TimerManager::AddTimer(1, 1, bell, [&] {
        // Frees id 1 while its own callback is running, and the next line takes that id again.
        // When the callback returns, the manager must not end the new timer in place of the old
        // one.
        TimerManager::ClearTimer(first);
        next = Ring(1, 1);
        EXPECT_EQ(next.HandleId(), 1);
    });
    Bell* other = Object::Create("Other")->Add<Bell>();
    const auto orphan = TimerManager::AddTimer(1, 0, other, &Bell::Ring);
    // A paused timer doesn't fire, so this checks that the owner's end is noticed without a ring.
    TimerManager::PauseTimer(orphan);
    other->GetObject()->Destroy();
    engine::LogCapture log;
    Step(1);
    EXPECT_TRUE(log.Has("out of order"));
    EXPECT_FALSE(broken);
    EXPECT_FALSE(orphan) << "a timer ends with its owner";
    EXPECT_TRUE(next) << "the new timer has the id of the cleared one, and stays";
    Step(1);
    EXPECT_EQ(bell->Rings(), 1);

    // A reload destroys the clock and all its timers.
    const auto lost = Ring(1, 1);
    clock->ClearInstance();
    Step(1);
    EXPECT_FALSE(lost);
    EXPECT_EQ(bell->Rings(), 0);
    // Without a manager, adding a timer returns an empty handle, and the time reads 0.
    EXPECT_FALSE(Ring(1, 1));
    EXPECT_EQ(TimerManager::GetTime(), 0);
}
