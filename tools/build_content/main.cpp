// Publishes the content of assets/content for the game:
//
//   build_content SOURCES OUTPUT [KEYS]
//
// KEYS is the file with the keys, by default OUTPUT/keys.json. It is created if it is missing.

#include <chrono>
#include <cstdio>
#include <filesystem>

#include "build.h"
#include "engine/core/loop.h"

int main(int argc, char** argv) {
    if (argc < 3 || argc > 4) {
        std::fprintf(stderr, "Usage: build_content SOURCES OUTPUT [KEYS]\n");
        return 2;
    }
    const auto start = std::chrono::steady_clock::now();
    const std::filesystem::path keys_file = argc > 3 ? argv[3] : std::filesystem::path(argv[2]) / "keys.json";
    std::error_code error;
    if (!std::filesystem::is_directory(argv[1], error)) {
        std::fprintf(stderr, "There is no folder %s\n", argv[1]);
        return 1;
    }
    for (const std::filesystem::path& folder : {std::filesystem::path(argv[2]), keys_file.parent_path()}) {
        if (!folder.empty()) std::filesystem::create_directories(folder, error);
        if (!error) continue;
        std::fprintf(stderr, "The folder %s can't be created: %s\n", folder.c_str(), error.message().c_str());
        return 1;
    }

    // Bundles use parts of the game's package, which is the folder around the sources.
    const std::filesystem::path sources = std::filesystem::canonical(argv[1]);
    if (const auto opened = engine::OpenPackage(sources.parent_path()); !opened) {
        std::fprintf(stderr, "%s\n", opened.text.c_str());
        return 1;
    }

    engine::Folder output(argv[2]);
    engine::Folder key_folder(keys_file.has_parent_path() ? keys_file.parent_path() : ".");
    const auto keys = builder::LoadKeys(key_folder, keys_file.filename().string());
    const auto result =
        keys ? builder::Build(engine::Folder(sources, true), *keys, output, builder::Parts::Game) : std::nullopt;
    engine::Loop::Restart();  // frees the scenes that were checked; otherwise the sanitizer would report them
    if (!result) {
        std::fprintf(stderr, "The content in %s is not published. Faults: %d\n", argv[1], builder::ReportCount());
        return 1;
    }
    const std::chrono::duration<double> time = std::chrono::steady_clock::now() - start;
    if (result->written || result->removed)
        std::printf("Content: %d of %d files are new (%.2f s)\n", result->written, result->files, time.count());
    return 0;
}
