/*
 * Checks that calls posted from another thread run on the main thread in their order, that one
 * which throws doesn't stop the rest, and that a call posted during RunPosted waits for the next
 * RunPosted.
 */
#include "engine/platform/main_queue.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <thread>
#include <vector>

using namespace engine;

TEST(MainQueue, RunsCallsInOrderAndNestedOnesInTheNextFrame) {
    std::vector<int> order;
    std::thread([&] {
        EXPECT_FALSE(OnMainThread());
        PostToMain([&] {
            EXPECT_TRUE(OnMainThread());
            order.push_back(1);
            PostToMain([&] { order.push_back(3); });
        });
        PostToMain([] { throw std::runtime_error("the others still run"); });
        PostToMain([&] { order.push_back(2); });
    }).join();

    RunPosted();
    EXPECT_EQ(order, (std::vector{1, 2}));
    RunPosted();
    EXPECT_EQ(order, (std::vector{1, 2, 3}));
}
