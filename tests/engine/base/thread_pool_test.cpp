#include "engine/base/thread_pool.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <mutex>
#include <set>
#include <thread>

using namespace engine;

namespace {

// Returns how many threads worked on the pieces, each of which takes `each`.
size_t Workers(int pieces, std::chrono::microseconds each) {
    std::set<std::thread::id> seen;
    std::mutex mutex;
    std::atomic<int> done = 0;
    const auto work = [&](int) {
        if (each.count() > 0) std::this_thread::sleep_for(each);
        ++done;
        const std::lock_guard lock(mutex);
        seen.insert(std::this_thread::get_id());
    };
    ThreadPool::ParallelFor(pieces, work, ThreadPool::Priority::Soon);
    EXPECT_EQ(done, pieces);
    return seen.size();
}

}  // namespace

TEST(ThreadPool, ShortWorkWakesNoOtherThread) {
    // One success is enough: a busy machine may suspend the caller for a while, which then wakes other threads.
    bool was_alone = false;
    for (int i = 0; i < 50 && !was_alone; ++i) was_alone = Workers(40, {}) == 1;
    EXPECT_TRUE(was_alone);
    if (ThreadPool::Size() > 1) EXPECT_GT(Workers(60, std::chrono::milliseconds(2)), 1u);
}
