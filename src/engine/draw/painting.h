#pragma once
// Pictures that are painted by code: scenery, blocks, buildings, chests, portraits. Each is registered under a name,
// and can then be used like any other sprite, in code and in scene files:
//
//   void PaintLantern(Painting& p, std::string_view) {                       // pixels from the lower left corner
//       p.Fill({{52, 4}, {55, 262}, {63, 262}, {66, 4}}, {Rgb(0x6a4a48), Rgb(0x2c1d2c)});
//       p.Shine({90, 220}, 60, Rgb(0xffc060));
//   }
//   void PaintGem(Painting& p, std::string_view kind) {                      // from -1 to 1
//       p.MeasureFromCenter();
//       const Outline round = [](Vec2 at) { return outlines::Circle(at, 0.86f); };
//       p.Shadow(round, {.drop = 0.07f});
//       p.Solid(round, {.top = Rgb(0x63cdff), .bottom = Rgb(0x1557d6), .rim = Rgb(0x0a2a7e)});
//   }
//   PAINTED({"lantern", 120, 330, PaintLantern}, {"gem", 180, 180, PaintGem})  // in a .cpp file, outside of functions
//
//   Sprite::Parse("painted:lantern")     "sprite": "painted:gem,fire"          // after the comma: the kind of gem
//
// A picture is painted on another thread as soon as its sprite is made, and the curtain of a screen waits for it. So
// painters may use only constants of the game, and no sprites.

#include <functional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/base/noise.h"
#include "engine/draw/affine.h"
#include "engine/draw/bitmap.h"
#include "engine/draw/outlines.h"

namespace engine {

constexpr Color Rgb(uint32_t hex, float alpha = 1) {
    return {float(hex >> 16 & 255) / 255, float(hex >> 8 & 255) / 255, float(hex & 255) / 255, alpha};
}

using Polygon = std::vector<Vec2>;

// What an area is filled with: one colour, a gradient from top to bottom, or a function that returns the colours.
class Ink {
public:
    Ink(Color plain) : top_(plain), bottom_(plain) {}
    Ink(Color top, Color bottom) : top_(top), bottom_(bottom) {}
    template <class At>
    requires std::is_invocable_r_v<Color, At, Vec2> Ink(At at) : at_(std::move(at)) {}

    Color At(Vec2 place, float low, float high) const {
        return at_ ? at_(place) : Lerp(bottom_, top_, (place.y - low) / (high - low));
    }

private:
    Color top_, bottom_;
    std::function<Color(Vec2)> at_;
};

// A picture while it is painted. Large areas are painted on several threads at once, so inks and outlines that are
// functions must allow that.
class Painting {
public:
    Painting(int width, int height);

    // Places and lengths are in pixels from the lower left corner, y up. After this call they are measured from the
    // centre, and 1 is half the width.
    void MeasureFromCenter();
    float Pixel() const { return 1 / unit_; }  // the size of a pixel in the current measure

    // ---- Painting over what is there ----
    void Fill(const Polygon& polygon, const Ink& ink);
    void Line(Vec2 from, Vec2 to, float width, const Ink& ink) { Line(from, to, width, width, ink); }
    void Line(Vec2 from, Vec2 to, float width_from, float width_to, const Ink& ink);
    // Moves a soft round brush along a path. `hardness` is the part of its width that covers fully.
    void Stroke(std::span<const Vec2> path, float width, const Ink& ink, float hardness = 0.5f);
    void Dab(Vec2 at, float radius, Color color, float hardness = 0);
    void Box(const Rect& rect, const Ink& ink);
    void FillAll(const Ink& ink);  // fills the whole picture

    // Adds light, most in the middle.
    void Shine(Vec2 at, float radius, Color light, float power = 2);

    // ---- Solid things, given by their outline (see outlines.h) ----
    struct Body {
        Color top, bottom, rim;
        float bevel = 0.22f, rim_width = 0.05f;  // lengths are parts of half the picture's width
        float gloss = 0.4f;                      // strength of the bright spot near the top
    };
    void Solid(const Outline& outline, const Body& body);  // lit from the upper left
    struct Fall {
        float drop = 0.06f, blur = 0.1f;  // parts of half the picture's width
        Color color{0.02f, 0.02f, 0.1f, 0.55f};
    };
    void Shadow(const Outline& outline, const Fall& fall);
    struct Stone {
        std::string_view name;
        Outline body;
        Color top, bottom, rim;
        Outline mark;  // a sign that stands out from the body
        Color mark_top, mark_bottom;
    };
    void Set(const Stone& stone);  // paints a stone with its shadow

    // Draws another picture, with its lower left corner on the origin of `place`.
    void Put(const Bitmap& picture, const Affine& place, Color tint = {});

    // Replaces everything that is painted here with a finished picture, such as one that was computed pixel by pixel.
    void Become(Bitmap finished) { finished_ = std::move(finished); }

    int Width() const { return width_; }
    int Height() const { return height_; }
    Color At(int x, int y) const;  // pixels from the lower left; not multiplied by alpha
    Bitmap Finished() const;

private:
    Vec2 Pixels(Vec2 place) const { return place * unit_ + origin_; }
    Vec2 Place(Vec2 pixels) const { return (pixels - origin_) / unit_; }
    Vec2 Center(int x, int y) const { return Place({float(x) + 0.5f, float(y) + 0.5f}); }
    void Lay(int x, int y, Color color, float cover);
    // Calls `paint` for every pixel between `low` and `high`. For large areas it does so on several threads.
    void EachPixel(Vec2 low, Vec2 high, const std::function<void(int x, int y, Vec2 place)>& paint);

    int width_, height_;
    Vec2 origin_;
    float unit_ = 1;
    std::vector<Color> pixels_;  // premultiplied by alpha, from the lower left
    Bitmap finished_;
};

// An oval as a polygon; its edge may be uneven.
Polygon Oval(Vec2 center, float radius_x, float radius_y, float uneven = 0, int seed = 0);

struct PaintedPicture {
    std::string_view name;
    int width, height;
    void (*paint)(Painting& painting, std::string_view which);
    // If not 0, the picture is also painted in this width, with fewer details, for places that show it no larger.
    int small = 0;
    // If content files describe the picture: returns a hash of what they say, because pictures are cached on disk.
    uint32_t (*content_hash)(std::string_view which) = nullptr;
};
#define PAINTED(...) static const bool ENGINE_PAINTED_NAME(__COUNTER__) = ::engine::AddPainted({__VA_ARGS__});
#define ENGINE_PAINTED_NAME(number) ENGINE_PAINTED_NAME_NOW(number)
#define ENGINE_PAINTED_NAME_NOW(number) painted_##number

bool AddPainted(std::initializer_list<PaintedPicture> pictures);
const PaintedPicture* FindPainted(std::string_view name);  // null: there is no such picture

}  // namespace engine
