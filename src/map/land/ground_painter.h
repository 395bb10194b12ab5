#pragma once
// Draws things on the ground of the map as seen through its lens: upright pictures, flat ones, and bands along a way.
// Places are in world coordinates, sizes in land units.
//
//   if (const GroundPainter ground{painter}) ground.Flat(halo, node, 560, Paint(gold, true));

#include <span>

#include "engine/draw/painter.h"
#include "map/land/map_lens.h"

namespace game {

// How an upright picture stands.
struct StandingManner {
    float up = 0;                // above the ground
    float lean = 0;              // shift of the upper edge, as a share of the height
    engine::Vec2 stretch{1, 1};  // negative x: mirrored
};

class GroundPainter {
public:
    using Manner = StandingManner;
    explicit GroundPainter(engine::Painter& painter);
    ~GroundPainter();
    GroundPainter(const GroundPainter&) = delete;
    explicit operator bool() const { return lens_; }  // false while there is no MapLens

    const MapLens& Lens() const { return *lens_; }
    engine::Painter& Draw() const { return painter_; }  // in units of the picture, see map_lens.h

    // Draws a picture that stands on its lower edge.
    void Stand(const engine::Sprite& sprite, engine::Vec3 place, float height, const engine::Paint& paint = {},
               Manner manner = {}) const;
    // Draws a picture that lies on the ground, with its middle at the place. It has to be painted in that perspective
    // already.
    void Flat(const engine::Sprite& sprite, engine::Vec3 place, float width, const engine::Paint& paint = {},
              float up = 0) const;
    // A point of a band, with the band's width and colour there.
    struct Step {
        engine::Vec3 place;
        float width;
        float part;  // position in the picture, from 0, left, to 1, right
        engine::Color color;
    };
    // Draws a picture along a way. Each step says which part of the picture is there.
    void Band(const engine::Sprite& sprite, std::span<const Step> steps, bool additive) const;
    // Draws an upright picture. Positions and sizes have the units of Draw(); `foot` is the middle of its lower edge.
    void Box(const engine::Sprite& sprite, engine::Vec2 foot, engine::Vec2 size, const engine::Paint& paint = {},
             float lean = 0) const;

private:
    engine::Painter& painter_;
    const MapLens* lens_;
    engine::Affine before_;
};

}  // namespace game
