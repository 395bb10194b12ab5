// The assets that come with the game are whole: nothing that a file names is missing or misspelt.

#include <gtest/gtest.h>

#include "engine/base/text.h"
#include "engine/platform/files.h"
#include "engine/scene/asset_check.h"

TEST(Assets, HaveNoFaults) {
    ASSERT_TRUE(engine::OpenPackage(ASSETS_FOLDER));
    EXPECT_EQ(engine::Join(engine::CheckAssets(), "\n"), "");
}
