/*
 * Keeps the one set of build settings that the process uses. It starts with random keys, and
 * OpenContent() replaces it with the settings from a content folder. They are read and checked
 * first, so a failed call leaves the previous settings in force.
 */
#include "content/config/build_settings.h"

#include "engine/data/formats.h"
#include "engine/platform/http.h"

namespace game {
namespace {

constexpr const char* kFile = "keys.json";

std::string DrawKey() {
    // Keys and vectors must have 16 characters, so the digest is cut to that length.
    return engine::Md5(engine::NewGuid()).substr(0, 16);
}

BuildSettings& CurrentSettings() {
    static BuildSettings settings{
        .StartKey = DrawKey(), .StartVector = DrawKey(), .ContentKey = DrawKey(), .ContentVector = DrawKey()};
    return settings;
}

engine::FileStatus Unusable(const std::filesystem::path& folder, const std::string& problem) {
    return {engine::FileProblem::Other, (folder / kFile).string() + ": " + problem};
}

}  // namespace

const BuildSettings& BuildSettings::Current() {
    return CurrentSettings();
}

engine::FileStatus OpenContent(const std::filesystem::path& folder) {
    const engine::FileContent file = engine::Folder(folder, true).Read(kFile);
    if (!file) return {file.problem, "There is no published content in " + folder.string()};
    const auto settings = engine::FromJson<BuildSettings>(file.bytes, kFile);
    if (!settings) return Unusable(folder, "the file is damaged");
    // StartCipher() and ContentCipher() rely on keys that FromText() accepts, so others are
    // refused before they are applied.
    if (!engine::CipherKey::FromText(settings->StartKey, settings->StartVector) ||
        !engine::CipherKey::FromText(settings->ContentKey, settings->ContentVector))
        return Unusable(folder, "every key and vector must have 16 characters");

    if (settings->ContentAddress.empty()) settings->ContentAddress = engine::FileAddress(folder);
    if (!settings->ContentAddress.ends_with('/')) settings->ContentAddress += '/';
    // Overwrites the object that Current() refers to, so references obtained earlier show the new
    // settings as well.
    CurrentSettings() = *settings;
    engine::Package().Add(engine::Folder(folder / "package", true));
    return {};
}

}  // namespace game
