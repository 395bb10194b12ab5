/*
 * Draws a laid-out text into a DrawBatch as textured quads, in one pass per layer from back to
 * front: underlay, outline, face. Each pass walks the text's pieces, skips those past the visible
 * count and turns the rest into glyphs, inline sprites and underlines. Glyph rasters come from the
 * batch's cache under a key built from their look, while colour and tint act only on the quad.
 */
#include "engine/draw/paint_text.h"

#include <cmath>

#include "engine/draw/paint_sprite.h"

namespace engine {
namespace {

enum class Layer { Underlay, Outline, Face };

constexpr float kUnderlineDrop = 0.16f, kUnderlineWidth = 0.06f;  // in ems
constexpr float kMinVisibleAlpha = 0.5f / 255;                    // the least alpha that is drawn
constexpr float kMaxGlyphSize = 320;                              // pixels

// Rounds a size to quarters of a pixel, so that texts of nearly the same size share their glyphs.
float RoundToQuarters(float pixels) {
    return std::round(pixels * 4) / 4;
}

// Returns the next larger of a few fixed sizes, for text that grows on screen: otherwise each frame needs new glyphs.
float NextFixedSize(float pixels) {
    constexpr float kSizeRatio = 1.19f;
    // For 20 pixels the quotient is 17.2, which is rounded up to 18, and 1.19 to the 18th is about
    // 22.9. Sizes above 19.2 and up to 22.9 share that result, so a raster is shrunk by less than
    // a factor of 1.19.
    return std::pow(kSizeRatio, std::ceil(std::log(pixels) / std::log(kSizeRatio)));
}

class TextPainter {
public:
    TextPainter(DrawBatch& batch, const TextLayout& text, const Affine& place, const Paint& paint, int visible,
                std::span<const LetterPose> letters)
        : batch_(batch),
          text_(text),
          place_(place),
          paint_(paint),
          visible_(visible),
          letters_(letters),
          scale_(Length(place.up)),
          grows_(!batch.rasters.patient && text.ChangesSize(scale_, batch.cache.FrameNumber())) {
        constexpr float kAxisTolerance = 0.001f;
        // Upright text has unmirrored, equally scaled axes parallel to the screen, such as right
        // (2, 0) and up (0, -2); up is negative because pixel rows run down. Growing text is
        // excluded, since its rasters have to be stretched.
        upright_ = !grows_ && std::abs(place.right.y) < kAxisTolerance && std::abs(place.up.x) < kAxisTolerance &&
                   std::abs(place.right.x + place.up.y) < kAxisTolerance && place.right.x > 0;
    }

    void Draw(Layer layer) {
        const TextStyle& style = text_.Style();
        for (const TextLayout::Piece& piece : text_.Pieces()) {
            if (piece.character >= visible_) continue;
            const TextRun& run = text_.Run(piece);
            const Color color = layer == Layer::Face      ? run.style.color
                                : layer == Layer::Outline ? style.outline
                                                          : style.underlay;
            // This comes before the check for spaces, so that the line continues below them, and
            // before the glyph, which then lies on top.
            if (run.underlined && layer == Layer::Face) Underline(piece, run.style);
            if (piece.space) continue;
            if (!run.sprite.empty()) {
                if (layer == Layer::Face) InlineSprite(piece);
                continue;
            }
            Glyph(piece, run.style, layer, color);
        }
    }

private:
    // Where a letter is drawn: a LetterPose can move it away from its place in the text.
    struct Stand {
        Affine place;
        bool upright;
        float alpha = 1;
    };
    Stand StandOf(const TextLayout::Piece& piece) const {
        if (size_t(piece.character) >= letters_.size()) return {place_, upright_};
        const LetterPose& pose = letters_[size_t(piece.character)];
        if (pose == LetterPose()) return {place_, upright_};
        const Vec2 middle = piece.at + Vec2{piece.advance / 2, text_.Run(piece).style.size * 0.35f};
        // Read from right to left: the letter's middle moves to the origin, is scaled and turned
        // there, and moves back with the pose's offset. With a middle of (14, 7) and a scale of 2,
        // the point (10, 0) ends at (6, -7).
        return {place_ * Affine::Moved(middle + pose.moved) * Affine::Rotated(pose.angle) *
                    Affine::Scaled(pose.scale, pose.scale) * Affine::Moved(-middle),
                false, pose.alpha};
    }

    void Glyph(const TextLayout::Piece& piece, const TextStyle& look, Layer layer, Color color) {
        const Stand stand = StandOf(piece);
        const TextStyle& style = text_.Style();
        const bool colored = Fonts::Instance().IsColored(piece.face);
        if (colored) {
            if (layer == Layer::Outline) return;
            if (layer == Layer::Face) color = Color(1, 1, 1, color.a);
        }
        color.a *= stand.alpha;
        const float wanted = look.size * scale_,
                    size = std::min(grows_ ? NextFixedSize(wanted) : RoundToQuarters(wanted), kMaxGlyphSize);
        if (size < 1 || color.a * paint_.tint.a < kMinVisibleAlpha) return;

        Vec2 pen = stand.place * piece.at;
        // Uses place_ and not the stand's place, so that a turned letter's underlay falls to the
        // same side as its neighbours'.
        if (layer == Layer::Underlay) pen += place_.Direction(style.underlay_offset);
        const float drawn = scale_ * (grows_ ? size / wanted : 1);  // the scale at which the glyph is rasterised
        GlyphLook how{.size = size, .bold = look.bold, .italic = look.italic};
        // Widths are measured at the raster's size. If growing text wants 20 pixels and gets 22.9,
        // they are enlarged by 1.145 here, and Add shrinks them back by the same ratio.
        if (layer != Layer::Face && !colored) how.outline = RoundToQuarters(style.outline_width * drawn);
        if (layer == Layer::Underlay) how.blur = std::round(style.underlay_blur * drawn);
        if (stand.upright) {
            // Small letters are placed on quarters of a pixel. On whole pixels, their spacing would look uneven.
            how.shift = size < 48 && !colored ? std::floor((pen.x - std::floor(pen.x)) * 4) / 4 : 0;
            // A pen at 10.6 gives a shift of 0.5 inside the raster and moves to 10; rounding it to
            // 11 would count the fraction twice.
            pen = {how.shift > 0 || (size < 48 && !colored) ? std::floor(pen.x) : std::round(pen.x), std::round(pen.y)};
        }
        const Region region =
            batch_.cache.Get(KeyOf(piece, how), [&] { return Fonts::Instance().Draw(piece.face, piece.glyph, how); });
        if (region.texture) Add(region, pen, stand, wanted / size, DeviceColor(color * paint_.tint, paint_.additive));
    }

    static PictureKey KeyOf(const TextLayout::Piece& piece, const GlyphLook& how) {
        // The key must cover every field of `how`, or different looks would share a raster. A
        // shift of 0.75 becomes 3 in bits 2 and 3. Size, outline and blur start at bits 8, 24 and
        // 40.
        const uint64_t flags = uint64_t(how.bold) | uint64_t(how.italic) << 1 | uint64_t(how.shift * 4) << 2;
        return {1ull << 63 | uint64_t(piece.face) << 32 | piece.glyph,
                flags | uint64_t(how.size * 4) << 8 | uint64_t(how.outline * 4) << 24 | uint64_t(how.blur) << 40};
    }

    void Add(const Region& region, Vec2 pen, const Stand& stand, float stretch, SDL_Color color) {
        const float w = float(region.texture->width), h = float(region.texture->height);
        // Rotated edges include half of the transparent rim, which makes them smooth.
        const float rim = stand.upright ? 0 : 0.5f;
        const Vec2 right = stand.upright ? Vec2{1, 0} : stand.place.right / scale_ * stretch;
        const Vec2 down = stand.upright ? Vec2{0, 1} : -stand.place.up / scale_ * stretch;
        const auto vertex = [&](float x, float y) -> SDL_Vertex {
            // `left` and `top` are offsets from the pen, with `top` counted upwards: for a pen at
            // (100, 50), left 1 and top 12, an upright raster starts at (101, 38).
            const Vec2 at = pen + right * (float(region.left) + x) + down * (float(y) - float(region.top));
            return {{at.x, at.y}, color, {(float(region.x) + x) / w, (float(region.y) + y) / h}};
        };
        const float x0 = -rim, y0 = -rim, x1 = float(region.width) + rim, y1 = float(region.height) + rim;
        batch_.Add(region.texture, {vertex(x0, y1), vertex(x0, y0), vertex(x1, y0), vertex(x1, y1)});
    }

    Corners Box(Vec2 low, Vec2 high) const {
        return {place_ * low, place_ * Vec2{low.x, high.y}, place_ * high, place_ * Vec2{high.x, low.y}};
    }

    void Underline(const TextLayout::Piece& piece, const TextStyle& look) {
        const float thick = std::max(look.size * kUnderlineWidth, 1 / scale_),
                    y = piece.at.y - look.size * kUnderlineDrop;
        Corners corners = Box({piece.at.x, y}, {piece.at.x + piece.advance, y + thick});
        if (upright_) {
            const float height = std::round(thick * scale_);
            for (Vec2& corner : corners) corner = {std::round(corner.x), std::round(corner.y)};
            // The bottom edge follows from the rounded top. Rounding both separately would make a
            // line of 2.4 pixels 2 pixels thick in one place and 3 in another.
            corners[0].y = corners[3].y = corners[1].y + height;
        }
        const SDL_Color color = DeviceColor(look.color * paint_.tint, paint_.additive);
        batch_.AddPlain(corners, color, color);
    }

    // The layout gives the width and the sprite's proportions give the height. Only the alpha of
    // the run's colour is used, so coloured text does not tint the sprite.
    void InlineSprite(const TextLayout::Piece& piece) {
        const Sprite& sprite = text_.SpriteOf(piece);
        const Vec2 size{piece.advance, piece.advance * sprite.Size().y / sprite.Size().x};
        PaintSprite(batch_, sprite, Box(piece.at, piece.at + size), scale_,
                    Paint(Color(1, 1, 1, text_.Run(piece).style.color.a) * paint_.tint, paint_.additive));
    }

    DrawBatch& batch_;
    const TextLayout& text_;
    const Affine& place_;
    const Paint& paint_;
    const int visible_;
    const std::span<const LetterPose> letters_;
    // Must stay declared before grows_, whose initialiser reads it.
    const float scale_;
    const bool grows_;
    bool upright_;
};

}  // namespace

void PaintText(DrawBatch& batch, const TextLayout& text, const Affine& place, const Paint& paint,
               int visible_characters, std::span<const LetterPose> letters) {
    // A scale near zero has to stop here, because TextPainter divides by it.
    if (paint.tint.a < kMinVisibleAlpha || Length(place.up) < 1e-4f) return;
    TextPainter painter(batch, text, place, paint, visible_characters, letters);
    const TextStyle& style = text.Style();
    // Each layer is finished for the whole text before the next, so that no outline covers a
    // neighbouring letter's face.
    if (style.underlay.a > 0) painter.Draw(Layer::Underlay);
    if (style.outline_width > 0 && style.outline.a > 0) painter.Draw(Layer::Outline);
    painter.Draw(Layer::Face);
}

}  // namespace engine
