// The assets that come with the game are whole: nothing that a file names is missing or misspelt.

#include <gtest/gtest.h>

#include "engine/base/text.h"
#include "engine/platform/files.h"
#include "engine/scene/asset_check.h"
#include "engine/scene/bundle.h"

TEST(Assets, HaveNoFaults) {
    ASSERT_TRUE(engine::OpenPackage(ASSETS_FOLDER));
    std::vector<std::shared_ptr<engine::Bundle>> bundles;
    for (const auto& folder : std::filesystem::directory_iterator(ASSETS_FOLDER "/content/bundles"))
        bundles.push_back(engine::Bundle::Open(folder));
    EXPECT_EQ(engine::Join(engine::CheckAssets(), "\n"), "");
}
