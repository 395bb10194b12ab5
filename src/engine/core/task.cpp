#include "engine/core/task.h"

#include <algorithm>
#include <cstdlib>
#include <stdexcept>

#include "engine/base/log.h"
#include "engine/core/expected_failure.h"
#include "engine/core/object.h"
#include "engine/platform/main_queue.h"

namespace engine {

void* frame_pool::Refill(size_t lines) {
    constexpr size_t kBlockBytes = 64 * 1024;
    const size_t size = lines * kLine;
    char* block = static_cast<char*>(::operator new(kBlockBytes, std::align_val_t(kLine)));
    // Returns the first part of the block for a coroutine frame. The others join the free list last to first, so that
    // they are used in order of address.
    for (size_t offset = (kBlockBytes / size - 1) * size; offset > 0; offset -= size) GiveBack(block + offset, size);
    return block;
}

namespace task {
namespace {

struct Lines {
    List<Record> asyncs;  // all that are running
    WaitQueue ready;      // resumed by Settle(), after the running callback or coroutine
    WaitQueue polled;     // seconds and conditions, tested in each frame
    WaitQueue physics_step;
    WaitQueue end_of_frame;
    FrameQueue this_frame;      // coroutines that awaited NextFrame in the previous frame
    Promise* graves = nullptr;  // finished or stopped coroutines, to be freed by FreeFinished()
    Record* free_records = nullptr;
};

// Never destroyed: a coroutine may outlive every static object.
union Lasting {
    constexpr Lasting() : lines() {}
    ~Lasting() {}
    Lines lines;
};
constinit Lasting lasting;
constexpr Lines& TaskLists() {
    return lasting.lines;
}

void FreeFrame(Promise& promise) {
    promise.Frame().destroy();
}

inline void FreeFinished() {
    while (Promise* promise = TaskLists().graves) {
        TaskLists().graves = promise->next_grave;
        promise->record = nullptr;
        FreeFrame(*promise);
    }
}

inline void Resume(Promise& promise) {
    promise.suspended = false;
    const uint16_t before = std::exchange(running_sequence, promise.sequence);
    promise.Frame().resume();
    running_sequence = before;
}

void MakeReady(WaitEntry& entry) {
    TaskLists().ready.Push(entry);
    unsettled = true;
}

void MakeRecords() {
    constexpr int kRecordsPerBlock = 256;  // allocated at once, so that they don't lie between coroutine frames
    auto* block = new Record[kRecordsPerBlock];
    for (int i = kRecordsPerBlock; i-- > 0;) block[i].next_free = std::exchange(TaskLists().free_records, &block[i]);
}

void Begin(Promise& promise, Component* owner, Component* sponsor, List<Record>& list) {
    if (!TaskLists().free_records) MakeRecords();
    Record* record = std::exchange(TaskLists().free_records, TaskLists().free_records->next_free);
    record->promise = &promise;
    record->owner = owner;
    record->sponsor = sponsor;
    list.Push(*record);
    promise.record = record;
    promise.sequence = running_sequence;
    promise.stage = Promise::Stage::Begun;
    promise.suspended = false;
}

// Frees the record of a coroutine. From then on, its TaskHandles convert to false.
void End(Promise& promise) {
    Record* record = std::exchange(promise.record, nullptr);
    if (!record) return;
    record->Leave();
    ++record->generation;
    while (WaitEntry* entry = record->waiters.First()) entry->Leave();
    record->next_free = std::exchange(TaskLists().free_records, record);
}

}  // namespace

constinit bool unsettled = false;
constinit uint16_t running_sequence = 0;

WaitQueue& EndOfFrameQueue() {
    return TaskLists().end_of_frame;
}
WaitQueue& PhysicsStepQueue() {
    return TaskLists().physics_step;
}

std::coroutine_handle<> BeginTask(Promise& child, Component* owner, Component* sponsor) {
    Begin(child, owner, sponsor, owner->tasks_);
    if (sponsor) sponsor->Sponsor(TaskHandle(*child.record));
    return child.Frame();
}

void BeginAsync(Promise& promise) {
    Begin(promise, nullptr, nullptr, TaskLists().asyncs);
}

void Stop(Promise& promise) {
    if (promise.stopped || !promise.record) return;
    promise.stopped = true;
    WaitQueue waiters;
    waiters.TakeAll(promise.record->waiters);
    End(promise);
    // Tasks that wait for this one would never resume, so they are stopped, too. A waiting Async stays suspended.
    while (WaitEntry* entry = waiters.First()) {
        entry->Leave();
        Promise& waiter = *entry->promise;
        if (!waiter.record || !waiter.record->owner) continue;
        LogDebug("A task was stopped, because it was waiting for another one that was stopped");
        Stop(waiter);
    }
    if (!promise.suspended) return;
    if (promise.kept)  // a child that waited for its own parent, which is being stopped and will free the child
        promise.stage = Promise::Stage::Finished;
    else
        FreeFrame(promise);
}

std::coroutine_handle<> Finish(Promise& promise, const std::exception_ptr& error) {
    promise.suspended = true;
    promise.stage = Promise::Stage::Finished;
    Promise* next = nullptr;
    if (promise.record) {
        while (WaitEntry* entry = promise.record->waiters.First()) {
            entry->Leave();
            entry->error = error;
            if (entry->countdown && --*entry->countdown > 0) continue;
            if (next)
                MakeReady(*entry);
            else
                next = entry->promise;
        }
        End(promise);
    }
    if (!promise.kept) FreeLater(promise);
    if (!next) return std::noop_coroutine();
    next->suspended = false;
    running_sequence = next->sequence;
    return next->Frame();
}

void LogFailure(Promise& promise, std::exception_ptr error) {
    // Tasks that wait for a failed one fail with the same error. Only the first of them is logged.
    static std::exception_ptr last;
    if (error == last) return;
    std::string reason = "unknown error";
    try {
        std::rethrow_exception(error);
    } catch (const ExpectedFailure& problem) {
        if (promise.record && !promise.record->waiters.Empty()) return;
        reason = problem.what();
    } catch (const std::exception& problem) {
        reason = problem.what();
    } catch (...) {
    }
    last = error;
    LogError("A task of '" + (promise.record ? promise.record->owner->Name() : "a stopped one") +
             "' failed: " + reason);
}

[[gnu::noinline]] static void LogRefusal(const Component& component) {
    LogWarning("A task was refused: '" + component.Name() + "' is " + (component.Exists() ? "inactive" : "destroyed"));
}

void FreeLater(Promise& promise) {
    promise.next_grave = std::exchange(TaskLists().graves, &promise);
    unsettled = true;
}

void FreeOrDetach(Promise& promise) {
    if (promise.stage == Promise::Stage::Begun)
        promise.kept = false;  // the child continues without its parent, and frees itself
    else
        FreeFrame(promise);
}

void Wake(WaitQueue& waiters, std::exception_ptr error) {
    while (WaitEntry* entry = waiters.First()) {
        entry->Leave();
        entry->error = error;
        if (entry->countdown && --*entry->countdown > 0) continue;
        MakeReady(*entry);
    }
}

void LogUnhandledError(std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& problem) {
        LogError(std::string("An operation that nothing awaited has failed: ") + problem.what());
    } catch (...) {
        LogError("An operation that nothing awaited has failed");
    }
}

std::exception_ptr MakeError(const std::string& reason) {
    return std::make_exception_ptr(std::runtime_error(reason));
}

void Polled::Suspend(WaitEntry& entry) {
    since_ = Clock::Frame();
    entry.polled = this;
    TaskLists().polled.Push(entry);
}

constinit FrameQueue next_frame;

void FrameQueue::Grow() {
    capacity = std::max(capacity * 2, 1024u);
    waiting = static_cast<Promise**>(std::realloc(waiting, capacity * sizeof(Promise*)));
    if (!waiting) std::abort();
}

namespace {
const bool has_room = (next_frame.Grow(), TaskLists().this_frame.Grow(), true);
}

void Promise::Forget(Promise& promise) {
    End(promise);
    const uint32_t place = promise.frame_place;
    for (FrameQueue* queue : {&next_frame, &TaskLists().this_frame})
        if (place && place <= queue->count && queue->waiting[place - 1] == &promise)
            queue->waiting[place - 1] = nullptr;
}

void BeginFrame() {
    std::swap(TaskLists().this_frame, next_frame);
}

// Ends the pauses of hurried sequences, even pauses that began in this frame. Unless `only_hurried`, also tests all
// other waits that began earlier.
void PollAll(bool only_hurried) {
    WaitQueue& polled = TaskLists().polled;
    const uint32_t frame = Clock::Frame();
    WaitQueue pass, kept;
    pass.TakeAll(polled);
    while (WaitEntry* entry = pass.First()) {
        Polled& wait = *entry->polled;
        Promise& promise = *entry->promise;
        const bool hurried = wait.kind_ == Polled::Pause && IsHurried(promise.sequence);
        if (!hurried && (only_hurried || wait.since_ == frame)) {
            kept.Push(*entry);
            continue;
        }
        bool done = true;
        promise.suspended = false;  // otherwise a condition that stops its own task would be destroyed while it runs
        try {
            done = hurried || wait.Done();
        } catch (...) {
            entry->error = std::current_exception();
        }
        promise.suspended = true;
        if (promise.stopped) {
            FreeFrame(promise);
        } else if (done) {
            entry->Leave();
            Resume(promise);
        } else {
            kept.Push(*entry);
        }
        RunReady();
    }
    kept.TakeAll(polled);
    polled.TakeAll(kept);
}

std::vector<const Component*> OwnersOfTimedWaits() {
    std::vector<const Component*> owners;
    const auto add = [&](const Promise* promise) {
        if (promise && promise->record) owners.push_back(promise->record->owner);
    };
    for (uint32_t i = 0; i < next_frame.count; ++i) add(next_frame.waiting[i]);
    TaskLists().polled.ForEach([&](const WaitEntry& entry) {
        if (entry.polled->kind_ != Polled::Check) add(entry.promise);
    });
    return owners;
}

void RunFrameWaits() {
    FrameQueue& queue = TaskLists().this_frame;
    Promise* const* waiting = queue.waiting;  // coroutines may leave this queue now, but none joins it
    for (uint32_t i = 0, count = queue.count; i < count; ++i) {
        if (!waiting[i]) continue;
        Resume(*waiting[i]);
        RunReady();
    }
    queue.count = 0;

    PollAll(false);
    // Each round ends the next pause of a hurried sequence. Otherwise fifty short pauses would still take fifty frames.
    constexpr int kMaxRounds = 8;
    for (int round = 0; round < kMaxRounds && AnyHurried(); ++round) PollAll(true);
}

void RunQueue(WaitQueue& queue) {
    WaitQueue pass;
    pass.TakeAll(queue);
    while (WaitEntry* entry = pass.First()) {
        entry->Leave();
        Resume(*entry->promise);
        RunReady();
    }
}

void Settle() {
    unsettled = false;
    FreeFinished();
    while (WaitEntry* entry = TaskLists().ready.First()) {
        entry->Leave();
        Resume(*entry->promise);
        FreeFinished();
    }
}

void StopAsyncs() {
    List<Record> old;
    old.TakeAll(TaskLists().asyncs);
    while (Record* record = old.First()) {
        Promise& promise = *record->promise;
        End(promise);
        promise.stopped = true;
        if (promise.suspended) FreeFrame(promise);  // a running one ends at its next wait
    }
}

}  // namespace task

TaskHandle Component::StartFor(Component* sponsor, Routine routine) {
    if (sponsor && !sponsor->Exists()) return {};
    if (!Exists() || !object_->ActiveInHierarchy()) {
        task::LogRefusal(*this);
        return {};
    }
    task::Promise& promise = routine.Release();
    const std::coroutine_handle<> frame = task::BeginTask(promise, this, sponsor);
    const TaskHandle handle(*promise.record);
    const uint16_t before = task::running_sequence;
    frame.resume();
    task::running_sequence = before;
    task::FreeFinished();
    return handle;
}

void Component::StopAllTasks() {
    List<task::Record> alive;  // the tasks so far; those that start during the loop aren't stopped
    alive.TakeAll(tasks_);
    while (task::Record* record = alive.First()) task::Stop(*record->promise);
}

void All::Suspend(task::WaitEntry& entry) {
    countdown_ = int(open_.size());
    for (Open& open : open_) {
        open.entry->promise = entry.promise;
        open.entry->countdown = &countdown_;
        if (open.queue) open.queue->Push(*open.entry);
    }
}

void All::Result() const {
    if (error_) std::rethrow_exception(error_);
    for (const Open& open : open_)
        if (open.entry->error) std::rethrow_exception(open.entry->error);
}

Signal::Signal(Mode mode, bool set) : state_(std::make_shared<State>()) {
    state_->mode = mode;
    state_->set = set;
}

void Signal::Set() {
    if (OnMainThread())
        SetNow(*state_);
    else
        PostToMain([state = state_] { SetNow(*state); });
}

void Signal::SetNow(State& state) {
    if (state.mode == Mode::Manual) {
        state.set = true;
        task::Wake(state.waiters, nullptr);
    } else if (task::WaitEntry* entry = state.waiters.First()) {
        task::WaitQueue first;
        first.Push(*entry);
        task::Wake(first, nullptr);
    } else {
        state.set = true;
    }
}

void Signal::Reset() {
    if (state_->mode == Mode::Manual) state_->set = false;
}

bool Signal::Ready() const {
    if (!state_->set) return false;
    if (state_->mode == Mode::Automatic) state_->set = false;
    return true;
}

}  // namespace engine
