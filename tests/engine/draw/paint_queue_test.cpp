#include "engine/draw/paint_queue.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <fstream>
#include <future>
#include <thread>
#include <vector>

#include "engine/draw/painter.h"
#include "engine/draw/picture_memory.h"

using namespace engine;

namespace {

void WaitForAll() {
    PaintQueue::Open();
    while (PaintQueue::Unfinished() > 0) std::this_thread::yield();
}

// The memory that this process occupies, in megabytes.
double Memory() {
    double all = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> all >> resident;
    return resident * 4096 / (1 << 20);
}

}  // namespace

// Programs that never draw don't call PaintQueue::Open(). Unused jobs must not accumulate there, either.
TEST(PaintQueue, UnusedJobsAreDestroyed) {
    const auto colours = std::make_shared<int>(7);
    for (int i = 0; i < 1000; ++i) PaintQueue::Make([colours] { return Bitmap(1, 1); });
    while (PaintQueue::Unfinished() > 0) std::this_thread::yield();
    EXPECT_EQ(colours.use_count(), 1);
}

TEST(PaintQueue, LowPriorityJobsDontCountAsUnfinished) {
    WaitForAll();  // other tests may have left jobs
    std::promise<void> go;
    const auto make = [may_go = go.get_future().share()] {
        may_go.wait();
        return Bitmap(2, 1);
    };
    const PaintQueue::Job better = PaintQueue::Make(make, PaintQueue::Priority::Later);
    EXPECT_EQ(PaintQueue::Unfinished(), 0);
    const PaintQueue::Job missed = PaintQueue::Make(make);
    EXPECT_EQ(PaintQueue::Unfinished(), 1);
    EXPECT_FALSE(better.IsDone() || missed.IsDone());

    go.set_value();
    EXPECT_EQ(better.Get().width, 2);
    EXPECT_EQ(missed.Get().width, 2);
}

TEST(PaintQueue, PicturesUnseenForAWhileAreEvictedAndPaintedAgain) {
    std::atomic<int> made = 0;
    std::atomic<bool> is_held = false;
    const auto make = [&] {
        is_held.wait(true);
        return ++made, Bitmap(512, 512);
    };
    const PaintQueue::Job left = PaintQueue::Make(make), seen = PaintQueue::Make(make);
    WaitForAll();
    // EvictUnseen() does nothing while paint jobs are running, and other tests may have left low-priority ones.
    const auto patience = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    for (int frame = 0; frame < 400 || (PaintQueue::Bytes() > 1 << 20 && std::chrono::steady_clock::now() < patience);
         ++frame) {
        EXPECT_TRUE(seen.IsDone());
        PaintQueue::EvictUnseen(1 << 20);
    }
    EXPECT_LE(PaintQueue::Bytes(), 1u << 20);
    EXPECT_EQ(made, 2);
    is_held = true;
    EXPECT_FALSE(left.IsDone());  // this call queues the evicted picture again
    is_held = false;
    is_held.notify_all();
    WaitForAll();
    EXPECT_TRUE(left.IsDone());
    EXPECT_EQ(left.Get().width, 512);
    EXPECT_EQ(made, 3);
}

// Screens keep their sprites after the player has left them, so only eviction frees the pictures.
TEST(PaintQueue, MemoryStaysBoundedHoweverManyPicturesAreShown) {
    constexpr int kPictures = 200, kSide = 1024;  // 800 MB
    const std::unique_ptr<Painter> painter = Painter::Offscreen(64, 64);
    const double before = Memory();
    std::vector<Sprite> shown;
    for (int i = 0; i < kPictures; ++i) {
        const auto make = [i] {
            Bitmap bitmap(kSide, kSide);
            std::ranges::fill(bitmap.pixels, 0xff000000u + uint32_t(i));
            return bitmap;
        };
        shown.push_back(Sprite::Of(PaintQueue::Make(make), {kSide, kSide}, "one of many"));
        for (int times = 0; times < 5; ++times) {
            painter->Begin();
            painter->Draw(shown.back(), Affine());
            painter->End();
        }
    }
    EXPECT_LT(Memory() - before, 650);  // sanitizers hold on to freed memory for a while
}
