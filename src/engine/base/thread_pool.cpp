/*
 * Spreads the pieces of a loop over worker threads, with the caller working too. ParallelFor puts
 * a Batch on its stack and Share lists it in `open_`, where idle workers find it. Threads claim
 * pieces through the atomic `next`, without the lock; `mutex_` guards the list and the helper
 * counts. Share returns only after the last helper has left, because the batch dies with the
 * caller's frame.
 */
#include "engine/base/thread_pool.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace engine::ThreadPool {
namespace {

struct Batch {
    const std::function<void(int)>& work;
    const int pieces;
    const Priority priority;
    std::atomic<int> next{0};
    // Changed and read only under the mutex of Threads.
    int helpers = 0;  // threads that are working on it, apart from the caller's

    bool HasMore() const { return next.load(std::memory_order_relaxed) < pieces; }
    bool DoOne() {
        // Goes on counting past `pieces` when threads find nothing left, so readers must expect
        // larger values.
        const int piece = next.fetch_add(1, std::memory_order_relaxed);
        if (piece >= pieces) return false;
        work(piece);
        return true;
    }
};

class Threads {
public:
    Threads() {
        const int cores = int(std::thread::hardware_concurrency());
        // Starts at 1 because the caller counts as a thread: 8 cores give 7 workers. An unknown
        // core count of 0 gives none, and the caller does everything.
        for (int i = 1; i < std::clamp(cores, 1, kMaxThreads); ++i) threads_.emplace_back([this] { Work(); });
    }
    ~Threads() {
        {
            const std::lock_guard lock(mutex_);
            ending_ = true;
        }
        wake_.notify_all();
        for (std::thread& thread : threads_) thread.join();
    }

    int Size() const { return int(threads_.size()) + 1; }

    void Share(Batch& batch) {
        {
            // Later batches queue at the back and others go to the front, so the newest urgent
            // batch is found first.
            const std::lock_guard lock(mutex_);
            if (batch.priority != Priority::Later)
                open_.push_front(&batch);
            else
                open_.push_back(&batch);
        }
        // The caller takes a piece itself: 4 pieces need at most 3 helpers.
        const int most = std::min(batch.pieces, Size()) - 1;
        int helpers = 0;
        const auto call = [&](int wanted) {
            for (; helpers < std::min(wanted, most); ++helpers) wake_.notify_one();
        };
        // A Soon batch starts with the caller alone and wakes helpers only when the measured pace
        // calls for them.
        if (batch.priority != Priority::Soon) call(most);
        const Time::time_point begun = Time::now();
        while (batch.DoOne())
            if (helpers < most) call(HelpersToBeDoneSoon(batch, helpers, Time::now() - begun));
        std::unique_lock lock(mutex_);
        // Once it is off the list, no further thread can join, so the helper count can only fall.
        std::erase(open_, &batch);
        done_.wait(lock, [&] { return batch.helpers == 0; });
    }

private:
    using Time = std::chrono::steady_clock;
    using Milliseconds = std::chrono::duration<double, std::milli>;
    static constexpr int kMaxThreads = 16;
    static constexpr Milliseconds kTargetTime{7};  // of the 16 that a frame has at 60 frames a second

    // Estimates how many helpers it takes to finish in time. Returns kMaxThreads if it is too late for that.
    static int HelpersToBeDoneSoon(const Batch& batch, int helpers, Milliseconds spent) {
        const int done = std::min(batch.next.load(std::memory_order_relaxed), batch.pieces);
        // Work left in milliseconds of one thread. `done` is at least 1, as the caller has
        // finished a piece. With 1 of 11 pieces done alone in 2 ms, 20 ms are left; over the
        // remaining 5 ms that takes 4 helpers.
        const Milliseconds left = spent * (1 + helpers) * (batch.pieces - done) / done;
        return spent < kTargetTime ? int(std::min(left / (kTargetTime - spent), double(kMaxThreads))) : kMaxThreads;
    }

    // Call it with the mutex held. Batches with no pieces left may still be listed until their
    // callers remove them.
    Batch* Find() const {
        const auto found = std::ranges::find_if(open_, &Batch::HasMore);
        return found == open_.end() ? nullptr : *found;
    }

    void Work() {
        std::unique_lock lock(mutex_);
        for (;;) {
            // Set by the condition below. Searching again afterwards might find nothing, because other threads take
            // pieces without the lock.
            Batch* found = nullptr;
            wake_.wait(lock, [&] { return ending_ || (found = Find()); });
            if (ending_) return;
            Batch& batch = *found;
            // Counted before the lock is released; otherwise Share could see 0 and return while
            // this thread still uses the batch.
            ++batch.helpers;
            lock.unlock();
            // Takes only one piece of a Later batch, and then looks for more urgent work.
            while (batch.DoOne() && batch.priority != Priority::Later) {
            }
            lock.lock();
            // Wakes all, because callers of different batches wait on the same condition. After
            // the unlock the batch may be gone.
            if (--batch.helpers == 0) done_.notify_all();
        }
    }

    std::mutex mutex_;
    std::condition_variable wake_, done_;
    std::deque<Batch*> open_;
    bool ending_ = false;
    std::vector<std::thread> threads_;
};

Threads& All() {
    static Threads threads;
    return threads;
}

}  // namespace

void ParallelFor(int pieces, const std::function<void(int)>& work, Priority priority) {
    // A single piece runs right here, without starting the threads; 0 or fewer do nothing.
    if (pieces <= 1) {
        for (int i = 0; i < pieces; ++i) work(i);
        return;
    }
    Batch batch{work, pieces, priority};
    All().Share(batch);
}

int Size() {
    return All().Size();
}

}  // namespace engine::ThreadPool
