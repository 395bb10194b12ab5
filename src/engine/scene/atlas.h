#pragma once
// Atlases: named sprites that are loaded together. Each atlas is a file in assets/atlases, here icons.json:
//
//   { "coin": "emoji:🪙", "frame": "file:images/frame.png slice:24" }
//
// Other files refer to a sprite as "icons/coin", and texts as <sprite=icons/coin>, or <sprite=coin> for one from the
// atlas "text". An atlas that isn't in the package may be loaded at any time: sprites of it that are already in use are
// then filled in.

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"
#include "engine/draw/sprite.h"

namespace engine {

class SpriteAtlas {
public:
    // Callers share the atlas as long as it is in use. Returns null and logs a line if its file can't be read.
    static std::shared_ptr<SpriteAtlas> Load(const std::string& name);
    // Creates an atlas from a text that isn't in the package.
    static std::shared_ptr<SpriteAtlas> Make(const std::string& name, std::string_view text);

    const std::string& Name() const { return name_; }
    Sprite Get(const std::string& sprite) const;   // takes a name or number; empty if there is no such sprite
    std::vector<std::string> SpriteNames() const;  // in the order of the file

private:
    SpriteAtlas(std::string name, OrderedMap<std::string, std::string> texts)
        : name_(std::move(name)), texts_(std::move(texts)) {}

    std::string name_;
    OrderedMap<std::string, std::string> texts_;
};

// Returns the sprite for any text that files use: "icons/coin", or a description (see draw/sprite.h).
Sprite FindSprite(std::string_view text);

// Returns the sprite that <sprite=...> shows in a text.
Sprite FindTextSprite(const std::string& name);

// Returns the sprites that are in use but not yet loaded, as "atlas/sprite".
std::vector<std::string> MissingSprites();

}  // namespace engine
