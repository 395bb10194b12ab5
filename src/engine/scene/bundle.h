#pragma once
// Bundles: assets that come and go together, as a folder laid out like assets/. While one is open its files are found
// like those of the package. It stays open as long as somebody holds it or one of its assets; the same goes for each
// asset, so nobody has to count: whoever drops the pointer has given it back.
//
//   std::shared_ptr<Bundle> chapter = Bundle::Open(folder);
//   std::shared_ptr<Object> map = co_await chapter->Load<Object>("map");         // templates/map.json, to be copied
//   std::shared_ptr<SpriteAtlas> icons = co_await chapter->Load<SpriteAtlas>("icons");
//
// Bundles travel as one file each: see PackFolder.

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/core/task.h"
#include "engine/platform/files.h"

namespace engine {

// What can be an asset, and where it lies: Object, SpriteAtlas, SoundClip, and std::string for any file as it is.
template <class T>
struct AssetKind;

class Bundle : public std::enable_shared_from_this<Bundle> {
public:
    // The same one for all while it is open. Null, and a log line, when there is no such folder.
    static std::shared_ptr<Bundle> Open(const std::filesystem::path& folder);
    ~Bundle();

    // Null when it has no asset of that name and kind.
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
    bool HoldsScenes() const { return !folder_.List("scenes").empty(); }  // for Scene::Load
    const Folder& Files() const { return folder_; }

    // Its templates go at once, also those in use: references to them read null.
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

// A folder with all in it as one file, and back. Unpacking refuses what is damaged, or would lie outside the folder.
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
