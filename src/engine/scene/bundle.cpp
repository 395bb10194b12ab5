/*
 * Opens folders as bundles and loads assets from them. Bundle::Open() returns one Bundle for each
 * folder, which belongs to Package() from its constructor to its destructor. Get() finds or loads
 * an asset with the folder, ending and loader that AssetKind gives, and remembers it weakly. Each
 * asset holds its bundle, so a bundle closes when neither it nor its assets are in use.
 * PackFolder() and UnpackFolder() are separate from this: they turn a folder into one block of
 * bytes and back.
 */
#include "engine/scene/bundle.h"

#include <nlohmann/json.hpp>

#include "engine/audio/sound_clip.h"
#include "engine/base/log.h"
#include "engine/data/formats.h"
#include "engine/scene/atlas.h"
#include "engine/scene/template.h"

namespace engine {
namespace {

// Weak, so that this list keeps no bundle open; Open() removes the expired entries.
std::vector<std::weak_ptr<Bundle>>& Opened() {
    static auto* bundles = new std::vector<std::weak_ptr<Bundle>>;
    return *bundles;
}

std::shared_ptr<void> LoadTemplate(const Folder& files, const std::string& name) {
    const std::string path = "templates/" + name + ".json";
    // The object is named after the last part: "enemies/wolf" is read from
    // templates/enemies/wolf.json and becomes "wolf". A name without a slash is used whole,
    // because npos + 1 is 0.
    const Ref<Object> original = Template::Make(name.substr(name.rfind('/') + 1), files.Read(path).bytes, path);
    if (!original) return nullptr;
    // The shared pointer ends the object with Destroy() instead of delete. The reference is tested
    // first, because DestroyTemplates() may have destroyed the object earlier.
    return std::shared_ptr<Object>(original.Get(), [original](Object*) {
        if (original) original->Destroy();
    });
}

}  // namespace

std::shared_ptr<Bundle> Bundle::Open(const std::filesystem::path& folder) {
    std::error_code error;
    // Resolves links and relative parts, so that two spellings of a folder compare equal below and
    // give the same bundle. It also fails if the folder doesn't exist.
    const std::filesystem::path root = std::filesystem::canonical(folder, error);
    if (error || !std::filesystem::is_directory(root, error)) {
        LogError("There is no bundle " + folder.string());
        return nullptr;
    }
    std::erase_if(Opened(), [](const auto& bundle) { return bundle.expired(); });
    for (const auto& bundle : Opened())
        if (std::shared_ptr<Bundle> open = bundle.lock(); open && open->folder_.Root() == root) return open;
    const std::shared_ptr<Bundle> bundle(new Bundle(Folder(root, true)));
    Opened().push_back(bundle);
    return bundle;
}

Bundle::Bundle(Folder folder) : folder_(std::move(folder)) {
    Package().Add(folder_);
}
Bundle::~Bundle() {
    Package().Remove(folder_.Root());
}

std::shared_ptr<void> Bundle::Get(const Kind& kind, const std::string& name) {
    const std::string path = std::string(kind.folder) + name + std::string(kind.ending);
    std::weak_ptr<void>& known = assets_[path];
    if (std::shared_ptr<void> asset = known.lock()) return asset;
    // A missing file gives null without a line in the log, so callers can use this to ask whether
    // the bundle has the asset.
    if (!folder_.Exists(path)) return nullptr;
    std::shared_ptr<void> loaded = kind.load(folder_, name);
    if (!loaded) return nullptr;
    // The asset keeps its bundle open. The deleter clears its captures itself, because the weak pointer in assets_
    // would keep them alive.
    const std::shared_ptr<void> asset(loaded.get(), [loaded, bundle = shared_from_this()](void*) mutable {
        // The asset has to go first, while its bundle is still open. Releasing the bundle may run
        // ~Bundle(), which takes the folder out of the package.
        loaded = nullptr;
        bundle = nullptr;
    });
    assets_[path] = asset;
    return asset;
}

// The reverse of the path in Get(), so each name can be passed to it: for sounds,
// "sounds/ui/tap.wav" has 17 characters, loses 7 and 4, and gives "ui/tap".
std::vector<std::string> Bundle::Names(const Kind& kind) const {
    std::vector<std::string> names;
    for (const std::string& file : folder_.List(kind.folder))
        if (file.ends_with(kind.ending))
            names.push_back(file.substr(kind.folder.size(), file.size() - kind.folder.size() - kind.ending.size()));
    return names;
}

// Destroys the templates that are still in use, too. Pointers that callers hold don't keep the
// objects alive after this, and the deleter from LoadTemplate() then finds its reference empty.
void Bundle::DestroyTemplates() {
    const std::string_view folder = AssetKind<Object>::Info().folder;
    for (const auto& [path, asset] : assets_)
        if (const std::shared_ptr<void> original = path.starts_with(folder) ? asset.lock() : nullptr)
            static_cast<Object*>(original.get())->Destroy();
}

// ---- Kinds of assets ----

const Bundle::Kind& AssetKind<Object>::Info() {
    static constexpr Bundle::Kind kind{"templates/", ".json", LoadTemplate};
    return kind;
}

// Make() also enters the atlas in the global table, so "icons/coin" finds it from then on, and
// sprites that were waiting for it are filled in.
const Bundle::Kind& AssetKind<SpriteAtlas>::Info() {
    static constexpr Bundle::Kind kind{"atlases/", ".json", [](const Folder& files, const std::string& name) {
                                           const std::string text = files.Read("atlases/" + name + ".json").bytes;
                                           return std::shared_ptr<void>(SpriteAtlas::Make(name, text));
                                       }};
    return kind;
}

const Bundle::Kind& AssetKind<SoundClip>::Info() {
    static constexpr Bundle::Kind kind{"sounds/", ".wav", [](const Folder& files, const std::string& name) {
                                           const std::string bytes = files.Read("sounds/" + name + ".wav").bytes;
                                           return std::shared_ptr<void>(WavClip(name, bytes));
                                       }};
    return kind;
}

// Folder and ending are empty, so the name is the whole path in the bundle, and the asset is the
// file's unchanged bytes.
const Bundle::Kind& AssetKind<std::string>::Info() {
    static constexpr Bundle::Kind kind{
        "", "", [](const Folder& files, const std::string& name) {
            return std::shared_ptr<void>(std::make_shared<std::string>(files.Read(name).bytes));
        }};
    return kind;
}

// ---- Packing ----

std::string PackFolder(const Folder& folder) {
    // Must be an object even for a folder without files, because BSON allows nothing else at the
    // top. The contents are stored as binary values, which hold any bytes; UnpackFolder() refuses
    // other types.
    Json files = Json::object();
    for (const std::string& path : folder.List()) {
        const std::string bytes = folder.Read(path).bytes;
        files[path] = Json::binary(std::vector<uint8_t>(bytes.begin(), bytes.end()));
    }
    const std::vector<uint8_t> packed = Json::to_bson(files);
    return {packed.begin(), packed.end()};
}

FileStatus UnpackFolder(std::string_view packed, Folder& into) {
    // The last argument turns exceptions off: damaged input gives a discarded value, which the
    // next line reports.
    const Json files = Json::from_bson(packed, true, false);
    if (!files.is_object()) return {FileProblem::Other, "this isn't a packed folder, or it is damaged"};
    // Stops at the first damaged entry or failed write. Files that were written before it stay, so
    // after an error the folder can be incomplete.
    for (const auto& [path, bytes] : files.items()) {
        if (!bytes.is_binary()) return {FileProblem::Other, path + ": damaged"};
        const std::vector<uint8_t>& content = bytes.get_binary();
        // Only a view of the bytes in `files`, which outlives the loop, so large files aren't
        // copied again.
        const std::string_view text(reinterpret_cast<const char*>(content.data()), content.size());
        FileStatus status = into.WriteCacheFile(path, text);
        // The files are needed now, so this tries again with Write, which makes room on a full disk if it can.
        if (!status) status = into.Write(path, text);
        if (!status) return status;
    }
    return {};
}

}  // namespace engine
