/*
 * Paints shapes, glows, shaded bodies and other pictures into a buffer of premultiplied colours,
 * and keeps a table of painters by name. Callers give places in the current measure, which Pixels,
 * Place and Center convert to and from the pixel grid, whose y points up. Fill, with Line and Box
 * on top of it, finds its pixels by scan lines; the other painters go through EachPixel. All but
 * Shine blend with Lay, so later calls cover earlier ones. Finished turns the buffer into a bitmap
 * with the top row first, unless Become has supplied one.
 */
#include "engine/draw/painting.h"

#include <cmath>
#include <map>
#include <utility>

#include "engine/base/log.h"
#include "engine/base/thread_pool.h"

namespace engine {

using outlines::Ease;

Painting::Painting(int width, int height)
    : width_(width), height_(height), pixels_(size_t(width) * size_t(height), Color(0, 0, 0, 0)) {}

// Half the width is the unit on both axes, so circles stay round. In a picture of 180 by 180, the
// place 0.86 lies at pixel 0.86 * 90 + 90 = 167.4. What is already painted stays as it is; only
// later places are read differently.
void Painting::MeasureFromCenter() {
    origin_ = {float(width_) / 2, float(height_) / 2};
    unit_ = float(width_) / 2;
}

// Blends a colour that isn't premultiplied over a premultiplied pixel. It doesn't check x and y,
// so callers must clip them to the picture. Opaque red with cover 0.5 on an empty pixel stores
// (0.5, 0, 0, 0.5).
void Painting::Lay(int x, int y, Color color, float cover) {
    const float alpha = Clamp01(color.a) * cover;
    if (alpha <= 0) return;
    Color& to = pixels_[size_t(y) * size_t(width_) + size_t(x)];
    const float rest = 1 - alpha;
    to = {Clamp01(color.r) * alpha + to.r * rest, Clamp01(color.g) * alpha + to.g * rest,
          Clamp01(color.b) * alpha + to.b * rest, alpha + to.a * rest};
}

void Painting::EachPixel(Vec2 low, Vec2 high, const std::function<void(int, int, Vec2)>& paint) {
    const Vec2 from = Pixels(low), to = Pixels(high);
    // The range is clipped here, so that `paint` may index the buffer directly. `right` and `top`
    // are exclusive.
    const int left = std::max(int(std::floor(from.x)), 0), right = std::min(int(std::ceil(to.x)), width_);
    const int bottom = std::max(int(std::floor(from.y)), 0), top = std::min(int(std::ceil(to.y)), height_);
    const auto row = [&](int y) {
        for (int x = left; x < right; ++x) paint(x, y, Center(x, y));
    };
    constexpr int kWorthSharing = 100'000;  // pixels
    // Threads share the work by whole rows, so no two of them write the same pixel and Lay needs
    // no lock. An area of 1080 by 640 has 691,200 pixels and is shared; one of 300 by 300 is
    // painted right here.
    if ((right - left) * (top - bottom) > kWorthSharing)
        ThreadPool::ParallelFor(top - bottom, [&](int i) { row(bottom + i); }, ThreadPool::Priority::Later);
    else
        for (int y = bottom; y < top; ++y) row(y);
}

// ---- Areas ----

void Painting::Fill(const Polygon& polygon, const Ink& ink) {
    constexpr int kLines = 4;  // scan lines in each row of pixels, for smooth edges
    Polygon corners;
    float low = 1e9f, high = -1e9f;
    for (const Vec2 corner : polygon) {
        corners.push_back(Pixels(corner));
        low = std::min(low, corners.back().y);
        high = std::max(high, corners.back().y);
    }
    // Inks get places in the caller's measure, so the limits of the gradient are converted back
    // from pixels. The gradient spans the polygon's own height, even where that reaches beyond the
    // picture.
    const float ink_low = Place({0, low}).y, ink_high = Place({0, high}).y;
    std::vector<float> cover(static_cast<size_t>(width_)), cuts;
    for (int y = std::max(int(std::floor(low)), 0); y < std::min(int(std::ceil(high)), height_); ++y) {
        int first = width_, end = 0;
        for (int line = 0; line < kLines; ++line) {
            const float at = float(y) + (float(line) + 0.5f) / kLines;
            cuts.clear();
            for (size_t i = 0; i < corners.size(); ++i) {
                const Vec2 a = corners[i], b = corners[(i + 1) % corners.size()];
                // An edge counts its lower end but not its upper one. So a corner between two
                // rising edges gives one cut, not two, and a horizontal edge gives none, which
                // also rules out a division by zero.
                if ((a.y <= at) != (b.y <= at)) cuts.push_back(a.x + (b.x - a.x) * (at - a.y) / (b.y - a.y));
            }
            std::ranges::sort(cuts);
            // Sorted cuts pair up as entry and exit, so where a polygon overlaps itself twice
            // there is a hole.
            for (size_t i = 0; i + 1 < cuts.size(); i += 2) {
                const float left = std::clamp(cuts[i], 0.0f, float(width_));
                const float right = std::clamp(cuts[i + 1], 0.0f, float(width_));
                // Across a row the cover is exact: a span from 2.25 to 4.5 adds 0.75, 1 and 0.5 to
                // pixels 2, 3 and 4, each divided by the four lines.
                for (int x = int(left); x < int(std::ceil(right)); ++x)
                    cover[size_t(x)] += (std::min(right, float(x + 1)) - std::max(left, float(x))) / kLines;
                if (right > left) first = std::min(first, int(left)), end = std::max(end, int(std::ceil(right)));
            }
        }
        // Taking the cover out also resets it to 0, since the next row adds to the same buffer.
        // Only the columns touched in this row are visited.
        for (int x = first; x < end; ++x)
            if (const float part = std::exchange(cover[size_t(x)], 0.0f); part > 0)
                Lay(x, y, ink.At(Center(x, y), ink_low, ink_high), std::min(part, 1.0f));
    }
}

void Painting::Line(Vec2 from, Vec2 to, float width_from, float width_to, const Ink& ink) {
    // `side` is the direction turned left by a quarter, so the line is a four-cornered area with
    // flat ends that stop exactly at `from` and `to`.
    const Vec2 way = Normalized(to - from), side{-way.y, way.x};
    Fill({from + side * (width_from / 2), to + side * (width_to / 2), to - side * (width_to / 2),
          from - side * (width_from / 2)},
         ink);
}

void Painting::Box(const Rect& rect, const Ink& ink) {
    Fill({{rect.x, rect.y}, {rect.x, rect.Top()}, {rect.Right(), rect.Top()}, {rect.Right(), rect.y}}, ink);
}

void Painting::Stroke(std::span<const Vec2> path, float width, const Ink& ink, float hardness) {
    if (path.empty()) return;
    const float radius = width / 2;
    Vec2 low = path[0], high = path[0];
    for (const Vec2 at : path) {
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    }
    // The soft edge lies inside the radius and is at least a pixel wide, or a hard brush would
    // look jagged. With width 10 and hardness 0.5 the cover is full up to 2.5 from the path and
    // gone at 5.
    const float soft = std::max(radius * (1 - hardness), Pixel());
    EachPixel(low - Vec2{radius, radius}, high + Vec2{radius, radius}, [&](int x, int y, Vec2 at) {
        // Starting with a circle around the first point makes a path of one point work, as Dab
        // needs. The smallest distance decides, so each pixel is laid once and joints or crossings
        // don't get denser.
        float away = Length(at - path[0]) - radius;
        for (size_t i = 1; i < path.size(); ++i)
            away = std::min(away, outlines::Segment(at, path[i - 1], path[i], radius));
        if (away < 0) Lay(x, y, ink.At(at, low.y - radius, high.y + radius), Ease(0, -soft, away));
    });
}

void Painting::Dab(Vec2 at, float radius, Color color, float hardness) {
    Stroke({&at, 1}, radius * 2, color, hardness);
}

void Painting::FillAll(const Ink& ink) {
    const Vec2 low = Place({0, 0}), high = Place({float(width_), float(height_)});
    EachPixel(low, high, [&](int x, int y, Vec2 at) { Lay(x, y, ink.At(at, low.y, high.y), 1); });
}

void Painting::Shine(Vec2 at, float radius, Color light, float power) {
    EachPixel(at - Vec2{radius, radius}, at + Vec2{radius, radius}, [&](int x, int y, Vec2 place) {
        const float near = 1 - Distance(place, at) / radius;
        // Leaves out the corners of the square around the circle, where pow would get a negative
        // base. With power 2, a pixel halfway to the edge gets 0.5 * 0.5 = 0.25 of the light.
        if (near <= 0) return;
        const float part = std::pow(near, power) * light.a;
        Color& to = pixels_[size_t(y) * size_t(width_) + size_t(x)];
        to = {std::min(to.r + light.r * part, 1.0f), std::min(to.g + light.g * part, 1.0f),
              std::min(to.b + light.b * part, 1.0f), std::max(to.a, std::min(to.a + part, 1.0f))};
    });
}

// ---- Solid things ----

void Painting::Solid(const Outline& outline, const Body& body) {
    // `scale` is half the width in the current measure: 1 after MeasureFromCenter, otherwise half
    // the width in pixels. Thus a body looks the same in both measures.
    const float pixel = Pixel(), scale = float(width_) / 2 * pixel;  // lengths of a body are parts of half the width
    const Vec2 low = Place({0, 0}), high = Place({float(width_), float(height_)}), middle = (low + high) / 2;
    EachPixel(low, high, [&](int x, int y, Vec2 at) {
        const float away = outline(at);
        if (away > pixel) return;
        const float inside = -away / scale, step = 0.01f * scale;
        // The outline is negative inside and grows outwards, so its differences across a small
        // step point to the nearest edge. This stands in for the direction in which the surface
        // leans.
        const Vec2 slope = Normalized(Vec2{outline(at + Vec2{step, 0}) - outline(at - Vec2{step, 0}),
                                           outline(at + Vec2{0, step}) - outline(at - Vec2{0, step})});
        const Vec2 place = (at - middle) / scale;
        // 1 at the rim, 0 where the flat middle begins. With the default body it is 0.5 at a depth
        // of 0.16 and 0 from 0.27 on.
        const float edge = 1 - Clamp01((inside - body.rim_width) / body.bevel);
        const float lit = Dot(slope, Vec2{-0.45f, 0.89f}) * edge;
        const Color white(1, 1, 1);
        Color color = Lerp(body.bottom, body.top, place.y * 0.62f + 0.5f);
        color = lit > 0 ? Lerp(color, white, lit * 0.62f) : Lerp(color, body.rim, -lit * 0.6f);
        const float spot = Length(Vec2{(place.x + 0.08f) * 0.9f, (place.y - 0.62f) * 1.7f}) - 0.5f;
        color = Lerp(color, white, Ease(0.1f, -0.1f, spot) * body.gloss * Ease(0.05f, 0.12f, inside));
        const float line = pixel / scale;
        // The rim comes after light and gloss so that neither brightens it. Its inner border
        // blends over a pixel to each side.
        color = Lerp(color, body.rim, Ease(body.rim_width + line, body.rim_width - line, inside));
        Lay(x, y, color, Clamp01(0.5f - away / pixel));
    });
}

// Looks up the outline at a place higher by `drop`, which makes the shadow fall lower. It also
// fills the area beneath the thing, so it must be painted before the thing itself.
void Painting::Shadow(const Outline& outline, const Fall& fall) {
    const float scale = float(width_) / 2 * Pixel(), blur = fall.blur * scale;
    const Vec2 up{0, fall.drop * scale};
    EachPixel(Place({0, 0}), Place({float(width_), float(height_)}),
              [&](int x, int y, Vec2 at) { Lay(x, y, fall.color, Ease(blur, -blur * 0.4f, outline(at + up))); });
}

void Painting::Set(const Stone& stone) {
    Shadow(stone.body, {.drop = 0.07f});
    Solid(stone.body, {.top = stone.top, .bottom = stone.bottom, .rim = stone.rim});
    Shadow(stone.mark, {.drop = 0.05f, .blur = 0.06f, .color = Color(0.02f, 0.02f, 0.1f, 0.4f)});
    Solid(stone.mark, {.top = stone.mark_top,
                       .bottom = stone.mark_bottom,
                       .rim = Lerp(stone.mark_bottom, stone.rim, 0.35f),
                       .bevel = 0.1f,
                       .rim_width = 0.02f,
                       .gloss = 0});
}

// Goes over the pixels of the target and looks back into the picture, so that scaling up or
// rotating leaves no gaps. `place` leads from the picture's pixels to the current measure.
void Painting::Put(const Bitmap& picture, const Affine& place, Color tint) {
    if (!picture) return;
    const float w = float(picture.width), h = float(picture.height);
    Vec2 low = place.origin, high = low;
    for (const Vec2 corner : {place * Vec2{w, 0}, place * Vec2{0, h}, place * Vec2{w, h}}) {
        low = {std::min(low.x, corner.x), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x), std::max(high.y, corner.y)};
    }
    const Affine back = place.Inverse();
    EachPixel(low, high, [&](int x, int y, Vec2 at) {
        // Texel centres lie at halves, hence the shift. If from.x is then 3.25, column 3 weighs
        // 0.75 and column 4 weighs 0.25.
        const Vec2 from = back * at - Vec2{0.5f, 0.5f};
        const int left = int(std::floor(from.x)), bottom = int(std::floor(from.y));
        const float across = from.x - float(left), up = from.y - float(bottom);
        Color sum(0, 0, 0, 0);
        for (const auto [dx, dy, part] : {std::tuple{0, 0, (1 - across) * (1 - up)},
                                          {1, 0, across * (1 - up)},
                                          {0, 1, (1 - across) * up},
                                          {1, 1, across * up}}) {
            const Color texel = picture.At(left + dx, picture.height - 1 - bottom - dy);
            // Colours are weighted by alpha, so that hidden colours of transparent texels don't
            // tinge the edges. The division by sum.a below undoes this, because Lay multiplies by
            // alpha itself.
            const float alpha = texel.a * part;
            sum = {sum.r + texel.r * alpha, sum.g + texel.g * alpha, sum.b + texel.b * alpha, sum.a + alpha};
        }
        if (sum.a > 0) Lay(x, y, Color(sum.r / sum.a, sum.g / sum.a, sum.b / sum.a, sum.a) * tint, 1);
    });
}

// ---- The finished picture ----

Color Painting::At(int x, int y) const {
    if (x < 0 || y < 0 || x >= width_ || y >= height_) return {0, 0, 0, 0};
    const Color& c = pixels_[size_t(y) * size_t(width_) + size_t(x)];
    return c.a > 0 ? Color(c.r / c.a, c.g / c.a, c.b / c.a, c.a) : Color(0, 0, 0, 0);
}

Bitmap Painting::Finished() const {
    if (finished_) return finished_;
    Bitmap bitmap(width_, height_);
    for (int y = 0; y < height_; ++y)
        for (int x = 0; x < width_; ++x) {
            const Color& c = pixels_[size_t(y) * size_t(width_) + size_t(x)];
            // Dithers: noise that is too weak to be seen keeps wide gradients from showing steps.
            const float grain = HashNoise(x, y, 1) * 0.998f + 0.001f;
            const uint32_t alpha = uint32_t(Clamp01(c.a) * 255 + 0.5f);
            // Cut off after adding the grain, 100.25 becomes 101 for about a quarter of the
            // pixels. No colour may exceed the rounded alpha, or the pixel would no longer be
            // validly premultiplied.
            const auto part = [&](float value) { return std::min(uint32_t(Clamp01(value) * 255 + grain), alpha); };
            bitmap.Row(height_ - 1 - y)[x] = alpha << 24 | part(c.r) << 16 | part(c.g) << 8 | part(c.b);
        }
    return bitmap;
}

// Each corner is moved along its own ray from the centre: with `uneven` 0.2, a noise of 1 puts it
// 10% farther out and 0.5 leaves it in place. The same seed gives the same shape again.
Polygon Oval(Vec2 center, float radius_x, float radius_y, float uneven, int seed) {
    constexpr int kCorners = 40;
    Polygon polygon;
    for (int i = 0; i < kCorners; ++i) {
        const float angle = float(i) / kCorners * 2 * kPi, far = 1 + uneven * (HashNoise(i, 0, seed) - 0.5f);
        polygon.push_back(center + Vec2{std::cos(angle) * radius_x, std::sin(angle) * radius_y} * far);
    }
    return polygon;
}

// ---- Pictures by name ----

namespace {

// PAINTED fills the table while static variables of other source files are initialised, in no
// fixed order. A static inside a function exists from the first call on, whichever comes first.
// The keys are views, so the names must live as long as the program, as literals do.
std::map<std::string_view, PaintedPicture>& AllPainted() {
    static std::map<std::string_view, PaintedPicture> all;
    return all;
}

}  // namespace

// Of two pictures with the same name the first stays. The result is there only so that PAINTED can
// initialise a static variable with it.
bool AddPainted(std::initializer_list<PaintedPicture> pictures) {
    for (const PaintedPicture& picture : pictures)
        if (!AllPainted().emplace(picture.name, picture).second)
            LogError("Two pictures are called painted:" + std::string(picture.name));
    return true;
}

// The pointer stays valid, since later additions to a map don't move its entries and nothing is
// removed.
const PaintedPicture* FindPainted(std::string_view name) {
    const auto found = AllPainted().find(name);
    return found == AllPainted().end() ? nullptr : &found->second;
}

}  // namespace engine
