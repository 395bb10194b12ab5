#pragma once
// Paints the ground of the land from above, a strip at a time: grass, shores and water, ways and the planks of their
// bridges, and the light on all of that.

#include "engine/draw/bitmap.h"
#include "engine/draw/sprite.h"
#include "map/land/land_plan.h"

namespace game {

struct LandColors {
    engine::Color grass, meadow, moss;
    engine::Color sand, shallow, deep;  // from the shore into the water
    engine::Color way, way_dark;
    engine::Color rim;    // of edges that catch the light
    engine::Color haze;   // in front of the horizon
    engine::Color fog;    // over what the player hasn't reached yet
    engine::Color tint;   // of plants and of other things that Land draws
    engine::Color glint;  // on the water
    engine::Color lamp;
    float cobbles = 0;  // how much the ground and its ways are paved
    DESCRIBE(LandColors, fields(grass, meadow, moss, sand, shallow, deep, way, way_dark, rim, haze, fog, tint, glint,
                                lamp, cobbles))
};

namespace GroundPicture {

constexpr float kWidth = 2300, kLength = 480;  // land units in a strip
constexpr float kMargin = 16;                  // additional land at both ends, so that neighbours meet without a seam
constexpr float kPixels = 0.75f;               // per land unit

engine::Vec2 Size();  // in pixels
// Paints the strip that begins at y = `near`. Can be called from any thread.
engine::Bitmap Paint(const LandPlan& plan, const LandColors& colors, float near);
// Paints the land from y = `low` on, at another scale: `rows` lines of pixels, which are 1 / `pixels` land units high.
engine::Bitmap Paint(const LandPlan& plan, const LandColors& colors, float low, int rows, float pixels);

}  // namespace GroundPicture
}  // namespace game
