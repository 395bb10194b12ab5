#include "engine/platform/device.h"

#include <gtest/gtest.h>

#include <ctime>

using namespace engine;

TEST(Device, LocalTimeFollowsTheChosenZone) {
    const std::time_t evening = 1'700'000'000;  // 22:13 UTC
    std::tm local;
    SetTimeZone("Asia/Tokyo");
    EXPECT_EQ(localtime_r(&evening, &local)->tm_hour, 7);
    SetTimeZone("America/New_York");
    EXPECT_EQ(localtime_r(&evening, &local)->tm_hour, 17);
    SetTimeZone("");
}

TEST(Device, WithoutAWindowNothingReachesTheDesktop) {
    EXPECT_TRUE(OpenAddress("https://example.org/help"));
    EXPECT_EQ(LastOpenedAddress(), "https://example.org/help");
    SetClipboard("ABC-123");
    EXPECT_EQ(Clipboard(), "ABC-123");
}

TEST(Device, ReadsThisMachine) {
    const DeviceFacts before = Device();
    ReadDevice();
    EXPECT_GT(Device().memory_megabytes, 100);
    EXPECT_NE(Device().language, "");
    EXPECT_NE(Device().model, "");
    Device() = before;
}
