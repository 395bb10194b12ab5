/*
 * Builds the default content from the assets in a new temporary folder, and opens it together with
 * the package and a folder for the player's data. If the build or one of these openings fails, the
 * program aborts, as nothing could be measured. The object has to outlive the game that uses it,
 * because its destructor deletes the folder.
 */
#pragma once
// Publishes the default content into a folder for this run: for programs that measure the whole game.

#include <filesystem>

#include "build.h"
#include "content/config/build_settings.h"
#include "engine/base/log.h"
#include "engine/platform/files.h"

class Published {
public:
    Published() {
        engine::SetLogLevel(engine::LogLevel::Error);
        engine::Folder content(root_ / "content");
        const engine::Folder sources(std::string(ASSETS_FOLDER) + "/content", true);
        std::filesystem::create_directories(content.Root());
        std::filesystem::create_directories(root_ / "player");
        const auto keys = builder::LoadKeys(content, "keys.json");
        if (!keys || !builder::Build(sources, *keys, content)) std::abort();
        if (!engine::OpenPackage(ASSETS_FOLDER)) std::abort();
        if (!game::OpenContent(content.Root()) || !engine::OpenPlayerData(root_ / "player")) std::abort();
    }
    ~Published() { std::filesystem::remove_all(root_); }
    std::filesystem::path Folder() const { return root_ / "content"; }

private:
    static std::filesystem::path NewFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "bench-XXXXXX").string();
        // mkdtemp replaces the six X in the string itself, which therefore can't be const.
        return mkdtemp(name.data());
    }
    const std::filesystem::path root_ = NewFolder();
};
