#include "app/folders.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "app/bad_news.h"
#include "content/config/build_settings.h"
#include "engine/base/disk_cache.h"
#include "engine/draw/fonts.h"
#include "engine/platform/files.h"
#include "engine/platform/preferences.h"
#include "services/record_store.h"

namespace app {
namespace {

constexpr const char* kPackageFiles[] = {
#include "app/package_files.inc"  // written by CMake
};

// Returns the problem if the file is missing, or empty, as after a power cut soon after the installation.
engine::FileStatus CheckFile(const engine::Folder& folder, const char* file) {
    if (!folder.Exists(file)) return folder.Read(file);
    const std::filesystem::path path = folder.PathOf(file);
    std::error_code error;
    if (!std::filesystem::is_empty(path, error)) return {};
    return {engine::FileProblem::Other, path.string() + ": the file is damaged"};
}

// If the game is installed, its files are in share/games/duskmere, because ~/.local/share/duskmere holds the player's
// data. Otherwise the assets are beside the build folder; the font and the published content are inside it.
engine::FileStatus OpenGame() {
    std::error_code error;
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
    const std::filesystem::path installed = program.parent_path() / "share/games/duskmere";
    const bool is_installed = std::filesystem::is_directory(installed, error);
    engine::Fonts::folder = (is_installed ? installed : program) / "fonts";
    engine::FileStatus status = engine::OpenPackage((is_installed ? installed : program.parent_path()) / "assets");
    for (const char* file : kPackageFiles)
        if (status) status = CheckFile(engine::Package(), file);
    const std::filesystem::path content = (is_installed ? installed : program) / "content";
    if (status) status = game::OpenContent(content);
    // The game needs these texts before it can load others. Without the numbers, its scenes would find no content.
    for (const char* file : {"client/localisation_data/loc_Initial.json", "row_numbers.json"})
        if (status) status = CheckFile(engine::Folder(content / "package", true), file);
    return status;
}

// Is deleted at the end of the program.
struct TemporaryFolder {
    std::filesystem::path path;  // empty if the folder can't be created
    TemporaryFolder() {
        std::error_code error;
        std::string name = (std::filesystem::temp_directory_path(error) / "duskmere-XXXXXX").string();
        if (!error && mkdtemp(name.data())) path = name;
    }
    ~TemporaryFolder() {
        std::error_code error;
        std::filesystem::remove_all(path, error);
    }
};

std::filesystem::path DataFolder(const Options& options) {
    if (!options.data.empty()) return options.data;
    if (!options.HasInventedPlayer()) return engine::DefaultDataFolder("duskmere");
    static const TemporaryFolder folder;
    return folder.path;
}

}  // namespace

std::string OpenFolders(const Options& options) {
    const std::filesystem::path data = DataFolder(options);
    if (data.empty() && options.HasInventedPlayer())
        return "No temporary folder can be created. To use another folder: --data FOLDER";
    if (data.empty()) return "HOME isn't set, so there is no folder for your progress. Choose one: --data FOLDER";
    // This file marks the data of an invented player, which another invented player may replace. It is removed as soon
    // as a real player uses the folder.
    const std::filesystem::path mark = data / "made_up";
    std::error_code error;
    if (options.HasInventedPlayer() && services::RecordStore::HasPlayer(data) && !std::filesystem::exists(mark, error))
        return "The folder has the data of a player, which would be replaced. " +
               (options.screen
                    ? "To open the screen as that player: --do \"open " + std::string(options.screen.Name()) + '"'
                    : "--scene doesn't need --data");

    engine::FileStatus status = OpenGame();
    if (!status) return status.text + kHowToRestore;
    status = engine::OpenPlayerData(data);
    if (status) status = engine::Preferences::Check();
    if (status) status = services::RecordStore::Check();
    if (!status) return status.text + ". To use another folder: --data FOLDER";
    if (options.HasInventedPlayer())
        std::ofstream{mark};
    else
        std::filesystem::remove(mark, error);
    engine::SharedDiskCache().Open(engine::PlayerData().PathOf(engine::kCacheFolder));
    return "";
}

}  // namespace app
