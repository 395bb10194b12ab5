/*
 * Makes small bitmaps out of font glyphs, in pixels with alpha in the top byte and colours already
 * multiplied by it. A word is shaped by the fonts, measured glyph by glyph to find the picture's
 * height, and then drawn in one pass for the border and another for the fill. An emoji comes from
 * the emoji font; the letters after its plus are drawn as a word, shrunk, and laid over its
 * corner.
 */
#include "engine/draw/glyph_pictures.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/fonts.h"

namespace engine {
namespace {

constexpr float kLetterSize = 96;  // pixels

// Multiplies each channel by part / 255 and rounds to the nearest: 200 with a part of 128 gives
// (25600 + 127) / 255 = 100.
uint32_t Scaled(uint32_t pixel, uint32_t part) {
    uint32_t result = 0;
    for (int shift = 0; shift < 32; shift += 8) result |= ((pixel >> shift & 0xFF) * part + 127) / 255 << shift;
    return result;
}

// `pixel` is already multiplied by its alpha, so it is added as it stands, and what lies under
// keeps the share that this alpha leaves. Points outside the picture are dropped, so callers
// needn't clip.
void PutOver(Bitmap& picture, int x, int y, uint32_t pixel) {
    if (x < 0 || y < 0 || x >= picture.width || y >= picture.height) return;
    uint32_t& under = picture.Row(y)[x];
    under = pixel + Scaled(under, 255 - (pixel >> 24));
}

uint32_t Multiplied(Color color) {
    const auto byte = [&](float part) { return uint32_t(std::lround(std::clamp(part * color.a, 0.0f, 1.0f) * 255)); };
    return byte(1) << 24 | byte(color.r) << 16 | byte(color.g) << 8 | byte(color.b);
}

Color Between(const Gradient& gradient, float part) {
    const auto mix = [&](float Color::* channel) {
        return gradient.top.*channel + (gradient.bottom.*channel - gradient.top.*channel) * part;
    };
    return {mix(&Color::r), mix(&Color::g), mix(&Color::b), mix(&Color::a)};
}

}  // namespace

Bitmap DrawEmoji(std::string_view characters, const Shape& look) {
    // Without a plus, find() returns npos, and the minimum turns that into the length: the whole
    // string is then the emoji.
    const size_t plus = std::min(characters.find('+'), characters.size());
    Bitmap picture = Fonts::Emoji(characters.substr(0, plus));
    if (!picture || plus == characters.size()) return picture;
    const Bitmap sign = DrawLetters(characters.substr(plus + 1), look);
    if (!sign) return {};
    // The sign gets half the emoji's height and keeps its proportions: 96 x 120 on an emoji 128
    // high becomes 51 x 64.
    const int height = picture.height / 2, width = sign.width * height / sign.height;
    const Bitmap small = Resized(sign, width, height);
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
            PutOver(picture, picture.width - width + x, picture.height - height + y, small.Row(y)[x]);
    return picture;
}

Bitmap DrawLetters(std::string_view word, const Shape& look) {
    Fonts& fonts = Fonts::Instance();
    std::vector<ShapedGlyph> glyphs, zero;
    fonts.Shape(word, true, glyphs);
    fonts.Shape("0", true, zero);
    if (glyphs.empty() || zero.empty()) return {};

    const float border = look.border.top.a > 0 ? look.border_width : 0;
    // Distances from the baseline, counted upwards, so `bottom` is 0 or negative.
    int top = 0, bottom = 0;
    const auto measure = [&](const ShapedGlyph& glyph) {
        const Raster raster =
            fonts.Draw(glyph.face, glyph.glyph, {.size = kLetterSize, .outline = border, .bold = true});
        top = std::max(top, raster.top);
        bottom = std::min(bottom, raster.top - raster.bitmap.height);
    };
    std::ranges::for_each(zero, measure);
    std::ranges::for_each(glyphs, measure);

    float width = 2 * border;
    for (const ShapedGlyph& glyph : glyphs) width += glyph.advance * kLetterSize;
    Bitmap picture(int(std::ceil(width)), top - bottom);
    const auto draw = [&](const Gradient& gradient, float outline) {
        float pen = border;
        for (const ShapedGlyph& glyph : glyphs) {
            const Raster raster =
                fonts.Draw(glyph.face, glyph.glyph, {.size = kLetterSize, .outline = outline, .bold = true});
            const int left = int(std::lround(pen + glyph.offset.x * kLetterSize)) + raster.left;
            for (int y = 0; y < raster.bitmap.height; ++y) {
                const int row = top - raster.top + y;
                // The gradient spans the whole picture, not the single glyph, so low and high
                // letters have the same colour in the same row.
                const uint32_t color = Multiplied(Between(gradient, float(row) / float(picture.height)));
                for (int x = 0; x < raster.bitmap.width; ++x)
                    PutOver(picture, left + x, row, Scaled(color, raster.bitmap.Row(y)[x] >> 24));
            }
            pen += glyph.advance * kLetterSize;
        }
    };
    // The border goes first, because the fill has to cover its inner part.
    if (border > 0) draw(look.border, border);
    draw(look.fill, 0);
    return picture;
}

}  // namespace engine
