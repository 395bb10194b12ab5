#include "content/bundles/bundle_cache.h"

#include "engine/base/cipher.h"
#include "engine/base/log.h"

namespace fs = std::filesystem;

namespace game {
namespace {

constexpr const char *kFolder = "bundles", *kUnfinished = "bundles/unfinished", *kRefused = "bundles.refused";
constexpr std::chrono::days kMaxUnusedTime{14};

// Uses a hash, since names from the server could otherwise lead out of the folder.
std::string PathOf(const AssetBundleInfo& info) {
    return std::string(kFolder) + "/" + engine::Md5(info.Name + info.Hash);
}

void Delete(const std::string& path) {
    const engine::FileStatus status = engine::PlayerData().Delete(path);
    if (!status) engine::LogWarning(status.text);
}

}  // namespace

bool bundle_cache::Has(const AssetBundleInfo& info) {
    return engine::PlayerData().Exists(PathOf(info));
}

std::shared_ptr<engine::Bundle> bundle_cache::Open(const AssetBundleInfo& info) {
    if (!Has(info)) return nullptr;
    const fs::path folder = engine::PlayerData().PathOf(PathOf(info));
    if (engine::Md5(engine::PackFolder(engine::Folder(folder, true))) != info.Hash) {
        engine::LogWarning(info.Name + " is damaged and will be fetched again");
        Delete(PathOf(info));
        return nullptr;
    }
    std::error_code ignored;
    fs::last_write_time(folder, fs::file_time_type::clock::now(), ignored);  // marks the bundle as used just now
    return engine::Bundle::Open(folder);
}

namespace {

engine::FileStatus Unpack(const AssetBundleInfo& info, const std::string& file) {
    Delete(kUnfinished);  // left over from an interrupted run
    engine::Folder unfinished = engine::PlayerData().Inner(kUnfinished);
    engine::FileStatus status = engine::UnpackFolder(file, unfinished);
    if (status) status = engine::PlayerData().Rename(kUnfinished, PathOf(info));
    if (!status) Delete(kUnfinished);  // otherwise a partial bundle would take up space
    return status;
}

}  // namespace

bool bundle_cache::Keep(const AssetBundleInfo& info, const std::string& file) {
    if (engine::Md5(file) != info.Hash) return false;
    if (Has(info)) return true;
    engine::FileStatus status = Unpack(info, file);
    if (!status && !engine::IsUnsaved()) {
        // The path may belong to another user, or not be a folder. Move it out of the way and start a new folder: the
        // bundles in it can be downloaded again.
        engine::LogWarning(std::string(kFolder) + " can't be written: " + status.text);
        const engine::FileStatus moved = engine::PlayerData().Rename(kFolder, kRefused);
        status = moved ? Unpack(info, file) : moved;
    }
    if (!status) engine::LogError(info.Name + " can't be saved: " + status.text);
    return true;
}

void bundle_cache::Remove(const AssetBundleInfo& info) {
    Delete(PathOf(info));
}

void bundle_cache::RemoveUnused() {
    const fs::file_time_type limit = fs::file_time_type::clock::now() - kMaxUnusedTime;
    std::error_code error;
    std::vector<fs::path> unused;
    for (const auto& version : fs::directory_iterator(engine::PlayerData().PathOf(kFolder), error))
        if (version.last_write_time(error) < limit) unused.push_back(version.path());
    for (const fs::path& version : unused) fs::remove_all(version, error);
}

}  // namespace game
