/*
 * Converts sprite values to and from the text that names them; a text for which no sprite is found
 * is reported and leaves the empty sprite.
 */
#include "engine/scene/sprite_field.h"

#include "engine/scene/atlas.h"

namespace engine {

void Codec<Sprite>::Read(Sprite& value, Reader& in) {
    std::string text;
    if (in.IsNull() || !in.Get(text) || text.empty()) {
        value = {};
        return;
    }
    value = FindSprite(text);
    if (value == Sprite()) in.Report("'" + text + "' isn't a sprite");
}

void Codec<Sprite>::Write(const Sprite& value, Writer& out) {
    if (!value) return out.Null();
    out.Put(std::string_view(value.Name()));
}

}  // namespace engine
