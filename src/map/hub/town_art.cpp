// Paints the buildings of the town at dusk. Walls and roofs have the colours of the evening, and are brighter near lit
// windows. Each building is a picture such as "painted:town,market":
//
//   market barn hatchery houses apothecary smithy post lost_property notice_board stone_pit rune_tree boathouse
//   site                                                                a building that isn't finished yet
//   cottage/3                                                           any number from 0 on: no two are alike

#include <algorithm>

#include "engine/base/text.h"
#include "engine/draw/painting.h"
#include "things/thing.h"

namespace game {
namespace {

using engine::Clamp01;
using engine::Color;
using engine::HashNoise;
using engine::Ink;
using engine::kPi;
using engine::Lerp;
using engine::Oval;
using engine::Painting;
using engine::Polygon;
using engine::Rgb;
using engine::SmoothNoise;
using engine::Vec2;

// kRim is the evening light on edges: the shapes below add it along their left side or near the
// ridge of a roof.
const Color kWood = Rgb(0x5c3a38), kWarm = Rgb(0xffc463), kCool = Rgb(0x9af0d0), kRim = Rgb(0xff9a70);

// The size is that of the glass; the frame is added outside it. A round window ends in a half
// circle as wide as the glass, so its height must be at least half its width.
struct Window {
    Vec2 middle;
    float width, height;
    bool is_round = false;
    Color light = kWarm;
};

// Paints a building. The constructor takes the windows, because their light falls on the walls that are painted later.
class Builder {
public:
    // The painting is held by reference and has to outlive the Builder.
    Builder(Painting& painting, std::vector<Window> windows) : p(painting), windows_(std::move(windows)) {}

    // Colours every point in two steps: the ink gives the colour for its height between the lowest
    // and highest corner, then Dusk applies the evening light. y grows upwards throughout. The
    // polygon must not be empty, and the height counts as at least 1, so that a flat shape doesn't
    // leave the ink with a span of 0.
    void Fill(const Polygon& polygon, const Ink& ink) {
        const auto [low, high] = std::ranges::minmax(polygon, {}, &Vec2::y);
        p.Fill(polygon, [=, this, bottom = low.y, top = std::max(high.y, low.y + 1)](Vec2 at) {
            return Dusk(ink.At(at, bottom, top), at);
        });
    }
    void Line(Vec2 from, Vec2 to, float width_from, float width_to, Color color) {
        p.Line(from, to, width_from, width_to, [=, this](Vec2 at) { return Dusk(color, at); });
    }
    void Line(Vec2 from, Vec2 to, float width, Color color) { Line(from, to, width, width, color); }
    void Box(float x, float y, float width, float height, Color top, Color bottom) {
        Fill({{x, y}, {x, y + height}, {x + width, y + height}, {x + width, y}}, {top, bottom});
    }
    // The light comes from the upper left. For a radius of 10, a point 7 left and 7 above the
    // middle gives 0.5 + 14 / 22, clamped to 1, which is the lit colour; the opposite point gives
    // 0, the shade, and the middle lies halfway.
    void Ball(Vec2 at, float radius, Color lit, Color shade) {
        Fill(Oval(at, radius, radius), [=](Vec2 place) {
            return Lerp(shade, lit, Clamp01(0.5f + ((place.y - at.y) - (place.x - at.x)) / (2.2f * radius)));
        });
    }
    // Six ovals lie on top of each other, each 6% of the full size smaller than the last. At 12%
    // each they add up to about 54% in the middle (1 - 0.88^6) and leave a soft rim. They skip
    // Dusk, so windows don't brighten the shadow.
    void Shadow(Vec2 at, float wide, float high) {
        for (int i = 0; i < 6; ++i)
            p.Fill(Oval(at, wide * (1 - float(i) * 0.06f), high * (1 - float(i) * 0.06f)), Rgb(0x0a0a24, 0.12f));
    }
    // The picture is scaled by its width and moved by half of size both ways, so it sits centred
    // if it is square. It doesn't go through Dusk: windows nearby make no difference to it.
    void Thing(std::string_view name, Vec2 middle, float size) {
        const engine::Bitmap picture = things::Paint(name, 160);
        const float scale = size / float(picture.width);
        p.Put(picture, {{scale, 0}, {0, scale}, middle - Vec2{size, size} * 0.5f}, Color(0.8f, 0.72f, 0.88f));
    }

    // Paints the windows. Whatever is behind them has to be painted first.
    void LightWindows() {
        for (const Window& window : windows_) {
            const Vec2 at = window.middle;
            const float w = window.width, h = window.height;
            // The order matters: the glow lies under the frame, the frame is the pane grown by 5
            // and shows only as a rim around the glass, and the bars cross on top.
            p.Shine(at, w * 1.5f, window.light.WithAlpha(0.35f), 1.6f);
            p.Fill(Pane(window, 5), Rgb(0x3c2430));
            // The glass is palest at a point 15% of its height below the middle and reaches the
            // window's own light at 62% of its height from there. It skips Dusk and so keeps its
            // full brightness.
            p.Fill(Pane(window, 0), [=](Vec2 place) {
                return Lerp(Rgb(0xfffbe0), window.light,
                            Clamp01(Distance(place, at - Vec2{0, h * 0.15f}) / (h * 0.62f)));
            });
            p.Box({at.x - 1.6f, at.y - h / 2, 3.2f, h}, Rgb(0x4a2c34));
            p.Box({at.x - w / 2, at.y - 1.6f, w, 3.2f}, Rgb(0x4a2c34));
        }
    }

    Painting& p;

private:
    // Builds the outline from the lower left corner over the top to the lower right. For a round
    // window the arc runs from angle pi, at the left, to 0. With a size of 44 by 50 and no growth
    // its centre is 25 - 22 = 3 above the middle, so the top ends at 25, half the height.
    static Polygon Pane(const Window& window, float grow) {
        const Vec2 c = window.middle;
        const float w = window.width / 2 + grow, h = window.height / 2;
        Polygon pane{{c.x - w, c.y - h - grow}};
        if (window.is_round)
            for (int i = 0; i <= 14; ++i) {
                const float angle = kPi * (1 - float(i) / 14);
                pane.push_back({c.x + std::cos(angle) * w, c.y + h - window.width / 2 + std::sin(angle) * w});
            }
        else
            pane.insert(pane.end(), {{c.x - w, c.y + h + grow}, {c.x + w, c.y + h + grow}});
        pane.push_back({c.x + w, c.y - h - grow});
        return pane;
    }

    // Starts from a bluish evening light and adds orange for each window, strongest a quarter of
    // the window's height below its middle. For a height of 50 the reach is 46 + 31 = 77, and at
    // that distance the strength has dropped from 0.5 to about 0.18. The orange is the same for
    // windows with a cool light. Several windows can push a channel past 1, hence the limit.
    Color Dusk(Color color, Vec2 at) const {
        Color light{0.60f, 0.53f, 0.80f};
        for (const Window& window : windows_) {
            const Vec2 from{at.x - window.middle.x, (at.y - window.middle.y + window.height * 0.25f) * 0.9f};
            const float away = Length(from) / (46 + window.height * 0.62f);
            light = Lit(light, Color(1, 0.66f, 0.30f), 0.50f * std::exp(-away * away));
        }
        return {std::min(color.r * light.r, 1.0f), std::min(color.g * light.g, 1.0f), std::min(color.b * light.b, 1.0f),
                color.a};
    }

    std::vector<Window> windows_;
};

// ---- Parts of buildings ----

Color Tiles(Vec2 along, Color roof, int seed) {  // x across, y down the slope
    // Rows are 17 high and tiles 21 wide, with odd rows shifted by half a tile. The point (30, 20)
    // is in row 1, at column 30 / 21 + 0.5 = 1.93, so in tile 1. The noise takes whole numbers,
    // which gives a tile one brightness all over.
    const float row = std::floor(along.y / 17), column = along.x / 21 + (int(row) % 2 ? 0.5f : 0);
    Color tile = Times(roof, 0.82f + 0.32f * HashNoise(int(std::floor(column)), int(row), seed));
    // y runs down the slope, so the last fifth of a row is its lower edge, darkened like a shadow
    // on the next row.
    if (along.y / 17 - row > 0.8f) tile = Times(tile, 0.62f);
    if (column - std::floor(column) < 0.08f) tile = Times(tile, 0.78f);
    return tile;
}

struct HouseForm {
    Vec2 foot;  // the lower left corner of its front
    // wall is the height of the front up to the gable, and gable the height of the triangle above
    // it. depth shifts the back of the house to the right, and up by 0.36 of that. Width and depth
    // must be above 0, because PaintHouse divides by values made from them.
    float width, wall, depth, gable;
    Color walls, roof;
    int seed;
};

void PaintHouse(Builder& b, const HouseForm& f) {
    // For the market, with foot (60, 56), width 250, wall 168 and gable 120, the peak is at (185,
    // 344), and the roof drops by rise = 120 / 125 = 0.96 for each unit across.
    const Vec2 o = f.foot, top = o + Vec2{f.width / 2, f.wall + f.gable}, back{f.depth, f.depth * 0.36f};
    const float w = f.width, h = f.wall, rise = f.gable / (w / 2);
    // The parts go from back to front: side wall, front, beams, then the roof, which covers the
    // upper ends of the others.
    b.Fill({o + Vec2{w, 0}, o + Vec2{w, h}, o + Vec2{w, h} + back, o + Vec2{w, 0} + back},
           {Times(f.walls, 0.58f), Times(f.walls, 0.72f)});
    b.Fill({o, o + Vec2{0, h}, top, o + Vec2{w, h}, o + Vec2{w, 0}}, [=](Vec2 at) {
        const float up = (at.y - o.y) / (h + f.gable);
        return Times(Lerp(Lit(f.walls, kWarm, 0.2f), Times(f.walls, 0.74f), Clamp01(up * 1.1f)),
                     0.96f + 0.07f * SmoothNoise(at.x / 13, at.y / 5, f.seed));
    });
    const auto beam = [&](Vec2 from, Vec2 to) { b.Line(o + from, o + to, 9, kWood); };
    beam({4, 0}, {4, h}), beam({w - 4, 0}, {w - 4, h}), beam({0, h}, {w, h}), beam({0, h * 0.52f}, {w, h * 0.52f});
    beam({w / 2, h}, {w / 2, h + f.gable - 8});
    beam({w * 0.28f, h}, {w / 2, h + f.gable * 0.45f}), beam({w * 0.72f, h}, {w / 2, h + f.gable * 0.45f});
    // The roof continues 20 past the wall on the same slope. For the market the eave is at (330,
    // 204.8), which is 145 right of the peak and 145 * 0.96 = 139.2 below it.
    const Vec2 eave = o + Vec2{w + 20, h - 20 * rise}, slope = eave - top;
    const float length = Length(slope), ridge = Length(back), det = back.x * slope.y - back.y * slope.x;
    b.Fill({top + Vec2{-6, 6}, top + back + Vec2{10, 8}, eave + back + Vec2{10, 0}, eave}, [=](Vec2 at) {
        const Vec2 from = at - top;
        // Solves at = top + along * back + down * slope, so along and down go from 0 to 1 across
        // the roof. Multiplied by ridge and length they are distances again, and the tiles keep
        // their size on a roof of any shape.
        const float along = (from.x * slope.y - from.y * slope.x) / det,
                    down = (back.x * from.y - back.y * from.x) / det;
        return Lit(Times(Tiles({along * ridge, down * length}, f.roof, f.seed), 1.05f - 0.3f * down), kRim,
                   0.38f * std::exp(-std::max(down, 0.0f) * 9));
    });
    // The left slope faces away and shows only as this board, which is lighter than the one on the
    // right.
    b.Line(top + Vec2{-4, 10}, o + Vec2{-20, h - 20 * rise}, 17, Lerp(kWood, Rgb(0xffa878), 0.45f));
    b.Line(top + Vec2{0, 10}, eave, 17, kWood);
}

// at is the middle of the base. The outline is the tip and the front half of a flat ellipse, so
// the eave bulges downwards by 0.3 of the radius.
void PaintCone(Builder& b, Vec2 at, float radius, float height, Color roof, int seed) {
    Polygon cone{{at.x, at.y + height}};
    for (int i = 0; i <= 16; ++i) {
        const float angle = kPi * float(i) / 16;
        cone.push_back(at + Vec2{std::cos(angle) * radius, -std::sin(angle) * radius * 0.3f});
    }
    b.Fill(cone, [=](Vec2 place) {
        // side runs from -1 at the left edge to 1 at the right edge at the height of the point.
        // The lower limit of 0.06 avoids a division by 0 at the tip.
        const float up = (place.y - at.y) / height, side = (place.x - at.x) / (radius * std::max(1 - up, 0.06f));
        // Turns the place across the picture into a distance around the cone, so tiles get
        // narrower towards the edges. With a radius of 100, side 0.5 gives 52. Without the clamp,
        // a point just outside the edge would make asin return NaN.
        const float around = std::asin(std::clamp(side, -1.0f, 1.0f)) * radius;
        // The term with 12 makes the rows of tiles hang 12 lower in the middle than at the edges,
        // in line with the curved eave.
        return Lit(Times(Tiles({around, (1 - up) * height - 12 * (1 - side * side)}, roof, seed), 0.95f - 0.35f * side),
                   kRim, 0.5f * std::pow(Clamp01(-side), 4.0f));
    });
}

// The bottom is curved like that of a cone, but the top is a straight line, so a roof or a wider
// drum has to be painted over it.
void PaintDrum(Builder& b, Vec2 at, float radius, float height, Color walls, int seed) {
    Polygon drum;
    for (int i = 0; i <= 20; ++i) {
        const float angle = kPi * float(i) / 20;
        drum.push_back(at + Vec2{std::cos(angle) * radius, -std::sin(angle) * radius * 0.26f});
    }
    drum.push_back(at + Vec2{-radius, height}), drum.push_back(at + Vec2{radius, height});
    b.Fill(drum, [=](Vec2 place) {
        // Courses of stone are 24 high and hang 10 lower in the middle, to look round; the stones
        // are 44 wide, measured around the drum.
        const float side = (place.x - at.x) / radius, high = (place.y - at.y + 10 * (1 - side * side)) / 24;
        const float row = std::floor(high);
        const float column = std::asin(std::clamp(side, -1.0f, 1.0f)) * radius / 44 + (int(row) % 2 ? 0.5f : 0);
        const float joint = high - row < 0.1f || column - std::floor(column) < 0.06f ? 0.84f : 1;
        // The last factor shades from 1.26 at the left edge to 0.58 at the right.
        const Color stone = Times(walls, (0.9f + 0.16f * HashNoise(int(std::floor(column)), int(row), seed)) * joint *
                                             (0.92f - 0.34f * side));
        return Lit(Lit(stone, kWarm, 0.16f * Clamp01(1 - (place.y - at.y) / (height * 0.6f))), kRim,
                   0.3f * std::pow(Clamp01(-side), 5.0f));
    });
}

void PaintBoards(Builder& b, float x, float y, float width, float height, Color wood) {
    b.Fill({{x, y}, {x, y + height}, {x + width, y + height}, {x + width, y}}, [=](Vec2 at) {
        // Boards are 17 wide, with a dark gap in the first tenth of each. A width of 32 gives one
        // whole board and most of a second. The noise changes slowly along y and quickly along x,
        // which makes upright grain.
        const float board = (at.x - x) / 17;
        return Times(wood, (board - std::floor(board) < 0.1f ? 0.62f : 0.9f + 0.2f * HashNoise(int(board), 3)) *
                               (0.94f + 0.1f * SmoothNoise(at.x / 4, at.y / 30, 2)));
    });
}

void PaintChimney(Builder& b, float x, float low, float high, float width) {
    // The foot at low is a plain cut, so whatever hides it has to be painted afterwards, as the
    // house of the smithy is.
    b.Fill({{x, low}, {x, high}, {x + width, high}, {x + width, low}}, [=](Vec2 at) {
        const float row = std::floor(at.y / 11), brick = at.x / 20 + (int(row) % 2 ? 0.5f : 0);
        const bool joint = at.y / 11 - row < 0.14f || brick - std::floor(brick) < 0.1f;
        return Times(Rgb(0xb07868), (joint ? 0.66f : 0.95f) * (1.12f - 0.4f * (at.x - x) / width));
    });
    b.Box(x - 5, high, width + 10, 12, Rgb(0x9a7a80), Rgb(0x6a4a58));
}

void PaintStones(Builder& b, Vec2 middle, float wide, int count, int seed, Color lit, Color shade) {
    for (int i = 0; i < count; ++i) {
        // Stones near the middle may lie higher, which makes a heap: at across 0 the lift is up to
        // 74, at 0.5 up to 37 and at the ends 0. Later stones cover earlier ones.
        const float across = HashNoise(i, 1, seed) * 2 - 1, radius = 20 + 20 * HashNoise(i, 2, seed);
        const Vec2 at{middle.x + across * wide,
                      middle.y + (1 - std::abs(across)) * 74 * HashNoise(i, 3, seed) + radius * 0.5f};
        b.Fill(Oval(at, radius * 1.15f, radius * 0.85f, 0.2f, i + seed), [=](Vec2 place) {
            const float up = Clamp01(0.5f + ((place.y - at.y) - (place.x - at.x) * 0.6f) / (2 * radius));
            return Times(Lerp(shade, lit, up), 0.92f + 0.16f * SmoothNoise(place.x / 6, place.y / 6, i));
        });
    }
}

// ---- The buildings ----

constexpr int kWidth = 480, kHeight = 540;

void PaintMarket(Painting& p) {
    Builder b(p, {{{185, 272}, 44, 50, true}});
    b.Shadow({250, 46}, 224, 40);
    PaintHouse(b, {{60, 56}, 250, 168, 120, 120, Rgb(0xd8b088), Rgb(0x3f7f88), 5});
    // The lit inside of the stall comes first, then the counter, the goods and the striped awning,
    // each in front of the one before.
    b.Box(86, 66, 198, 92, Rgb(0xffe8a0), Rgb(0xf0a850));
    b.Box(76, 56, 218, 44, Rgb(0x9a6244), Rgb(0x5c3838));
    const Color goods[] = {Rgb(0xff6a4a), Rgb(0xffd04a), Rgb(0x9ad85a), Rgb(0xc87af0), Rgb(0xff9a4a)};
    for (int i = 0; i < 16; ++i) {
        // A step of 3 through five colours gives 0, 3, 1, 4, 2 and then starts again, so
        // neighbours in a row differ.
        const Color fruit = goods[size_t(i * 3 + i / 8) % 5];
        b.Ball({92 + float(i % 8) * 26, 104 + float(i / 8) * 13}, 12.5f, fruit, Times(fruit, 0.5f));
    }
    for (int i = 0; i < 9; ++i) {
        const float x = 58 + float(i) * 28.4f;
        b.Fill({{x + 8, 196}, {x + 33, 196}, {x + 28.4f, 146}, {x + 21, 136}, {x + 8, 136}, {x, 146}},
               {i % 2 ? Rgb(0xfff0d8) : Rgb(0xff7058), i % 2 ? Rgb(0xd8b0a0) : Rgb(0xb83848)});
    }
    b.LightWindows();
}

void PaintBarn(Painting& p) {
    Builder b(p, {{{186, 318}, 56, 62, true}, {{88, 118}, 30, 40}, {{290, 118}, 30, 40}});
    b.Shadow({250, 42}, 226, 38);
    PaintHouse(b, {{46, 48}, 286, 200, 118, 150, Rgb(0xb85848), Rgb(0x6a5a78), 21});
    b.Box(120, 50, 136, 142, Rgb(0xffdc90), Rgb(0xe89a48));
    for (int i = 0; i < 9; ++i) {  // straw, and a sheep in it
        const Vec2 foot{124 + float(i) * 16, 50};
        b.Line(foot, foot + Vec2{20 * (HashNoise(i, 1) - 0.5f), 34 + 18 * HashNoise(i, 2)}, 13, 6, Rgb(0xffd880));
    }
    b.Thing("sheep", {190, 92}, 74);
    // The door leaves come after the straw, and hide the outer stalks that stick out beside the
    // opening.
    PaintBoards(b, 96, 50, 32, 146, Rgb(0x9a6a50));
    PaintBoards(b, 250, 50, 32, 146, Rgb(0x8a5a48));
    b.Line({112, 192}, {266, 192}, 12, Rgb(0xe8d0b0));
    b.LightWindows();
}

void PaintHatchery(Painting& p) {
    Builder b(p, {{{240, 124}, 76, 116, true},
                  {{186, 262}, 44, 44, true},
                  {{292, 262}, 44, 44, true},
                  {{240, 342}, 36, 36, true}});
    b.Shadow({250, 46}, 224, 40);
    // A stalk depends only on i and the numbers passed in, so the nest looks the same each time.
    // Stalks 0 to 59 go behind the egg and 60 to 99 in front of it.
    const auto straw = [&](int i, float low, float high, Color shade, Color lit) {
        const float t = HashNoise(i, 1, 4) * 2 - 1, y = low + high * HashNoise(i, 2, 4);
        b.Line({240 + t * 190, y}, {240 + t * 190 + 74 * (HashNoise(i, 3, 4) - 0.5f), y + 22}, 10, 4,
               Lerp(shade, lit, HashNoise(i, 4, 4)));
    };
    for (int i = 0; i < 60; ++i) straw(i, 50, 46, Rgb(0x6a4638), Rgb(0xd8a060));
    Polygon egg;
    for (int i = 0; i < 60; ++i) {
        const float angle = 2 * kPi * float(i) / 60, up = std::sin(angle);
        // The factor with 0.17 makes the egg narrower above and wider below: at half its height up
        // the half width is about 119, at the same distance down about 141.
        egg.push_back({240 + std::cos(angle) * 150 * (1 - 0.17f * up), 238 + up * 188});
    }
    b.Fill(egg, [](Vec2 at) {
        const Vec2 from{(at.x - 240) / 150, (at.y - 238) / 188};
        Color shell = Lerp(Rgb(0x8a6a9a), Rgb(0xffeed0), Clamp01(0.62f - from.x * 0.42f + from.y * 0.2f));
        if (SmoothNoise(at.x / 44, at.y / 44, 17) > 0.64f) shell = Lerp(shell, Rgb(0x5ab0a8), 0.75f);
        return Lit(Lit(shell, kWarm, 0.2f * Clamp01(-from.y)), kRim,
                   0.45f * std::pow(Clamp01(-from.x * 0.9f + from.y * 0.2f), 5.0f));
    });
    b.LightWindows();
    // Stalks that start within 0.24 * 190 = 45.6 of the middle are left out, because the round
    // door with its frame reaches 43 to each side.
    for (int i = 60; i < 100; ++i)
        if (std::abs(HashNoise(i, 1, 4) * 2 - 1) > 0.24f) straw(i, 40, 34, Rgb(0x7a5040), Rgb(0xe8b470));
}

void PaintHouses(Painting& p) {
    Builder b(p, {{{180, 108}, 66, 100, true}, {{120, 226}, 36, 46}, {{240, 226}, 36, 46}, {{180, 318}, 44, 56, true}});
    b.Shadow({250, 46}, 224, 40);
    // The smaller house stands behind: its front starts at x 250, and the front of the other one
    // covers it up to 290.
    PaintHouse(b, {{250, 62}, 130, 130, 70, 80, Rgb(0xb8a0b0), Rgb(0x6a5aa8), 8});
    PaintHouse(b, {{70, 50}, 220, 216, 110, 160, Rgb(0xd8c0b0), Rgb(0x7a5ab8), 9});
    for (int i = 0; i < 2; ++i) {  // a flag for each of the two houses of the story
        const float x = i ? 232.0f : 90;
        b.Fill({{x, 196}, {x + 38, 196}, {x + 38, 96}, {x + 19, 78}, {x, 96}},
               {i ? Rgb(0x9aaaff) : Rgb(0xffe070), i ? Rgb(0x3a4aa0) : Rgb(0xd8823c)});
        b.Ball({x + 19, 146}, 10, Rgb(0xfff8e0), Rgb(0xd8c0a0));
    }
    b.LightWindows();
}

void PaintApothecary(Painting& p) {
    Builder b(p, {{{240, 92}, 50, 88, true},
                  {{214, 214}, 34, 52, true, kCool},
                  {{276, 268}, 32, 46, true, kCool},
                  {{326, 136}, 30, 42, true}});
    b.Shadow({260, 46}, 180, 36);
    // Every drum has its flat top covered by what follows: the side tower by its cone, the main
    // tower by the wider drum at 300, and that one by the big cone.
    PaintDrum(b, {240, 64}, 92, 262, Rgb(0x9a90c0), 11);
    PaintDrum(b, {330, 62}, 56, 130, Rgb(0x8a80b0), 12);
    PaintCone(b, {330, 192}, 74, 104, Rgb(0x3a8a9a), 13);
    PaintDrum(b, {240, 300}, 108, 40, Rgb(0xa89ac8), 14);
    PaintCone(b, {240, 344}, 126, 168, Rgb(0x2f7f9a), 15);
    b.LightWindows();
}

void PaintSmithy(Painting& p) {
    Builder b(p, {{{250, 268}, 40, 46, true}, {{150, 122}, 84, 92, true, Rgb(0xff8a3a)}});
    b.Shadow({250, 46}, 224, 40);
    // Before the house, whose side wall hides the foot of the chimney at 150.
    PaintChimney(b, 330, 150, 430, 62);
    PaintHouse(b, {{62, 54}, 262, 170, 108, 110, Rgb(0x9a9098), Rgb(0x54607c), 31});
    b.LightWindows();
    // The anvil and hammer stand in front of the glowing forge window, so they follow
    // LightWindows.
    b.Box(228, 56, 70, 26, Rgb(0x8a6248), Rgb(0x5c3a34));
    b.Fill({{218, 104}, {236, 82}, {292, 82}, {302, 98}, {318, 108}, {230, 108}}, {Rgb(0xd0d8f0), Rgb(0x6a7090)});
    b.Line({282, 108}, {312, 150}, 8, 7, Rgb(0xb88a60));
    b.Box(296, 144, 36, 20, Rgb(0xc0c8e0), Rgb(0x6a7090));
    for (int i = 0; i < 12; ++i)  // sparks
        p.Shine({150 + 70 * (HashNoise(i, 1) - 0.5f), 120 + 150 * HashNoise(i, 2)}, 7, Rgb(0xffb050));
}

void PaintPost(Painting& p) {
    Builder b(p, {{{176, 112}, 58, 96, true}, {{110, 210}, 34, 40}, {{242, 210}, 34, 40}});
    b.Shadow({240, 44}, 200, 36);
    PaintHouse(b, {{74, 54}, 204, 186, 96, 104, Rgb(0xe0c878), Rgb(0x4a6aa0), 41});
    b.LightWindows();
    b.Thing("letter", {176, 268}, 66);
    // A dovecote, since doves carry the letters.
    b.Line({396, 44}, {396, 236}, 14, 10, kWood);
    // The roof of the house reaches to about x 404 and this box starts at 352, so the dovecote has
    // to come after the house.
    b.Box(352, 232, 88, 74, Rgb(0xf0e0d0), Rgb(0xb89aa0));
    b.Fill({{340, 300}, {396, 352}, {452, 300}}, {Rgb(0x8a6aa8), Rgb(0x54407c)});
    for (int i = 0; i < 2; ++i) b.Fill(Oval({376 + float(i) * 40, 268}, 12, 15), Rgb(0x3c2430));
    b.Thing("dove", {398, 378}, 62);
    b.Box(306, 50, 44, 74, Rgb(0xff6a58), Rgb(0xa8303c));
    b.Box(314, 100, 28, 7, Rgb(0x3c1c28), Rgb(0x3c1c28));
}

void PaintLostProperty(Painting& p) {
    Builder b(p, {{{240, 322}, 44, 46, true}});
    b.Shadow({250, 46}, 222, 40);
    PaintHouse(b, {{56, 52}, 290, 214, 100, 112, Rgb(0x8aa890), Rgb(0x8a5a6a), 51});
    b.Box(82, 62, 238, 178, Rgb(0xffe0a0), Rgb(0xd89450));
    static constexpr std::string_view kThings[3][4] = {{"glove", "hat", "key", "sock"},
                                                       {"umbrella", "boots", "clock", "bear"},
                                                       {"borrowed_paint", "fiddle", "spectacles", "drum"}};
    // Row 0 is the lowest shelf. The things in it reach down to 92 - 23 = 69 and the board goes up
    // to 70, so painting the board afterwards sets them firmly on it.
    for (int row = 0; row < 3; ++row) {
        for (int i = 0; i < 4; ++i) b.Thing(kThings[row][i], {112 + float(i) * 60, 92 + float(row) * 58}, 46);
        b.Box(78, 62 + float(row) * 58, 246, 8, Rgb(0xb07850), Rgb(0x6a4438));
    }
    b.LightWindows();
}

void PaintNoticeBoard(Painting& p) {
    Builder b(p, {{{240, 372}, 30, 36, true}});
    b.Shadow({240, 44}, 170, 28);
    for (const float x : {104.0f, 360.0f}) b.Line({x + 8, 40}, {x + 8, 330}, 20, 17, kWood);
    PaintBoards(b, 92, 128, 296, 186, Rgb(0xb88a68));
    const Color papers[] = {Rgb(0xfff4dc), Rgb(0xffe0b8), Rgb(0xe0ecff), Rgb(0xffd8e0)};
    for (int i = 0; i < 7; ++i) {
        // The first four notices hang in the upper row and the other three in the lower one. Noise
        // by index moves and tilts them, the same way each time.
        const Vec2 at{118 + float(i % 4) * 66 + 8 * HashNoise(i, 1), (i < 4 ? 228.0f : 144) + 10 * HashNoise(i, 2)};
        const float lean = 9 * (HashNoise(i, 3) - 0.5f), high = 62 + 10 * HashNoise(i, 4);
        b.Fill({at, at + Vec2{lean, high}, at + Vec2{50 + lean, high - lean * 0.4f}, at + Vec2{50, -lean * 0.4f}},
               papers[size_t(i) % 4]);
        for (int line = 0; line < 4; ++line)
            b.Line(at + Vec2{8, 12 + float(line) * 11}, at + Vec2{22 + 20 * HashNoise(i, line), 12 + float(line) * 11},
                   2.4f, Rgb(0x8a7a88));
        b.Ball(at + Vec2{25 + lean, high - 6}, 5, Rgb(0xff7a5c), Rgb(0xa83040));
    }
    // The roof covers the tops of the posts, which end at 330. Tiles counts y down the slope, so
    // the height is turned round from the ridge at 420.
    b.Fill({{60, 312}, {240, 420}, {420, 312}, {400, 298}, {80, 298}},
           [](Vec2 at) { return Tiles({at.x, 420 - at.y}, Rgb(0x8a5a78), 61); });
    b.LightWindows();
}

void PaintStonePit(Painting& p) {
    Builder b(p, {{{238, 96}, 60, 64, true, Rgb(0xffa850)}});
    b.Shadow({240, 46}, 226, 40);
    PaintStones(b, {240, 44}, 190, 46, 71, Rgb(0xd8c8d8), Rgb(0x5a5478));
    // A crane, with its load of stones.
    b.Line({120, 60}, {120, 380}, 20, 15, Rgb(0x9a6a50));
    b.Line({120, 372}, {340, 404}, 15, 11, Rgb(0xa87858));
    b.Line({120, 300}, {200, 380}, 10, Rgb(0x8a5a48));
    b.Line({334, 402}, {334, 270}, 4, Rgb(0xe0c8a0));
    // Three stones close together hang at the lower end of the rope, which stops at 270.
    PaintStones(b, {334, 226}, 12, 3, 5, Rgb(0xe8d8e0), Rgb(0x6a6488));
    b.LightWindows();
    const Color lights[] = {Rgb(0xffc060), Rgb(0x70e0ff), Rgb(0xb890ff), Rgb(0x90ff9a)};
    for (int i = 0; i < 9; ++i) {
        const Vec2 at{80 + 320 * HashNoise(i, 1, 9), 56 + 70 * HashNoise(i, 2, 9)};
        // These glowing stones go straight to the painting, after everything else, so that Dusk
        // doesn't dim them.
        p.Shine(at, 36, lights[i % 4].WithAlpha(0.7f));
        p.Fill({at - Vec2{7, 0}, at + Vec2{0, 15}, at + Vec2{7, 0}, at - Vec2{0, 9}},
               Lerp(lights[i % 4], Color(), 0.5f));
    }
}

void PaintRuneTree(Painting& p) {
    Builder b(p, {{{238, 92}, 34, 60, true, kCool}});
    b.Shadow({240, 42}, 170, 30);
    b.Fill({{178, 34}, {206, 130}, {196, 250}, {284, 250}, {272, 130}, {306, 34}, {240, 50}}, [](Vec2 at) {
        return Times(Lerp(Rgb(0x8a6a70), Rgb(0x4a3450), (at.x - 190) / 110),
                     0.85f + 0.3f * SmoothNoise(at.x / 5, at.y / 26, 3));
    });
    for (int i = 0; i < 34; ++i) {
        // The root spreads the clumps of leaves evenly over the crown; without it they would crowd
        // in the middle. A noise of 0.25 gives 0.5, so a quarter of them fall within half the
        // radius, which is a quarter of the area.
        const float angle = HashNoise(i, 1, 81) * 2 * kPi, out = std::sqrt(HashNoise(i, 2, 81));
        const Vec2 at{240 + std::cos(angle) * out * 158, 350 + std::sin(angle) * out * 108};
        // high goes from 0 at y 240 to 1 at 480 and makes the upper clumps brighter than the lower
        // ones.
        const float radius = 44 + 16 * HashNoise(i, 3, 81), high = Clamp01((at.y - 240) / 240);
        b.Fill(Oval(at, radius, radius * 0.86f, 0.17f, i), [=](Vec2 place) {
            const Vec2 from = (place - at) / radius;
            const float lit = Clamp01(0.42f - from.x * 0.4f + from.y * 0.5f) * (0.5f + 0.6f * high);
            return Lit(Lerp(Rgb(0x2c4468), Rgb(0x7ac8c0), lit), kRim,
                       0.5f * Clamp01(from.y * 0.6f - from.x * 0.7f - 0.62f));
        });
    }
    b.LightWindows();
    for (int i = 0; i < 11; ++i) {  // glowing runes in the crown
        // Noise channels 4 and 5 are separate from the 1 to 3 of the leaves, so the runes don't
        // follow the clumps. Like the windows, they skip Dusk and keep their glow.
        const Vec2 at{100 + 280 * HashNoise(i, 4, 81), 270 + 160 * HashNoise(i, 5, 81)};
        const Color light = i % 3 == 0 ? Rgb(0xffe08a) : i % 3 == 1 ? Rgb(0x9af8e0) : Rgb(0xd0a8ff);
        p.Shine(at, 34, light.WithAlpha(0.75f));
        p.Fill(Oval(at, 12, 14), {Lerp(light, Color(), 0.5f), light});
        p.Line(at - Vec2{0, 7}, at + Vec2{0, 7}, 2.6f, Rgb(0x4a3460));
        p.Line(at + Vec2{0, 5}, at + Vec2{5, 0}, 2.6f, Rgb(0x4a3460));
    }
}

void PaintBoathouse(Painting& p) {
    Builder b(p, {{{220, 138}, 70, 88, true}, {{220, 262}, 38, 42, true}, {{84, 246}, 26, 34}});
    // The piles reach up to 90 and the deck starts at 74, so the deck, painted next, hides their
    // tops.
    for (int i = 0; i < 6; ++i) b.Line({60 + float(i) * 66, 14}, {60 + float(i) * 66, 90}, 13, Times(kWood, 0.8f));
    b.Fill({{24, 74}, {70, 106}, {462, 106}, {424, 74}},
           [](Vec2 at) { return Times(Rgb(0xc08a64), int(at.x / 18) % 2 ? 0.9f : 1.05f); });
    b.Box(24, 62, 400, 13, Rgb(0x8a5a48), Rgb(0x5a3838));
    PaintHouse(b, {{130, 92}, 180, 128, 100, 110, Rgb(0x9ab0b8), Rgb(0xc05a4a), 17});
    // A lamp post: the third window, at (84, 246), is its lamp, which LightWindows paints over the
    // upper end.
    b.Line({84, 90}, {84, 250}, 8, 6, kWood);
    b.LightWindows();
}

void PaintSite(Painting& p) {
    Builder b(p, {{{356, 128}, 26, 34}});
    b.Shadow({240, 44}, 200, 34);
    for (const float x : {90.0f, 190.0f, 290.0f}) b.Line({x, 44}, {x, 250}, 15, 13, Rgb(0xb88a60));
    for (const float y : {110.0f, 246.0f}) b.Line({78, y}, {302, y}, 13, Rgb(0xa87a58));
    b.Line({90, 248}, {190, 330}, 13, Rgb(0xb88a60)), b.Line({290, 248}, {190, 330}, 13, Rgb(0xa87a58));
    PaintBoards(b, 92, 50, 96, 56, Rgb(0xc89a70));
    // A stack of beams, each 15 higher and 8 shorter than the one below.
    for (int i = 0; i < 4; ++i)
        b.Line({210, 50 + float(i) * 15}, {330 - float(i) * 8, 54 + float(i) * 15}, 13, Rgb(0xd8a878));
    // This post carries the single window as a lantern, as at the boathouse.
    b.Line({356, 44}, {356, 146}, 7, kWood);
    b.LightWindows();
    b.Thing("ladder", {236, 130}, 130);
}

void PaintCottage(Painting& p, int seed) {
    const Color walls[] = {Rgb(0xc8a8a0), Rgb(0xa8a8c0), Rgb(0xd0b890)};
    const Color roofs[] = {Rgb(0xa85a58), Rgb(0x5a6a98), Rgb(0x8a6a9a), Rgb(0x4f8088)};
    // The windows stay in place while the house changes size. Even the smallest front, 192 wide
    // and 136 high, has room: it ends at x 264 and y 186, and the frames at 239 and 163.
    Builder b(p, {{{138, 130}, 44, 56}, {{212, 130}, 44, 56}});
    b.Shadow({240, 44}, 210, 34);
    // The seed picks the colours by remainder: 7 takes walls[1] and roofs[3]. The pairs repeat
    // after 12 seeds, but the noise still gives those houses other sizes and tiles.
    PaintHouse(b, {{72, 50},
                   192 + 40 * HashNoise(seed, 1),
                   136 + 80 * HashNoise(seed, 2),
                   118,
                   122,
                   walls[seed % 3],
                   roofs[seed % 4],
                   seed});
    b.LightWindows();
}

// A new building needs its paint function and a row in kBuildings; PaintTown then finds it by
// name.
struct Building {
    std::string_view name;
    void (*paint)(Painting& p);
};
constexpr Building kBuildings[] = {
    {"market", PaintMarket},
    {"barn", PaintBarn},
    {"hatchery", PaintHatchery},
    {"houses", PaintHouses},
    {"apothecary", PaintApothecary},
    {"smithy", PaintSmithy},
    {"post", PaintPost},
    {"lost_property", PaintLostProperty},
    {"notice_board", PaintNoticeBoard},
    {"stone_pit", PaintStonePit},
    {"rune_tree", PaintRuneTree},
    {"boathouse", PaintBoathouse},
    {"site", PaintSite},
};

// Names in the table come first, and anything else becomes a cottage: "cottage/3" splits into two
// parts and gives seed 3. A missing number, or one that can't be read, gives seed 0, so an unknown
// name shows a cottage and no error.
void PaintTown(Painting& p, std::string_view which) {
    const auto found = std::ranges::find(kBuildings, which, &Building::name);
    if (found != std::end(kBuildings)) return found->paint(p);
    const auto parts = engine::Split(which, '/', engine::Empty::Drop);
    PaintCottage(p, parts.size() > 1 ? engine::ParseNumber<int>(parts[1]).value_or(0) : 0);
}

PAINTED({"town", kWidth, kHeight, PaintTown})

}  // namespace
}  // namespace game
