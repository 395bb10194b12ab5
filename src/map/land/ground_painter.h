#pragma once
// Draws things on the ground of the map, as its lens shows them: upright pictures, flat ones, and bands along a way.
// Places are those of the world, sizes are in land units.
//
//   if (const GroundPainter ground{painter}) ground.Flat(halo, node, 560, Paint(gold, true));

#include <span>

#include "engine/draw/painter.h"
#include "map/land/map_lens.h"

namespace game {

// How an upright picture stands.
struct StandingManner {
    float up = 0;                // above the ground
    float lean = 0;              // of the upper edge, in heights
    engine::Vec2 stretch{1, 1};  // a negative x mirrors
};

class GroundPainter {
public:
    using Manner = StandingManner;
    explicit GroundPainter(engine::Painter& painter);
    ~GroundPainter();
    GroundPainter(const GroundPainter&) = delete;
    explicit operator bool() const { return lens_; }  // no: nobody looks at the map

    const MapLens& Lens() const { return *lens_; }
    engine::Painter& Draw() const { return painter_; }  // units of the picture, see map_lens.h

    // It stands on its lower edge.
    void Stand(const engine::Sprite& sprite, engine::Vec3 place, float height, const engine::Paint& paint = {},
               Manner manner = {}) const;
    // It lies there, its middle on the place. Its picture is painted as it is seen, lying.
    void Flat(const engine::Sprite& sprite, engine::Vec3 place, float width, const engine::Paint& paint = {},
              float up = 0) const;
    // Along a way, the picture's right end at its end. Widths and colours are those at each place.
    struct Step {
        engine::Vec3 place;
        float width;
        float part;  // of the picture
        engine::Color color;
    };
    void Band(const engine::Sprite& sprite, std::span<const Step> steps, bool additive) const;
    // An upright box of the picture: its foot is the middle of the lower edge.
    void Box(const engine::Sprite& sprite, engine::Vec2 foot, engine::Vec2 size, const engine::Paint& paint = {},
             float lean = 0) const;

private:
    engine::Painter& painter_;
    const MapLens* lens_;
    engine::Affine before_;
};

}  // namespace game
