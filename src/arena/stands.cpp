// The stands of the arena in the evening, seen from the ring: "painted:stands".

#include <cmath>

#include "engine/draw/painting.h"

namespace game {
namespace stands {

using engine::Clamp01;
using engine::CloudNoise;
using engine::Color;
using engine::HashNoise;
using engine::Lerp;
using engine::Painting;
using engine::Rgb;
using engine::Vec2;
using engine::outlines::Ease;

// In pixels, except for the number of tiers. kSand and kTop are heights above the lower edge, in the middle of the
// picture; towards the sides, everything is higher. kWall and kTier are the heights of the wall and of one tier.
constexpr float kSand = 215, kWall = 46, kTier = 62, kTiers = 5, kTop = kSand + kTier * kTiers;

float Rise(float x, float width) {
    const float side = (x / width - 0.5f) * 2;
    return 92 * side * side;
}

Color Sky(Vec2 at, float height) {
    const float high = Clamp01((at.y - kTop) / (height - kTop));
    const Color sky = high > 0.45f ? Lerp(Rgb(0x5a2f7c), Rgb(0x1c1450), (high - 0.45f) / 0.55f)
                                   : Lerp(Rgb(0xe8727a), Rgb(0x5a2f7c), high / 0.45f);
    const float cloud = CloudNoise(at.x / 300, at.y / 46, 5) - 0.52f;
    return Lerp(sky, Rgb(0xffb0a0), Clamp01(cloud * 1.6f) * 0.45f);
}

// The upper edge of the stands, with battlements.
Color Edge(float x, float up, float width) {
    const bool is_tooth = std::abs(std::fmod(x, 54.0f) - 27) > 15;
    if (up > kTop + 12 && is_tooth) return Lerp(Rgb(0xc8626e), Rgb(0xa04a78), Clamp01(x / width));
    return Lerp(Rgb(0x7a4478), Rgb(0x5a2f68), (up - kTop) / 26);
}

// The rows of spectators: heads, some of them with ears.
Color Tiers(float x, float up) {
    const float tier = (up - kSand) / kTier, row = std::floor(tier), within = tier - row;
    const Color stone =
        Lerp(Lerp(Rgb(0x8a4a68), Rgb(0x3a2260), row / kTiers), Rgb(0x1c1040), within < 0.24f ? 0.5f : 0.0f);
    const float seat = 33 - row, along = x + row * 13, number = std::floor(along / seat);
    const auto chance = [&](int which) { return HashNoise(int(number), int(row), which); };
    if (chance(3) < 0.1f) return stone;  // an empty seat
    const float big = (0.3f + 0.1f * chance(4)) * seat;
    const Vec2 from{along - (number + 0.5f) * seat, within * kTier - 29 - 7 * chance(6)};
    float shape = std::min(engine::Length(from) - big, engine::outlines::Box(from + Vec2{0, 22}, {big * 1.12f, 14}, 8));
    if (chance(8) > 0.66f)
        shape = std::min(shape,
                         engine::outlines::Box({std::abs(from.x) - big * 0.5f, from.y - big * 1.3f}, {2.4f, 8}, 2.4f));
    else if (chance(8) > 0.33f)
        shape = std::min(shape, engine::outlines::Circle({std::abs(from.x) - big * 0.78f, from.y - big * 0.75f}, 4.2f));
    const Color dark = Lerp(Rgb(0x4a2050), Rgb(0x221244), row / kTiers);
    const Color lit = Lerp(dark, Rgb(0xffa878), 0.75f * Ease(-3, 9, from.y) * (1 - row / (kTiers + 1)));
    return Lerp(stone, lit, Clamp01(0.7f - shape));
}

Color Wall(float x, float up) {
    const float seam = std::abs(std::fmod(x, 90.0f) - 45);
    const Color wall = Lerp(Rgb(0x5c3058), Rgb(0xb0687a), (up - kSand + kWall) / kWall);
    return Lerp(wall, Rgb(0x2c1444), seam < 1.6f ? 0.5f : 0.0f);
}

Color Sand(Vec2 at, float width) {
    const float near = Clamp01(at.y / kSand), side = std::abs(at.x / width - 0.5f) * 2;
    const Color sand = Lerp(Lerp(Rgb(0x9a5a64), Rgb(0xf0a878), near * (1 - 0.5f * side)), Rgb(0x6a3a60),
                            0.35f * CloudNoise(at.x / 120, at.y / 16, 12));
    return Lerp(sand, Rgb(0x2c1648), 0.5f * Clamp01(side - 0.35f) + 0.55f * Ease(0.45f, 0, near));
}

void Paint(Painting& p, std::string_view) {
    const float width = float(p.Width()), height = float(p.Height());
    p.FillAll([=](Vec2 at) {
        const float up = at.y - Rise(at.x, width);
        if (up > kTop + 26) return Sky(at, height);
        if (up > kTop) return Edge(at.x, up, width);
        if (up > kSand) return Tiers(at.x, up);
        return up > kSand - kWall ? Wall(at.x, up) : Sand(at, width);
    });
    const auto lamp = [&p](Vec2 at, float glow, uint32_t color, float strength, float size) {
        p.Shine(at, glow, Rgb(color, strength));
        p.Dab(at, size, Rgb(0xfff2c8), 0.7f);
    };
    for (int i = 0; i <= 8; ++i) {
        const float x = width * float(i) / 8;
        lamp({x, kSand - 8 + Rise(x, width)}, 130, 0xff9a4a, 0.5f, 11);
    }
    for (int i = 0; i < 42; ++i) {  // in four garlands above the spectators
        const float x = width * (float(i) + 0.5f) / 42, part = std::fmod(x, width / 4) / (width / 4);
        lamp({x, kTop + 118 + Rise(x, width) * 0.75f - 166 * part * (1 - part)}, 34, 0xffb45a, 0.75f, 6);
    }
}

PAINTED({"stands", 1080, 800, Paint})

}  // namespace stands
}  // namespace game
