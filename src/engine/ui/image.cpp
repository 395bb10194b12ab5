/*
 * Drawing and hit testing both start from the rectangle that Shown() returns, so a tap is tested
 * against what is painted, even when a picture leaves part of its element empty. Both take the
 * sprite from Current(), so a state sprite also decides where taps land.
 */
#include "engine/ui/image.h"

namespace engine {

Rect Image::Shown() const {
    const Rect area = GetRect()->Area();
    const engine::Sprite& sprite = Current();
    const bool is_picture = sprite && !sprite.Content()->IsShape() && sprite.Slice() == 0;
    const Vec2 size = sprite.Size();
    if (!keeps_proportions_ || !is_picture || size.x <= 0 || size.y <= 0) return area;
    // The smaller ratio lets the whole picture fit: 100 x 50 in an area of 200 x 200 gives min(2,
    // 4) = 2, so 200 x 100, with 50 left free above and below.
    const Vec2 shown = size * std::min(area.width / size.x, area.height / size.y);
    return {area.Center().x - shown.x / 2, area.Center().y - shown.y / 2, shown.x, shown.y};
}

void Image::Draw(Painter& painter, const Affine& place, engine::Color tint) {
    const Rect shown = Shown();
    if (!Current() || fill_.amount <= 0 || shown.width <= 0 || shown.height <= 0) return;
    Paint paint(Color() * tint, fill_);
    paint.additive = additive_;
    paint.white = white_;
    const Vec3 scale = GetObject()->LocalScale();
    paint.between_pixels = smooth_ || std::abs(scale.x) != 1 || std::abs(scale.y) != 1;
    const float depth = GetRect()->DrawnDepth();
    // A sprite with a lip keeps its place and gets the depth through the paint; other sprites are
    // moved down whole.
    if (Current().Content()->shape.lip_height > 0)
        paint.depth = depth;
    else if (depth != 0)
        return painter.Draw(Current(), shown, place * Affine::Moved({0, -depth}), paint);
    painter.Draw(Current(), shown, place, paint);
}

bool Image::IsSolidAt(Vec2 local_point) const {
    // This comes before the rectangle test, so without a threshold the empty margins beside a
    // picture are solid, too.
    if (alpha_threshold_ <= 0 || !Current()) return true;
    const Rect shown = Shown();
    if (!shown.Contains(local_point)) return false;
    const Vec2 at{(local_point.x - shown.x) / shown.width, (local_point.y - shown.y) / shown.height};
    return Current().AlphaAt(at) >= alpha_threshold_;
}

}  // namespace engine
