#include "engine/core/task.h"

#include <stdexcept>
#include <thread>

#include "engine/base/log.h"
#include "engine/core/object.h"
#include "engine/platform/main_queue.h"

namespace engine {
namespace task {
namespace {

struct Lines {
    Line frame;  // frames, seconds, conditions
    Line physics_step;
    Line end_of_frame;
    Line ready;   // may go on once the running step is over
    Line graves;  // finished or stopped, to be freed then
    Line asyncs;  // all of the current game run
};

// Never destroyed: what still waits at the end of the program is freed by NewRun or left.
Lines& The() {
    static auto* lines = new Lines;
    return *lines;
}

void FreeFrame(Promise& promise) {
    promise.frame.destroy();
}

void Sweep() {
    Line& graves = The().graves;
    while (Place* place = graves.First()) {
        place->Leave();
        FreeFrame(*place->promise);
    }
}

void Resume(Promise& promise) {
    promise.suspended = false;
    promise.frame.resume();
    Sweep();
}

}  // namespace

void Line::TakeAll(Line& other) {
    if (other.Empty()) return;
    Place& first = *other.head_.next;
    Place& last = *other.head_.previous;
    other.head_.next = other.head_.previous = &other.head_;
    first.previous = head_.previous;
    head_.previous->next = &first;
    last.next = &head_;
    head_.previous = &last;
}

Line& EndOfFrameLine() {
    return The().end_of_frame;
}
Line& PhysicsStepLine() {
    return The().physics_step;
}

std::coroutine_handle<> Enter(Promise& child, Component* owner) {
    child.owner = owner;
    child.life = Life::Begin();
    child.stage = Promise::Stage::Begun;
    child.in_owner.promise = &child;
    owner->tasks_.Push(child.in_owner);
    child.suspended = false;
    return child.frame;
}

void Stop(Promise& promise) {
    if (promise.stopped || promise.stage == Promise::Stage::Finished) return;
    promise.stopped = true;
    promise.life.End();
    promise.in_owner.Leave();
    // Who waits for it would never go on: it ends with it. An Async can't be stopped and stays suspended.
    while (Place* place = promise.waiters.First()) {
        place->Leave();
        Promise& waiter = *place->promise;
        if (!waiter.life.Exists()) continue;
        LogDebug("A task ends because the one it waits for was stopped");
        Stop(waiter);
    }
    if (promise.suspended) FreeFrame(promise);
}

std::coroutine_handle<> Finish(Promise& promise) {
    promise.suspended = true;
    promise.stage = Promise::Stage::Finished;
    promise.life.End();
    promise.in_owner.Leave();
    Promise* next = nullptr;
    while (Place* place = promise.waiters.First()) {
        place->Leave();
        place->error = promise.error;
        if (place->countdown && --*place->countdown > 0) continue;
        if (next)
            The().ready.Push(*place);
        else
            next = place->promise;
    }
    if (!promise.kept) Bury(promise);
    if (!next) return std::noop_coroutine();
    next->suspended = false;
    return next->frame;
}

void Fail(Promise& promise) {
    promise.error = std::current_exception();
    std::string reason = "unknown error";
    try {
        throw;
    } catch (const std::exception& error) {
        reason = error.what();
    } catch (...) {
    }
    LogError("A task of '" + (promise.owner ? promise.owner->Name() : std::string()) + "' failed: " + reason);
}

void Bury(Promise& promise) {
    promise.in_owner.promise = &promise;
    The().graves.Push(promise.in_owner);
}

void Drop(Promise& promise) {
    if (promise.stage == Promise::Stage::Begun)
        promise.kept = false;  // runs on without whoever awaited it
    else
        FreeFrame(promise);
}

void Wake(Line& waiters, std::exception_ptr error) {
    while (Place* place = waiters.First()) {
        place->Leave();
        place->error = error;
        if (place->countdown && --*place->countdown > 0) continue;
        The().ready.Push(*place);
    }
}

void EnterAsync(Promise& promise) {
    promise.stage = Promise::Stage::Begun;
    promise.suspended = false;
    promise.in_owner.promise = &promise;
    The().asyncs.Push(promise.in_owner);
}

void LogLost(std::exception_ptr error) {
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& problem) {
        LogError(std::string("An operation that nobody waited for failed: ") + problem.what());
    } catch (...) {
        LogError("An operation that nobody waited for failed");
    }
}

std::exception_ptr MakeError(const std::string& reason) {
    return std::make_exception_ptr(std::runtime_error(reason));
}

void Polled::Suspend(Place& place) {
    since_ = Clock::Frame();
    place.polled = this;
    The().frame.Push(place);
}

void RunFrameWaits() {
    Line& waiting = The().frame;
    const uint32_t frame = Clock::Frame();
    Line pass, kept;
    pass.TakeAll(waiting);
    while (Place* place = pass.First()) {
        Polled& wait = *place->polled;
        Promise& promise = *place->promise;
        if (wait.since_ == frame) {
            kept.Push(*place);
            continue;
        }
        bool done = true;
        promise.suspended = false;  // a condition may stop its own task
        try {
            done = wait.Done();
        } catch (...) {
            place->error = std::current_exception();
        }
        promise.suspended = true;
        if (promise.stopped) {
            FreeFrame(promise);
        } else if (done) {
            place->Leave();
            Resume(promise);
            RunReady();
        } else {
            kept.Push(*place);
        }
    }
    kept.TakeAll(waiting);
    waiting.TakeAll(kept);
}

void RunLine(Line& line) {
    Line pass;
    pass.TakeAll(line);
    while (Place* place = pass.First()) {
        place->Leave();
        Resume(*place->promise);
        RunReady();
    }
}

void RunReady() {
    Line& ready = The().ready;
    while (Place* place = ready.First()) {
        place->Leave();
        Resume(*place->promise);
    }
}

void NewRun() {
    Line old;
    old.TakeAll(The().asyncs);
    while (Place* place = old.First()) {
        place->Leave();
        Promise& promise = *place->promise;
        promise.stopped = true;
        if (promise.suspended) FreeFrame(promise);  // else it ends at its next wait
    }
}

}  // namespace task

TaskHandle Component::Start(Routine routine) {
    if (!Exists() || !object_->ActiveInHierarchy()) {
        LogWarning("A task was refused: '" + Name() + "' is " + (Exists() ? "inactive" : "destroyed"));
        return {};
    }
    task::Promise& promise = routine.Release();
    const std::coroutine_handle<> frame = task::Enter(promise, this);
    const TaskHandle handle(promise);
    frame.resume();
    task::Sweep();
    return handle;
}

void Component::StopAllTasks() {
    task::Line alive;  // what starts while these end lives on
    alive.TakeAll(tasks_);
    while (task::Place* place = alive.First()) {
        place->Leave();
        task::Stop(*place->promise);
    }
}

void All::Suspend(task::Place& place) {
    countdown_ = int(open_.size());
    for (Open& open : open_) {
        open.place->promise = place.promise;
        open.place->countdown = &countdown_;
        open.line->Push(*open.place);
    }
}

void All::Result() const {
    if (error_) std::rethrow_exception(error_);
    for (const Open& open : open_)
        if (open.place->error) std::rethrow_exception(open.place->error);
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
    } else if (task::Place* place = state.waiters.First()) {
        task::Line first;
        first.Push(*place);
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
