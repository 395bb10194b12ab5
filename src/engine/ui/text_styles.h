#pragma once
// The few ways in which all screens set their texts. assets/text_styles.json names them and says how they look; screens
// choose one by its name:
//
//   "Text": { "style": "Title" }
//   "Text": { "style": "Note/Good" }          a Note in the colour of Good

#include <string>

#include "engine/data/describe.h"
#include "engine/draw/text_style.h"
#include "engine/scene/sprite_field.h"

namespace engine {

// What a style says; the members are those that a Text has in scene files.
struct NamedTextStyle {
    float size = 36;
    engine::Color color;
    bool bold = false;
    float line_spacing = 1;
    float outline = 0;
    engine::Color outline_color{0, 0, 0, 1}, shadow_color{0, 0, 0, 0};
    AlignY align_y = AlignY::Middle;
    bool wraps = false;
    bool shrinks = false;  // where a text doesn't fit its box

    TextStyle Style() const;

    DESCRIBE(NamedTextStyle,
             fields(size, color, bold, line_spacing, outline, outline_color, shadow_color, align_y, wraps, shrinks))
};

// None for the empty name; none, and a log line, for an unknown one.
const NamedTextStyle* FindTextStyle(const std::string& name);

}  // namespace engine
