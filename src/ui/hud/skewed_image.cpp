/*
 * Draws an image as a free quadrilateral instead of a rectangle. Draw asks the virtual Corners for
 * four points in local space, so the tapered class changes only the geometry and shares the
 * drawing. The order of the corners must stay the same in both classes, since Draw pairs them with
 * texture coordinates by index.
 */
#include "ui/hud/skewed_image.h"

#include "engine/draw/painter.h"

namespace game {

using engine::Vec2;

REGISTER(SkewedImage)
REGISTER(SkewAndTaperedImage)

std::array<Vec2, 4> SkewedImage::Corners() const {
    const engine::Rect area = GetRect()->Area();
    // Assumes an area centred on the origin: with Right() at 50, a fill of 1 gives 50, 0.5 gives 0
    // and 0.25 gives -25.
    const float right = area.Right() * (FillAmount() - 0.5f) * 2;
    return {Vec2{area.x - SkewX, area.y - SkewY}, Vec2{area.x + SkewX, area.Top() - SkewY},
            Vec2{SkewX + right, area.Top() + SkewY}, Vec2{right - SkewX, area.y + SkewY}};
}

std::array<Vec2, 4> SkewAndTaperedImage::Corners() const {
    std::array<Vec2, 4> corners = SkewedImage::Corners();
    // Scales about the local origin, after skew and fill, so the taper shrinks these offsets too.
    corners[0] = corners[0] * Vec2{TaperBottom, TaperLeft};
    corners[1] = corners[1] * Vec2{TaperTop, TaperLeft};
    corners[2] = corners[2] * Vec2{TaperTop, TaperRight};
    corners[3] = corners[3] * Vec2{TaperBottom, TaperRight};
    return corners;
}

void SkewedImage::Draw(engine::Painter& painter, const engine::Affine& place, engine::Color tint) {
    const engine::Sprite& sprite = Current();
    if (!sprite || FillAmount() <= 0) return;
    std::array<Vec2, 4> corners = Corners();
    for (Vec2& corner : corners) corner = place * corner;
    const engine::Paint paint(Color() * tint, Additive());
    if (sprite.Content()->IsShape()) return painter.Draw(sprite, corners, paint);
    // Shapes are squeezed into the filled part, but pictures are cut off at its right edge.
    const float shown = FillAmount();
    const engine::MeshPiece piece{{{corners[0], {0, 0}, {}},
                                   {corners[1], {0, 1}, {}},
                                   {corners[2], {shown, 1}, {}},
                                   {corners[3], {shown, 0}, {}}}};
    painter.Draw(sprite, {&piece, 1}, paint);
}

}  // namespace game
