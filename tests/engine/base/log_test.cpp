/*
 * Checks that a repeated line is printed once, while LogCapture still counts each repetition.
 */
#include "engine/base/log.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(Log, AProblemThatKeepsOccurringIsPrintedOnceButAgainAfterOtherNews) {
    LogCapture log;
    testing::internal::CaptureStderr();
    LogInfo("It rains");
    // These print one line; the news after them ends the suppression, so four errors are counted
    // but two printed.
    for (int attempt = 0; attempt < 3; ++attempt) LogError("The lake is full");
    LogInfo("The lake has room again");
    LogError("The lake is full");
    EXPECT_EQ(testing::internal::GetCapturedStderr(),
              "[Engine] It rains\n"
              "[Engine] error The lake is full\n"
              "[Engine] The lake has room again\n"
              "[Engine] error The lake is full\n");
    EXPECT_EQ(log.Count(LogLevel::Error), 4) << "tests can read all lines";
}
