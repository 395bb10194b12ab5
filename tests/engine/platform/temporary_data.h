#pragma once
// An empty folder of player data for a test: `TemporaryData data;`. It is deleted together with this object.

#include <gtest/gtest.h>

#include <cstdlib>
#include <filesystem>

#include "engine/platform/files.h"

namespace engine {

class TemporaryData {
public:
    explicit TemporaryData(const std::filesystem::path& where = std::filesystem::temp_directory_path()) {
        std::string name = (where / "player-XXXXXX").string();
        root_ = mkdtemp(name.data());
        Open();
    }
    ~TemporaryData() {
        ClosePlayerData();
        std::filesystem::remove_all(root_);
    }
    TemporaryData(const TemporaryData&) = delete;
    TemporaryData& operator=(const TemporaryData&) = delete;

    // Opens the folder again, like a restart of the game: only what was stored is left.
    void Open() { EXPECT_TRUE(OpenPlayerData(root_)); }
    const std::filesystem::path& Root() const { return root_; }

private:
    std::filesystem::path root_;
};

}  // namespace engine
