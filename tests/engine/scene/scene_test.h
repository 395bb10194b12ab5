/*
 * Wraps the engine's own fixture: SetUp opens a new folder as the package, the test fills it
 * through Write, and TearDown undoes this.
 */
#pragma once
// Fixture for scene files and templates: each test has its own package, in a folder that is deleted afterwards.

#include <filesystem>
#include <fstream>

#include "engine/base/log.h"
#include "engine/core/engine_test.h"
#include "engine/platform/files.h"

class SceneTest : public EngineTest {
protected:
    void SetUp() override {
        EngineTest::SetUp();
        const std::string name = testing::UnitTest::GetInstance()->current_test_info()->name();
        // Process number and test name keep tests that run at the same time apart.
        folder_ = std::filesystem::temp_directory_path() / ("scene-" + std::to_string(getpid()) + "-" + name);
        std::filesystem::create_directories(folder_);
        EXPECT_TRUE(engine::OpenPackage(folder_));
    }
    void TearDown() override {
        EngineTest::TearDown();
        // The package lets go of the folder before it is deleted.
        engine::Package() = engine::Folder();
        std::filesystem::remove_all(folder_);
    }

    void Write(const std::string& path, std::string_view text) const {
        std::filesystem::create_directories((folder_ / path).parent_path());
        std::ofstream(folder_ / path) << text;
    }

    std::filesystem::path folder_;
};
