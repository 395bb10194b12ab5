/*
 * Calls a function once for each index below a count, spread over threads that start at first use.
 * The caller queues a Batch that lives on its own stack, wakes helpers and works along, and all of
 * them draw indices from one atomic counter. It returns only after the batch has left the queue
 * and no helper holds it.
 */
#include "engine/base/crew.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <vector>

namespace engine::Crew {
namespace {

struct Batch {
    const std::function<void(int)>& work;
    const int pieces;
    const Haste haste;
    std::atomic<int> next{0};
    int helpers = 0;  // at work on it now

    bool HasMore() const { return next.load(std::memory_order_relaxed) < pieces; }
    bool DoOne() {
        // Hands each index to one thread. The counter may run past `pieces`, which just means that
        // nothing is left.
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
        // Starts at 1 because the caller counts as a worker: 8 cores give 7 threads. An unknown
        // core count is 0 and gives none.
        for (int i = 1; i < std::clamp(cores, 1, kMost); ++i) threads_.emplace_back([this] { Work(); });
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
            const std::lock_guard lock(mutex_);
            if (batch.haste == Haste::Now)
                open_.push_front(&batch);
            else
                open_.push_back(&batch);
        }
        const int helpers = std::min(batch.pieces, Size()) - 1;
        for (int i = 0; i < helpers; ++i) wake_.notify_one();
        while (batch.DoOne()) {
        }
        std::unique_lock lock(mutex_);
        // Has to come before the wait: once the batch is out of the queue, no further thread can
        // join it and `helpers` can only fall.
        std::erase(open_, &batch);
        done_.wait(lock, [&] { return batch.helpers == 0; });
    }

private:
    static constexpr int kMost = 16;

    Batch* Find() const {
        const auto found = std::ranges::find_if(open_, &Batch::HasMore);
        return found == open_.end() ? nullptr : *found;
    }

    void Work() {
        std::unique_lock lock(mutex_);
        for (;;) {
            Batch* found = nullptr;  // found once: others take its pieces without the lock
            wake_.wait(lock, [&] { return ending_ || (found = Find()); });
            if (ending_) return;
            Batch& batch = *found;
            // Counted under the same lock as the search, so that Share can't overlook this helper
            // and let the batch go.
            ++batch.helpers;
            lock.unlock();
            // Other batches get one piece per round, so that the thread soon sees a more urgent
            // one at the front.
            while (batch.DoOne() && batch.haste == Haste::Now) {
            }
            lock.lock();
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

void Share(int pieces, const std::function<void(int)>& work, Haste haste) {
    if (pieces <= 1) {
        for (int i = 0; i < pieces; ++i) work(i);
        return;
    }
    Batch batch{work, pieces, haste};
    All().Share(batch);
}

int Size() {
    return All().Size();
}

}  // namespace engine::Crew
