/*
 * Checks that work ordered for later isn't counted as unfinished, though it can be waited for like
 * other work.
 */
#include "engine/draw/workshop.h"

#include <gtest/gtest.h>

#include <future>
#include <thread>

using namespace engine;

TEST(Workshop, NobodyWaitsForWhatIsMadeLater) {
    Workshop::Open();
    while (Workshop::Unfinished() > 0) std::this_thread::yield();  // what other tests have ordered
    std::promise<void> go;
    // Both orders wait for the same signal, so neither can be done before the checks below have
    // run.
    const auto make = [may_go = go.get_future().share()] {
        may_go.wait();
        return Bitmap(2, 1);
    };
    const Workshop::Order better = Workshop::Make(make, Workshop::Haste::Later);
    EXPECT_EQ(Workshop::Unfinished(), 0);
    const Workshop::Order missed = Workshop::Make(make);
    EXPECT_EQ(Workshop::Unfinished(), 1);
    EXPECT_FALSE(better.IsDone() || missed.IsDone());

    go.set_value();
    EXPECT_EQ(better.Get().width, 2);
    EXPECT_EQ(missed.Get().width, 2);
}
