// The fountain in which one of the seasonal guests bathes. The guest stands between its two halves,
// "painted:fountain,back" and "painted:fountain,front".

#include <cmath>

#include "engine/draw/painting.h"

namespace game {
namespace fountain_art {

using engine::Clamp01;
using engine::CloudNoise;
using engine::Color;
using engine::Lerp;
using engine::Painting;
using engine::Rgb;
using engine::Vec2;
using engine::outlines::Ease;

// Both halves share one geometry, so they fit together around the guest. With y pointing up, the
// centre of the basin in an 860 by 290 picture is (430, 216). `oval` returns 1 on the edge of an
// ellipse and less inside it.
void PaintFountain(Painting& p, std::string_view part) {
    const float width = float(p.Width()), height = float(p.Height());
    const Vec2 top{width / 2, height - 74};
    const auto oval = [=](Vec2 at, float x, float y) { return Length(Vec2{(at.x - top.x) / x, (at.y - top.y) / y}); };
    if (part == "back") {
        p.FillAll([=](Vec2 at) {
            const float rim = oval(at, width / 2 - 4, 72), water = oval(at, width / 2 - 40, 50);
            // The noise is stretched 14 times as far in x as in y, which draws flat ripples.
            const Color wet =
                Lerp(Rgb(0x2a6ab8), Rgb(0x9ae0ff), Clamp01(CloudNoise(at.x / 70, at.y / 5, 6, 2) * 1.5f - 0.45f));
            const Color stone = Lerp(Rgb(0xb8b0d8), Rgb(0x6a5c98), Ease(top.y - 30, top.y + 70, at.y));
            return (water < 1 ? wet : stone).WithAlpha(Ease(1, 0.985f, rim));
        });
        return;
    }
    p.FillAll([=](Vec2 at) {
        const float rim = oval(at, width / 2 - 4, 72), water = oval(at, width / 2 - 40, 50);
        // `down` runs from 0 at the basin's centre line to 1 at the bottom edge, where the wall
        // has narrowed to 66%: from 406 to about 268 on each side.
        const float down = (top.y - at.y) / top.y, half = (width / 2 - 24) * (1 - 0.34f * down * down);
        const float side = std::abs(at.x - top.x) / half;
        // The arcsine spaces the upright joints evenly around a round wall, so they crowd together
        // towards its sides. The cap at 1 keeps points beyond the wall from giving NaN. A level
        // joint crosses at 52% of the way down.
        const float joint =
            std::max(Ease(0.035f, 0, std::abs(std::fmod(std::asin(std::min(side, 1.0f)) * 4, 1.0f) - 0.5f)),
                     Ease(0.03f, 0.01f, std::abs(down - 0.52f)));
        Color stone =
            Lerp(Rgb(0x9a90c4), Rgb(0x3a2c68), Clamp01(down * 0.9f + 0.25f * CloudNoise(at.x / 40, at.y / 40, 3)));
        stone = Lerp(stone, Rgb(0x1c1448), 0.6f * side * side * side);
        stone = Lerp(stone, Rgb(0x20164a), joint * 0.6f);
        if (at.y < top.y && rim >= 1) return stone.WithAlpha(Ease(1, 0.985f, side) * Clamp01(at.y / 3));
        // The upper half and the water stay transparent, so the guest and the back half show
        // through; what remains is the near rim.
        if (at.y >= top.y || water < 1) return Color(0, 0, 0, 0);
        return Lerp(Rgb(0xe8e0ff), Rgb(0x8a7cb8), Ease(0.8f, 1, rim)).WithAlpha(Ease(1, 0.985f, rim));
    });
}

PAINTED({"fountain", 860, 290, PaintFountain})

}  // namespace fountain_art
}  // namespace game
