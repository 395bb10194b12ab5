/*
 * Projects places in the world through the lens and draws them in units of the picture. The
 * constructor changes the painter's view and the destructor puts it back, so the object should
 * live only as long as the drawing. Stand and Flat scale their sizes by the spot's scale and hand
 * over to Box, while Band builds its own mesh. These three use the lens unchecked, so test the
 * object first.
 */
#include "map/land/ground_painter.h"

namespace game {

using engine::MeshPiece;
using engine::Paint;
using engine::Sprite;
using engine::Vec2;
using engine::Vec3;

namespace {
constexpr float kHalf = 540, kEdge = 20;
}

GroundPainter::GroundPainter(engine::Painter& painter)
    : painter_(painter), lens_(MapLens::Now()), before_(painter.View()) {
    painter_.SetView(before_ * MapLens::Picture());
}

GroundPainter::~GroundPainter() {
    painter_.SetView(before_);
}

void GroundPainter::Box(const Sprite& sprite, Vec2 foot, Vec2 size, const Paint& paint, float lean) const {
    // Pictures wholly outside the view are skipped. With foot.x 600 and width 100, the left edge
    // is at 550, beyond 540; a lean of 20 widens the reach to 530, so it is drawn. The absolute
    // values are needed for mirrored pictures, whose width is negative.
    const float wide = std::abs(size.x) / 2 + std::abs(lean);
    if (foot.x + wide < -kHalf || foot.x - wide > kHalf || foot.y > MapLens::Height() + kEdge ||
        foot.y + size.y < -kEdge)
        return;
    const float half = size.x / 2;
    Paint soft = paint;
    soft.between_pixels = true;
    painter_.Draw(sprite,
                  std::array<Vec2, 4>{Vec2{foot.x - half, foot.y},
                                      {foot.x - half + lean, foot.y + size.y},
                                      {foot.x + half + lean, foot.y + size.y},
                                      {foot.x + half, foot.y}},
                  soft);
}

void GroundPainter::Stand(const Sprite& sprite, Vec3 place, float height, const Paint& paint, Manner manner) const {
    if (!sprite) return;
    const MapLens::Spot spot = lens_->See(place);
    if (spot.depth < MapLens::kNearest) return;  // behind the camera
    // The width follows the sprite's proportions: height 200 at scale 0.5 gives 100, and a 300 by
    // 400 sprite is then 75 wide.
    const float tall = height * spot.scale, wide = tall * sprite.Size().x / sprite.Size().y;
    Box(sprite, spot.at + Vec2{0, manner.up * spot.scale}, {wide * manner.stretch.x, tall * manner.stretch.y}, paint,
        manner.lean * tall);
}

void GroundPainter::Flat(const Sprite& sprite, Vec3 place, float width, const Paint& paint, float up) const {
    if (!sprite) return;
    const MapLens::Spot spot = lens_->See(place);
    if (spot.depth < MapLens::kNearest) return;
    const float wide = width * spot.scale, tall = wide * sprite.Size().y / sprite.Size().x;
    // Box expects the lower edge, so half the height is taken off to centre the picture on the
    // place.
    Box(sprite, spot.at + Vec2{0, up * spot.scale - tall / 2}, {wide, tall}, paint);
}

void GroundPainter::Band(const Sprite& sprite, std::span<const Step> steps, bool additive) const {
    static std::vector<MeshPiece> pieces;
    pieces.clear();
    // Finds both edges of the band at a step. The direction runs from the previous step to the
    // next, or from the step itself at an end, and the side is at right angles to it on the
    // ground.
    const auto edges = [&](size_t i) {
        const Vec3 from = steps[i > 0 ? i - 1 : 0].place, to = steps[std::min(i + 1, steps.size() - 1)].place;
        const Vec3 way = Normalized(to - from),
                   side = Vec3(way.z, 0, -way.x) * (steps[i].width / 2 / MapLens::kLandUnits);
        return std::pair(lens_->See(steps[i].place - side).at, lens_->See(steps[i].place + side).at);
    };
    // Neighbouring pieces share their edge points, so bends leave no gaps. Three steps give two
    // pieces; fewer than two give none.
    for (size_t i = 0; i + 1 < steps.size(); ++i) {
        const auto [left, right] = edges(i);
        const auto [next_left, next_right] = edges(i + 1);
        const float from = steps[i].part, to = steps[i + 1].part;
        pieces.push_back({{{right, {from, 0}, steps[i].color},
                           {left, {from, 1}, steps[i].color},
                           {next_left, {to, 1}, steps[i + 1].color},
                           {next_right, {to, 0}, steps[i + 1].color}}});
    }
    painter_.Draw(sprite, pieces, Paint({}, additive));
}

}  // namespace game
