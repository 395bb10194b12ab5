#pragma once
// Bundles: assets that are downloaded together, in a folder with the same layout as assets/. While a bundle is open,
// its files are found like those of the package. An asset from Load is freed when the last pointer to it is gone, and
// the bundle closes when there is no pointer left to it or to any of these assets.
//
//   std::shared_ptr<Bundle> chapter = Bundle::Open(folder);
//   std::shared_ptr<Object> map = co_await chapter->Load<Object>("map");         // templates/map.json, to be copied
//   std::shared_ptr<SpriteAtlas> icons = co_await chapter->Load<SpriteAtlas>("icons");
//
// A bundle is downloaded as a single file: see PackFolder.

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/core/task.h"
#include "engine/platform/files.h"

namespace engine {

// The types of assets, and where their files are: Object, SpriteAtlas, SoundClip, and std::string for any file's bytes.
template <class T>
struct AssetKind;

class Bundle : public std::enable_shared_from_this<Bundle> {
public:
    // All callers share the bundle while it is open. Returns null and logs a line if there is no such folder.
    static std::shared_ptr<Bundle> Open(const std::filesystem::path& folder);
    ~Bundle();

    // The result is null if the bundle has no asset of this name and type, or if the asset is damaged.
    template <class T>
    Async<std::shared_ptr<T>> Load(std::string name) {
        const std::shared_ptr<Bundle> self = shared_from_this();
        co_await NextFrame();
        co_return std::static_pointer_cast<T>(self->Get(AssetKind<T>::Info(), name));
    }
    template <class T>
    std::vector<std::string> Names() const {
        return Names(AssetKind<T>::Info());
    }
    bool HoldsScenes() const { return !folder_.List("scenes").empty(); }  // which Scene::Load finds
    const Folder& Files() const { return folder_; }

    // Destroys the templates that Load has returned, even those in use: references to them then read as null.
    void DestroyTemplates();

    struct Kind {
        std::string_view folder, ending;
        std::shared_ptr<void> (*load)(const Folder& files, const std::string& name);
    };

private:
    explicit Bundle(Folder folder);
    std::shared_ptr<void> Get(const Kind& kind, const std::string& name);
    std::vector<std::string> Names(const Kind& kind) const;

    Folder folder_;
    OrderedMap<std::string, std::weak_ptr<void>> assets_;  // by file
};

// These pack a folder into one file, and unpack it. Unpacking refuses paths that leave the folder, but doesn't notice
// damage inside the packed files.
std::string PackFolder(const Folder& folder);
FileStatus UnpackFolder(std::string_view packed, Folder& into);

class Object;
class SoundClip;
class SpriteAtlas;
template <>
struct AssetKind<Object> {
    static const Bundle::Kind& Info();
};
template <>
struct AssetKind<SpriteAtlas> {
    static const Bundle::Kind& Info();
};
template <>
struct AssetKind<SoundClip> {
    static const Bundle::Kind& Info();
};
template <>
struct AssetKind<std::string> {
    static const Bundle::Kind& Info();
};

}  // namespace engine
