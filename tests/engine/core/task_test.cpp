/*
 * Starts coroutines as tasks of a component, steps the loop by hand and follows them through a
 * string. Start() runs a task up to its first wait, and later parts run within Loop::Step(). The
 * coroutines write words as they go, and a Mark writes one when their locals are freed, so the
 * text shows both how far a task came and when it was released. Routines belong to a component and
 * end with it, while Asyncs run without an owner and pass on values or errors.
 */
#include "engine/core/task.h"

#include <thread>

#include "engine/base/log.h"
#include "engine_test.h"

using namespace engine;

namespace {

struct Host : Component {};

// Writes down when a task's locals are destroyed.
struct Mark {
    std::string& story;
    const char* word;
    ~Mark() { story += word; }
};

class TaskTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        // Created after the restart, so that it belongs to the fresh engine.
        host = Object::Create("Host")->Add<Host>();
    }
    Host* host = nullptr;
    // A member rather than a local of each test: it lives through TearDown(), so tasks that are
    // still waiting then keep a valid reference.
    std::string story;
};

Routine Say(std::string& story, const char* word) {
    story += word;
    co_return;
}

Routine Steps(std::string& story) {
    story += "a";
    co_await NextFrame();
    story += "b";
}

}  // namespace

TEST_F(TaskTest, StartRunsToTheFirstWaitAndHandlesOfEndedTasksAreFalse) {
    TaskHandle task = host->Start(Steps(story));
    EXPECT_EQ(story, "a");
    EXPECT_TRUE(task);
    Loop::Step();
    EXPECT_EQ(story, "ab");
    EXPECT_FALSE(task);
    // The task has already ended when Start() returns, so there is nothing left for a handle to
    // refer to.
    EXPECT_FALSE(host->Start(Say(story, "c")));
    // Stopping through the handle of an ended task is allowed.
    task.Stop();
}

namespace {
Routine StopsAll(Host* host, std::string& story) {
    Mark mark{story, "."};
    host->StopAllTasks();
    story += "still here";
    // Started after the stop, so it isn't affected: it writes "a" now and "b" in the next frame,
    // between which the old task releases its Mark with ".".
    host->Start(Steps(story));
    co_await Until([] { return true; });  // a stopped task ends here, although this wait is over at once
    story += "never";
}
}  // namespace

TEST_F(TaskTest, TaskThatStopsAllTasksOfItsOwnerRunsToItsNextWait) {
    host->Start(StopsAll(host, story));
    EXPECT_EQ(story, "still herea.");
    Loop::Step();
    EXPECT_EQ(story, "still herea.b");
}

namespace {
Routine StopsParent(TaskHandle& parent, std::string& story) {
    // The handle is assigned only after Start() has returned, so the child has to wait a frame
    // before it can use it.
    co_await NextFrame();
    // Frees the parent's locals at once, which puts "released " before "child ". The running child
    // must not be freed along with the parent that awaits it.
    parent.Stop();
    story += "child ";
    co_await NextFrame();
    story += "ends";
}
Routine Parent(TaskHandle& self, std::string& story) {
    Mark mark{story, "released "};
    co_await StopsParent(self, story);
    story += "never";
}
Routine WaitsFor(TaskHandle other, std::string& story) {
    Mark mark{story, "released "};
    co_await other;
    story += "on";
}
Routine Forever() {
    co_await Until([] { return false; });
}
}  // namespace

TEST_F(TaskTest, ChildRunsOnAfterStoppingItsWaitingParent) {
    TaskHandle parent;
    parent = host->Start(Parent(parent, story));
    Loop::RunFrames(3);
    EXPECT_EQ(story, "released child ends");
}

TEST_F(TaskTest, StoppingATaskStopsTheTasksThatWaitForIt) {
    TaskHandle endless = host->Start(Forever());
    TaskHandle waiter = host->Start(WaitsFor(endless, story));
    // The waiter could never go on after this, so it is stopped as well and its "on" doesn't come.
    endless.Stop();
    EXPECT_EQ(story, "released ");
    EXPECT_FALSE(waiter);
}

namespace {
Routine WaitsForItsParent(const TaskHandle* parent, std::string& story) {
    Mark mark{story, "child "};
    co_await NextFrame();
    // Closes the circle: the parent waits for this child, and the child for its parent. The
    // pointer is followed a frame late, when the test has filled in the handle.
    co_await *parent;
}
Routine Parent(const TaskHandle* self, std::string& story) {
    Mark mark{story, "parent "};
    co_await WaitsForItsParent(self, story);
}
}  // namespace

TEST_F(TaskTest, TasksThatWaitForEachOtherAreStoppedTogether) {
    TaskHandle parent;
    parent = host->Start(Parent(&parent, story));
    Loop::RunFrames(2);
    EXPECT_TRUE(parent);
    // Has to free each of the two just once although each leads to the other; the inner task goes
    // first.
    parent.Stop();
    EXPECT_EQ(story, "child parent ");
}

TEST_F(TaskTest, TasksEndWhenTheirObjectBecomesInactive) {
    Object* parent = Object::Create("Parent");
    host->GetObject()->SetParent(parent);
    host->Start(Steps(story));
    host->SetEnabled(false);  // doesn't stop the component's tasks
    parent->SetActive(false);
    // Say() ends at once, so its handle would be false in any case. What shows the refusal is that
    // "refused" doesn't turn up in `story`.
    EXPECT_FALSE(host->Start(Say(story, "refused")));
    parent->SetActive(true);
    // Being active again doesn't revive the stopped task, so "b" is missing.
    Loop::Step();
    EXPECT_EQ(story, "a");

    LogCapture log;
    Ref<Host> gone = host;
    host->GetObject()->Destroy();
    // The component itself exists until the next step and can still be called, though a Ref to it
    // is already null.
    EXPECT_FALSE(host->Start(Say(story, "refused")));
    EXPECT_TRUE(log.Has("refused"));
    EXPECT_FALSE(gone);
}

namespace {
Task<int> One() {
    co_return 1;
}
Routine Sum(int count, int& sum) {
    for (int i = 0; i < count; ++i) sum += co_await One();
}
}  // namespace

TEST_F(TaskTest, AwaitingManyChildrenThatEndAtOnceUsesNoFramesAndNoStack) {
    int sum = 0;
    // No step follows, so all awaits must finish within Start(). If each resumption nested in the
    // one before, 100,000 of them would exhaust the stack.
    host->Start(Sum(100000, sum));
    EXPECT_EQ(sum, 100000);
}

namespace {
// Takes the signal by value, so a copy must share its state with the original that the test sets.
Routine Awaits(Signal signal, std::string& story, const char* word) {
    co_await signal;
    story += word;
}
}  // namespace

TEST_F(TaskTest, SettingASignalResumesWaitersOnlyAfterTheCall) {
    Signal door;
    host->Start(Awaits(door, story, "a"));
    host->Start(Awaits(door, story, "b"));
    door.Set();
    EXPECT_EQ(story, "");
    Loop::Step();
    EXPECT_EQ(story, "ab");

    // An automatic signal lets one waiter through for each Set(), so "d" must still wait after two
    // frames.
    Signal turnstile(Signal::Mode::Automatic);
    host->Start(Awaits(turnstile, story, "c"));
    host->Start(Awaits(turnstile, story, "d"));
    std::thread([&] { turnstile.Set(); }).join();
    Loop::RunFrames(2);
    EXPECT_EQ(story, "abc");
    turnstile.Set();
    // The first call is used up by "d"; this one finds no waiter and leaves the signal set.
    turnstile.Set();
    Loop::Step();
    EXPECT_EQ(story, "abcd");
    EXPECT_TRUE(turnstile.IsSet());
}

namespace {
Routine Timed(std::string& story) {
    co_await Seconds(0.1f);
    story += "scaled ";
}
Routine Unpaused(std::string& story) {
    co_await RealSeconds(0.1f);
    story += "real ";
    // The condition never holds, so the wait ends at its limit of 1 s and gives false.
    const bool held = co_await UntilOrTimeout(1, [] { return false; });
    story += held ? "held " : "timed out ";
}
}  // namespace

TEST_F(TaskTest, PausingTheGameStopsOnlyScaledWaits) {
    Clock::SetScale(0);
    host->Start(Timed(story));
    host->Start(Unpaused(story));
    Loop::RunFrames(10);
    EXPECT_EQ(story, "real ");
    Clock::SetScale(1);
    Loop::RunFrames(4);
    EXPECT_EQ(story, "real scaled ");
    Loop::RunFrames(30);
    EXPECT_EQ(story, "real scaled timed out ");
}

namespace {
Async<int> Later(int value) {
    co_await NextFrame();
    if (value < 0) throw std::runtime_error("negative");
    co_return value;
}
Routine Collects(Host* host, std::string& story) {
    // Both start here and wait side by side, before anything awaits them.
    Async<int> one = Later(1), two = Later(2);
    co_await All(one, two, host->Start(Steps(story)));
    // Awaiting an Async that is already complete gives its value: 1 + 2 = 3.
    story += std::to_string(co_await one + co_await two);
    try {
        co_await Later(-1);
    } catch (const std::exception& error) {
        story += error.what();
    }
}
Routine Fails() {
    co_await NextFrame();
    throw std::runtime_error("no such card");
}
Routine WaitsForFailure() {
    co_await Fails();
}
Routine Rescues(std::string& story) {
    try {
        co_await WaitsForFailure();
    } catch (const std::exception& error) {
        story += error.what();
    }
}
}  // namespace

TEST_F(TaskTest, ValuesAndErrorsReachTheAwaitingTask) {
    host->Start(Collects(host, story));
    Loop::RunFrames(3);
    EXPECT_EQ(story, "ab3negative");
    story.clear();

    LogCapture log;
    host->Start(Rescues(story));
    Loop::RunFrames(2);
    EXPECT_EQ(story, "no such card");
    EXPECT_TRUE(log.Has("A task of 'Host' failed: no such card"));
    // The error passes through WaitsForFailure() and is caught in Rescues(), but is logged only
    // where it first arose.
    EXPECT_EQ(log.Count(LogLevel::Error), 1) << "the task that waited failed with the same error";

    // The result is dropped, so the log is the only place where its failure can show.
    Later(-2);
    Loop::RunFrames(2);
    EXPECT_TRUE(log.Has("An operation that nothing awaited has failed: negative"));
}

namespace {
Async<int> Read(const Async<int>* member) {
    co_return co_await *member;
}
Routine WaitsForEver(std::string& story) {
    Mark mark{story, "freed"};
    // An empty Async never completes, so All() waits until the task is stopped.
    co_await All(CompletedAsync(), Async<void>());
    story += "never";
}
}  // namespace

TEST_F(TaskTest, AwaitedAsyncOutlivesItsOwnerAndAnEmptyOneNeverCompletes) {
    auto member = std::make_unique<Async<int>>();
    const Completion<int> loading;
    *member = loading.Get();
    // Read() runs to its wait right here. Then its source is emptied and deleted, so the wait
    // itself must keep the shared state alive for the 7 to arrive.
    const Async<int> read = Read(member.get());
    *member = {};
    member = nullptr;
    loading.Complete(7);
    Loop::Step();
    ASSERT_TRUE(read.IsDone());
    EXPECT_EQ(read.Result(), 7);

    host->Start(WaitsForEver(story));
    Loop::RunFrames(2);
    host->StopAllTasks();
    EXPECT_EQ(story, "freed");
}

namespace {
Async<void> Endless(std::string& story) {
    Mark mark{story, "freed"};
    // Nothing completes this, and no component owns it, so StopAllTasks() of a host wouldn't reach
    // it.
    co_await Completion<void>().Get();
}
}  // namespace

TEST_F(TaskTest, StopAsyncsFreesWaitingAsyncs) {
    Endless(story);
    Loop::Step();
    EXPECT_EQ(story, "");
    task::StopAsyncs();
    EXPECT_EQ(story, "freed");
}

namespace {
Routine WaitsForTimeThenForACondition(const bool& is_done) {
    co_await Seconds(0.1f);
    co_await NextFrame();
    co_await Until([&] { return is_done; });
}
}  // namespace

TEST_F(TaskTest, OnlyWaitsForTimeAreReportedAsSuch) {
    using Owners = std::vector<const Component*>;
    const bool is_done = false;
    const TaskHandle task = host->Start(WaitsForTimeThenForACondition(is_done));
    EXPECT_EQ(task::OwnersOfTimedWaits(), Owners{host});
    Loop::RunFrames(4);  // the seconds are over, and the task waits for the next frame
    // Waiting for the next frame counts as a wait for time too; waiting for a condition, as after
    // the next step, doesn't.
    EXPECT_EQ(task::OwnersOfTimedWaits(), Owners{host});
    Loop::Step();
    EXPECT_EQ(task::OwnersOfTimedWaits(), Owners());
    EXPECT_TRUE(task);
}
