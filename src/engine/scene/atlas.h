#pragma once
// Atlases: sprites with names, which come and go together. One is a file in assets/atlases, here icons.json:
//
//   { "coin": "emoji:🪙", "frame": "file:images/frame.png slice:24" }
//
// Other files show one as "icons/coin", and texts as <sprite=icons/coin>, or <sprite=coin> for those of the atlas
// "text". An atlas that isn't in the package may arrive at any time; what waits for its sprites then fills in.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/draw/sprite.h"

namespace engine {

class SpriteAtlas {
public:
    // The same one for all who ask while somebody holds it. Null, and a log line, when it is missing.
    static std::shared_ptr<SpriteAtlas> Load(const std::string& name);
    // From a text that came another way.
    static std::shared_ptr<SpriteAtlas> Make(const std::string& name, std::string_view text);

    const std::string& Name() const { return name_; }
    Sprite Get(const std::string& sprite) const;   // by name or number; none when it has no such one
    std::vector<std::string> SpriteNames() const;  // in the order of the file

private:
    SpriteAtlas(std::string name, OrderedMap<std::string, std::string> texts)
        : name_(std::move(name)), texts_(std::move(texts)) {}

    std::string name_;
    OrderedMap<std::string, std::string> texts_;
};

// From any text that files have for a sprite: "icons/coin", or one that says how it looks (see draw/sprite.h).
Sprite FindSprite(std::string_view text);

// What <sprite=...> in a text shows.
Sprite FindSign(const std::string& name);

// Sprites that somebody waits for, as "atlas/sprite".
std::vector<std::string> AwaitedSprites();

}  // namespace engine
