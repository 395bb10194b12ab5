#pragma once
// How a text looks and how it fills its box. Lengths are in units.

#include "engine/base/math.h"

namespace engine {

enum class AlignX { Left, Center, Right };
enum class AlignY { Top, Middle, Bottom };

struct TextStyle {
    float size = 40;
    Color color;
    bool bold = false, italic = false;

    float outline_width = 0;
    Color outline{0, 0, 0, 1};
    Color underlay{0, 0, 0, 0};  // colour of the shadow, which is the text drawn once more behind itself
    Vec2 underlay_offset{0, -3};
    float underlay_blur = 0;

    AlignX align_x = AlignX::Left;
    AlignY align_y = AlignY::Top;
    float line_spacing = 1;  // as a multiple of the font's own
    bool wrap = true;
    bool ellipsis = false;  // cuts off what doesn't fit the box, and ends with three dots
    bool markup = true;

    bool operator==(const TextStyle&) const = default;
};

}  // namespace engine
