#pragma once
// The font faces: one warm, rounded family for the game, and fallbacks that are installed on this machine for emoji and
// other characters that the family lacks. HarfBuzz does the shaping (joined scripts, kerning), FreeType draws the
// glyphs. Lengths are in ems, unless stated otherwise: multiply them by the font size.

#include <filesystem>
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
    float outline = 0;  // the glyph grows by this much on all sides
    float blur = 0;
    float shift = 0;  // to the right, by less than a pixel
    bool bold = false, italic = false;
};

class Fonts {
public:
    static Fonts& Instance();
    // Contains the game's family, which then needn't be installed. Must be set before the first text is laid out.
    static inline std::filesystem::path folder;
    Fonts();  // looks for installed fonts; the system's default font replaces the game's family if that is missing
    ~Fonts();

    // Appends the glyphs of a text, in the order of the text. TextLayout reverses stretches of right-to-left glyphs.
    void Shape(std::string_view text, bool bold, std::vector<ShapedGlyph>& to);

    Raster Draw(uint16_t face, uint32_t glyph, const GlyphLook& look);
    bool IsColored(uint16_t face) const;

    // Returns one emoji in the font's own size, cropped to a square, or an empty bitmap if the emoji font doesn't have
    // it. Thread-safe.
    static Bitmap Emoji(std::string_view characters);

    static constexpr float kAscent = 0.95f, kDescent = 0.27f, kLine = kAscent + kDescent;

private:
    struct Faces;
    std::unique_ptr<Faces> faces_;
};

}  // namespace engine
