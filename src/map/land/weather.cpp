/*
 * Draws layers of small moving pictures over the land. Weather::Draw hands each layer, with the
 * same time, to the function for its way of moving. Nothing is remembered between frames: the
 * index of a thing goes into HashNoise, which has to return the same value for the same arguments,
 * or things would jump about. Falling things and rain are placed on the picture, hovering ones and
 * the rings of the rain on the land.
 */
#include "map/land/weather.h"

#include "engine/anim/endless.h"
#include "engine/base/noise.h"
#include "map/land/land.h"

namespace game {

using engine::Clamp01;
using engine::HashNoise;
using engine::Paint;
using engine::Vec2;
using engine::Wrap;

REGISTER(Weather)

namespace {

constexpr float kSkyWidth = 1300;  // wider than the screen, because the wind also carries things in from the sides

void DrawFalling(const GroundPainter& ground, const WeatherLayer& layer, float time) {
    const float height = MapLens::Height() + 100;
    for (int i = 0; i < layer.count; ++i) {
        const float pace = layer.speed * (0.8f + 0.5f * HashNoise(i, 1, 60));
        // The noise sets each thing off at a different height. From 0 to 1, a thing sinks from 50
        // above the picture's height to 50 below zero, then starts again.
        const float fallen = Wrap(time * pace + HashNoise(i, 2, 60), 1);
        const float size = engine::Lerp(layer.small, layer.large, HashNoise(i, 3, 60));
        const float sway = 70 * std::sin(time * 1.1f + float(i));
        // What leaves at one side comes back at the other: 1250 + 100 wraps to 50, which is 600
        // left of the middle.
        const Vec2 at{Wrap(kSkyWidth * HashNoise(i, 4, 60) + layer.aside * fallen + sway, kSkyWidth) - kSkyWidth / 2,
                      height * (1 - fallen) - 50};
        const float turn = layer.turns ? time * 1.7f + float(i) : 0;
        const float flip = layer.turns ? std::cos(time * 2.3f + float(i) * 2) : 1;
        const Vec2 right = Vec2{std::cos(turn), std::sin(turn)} * size * flip,
                   up = Vec2{-std::sin(turn), std::cos(turn)} * size;
        // Fades in and out over the first and last eighth of the way, which hides the sideways
        // jump when the fall starts again. At 0.05, the opacity is 0.4 of the layer's.
        Paint paint(layer.color.WithAlpha(layer.color.a * Clamp01(8 * std::min(fallen, 1 - fallen))), layer.shines);
        paint.between_pixels = true;
        ground.Draw().Draw(layer.picture,
                           std::array<Vec2, 4>{at - right - up, at - right + up, at + right + up, at + right - up},
                           paint);
    }
}

void DrawRain(const GroundPainter& ground, const WeatherLayer& layer, float time) {
    const float height = MapLens::Height() + 130;
    for (int i = 0; i < layer.count; ++i) {
        // Nearer drops are faster, longer, wider and more opaque. The whole part of all numbers
        // the drop, the rest is its progress: 7.25 is drop 7 after a quarter of its fall. The
        // number goes into the noise below, so each drop comes down elsewhere.
        const float near = 0.5f + HashNoise(i, 1, 61), all = time * layer.speed * near + HashNoise(i, 2, 61);
        const float fallen = all - std::floor(all);
        const Vec2 at{kSkyWidth * (HashNoise(i, 3, 61 + int(all)) - 0.5f) + layer.aside * fallen,
                      height * (1 - fallen) - 100};
        const Vec2 way = Vec2{-layer.aside * 0.08f, layer.large} * near, side{layer.small * near, 0};
        ground.Draw().Draw(layer.picture, std::array<Vec2, 4>{at - side, at - side + way, at + side + way, at + side},
                           Paint(layer.color.WithAlpha(layer.color.a * near), layer.shines));
    }
    static const engine::Sprite ring = engine::Sprite::Parse("painted:wave");
    const Land* land = Land::Now();
    if (!land) return;
    for (int i = 0; i < layer.count; ++i) {
        const float beat = time * 0.9f + HashNoise(i, 5, 61), age = beat - std::floor(beat);
        // Stays the same for a whole beat, so the ring keeps its place while it grows from 14 to
        // 80 and fades out.
        const int drop = int(beat);
        const engine::Vec3 place =
            ground.Lens().Ground(1100 * (HashNoise(drop, i, 1) - 0.5f), 1900 * HashNoise(drop, i, 2) - 700);
        if (land->IsWater(place))
            ground.Flat(ring, place, 14 + 66 * age, Paint(layer.color.WithAlpha(0.5f * (1 - age)), true));
    }
}

void DrawHovering(const GroundPainter& ground, const WeatherLayer& layer, float time) {
    constexpr float kDeep = 1700, kNear = 600, kAround = 1300;
    const Vec2 focus = Land::InLand(ground.Lens().Ground(0, 0));
    for (int i = 0; i < layer.count; ++i) {
        // Keeps things in place on the land while the camera moves, and repeats them every 1700
        // units. With a noise of 0.5, a focus at 0 or 100 gives 250 both times; at 900 the thing
        // has moved on to 1950, ahead of the camera.
        const float depth = Wrap(HashNoise(i, 1, 50) * kDeep - focus.y, kDeep) - kNear;
        const Vec2 at{(HashNoise(i, 2, 50) - 0.5f) * kAround + 60 * std::sin(time * 0.5f + float(i)),
                      focus.y + depth + 40 * std::sin(time * 0.7f + float(i) * 2)};
        const float blink = 0.5f + 0.5f * std::sin(time * (1 + HashNoise(i, 3, 50)) + float(i) * 3);
        const float size = engine::Lerp(layer.small, layer.large, HashNoise(i, 5, 50));
        const float up = 70 + 130 * HashNoise(i, 4, 50) + 24 * std::sin(time + float(i));
        // Flapping only narrows the picture, down to 0.35 of its width.
        const float wings = layer.shines ? 1 : 0.35f + 0.65f * std::abs(std::sin(time * 14 + float(i)));
        ground.Stand(layer.picture, {at.x / MapLens::kLandUnits, 0, at.y / MapLens::kLandUnits}, size,
                     Paint(layer.color.WithAlpha(layer.color.a * (layer.shines ? blink * blink : 1)), layer.shines),
                     {.up = up, .stretch = {wings, 1}});
    }
}

}  // namespace

void Weather::Draw(engine::Painter& painter, const DrawContext&) const {
    const GroundPainter ground(painter);
    if (!ground) return;
    const float time = engine::EndlessTime();
    for (const WeatherLayer& layer : layers) switch (layer.way) {
            case WeatherLayer::Way::Fall:
                DrawFalling(ground, layer, time);
                break;
            case WeatherLayer::Way::Rain:
                DrawRain(ground, layer, time);
                break;
            default:
                DrawHovering(ground, layer, time);
        }
}

}  // namespace game
