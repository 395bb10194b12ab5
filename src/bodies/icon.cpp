/*
 * Paints a background and an enlarged creature into one picture, then copies that through a
 * rounded tile shape with a golden rim. Lengths are fractions of the side, so the design is the
 * same at each size. If the creature isn't found, the icon shows the background alone.
 */
#include "bodies/icon.h"

#include <algorithm>
#include <cmath>

#include "bodies/body.h"
#include "engine/draw/painting.h"

namespace bodies {

engine::Bitmap PaintIcon(int pixels) {
    using engine::Color, engine::Painting, engine::Rgb, engine::Vec2;
    const auto side = float(pixels);
    Painting ground(pixels, pixels);
    ground.FillAll({Rgb(0x24357c), Rgb(0xd9795c)});
    ground.Shine({side * 0.52f, side * 0.84f}, side * 0.2f, Rgb(0xffe6a8));
    ground.Dab({side * 0.52f, side * 0.84f}, side * 0.08f, Rgb(0xfff3cf), 0.9f);
    ground.Box({0, 0, side, side * 0.26f}, {Rgb(0x3a4a94), Rgb(0x16224f)});
    if (const Recipe recipe = FindCreature("tindersnap")) {
        Body body;
        recipe(body);
        const Rect head = body.Parts()[size_t(body.Find("Head"))].area;
        const float scale = side * 0.98f / std::max(head.width, head.height);
        // Puts the centre of the head at half the width and 0.47 of the height. Subtracting the
        // corner of Area() turns body coordinates into places within the painted picture.
        const Vec2 corner = Vec2{side / 2, side * 0.47f} - (head.Center() - Vec2{body.Area().x, body.Area().y}) * scale;
        ground.Put(body.PaintWhole(scale, Face::Glad), engine::Affine::Moved(corner));
    }
    // Distance to the tile's edge, negative inside, with coordinates from -1 to 1. The straight
    // sides lie at 0.56 + 0.42 = 0.98, and the corners have a radius of 0.42.
    const engine::Outline tile = [&](Vec2 at) {
        const Vec2 beyond{std::max(std::abs(at.x) - 0.56f, 0.0f), std::max(std::abs(at.y) - 0.56f, 0.0f)};
        return engine::Length(beyond) - 0.42f;
    };
    Painting icon(pixels, pixels);
    icon.FillAll([&](Vec2 at) {
        // Now in pixels, so that the rim and the outer edge each fade over one pixel at whatever
        // size.
        const float edge = tile({at.x / side * 2 - 1, at.y / side * 2 - 1}) * side / 2;
        Color color = ground.At(int(at.x), int(at.y));
        if (edge > -side * 0.035f) color = engine::Lerp(color, Rgb(0xffc95a), engine::Clamp01(edge + side * 0.035f));
        color.a = engine::Clamp01(0.5f - edge);
        return color;
    });
    return icon.Finished();
}

}  // namespace bodies
