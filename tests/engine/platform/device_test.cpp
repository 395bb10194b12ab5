#include "engine/platform/device.h"

#include <gtest/gtest.h>

using namespace engine;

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
