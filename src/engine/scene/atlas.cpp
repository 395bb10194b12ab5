/*
 * Finds sprites by "atlas/sprite" and shares the loaded atlases. FindSprite() passes such a path
 * to FindInAtlas(), which uses an atlas that is in memory, loads it from the package, or else
 * hands out a placeholder and remembers it. When SpriteAtlas::Make() later creates that atlas, it
 * fills the placeholders in. All of this goes through one global table without a lock.
 */
#include "engine/scene/atlas.h"

#include <unordered_map>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/data/formats.h"
#include "engine/draw/text_layout.h"
#include "engine/platform/files.h"

namespace engine {
namespace {

struct Table {
    // Weak, so that the table alone keeps no atlas in memory.
    std::unordered_map<std::string, std::weak_ptr<SpriteAtlas>> atlases;
    // Someone who asks for a single sprite holds no pointer to its atlas. Without this list, the
    // atlas would be freed at once, and its file read again for the next sprite.
    std::vector<std::shared_ptr<SpriteAtlas>> kept;  // atlases that FindInAtlas has loaded; never freed
    OrderedMap<std::string, Sprite> awaited;  // sprites that were used before their atlas was loaded, by "atlas/sprite"
};
// Created at the first use and not destroyed, so it works in initializers and destructors of
// static objects, whatever their order.
Table& AtlasTable() {
    static auto* table = new Table;
    return *table;
}

std::string FileOf(const std::string& atlas) {
    return "atlases/" + atlas + ".json";
}

// "icons/coin", but not "file:images/coin.png".
bool IsInAtlas(std::string_view text) {
    return text.find('/') != text.npos && text.find(':') == text.npos;
}

// The last slash separates the sprite: "ui/icons/coin" is "coin" in the atlas "ui/icons".
Sprite FindInAtlas(const std::string& path) {
    const size_t slash = path.rfind('/');
    const std::string name = path.substr(0, slash);
    std::shared_ptr<SpriteAtlas> atlas = AtlasTable().atlases[name].lock();
    if (!atlas && Package().Exists(FileOf(name))) AtlasTable().kept.push_back(atlas = SpriteAtlas::Load(name));
    if (atlas) return atlas->Get(path.substr(slash + 1));
    // Requests for the same path share one entry, which Make() fills in through Arrive(). A new
    // entry is an empty sprite and has to become a placeholder first.
    Sprite& awaited = AtlasTable().awaited[path];
    if (awaited == Sprite()) awaited = Sprite::Placeholder();
    return awaited;
}

const bool hooked = [] {
    Sprite::SetFiles([](const std::string& name) { return Package().PathOf(name).string(); });
    TextLayout::SetSprites(FindTextSprite);
    return true;
}();

}  // namespace

std::shared_ptr<SpriteAtlas> SpriteAtlas::Load(const std::string& name) {
    if (std::shared_ptr<SpriteAtlas> known = AtlasTable().atlases[name].lock()) return known;
    const FileContent content = Package().Read(FileOf(name));
    if (content) return Make(name, content.bytes);
    LogError(content.text);
    return nullptr;
}

std::shared_ptr<SpriteAtlas> SpriteAtlas::Make(const std::string& name, std::string_view text) {
    auto texts = FromAsset<OrderedMap<std::string, std::string>>(text, FileOf(name));
    if (!texts) return nullptr;
    const std::shared_ptr<SpriteAtlas> atlas(new SpriteAtlas(name, std::move(*texts)));
    AtlasTable().atlases[name] = atlas;
    // Entries stay in the list after they are filled in, so creating an atlas of the same name
    // again updates them, too. A name that the atlas lacks arrives as an empty sprite, and
    // MissingSprites() still reports it.
    for (const auto& [path, sprite] : AtlasTable().awaited)
        if (path.substr(0, path.rfind('/')) == name) sprite.Arrive(atlas->Get(path.substr(path.rfind('/') + 1)));
    return atlas;
}

// A name wins over a position. With the sprites "coin" and "frame", "1" gives "frame", and "2"
// gives an empty sprite, because positions start at 0.
Sprite SpriteAtlas::Get(const std::string& sprite) const {
    if (const std::string* text = texts_.Find(sprite)) return Sprite::Parse(*text);
    const auto number = ParseNumber<unsigned>(sprite);
    return number && *number < texts_.Size() ? Sprite::Parse(texts_.At(*number).second) : Sprite();
}

std::vector<std::string> SpriteAtlas::SpriteNames() const {
    std::vector<std::string> names;
    for (const auto& [name, text] : texts_) names.push_back(name);
    return names;
}

Sprite FindSprite(std::string_view text) {
    return IsInAtlas(text) ? FindInAtlas(std::string(text)) : Sprite::Parse(text);
}

Sprite FindTextSprite(const std::string& name) {
    return FindSprite(IsInAtlas(name) ? name : "text/" + name);
}

std::vector<std::string> MissingSprites() {
    std::vector<std::string> paths;
    for (const auto& [path, sprite] : AtlasTable().awaited)
        if (!sprite) paths.push_back(path);
    return paths;
}

}  // namespace engine
