#pragma once
// Atlases: files with named sprites, in assets/atlases or in a bundle. An example, icons.json:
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
    // Creates an atlas from the text of its file. Returns null if the text is invalid.
    static std::shared_ptr<SpriteAtlas> Make(const std::string& name, std::string_view text);

    const std::string& Name() const { return name_; }
    Sprite Get(const std::string& sprite) const;   // takes a name, or a position in the file; empty if there is none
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

// Returns the sprites that were requested before their atlas was loaded and are still empty, as "atlas/sprite".
std::vector<std::string> MissingSprites();

}  // namespace engine
