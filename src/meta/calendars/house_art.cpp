// The house of the login calendars, at night. "painted:facade,7" has room for seven windows in a row; the screen adds
// the windows themselves.

#include <cmath>

#include "engine/base/text.h"
#include "engine/draw/painting.h"

namespace game {
namespace house_art {

using engine::Clamp01;
using engine::CloudNoise;
using engine::Color;
using engine::HashNoise;
using engine::Lerp;
using engine::Painting;
using engine::Rgb;
using engine::Vec2;
using engine::outlines::Ease;

// Heights are in pixels and grow upwards. The four floors take up 1000 of the wall's 1030, which
// leaves room for the lowest beam's offset of 12 and for the top beam.
constexpr float kWall = 1030, kFloor = 250, kMargin = 34;
constexpr int kFloors = 4;

// Three lines on top of each other: a wider dark one slightly lower as shadow, the wood, and a
// thin bright one above the middle. A beam of 20 gets a shadow of 24 and a streak of 4.4, raised
// by 5.6.
void Beam(Painting& p, Vec2 from, Vec2 to, float thick) {
    p.Line(from + Vec2{0, -5}, to + Vec2{0, -5}, thick + 4, Rgb(0x140a2c, 0.6f));
    p.Line(from, to, thick, Rgb(0x3c2244));
    p.Line(from + Vec2{0, thick * 0.28f}, to + Vec2{0, thick * 0.28f}, thick * 0.22f, Rgb(0x7a4c68));
}

void Chimney(Painting& p) {
    const auto height = float(p.Height());
    // The foot is cut at a slant and reaches below the edge of the roof, which is painted later
    // and covers it.
    p.Fill({{790, kWall + 160}, {790, height - 8}, {872, height - 8}, {872, kWall + 120}},
           {Rgb(0x8a5060), Rgb(0x4a2848)});
    p.Fill({{780, height - 34}, {780, height - 4}, {882, height - 4}, {882, height - 34}},
           {Rgb(0xa86a6c), Rgb(0x5c3450)});
}

// Plaster between beams.
void Wall(Painting& p, int columns) {
    const auto width = float(p.Width());
    const float middle = width / 2;
    p.FillAll([=](Vec2 at) {
        // Distance in pixels to the nearest edge. Clamped to 0 to 1, it becomes the opacity and
        // softens the edge over one pixel. The bottom isn't included, so the wall runs to the end
        // of the picture.
        const float inside = std::min({at.x - 22, width - 22 - at.x, kWall - at.y});
        const float rough = CloudNoise(at.x / 60, at.y / 60, 7, 4);
        Color wall = Lerp(Rgb(0x4a3474), Rgb(0x8a6498), Clamp01(at.y / kWall * 0.75f + rough * 0.45f - 0.1f));
        wall = Lerp(wall, Rgb(0x1c1240), 0.5f * Ease(kWall - 90, kWall, at.y));  // shadow of the eaves
        wall = Lerp(wall, Rgb(0x241648), 0.55f * Ease(0.35f, 1, std::abs(at.x - middle) / middle));
        return wall.WithAlpha(Clamp01(inside));
    });
    // Both loops include their end, since a row of floors or columns needs one more beam than it
    // has gaps.
    for (int floor = 0; floor <= kFloors; ++floor)
        Beam(p, {20, 12 + float(floor) * kFloor}, {width - 20, 12 + float(floor) * kFloor}, 20);
    for (int column = 0; column <= columns; ++column) {
        // At width 1016 with 7 columns, the posts stand about 135 apart, from 34 to 982.
        const float x = kMargin + float(column) * (width - 2 * kMargin) / float(columns);
        p.Line({x, 8}, {x, kWall - 6}, 14, Rgb(0x3c2244));
        p.Line({x - 4, 8}, {x - 4, kWall - 6}, 4, Rgb(0x7a4c68, 0.8f));
    }
}

// Tiles in rows, and the gable of the attic.
void Roof(Painting& p) {
    const float width = float(p.Width()), height = float(p.Height()), middle = width / 2;
    const auto roof = [=](Vec2 at) {  // pixels from the edge of the roof; negative outside
        // Runs from 0 at the eaves to 1 near the ridge. At width 1016 the half width shrinks from
        // 504 to 388 over the first 0.45 and then to 190, so the roof bends inwards at that
        // height.
        const float up = (at.y - kWall + 26) / (height - kWall - 10);
        const float half =
            up < 0.45f ? Lerp(middle - 4, middle - 120, up / 0.45f) : Lerp(middle - 120, 190.0f, (up - 0.45f) / 0.55f);
        return std::min({half - std::abs(at.x - middle), at.y - kWall + 26, height - 14 - at.y});
    };
    p.FillAll([=](Vec2 at) {
        // Tiles are 44 wide and 34 high, and odd rows are shifted by half a tile. in_tile is 0 in
        // the middle of a tile and 1 at its sides.
        const float inside = roof(at), row = at.y / 34, column = at.x / 44 + (int(row) % 2 ? 0.5f : 0);
        const float in_row = row - std::floor(row), in_tile = std::abs(column - std::floor(column) - 0.5f) * 2;
        // Whole numbers go into the noise, so that a tile has one tone all over.
        const float tone = HashNoise(int(column), int(row), 5);
        Color tile = Lerp(Rgb(0x3c4f9c), Rgb(0x6a86d0), 0.25f + 0.5f * tone + 0.25f * in_row);
        // Darkens the lower edge of each row and the joints. The square of in_tile makes the dark
        // strip thinner towards the sides, 0.08 of a row instead of 0.2, so the tiles look
        // rounded.
        tile = Lerp(tile, Rgb(0x161c52),
                    0.75f * std::max(Ease(0.2f, 0, in_row + 0.12f * in_tile * in_tile), 0.6f * Ease(0.9f, 1, in_tile)));
        tile = Lerp(tile, Rgb(0x1a1a50), 0.6f * Ease(0.3f, 1, std::abs(at.x - middle) / middle));
        // Full within 3 pixels of the edge and gone at 9, and stronger towards the ridge.
        const float moon = 0.5f * Ease(9, 3, inside) * Ease(kWall + 30, height, at.y);  // moonlight on the edge
        return Lerp(tile, Rgb(0xa8c4ff), moon).WithAlpha(Clamp01(inside));
    });
    // Covers the seam where the roof overlaps the wall.
    Beam(p, {4, kWall - 20}, {width - 4, kWall - 20}, 24);
    p.Fill({{middle - 240, kWall - 4},
            {middle - 206, kWall + 160},
            {middle, height - 26},
            {middle + 206, kWall + 160},
            {middle + 240, kWall - 4}},
           {Rgb(0x8a6498), Rgb(0x584082)});
    for (const float side : {-1.0f, 1.0f}) Beam(p, {middle + side * 266, kWall + 112}, {middle, height - 20}, 30);
}

// The order matters: the roof hides the foot of the chimney and the top of the wall. If the
// argument isn't a number, the wall gets six columns.
void PaintHouse(Painting& p, std::string_view columns) {
    Chimney(p);
    Wall(p, engine::ParseNumber<int>(columns).value_or(6));
    Roof(p);
}

PAINTED({"facade", 1016, 1380, PaintHouse})

}  // namespace house_art
}  // namespace game
