#pragma once
// The text styles that all screens share. assets/text_styles.json defines them, and screens choose one by its name:
//
//   "Text": { "style": "Title" }
//   "Text": { "style": "Note/Good" }          a Note in the colour of Good

#include <string>

#include "engine/data/describe.h"
#include "engine/draw/text_style.h"
#include "engine/scene/sprite_field.h"

namespace engine {

// A style in text_styles.json. The members mean the same as those of a Text in scene files.
struct NamedTextStyle {
    float size = 36;
    engine::Color color;
    bool bold = false;
    float line_spacing = 1;
    float outline = 0;
    engine::Color outline_color{0, 0, 0, 1}, shadow_color{0, 0, 0, 0};
    AlignY align_y = AlignY::Middle;
    bool wraps = false;
    bool shrinks = false;  // if the text doesn't fit its box

    TextStyle Style() const;

    DESCRIBE(NamedTextStyle,
             fields(size, color, bold, line_spacing, outline, outline_color, shadow_color, align_y, wraps, shrinks))
};

// Returns null if the name is empty, or unknown; an unknown one is logged.
const NamedTextStyle* FindTextStyle(const std::string& name);

}  // namespace engine
