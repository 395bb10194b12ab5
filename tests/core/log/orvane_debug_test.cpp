/*
 * Checks that muting a channel clears its flag but doesn't hold back an error sent to it.
 */
#include "core/log/orvane_debug.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"

using namespace game;

TEST(OrvaneDebug, MutedChannelsAreStillLogged) {
    OrvaneDebug::Initialise();
    EXPECT_EQ(OrvaneDebug::ChannelsEnabled.Size(), 15u);
    OrvaneDebug::MuteChannel(OrvaneDebug::Channel::Shop);
    EXPECT_FALSE(OrvaneDebug::ChannelsEnabled[OrvaneDebug::Channel::Shop]);

    engine::LogCapture log;
    OrvaneDebug::LogError("No offers", OrvaneDebug::Channel::Shop);
    ASSERT_EQ(log.Lines().size(), 1u);
    EXPECT_EQ(log.Lines()[0].text, "No offers");
    EXPECT_EQ(log.Lines()[0].channel, "Shop");
    EXPECT_EQ(log.Lines()[0].level, engine::LogLevel::Error);

    // The flags are static, so enabling them again also keeps the muted channel from leaking into
    // tests that run later in the same process.
    OrvaneDebug::Initialise();
    EXPECT_TRUE(OrvaneDebug::ChannelsEnabled[OrvaneDebug::Channel::Shop]);
}
