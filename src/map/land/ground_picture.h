#pragma once
// Paints the ground of a chapter from above, a strip at a time: grass, shores and water, ways and the planks of their
// bridges, and the light on all of that.

#include "engine/draw/bitmap.h"
#include "engine/draw/sprite.h"
#include "map/land/land_plan.h"

namespace game {

struct LandColors {
    engine::Color grass, meadow, moss;
    engine::Color sand, shallow, deep;  // towards and in the water
    engine::Color way, way_dark;
    engine::Color rim;    // of everything that catches the light
    engine::Color haze;   // before the horizon
    engine::Color fog;    // over what isn't open yet
    engine::Color tint;   // of all that stands there
    engine::Color glint;  // on the water
    engine::Color lamp;
    float cobbles = 0;  // how much the ground and its ways are paved
    DESCRIBE(LandColors, fields(grass, meadow, moss, sand, shallow, deep, way, way_dark, rim, haze, fog, tint, glint,
                                lamp, cobbles))
};

namespace GroundPicture {

constexpr float kWidth = 2300, kLength = 480;  // of the land in a strip
constexpr float kMargin = 16;                  // more of it at both ends, so that neighbours meet without a seam
constexpr float kPixels = 0.75f;               // for a land unit

engine::Vec2 Size();  // in pixels
// From any thread; `near` is where it begins.
engine::Bitmap Paint(const LandPlan& plan, const LandColors& colors, float near);

}  // namespace GroundPicture
}  // namespace game
