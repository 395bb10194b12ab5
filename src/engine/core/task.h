#pragma once
// Tasks: game code that waits. Everything runs on the main thread, and between two waits nothing else runs.
//
//   Routine Panel::Open() {                       // belongs to the component that starts it
//       animator->Trigger("open");
//       co_await Seconds(0.3f);
//       co_await LoadRows();                      // a child: this routine resumes as soon as the child has ended
//   }
//   TaskHandle opening = panel->Start(panel->Open());   // runs up to its first wait, then returns
//   opening.Stop();                               // it never resumes, and its locals are destroyed
//
//   Async<int> Level() { co_return co_await store->Load("lvl"); }   // no owner; only a reload stops it
//
// A Routine ends when its component is destroyed or its object becomes inactive; activating the object doesn't restart
// it. Take parameters by value, and never make a coroutine of a lambda with captures: after the first wait, references
// and captures may be gone.

#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/core/clock.h"
#include "engine/core/frame_pool.h"
#include "engine/core/life.h"
#include "engine/core/list.h"

namespace engine {

class Component;
template <class T>
class Async;
template <class T>
class Task;
using Routine = Task<void>;
struct NextFrame {};  // co_await NextFrame()

namespace task {

struct Promise;
class Polled;

// The entry of a waiting coroutine in a queue. It leaves the queue when it is destroyed, so a coroutine that is freed
// while it waits is never resumed.
struct WaitEntry : Link {
    Promise* promise = nullptr;
    Polled* polled = nullptr;  // the condition to test in each frame; null: an event ends the wait
    int* countdown = nullptr;  // shared by the entries of one `All`, which resumes at 0; else null
    std::exception_ptr error;  // set if the awaited operation failed
};
using WaitQueue = List<WaitEntry>;

// Data of a started coroutine, stored outside its frame. So the frames stay small, and resuming thousands of them
// touches no other memory. A record is listed among the tasks of its owner, or among all Asyncs.
struct Record : Link {
    Promise* promise = nullptr;
    Component* owner = nullptr;    // null: an Async
    Component* sponsor = nullptr;  // the component that the owner runs it for; null: none
    Record* next_free = nullptr;
    WaitQueue waiters;
    uint32_t generation = 0;  // incremented when the task ends, so that TaskHandles notice
};

// The sequence whose code is running; 0: none. Tasks that start meanwhile belong to it, too. See sequence.h.
extern constinit uint16_t running_sequence;
bool IsHurried(uint16_t sequence);  // whether it is being skipped
bool AnyHurried();

// The common part of all coroutine promises.
struct Promise {
    enum class Stage : uint8_t { New, Begun, Finished };

    union {
        Record* record = nullptr;  // from the coroutine's start until it ends or is stopped
        Promise* next_grave;       // after that: the next one in the list of frames to free
    };
    // Its place in a FrameQueue (from 1) when it last awaited NextFrame; 0: it never did. Not reset when it resumes.
    uint32_t frame_place = 0;
    uint16_t sequence = 0;
    Stage stage = Stage::New;
    bool suspended : 1 = true;
    bool stopped : 1 = false;
    bool kept : 1 = false;  // its Task object will free it

    // Every promise type begins with this base, so this handle works for all of them.
    std::coroutine_handle<> Frame() { return std::coroutine_handle<Promise>::from_promise(*this); }
    ~Promise() {
        if (record || frame_place) Forget(*this);
    }
    static void* operator new(size_t size) { return frame_pool::Take(size); }
    static void operator delete(void* frame, size_t size) { frame_pool::GiveBack(frame, size); }
    static void Forget(Promise& promise);
};

// Begins the child, and returns the handle to resume.
std::coroutine_handle<> BeginTask(Promise& child, Component* owner, Component* sponsor);
void Stop(Promise& promise);
// Ends the coroutine, and returns the one to resume now.
std::coroutine_handle<> Finish(Promise& promise, const std::exception_ptr& error);
void LogFailure(Promise& promise, std::exception_ptr error);
void FreeLater(Promise& promise);                         // frees it once its code has returned
void FreeOrDetach(Promise& promise);                      // called when its Task object is destroyed
void Wake(WaitQueue& waiters, std::exception_ptr error);  // resumes them in the next Settle()
void BeginAsync(Promise& promise);

// An awaiter refers to what it awaits. Only an Async is copied: its result is read after the wait, and by then the
// member that held it may have been reassigned or destroyed.
template <class Wait>
struct Held {
    using Type = Wait&;
};
template <class T>
struct Held<Async<T>> {
    using Type = Async<T>;
};
template <class T>
struct Held<const Async<T>> {
    using Type = Async<T>;
};

// Makes any type awaitable that has
//   bool Ready()            whether there is nothing to wait for
//   void Suspend(WaitEntry&)    puts the entry in a queue, from which it is resumed when the wait is over
//   T Result()              what co_await returns
// Suspend may also return a coroutine to resume at once. A stopped task ends at its next wait, even if that wait
// would be over at once.
template <class Wait>
struct Awaiter {
    typename Held<std::remove_reference_t<Wait>>::Type wait;
    Promise& self;
    WaitEntry entry{};

    bool await_ready() { return !self.stopped && wait.Ready(); }
    std::coroutine_handle<> await_suspend(std::coroutine_handle<>) {
        self.suspended = true;
        if (self.stopped) {
            FreeLater(self);
            return std::noop_coroutine();
        }
        entry.promise = &self;
        if constexpr (std::is_void_v<decltype(wait.Suspend(entry))>) {
            wait.Suspend(entry);
            return std::noop_coroutine();
        } else {
            return wait.Suspend(entry);
        }
    }
    decltype(auto) await_resume() {
        if (entry.error) std::rethrow_exception(entry.error);
        return static_cast<Wait&&>(wait).Result();
    }
};

// NextFrame is the most frequent wait: it has a queue of its own, and needs no WaitEntry in the coroutine.
struct FrameQueue {
    Promise** waiting = nullptr;  // with null for those freed meanwhile; there is always room for one more
    uint32_t count = 0;
    uint32_t capacity = 0;

    void Push(Promise& promise) {
        waiting[count++] = &promise;
        promise.frame_place = count;
        if (count == capacity) Grow();
    }
    void Grow();
};
extern constinit FrameQueue next_frame;

template <>
struct Awaiter<NextFrame> {
    Awaiter(NextFrame, Promise&) {}
    bool await_ready() const { return false; }
    template <class P>
    void await_suspend(std::coroutine_handle<P> frame) const {
        Promise& self = frame.promise();
        self.suspended = true;
        if (self.stopped) [[unlikely]]
            FreeLater(self);
        else
            next_frame.Push(self);
    }
    void await_resume() const {}
};

template <class T>
struct Returns {
    std::optional<T> value;
    std::exception_ptr error;
    template <class U>
    void return_value(U&& result) {
        value.emplace(std::forward<U>(result));
    }
    T Take() { return std::move(*value); }
};
template <>
struct Returns<void> {
    std::exception_ptr error;
    void return_void() {}
    void Take() {}
};

// A wait that is tested once a frame. Derive from it for a wait of your own.
class Polled {
public:
    virtual bool Done() = 0;
    bool Ready() { return Done(); }  // declare another Ready if the first test must wait for the next frame
    void Suspend(WaitEntry& entry);
    void Result() {}

protected:
    // Pause and Delay only let time pass. A hurried sequence skips a Pause, but must wait for a Delay.
    enum Kind { Check, Pause, Delay };
    explicit Polled(Kind kind = Check) : kind_(kind) {}
    ~Polled() = default;

private:
    friend void PollAll(bool only_hurried);
    friend std::vector<const Component*> OwnersOfTimedWaits();
    uint32_t since_ = 0;
    Kind kind_;
};

// A wait for the next occurrence of something that resumes all its waiters together, such as the end of the frame.
class Moment {
public:
    explicit Moment(WaitQueue& queue) : queue_(queue) {}
    bool Ready() const { return false; }
    void Suspend(WaitEntry& entry) { queue_.Push(entry); }
    void Result() const {}

private:
    WaitQueue& queue_;
};

WaitQueue& EndOfFrameQueue();
WaitQueue& PhysicsStepQueue();

}  // namespace task

// ---- Tasks ----

// A started task. Converts to false as soon as the task has ended, possibly even before Start returns.
class TaskHandle {
public:
    TaskHandle() = default;
    explicit TaskHandle(task::Record& record) : record_(&record), generation_(record.generation) {}
    explicit operator bool() const { return record_ && record_->generation == generation_; }
    bool operator==(const TaskHandle& other) const = default;
    // If the stopped task awaits another routine, that one continues.
    void Stop() {
        if (*this) task::Stop(*record_->promise);
    }

    // co_await handle: waits until the task has ended. If it is stopped, the tasks that wait for it are stopped, too.
    bool Ready() const { return !*this; }
    void Suspend(task::WaitEntry& entry) const { record_->waiters.Push(entry); }
    void Result() const {}

private:
    friend class All;
    task::Record* record_ = nullptr;
    uint32_t generation_ = 0;
};

// A coroutine that has not begun. Start it on a component, or await it as a child of the running task.
template <class T>
class [[nodiscard]] Task {
public:
    struct promise_type : task::Promise, task::Returns<T> {
        Task get_return_object() { return Task(*this); }
        std::suspend_always initial_suspend() noexcept { return {}; }
        auto final_suspend() noexcept {
            struct End {
                promise_type& self;
                bool await_ready() noexcept { return false; }
                std::coroutine_handle<> await_suspend(std::coroutine_handle<>) noexcept {
                    return task::Finish(self, self.error);
                }
                void await_resume() noexcept {}
            };
            return End{*this};
        }
        void unhandled_exception() {
            this->error = std::current_exception();
            task::LogFailure(*this, this->error);
        }
        template <class Wait>
        task::Awaiter<Wait> await_transform(Wait&& wait) {
            return {wait, *this};
        }
    };

    Task(Task&& other) noexcept : promise_(std::exchange(other.promise_, nullptr)) {}
    Task& operator=(Task&& other) noexcept {
        std::swap(promise_, other.promise_);
        return *this;
    }
    ~Task() {
        if (promise_) task::FreeOrDetach(*promise_);
    }

    // Called when the coroutine is started: from now on it frees itself when it ends.
    task::Promise& Release() {
        promise_->kept = false;
        return *std::exchange(promise_, nullptr);
    }

    bool Ready() const { return false; }
    std::coroutine_handle<> Suspend(task::WaitEntry& entry) {
        const task::Record& parent = *entry.promise->record;
        const std::coroutine_handle<> frame = task::BeginTask(*promise_, parent.owner, parent.sponsor);
        promise_->record->waiters.Push(entry);
        return frame;
    }
    T Result() { return promise_->Take(); }

private:
    explicit Task(promise_type& promise) : promise_(&promise) { promise.kept = true; }
    promise_type* promise_;
};

// ---- Values that come later ----

namespace task {
void LogUnhandledError(std::exception_ptr error);
std::exception_ptr MakeError(const std::string& reason);
template <class T>
struct Outcome : Returns<T> {
    bool done = false;
    bool seen = false;  // a waiting coroutine got the error, so it isn't logged
    WaitQueue waiters;
    ~Outcome() {
        if (this->error && !seen) LogUnhandledError(this->error);
    }
    void End(std::exception_ptr problem = nullptr) {
        if (done) return;
        done = true;
        this->error = problem;
        if (problem && !waiters.Empty()) seen = true;
        Wake(waiters, problem);
    }
};
}  // namespace task

// A value that arrives once. A coroutine that returns an Async runs at once and has no owner; only a reload stops it.
// Its error is thrown in the coroutines that await it; if there are none, it is logged. Copies stand for the same
// value, and many coroutines may wait for it. A value that can't be copied goes to the first of them.
template <class T = void>
class Async {
public:
    struct promise_type;

    Async() = default;  // never arrives
    explicit Async(std::shared_ptr<task::Outcome<T>> outcome) : outcome_(std::move(outcome)) {}

    bool IsDone() const { return outcome_ && outcome_->done; }
    bool HasFailed() const { return IsDone() && outcome_->error; }

    bool Ready() const { return IsDone(); }
    void Suspend(task::WaitEntry& entry) const {
        if (outcome_) outcome_->waiters.Push(entry);
    }
    T Result() const {
        if (outcome_->error) {
            outcome_->seen = true;
            std::rethrow_exception(outcome_->error);
        }
        if constexpr (!std::is_void_v<T>) {
            if constexpr (std::is_copy_constructible_v<T>)
                return *outcome_->value;
            else
                return std::move(*outcome_->value);
        }
    }

private:
    friend class All;
    std::shared_ptr<task::Outcome<T>> outcome_;
};

namespace task {
template <class T>
struct AsyncReturn {
    std::shared_ptr<Outcome<T>> outcome = std::make_shared<Outcome<T>>();
    template <class U>
    void return_value(U&& result) {
        outcome->value.emplace(std::forward<U>(result));
    }
};
template <>
struct AsyncReturn<void> {
    std::shared_ptr<Outcome<void>> outcome = std::make_shared<Outcome<void>>();
    void return_void() {}
};
template <class T>
inline constexpr bool is_task = false;
template <class T>
inline constexpr bool is_task<Task<T>> = true;
}  // namespace task

template <class T>
struct Async<T>::promise_type : task::Promise, task::AsyncReturn<T> {
    Async get_return_object() { return Async(this->outcome); }
    std::suspend_never initial_suspend() noexcept {
        task::BeginAsync(*this);
        return {};
    }
    std::suspend_never final_suspend() noexcept {
        this->outcome->End(std::exchange(error, nullptr));
        return {};
    }
    void unhandled_exception() { error = std::current_exception(); }
    std::exception_ptr error;
    template <class Wait>
    task::Awaiter<Wait> await_transform(Wait&& wait) {
        static_assert(!task::is_task<std::remove_cvref_t<Wait>>,
                      "An Async has no owner to run a Routine on: co_await component->Start(routine)");
        return {wait, *this};
    }
};

// Completes an Async by hand. Only the first call counts. Waiters resume as soon as the running callback or coroutine
// has returned or waits.
template <class T = void>
class Completion {
public:
    template <class... U>
    void Complete(U&&... value) const {
        if (outcome_->done) return;
        if constexpr (!std::is_void_v<T>) outcome_->value.emplace(std::forward<U>(value)...);
        outcome_->End();
    }
    void Fail(std::exception_ptr error) const { outcome_->End(error); }
    void Fail(const std::string& reason) const { Fail(task::MakeError(reason)); }
    bool IsDone() const { return outcome_->done; }
    Async<T> Get() const { return Async<T>(outcome_); }

private:
    std::shared_ptr<task::Outcome<T>> outcome_ = std::make_shared<task::Outcome<T>>();
};

// Returns an Async that already has its value.
template <class T>
Async<std::decay_t<T>> CompletedAsync(T&& value) {
    Completion<std::decay_t<T>> completion;
    completion.Complete(std::forward<T>(value));
    return completion.Get();
}
inline Async<void> CompletedAsync() {
    Completion<void> completion;
    completion.Complete();
    return completion.Get();
}

// A flag to wait for. A manual one stays set and lets all waiters pass until Reset. An automatic one lets one waiter
// pass, or stays set for the next one. It may be set from any thread.
class Signal {
public:
    enum class Mode { Manual, Automatic };
    explicit Signal(Mode mode = Mode::Manual, bool set = false);
    void Set();
    void Reset();  // no effect on an automatic one
    bool IsSet() const { return state_->set; }

    bool Ready() const;
    void Suspend(task::WaitEntry& entry) const { state_->waiters.Push(entry); }
    void Result() const {}

private:
    struct State {
        Mode mode;
        bool set;
        task::WaitQueue waiters;
    };
    static void SetNow(State& state);
    std::shared_ptr<State> state_;
};

// ---- Waits ----

class Frames final : public task::Polled {
public:
    explicit Frames(int count) : left_(count) {}
    bool Ready() const { return left_ <= 0; }
    bool Done() override { return --left_ <= 0; }

private:
    int left_;
};

// Waits for seconds of game time, which stands still while the game is paused. Ends in the first frame past its time.
class Seconds final : public task::Polled {
public:
    explicit Seconds(float seconds) : Polled(Pause), end_(Clock::Now() + double(seconds)) {}
    bool Ready() const { return false; }
    bool Done() override { return Clock::Now() >= end_; }

private:
    double end_;
};

// Waits for seconds of real time, whatever the game's speed.
class RealSeconds final : public task::Polled {
public:
    explicit RealSeconds(float seconds) : Polled(Pause), end_(Clock::RealNow() + double(seconds)) {}
    bool Ready() const { return false; }
    bool Done() override { return Clock::RealNow() >= end_; }

private:
    double end_;
};

// Waits until a condition holds, which is tested at once and then once a frame.
template <class Condition>
class Until final : public task::Polled {
public:
    explicit Until(Condition condition) : condition_(std::move(condition)) {}
    bool Done() override { return condition_(); }

private:
    Condition condition_;
};

// Like Until, but for some seconds of game time at most. Returns whether the condition held; the time is tested first.
template <class Condition>
class UntilOrTimeout final : public task::Polled {
public:
    UntilOrTimeout(float seconds, Condition condition)
        : end_(Clock::Now() + double(seconds)), condition_(std::move(condition)) {}
    bool Done() override { return Clock::Now() >= end_ || (held_ = condition_()); }
    bool Result() const { return held_; }

private:
    double end_;
    Condition condition_;
    bool held_ = false;
};

inline task::Moment EndOfFrame() {
    return task::Moment(task::EndOfFrameQueue());
}
inline task::Moment PhysicsStep() {
    return task::Moment(task::PhysicsStepQueue());
}

// Waits for several started tasks and Asyncs: `co_await All(panel->Start(Open()), LoadSprites(), other)`. Resumes when
// the last one has ended, and throws if any of them failed. A task that failed before the wait began isn't noticed.
class All {
public:
    template <class... Wait>
    explicit All(Wait... waits) {
        (Add(waits), ...);
    }
    template <class Wait>
    explicit All(const std::vector<Wait>& waits) {
        for (const Wait& wait : waits) Add(wait);
    }

    bool Ready() const { return open_.empty(); }
    void Suspend(task::WaitEntry& entry);
    void Result() const;

private:
    struct Open {
        task::WaitQueue* queue;      // where the entry waits; null: an Async that never arrives
        std::shared_ptr<void> keep;  // keeps an Async's outcome alive, which holds the queue
        std::unique_ptr<task::WaitEntry> entry;
    };
    void Add(const TaskHandle& task) {
        if (task) open_.push_back({&task.record_->waiters, nullptr, std::make_unique<task::WaitEntry>()});
    }
    template <class T>
    void Add(const Async<T>& async) {
        if (async.HasFailed()) error_ = async.outcome_->error, async.outcome_->seen = true;
        if (!async.IsDone())
            open_.push_back({async.outcome_ ? &async.outcome_->waiters : nullptr, async.outcome_,
                             std::make_unique<task::WaitEntry>()});
    }

    std::vector<Open> open_;
    int countdown_ = 0;
    std::exception_ptr error_;
};

// ---- For the main loop ----

namespace task {
void BeginFrame();                // before the first callback of a frame
void RunFrameWaits();             // NextFrame first, then seconds and conditions; each in the order in which they began
void RunQueue(WaitQueue& queue);  // resumes all that are in it now
// Ends a step, which is one callback or one resumed coroutine: frees finished coroutines, and resumes those that the
// step has made ready, for example by completing an Async.
extern constinit bool unsettled;
void Settle();
inline void RunReady() {
    if (unsettled) Settle();
}
void StopAsyncs();  // frees all running Asyncs, so that none continues after a reload

// For tests, between two frames: the owners of all coroutines that only let time pass, be it until the next frame or for
// some seconds. Null for an Async.
std::vector<const Component*> OwnersOfTimedWaits();
}  // namespace task

}  // namespace engine
