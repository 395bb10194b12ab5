#pragma once
// A text that is set in lines inside a box. Lengths are in units and don't depend on the window; the painter rasterises
// the glyphs at the size at which they are shown. Setting the same text again costs nothing.

#include <functional>
#include <limits>
#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/fonts.h"
#include "engine/draw/markup.h"
#include "engine/draw/sprite.h"

namespace engine {

class TextLayout {
public:
    // As the width or height of a box: no limit.
    static constexpr float kFree = std::numeric_limits<float>::infinity();

    void Set(std::string_view text, const TextStyle& style, Vec2 box = {kFree, kFree});

    Vec2 Box() const { return box_; }
    Vec2 PreferredSize(float width = kFree) const;   // the size of the whole text, wrapped at this width
    Vec2 RenderedSize() const { return rendered_; }  // the size of the lines that are shown
    bool IsTruncated() const { return truncated_; }
    int CharacterCount() const { return characters_; }  // as a reader counts them, without mark-up
    int LineCount() const { return int(lines_.size()); }

    // Sets how <sprite=...> finds its pictures, by name or number.
    static void SetSprites(std::function<Sprite(const std::string&)> find);

    // A glyph or sprite in its place. Positions are relative to the lower left corner of the box, or to the upper left
    // one if the box has no limit in height.
    struct Piece {
        Vec2 at;  // the pen, on the base line; for a sprite its lower left corner
        float advance;
        uint32_t glyph;
        uint16_t face, run;
        int character;
        bool space;  // a space, which is only here to be underlined
    };
    const std::vector<Piece>& Pieces() const { return pieces_; }
    const TextRun& Run(const Piece& piece) const { return runs_[piece.run]; }
    const Sprite& SpriteOf(const Piece& piece) const { return sprites_[piece.run]; }
    const TextStyle& Style() const { return style_; }
    // Returns whether the text is drawn at another size than in the previous frame. `frame`: number of this frame.
    bool ChangesSize(float scale, uint64_t frame) const;

private:
    // What a line is built from: a glyph, a sprite or the end of a line.
    struct Atom {
        ShapedGlyph shaped;  // `byte` counts from the beginning of the run
        uint16_t run = 0;
        int character = 0;
        float advance = 0;  // in units
        bool space = false, ends_line = false, may_break_after = false, soft_hyphen = false, first_of_character = true;
    };
    struct Line {
        size_t first = 0, end = 0;  // atoms
        float width = 0, ascent = 0, descent = 0;
        float step = 0;  // distance from the previous base line
        Atom sign;       // at its end: dots, or the hyphen of a split word
        bool has_sign = false;
    };

    void Shape();
    void AddText(uint16_t run);
    // Returns the lines of the atoms from `first` to `stop`, which must be the beginning and the end of a paragraph.
    std::vector<Line> Break(float width, size_t first = 0, size_t stop = std::string::npos) const;
    Line Measured(size_t first, size_t end) const;
    Atom Sign(std::string_view sign, uint16_t run, int character) const;
    Atom Hyphen(const Atom& after) const { return Sign("-", after.run, after.character); }
    static Vec2 SizeOf(const std::vector<Line>& lines);
    void Cut(std::vector<Line>& lines);
    void Place();

    std::string text_;
    TextStyle style_;
    Vec2 box_, rendered_;
    std::vector<TextRun> runs_;
    std::vector<Sprite> sprites_;
    std::vector<uint16_t> missing_;  // runs whose sprite is missing; its atlas may still be loading
    std::vector<Atom> atoms_;
    std::vector<Line> lines_;
    std::vector<Piece> pieces_;
    int characters_ = 0;
    bool truncated_ = false, set_ = false;
    mutable float drawn_scale_ = 0;
    mutable uint64_t drawn_in_ = 0;
    mutable float preferred_width_ = -1;
    mutable Vec2 preferred_;
};

}  // namespace engine
