#pragma once
// The faces that text is set in: one warm, rounded family for the game, and whatever face of the machine can show the
// characters it lacks, up to colour emoji. Shaping (ligatures, joined scripts, kerning) is HarfBuzz's, pictures are
// FreeType's. Lengths are in ems: multiply by the font size.

#include <memory>
#include <string_view>
#include <vector>

#include "engine/draw/bitmap.h"

namespace engine {

struct ShapedGlyph {
    uint32_t glyph = 0;
    uint16_t face = 0;
    bool right_to_left = false;
    uint32_t byte = 0;  // where its characters begin in the text
    float advance = 0;
    Vec2 offset;
};

// How a glyph is to be rasterised, in pixels.
struct GlyphLook {
    float size = 0;
    float outline = 0;  // grown by this much all around
    float blur = 0;
    float shift = 0;  // to the right, below 1
    bool bold = false, italic = false;
};

class Fonts {
public:
    static Fonts& Instance();

    // Another pair of faces for the game. A missing file is logged, and its characters come from the other faces.
    void Use(const std::string& regular, const std::string& bold);
    void UseDefault();

    // In the order of the text; stretches of right-to-left glyphs are reversed when a line is set.
    void Shape(std::string_view text, bool bold, std::vector<ShapedGlyph>& to);

    Raster Draw(uint16_t face, uint32_t glyph, const GlyphLook& look);
    bool IsColored(uint16_t face) const;

    // One emoji as big as the font has it, cut to its square. None when no font has it. On any thread.
    static Bitmap Emoji(std::string_view characters);

    static constexpr float kAscent = 0.95f, kDescent = 0.27f, kLine = kAscent + kDescent;

private:
    Fonts();
    ~Fonts();
    struct Faces;
    std::unique_ptr<Faces> faces_;
};

}  // namespace engine
