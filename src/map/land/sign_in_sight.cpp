#include "map/land/sign_in_sight.h"

#include <algorithm>

#include "engine/platform/device.h"

namespace game {

REGISTER(SignInSight)

namespace {
constexpr float kFades = 60;  // this far above the highest button, the sign is back in its place
}  // namespace

void SignInSight::LateUpdate() {
    if (!sign || !sign->GetObject()->ActiveInHierarchy()) return;
    const auto* ground = engine::RectTransform::Of(sign->GetObject()->Parent());
    const float unit = ground ? ground->OnScreen().right.x : 0, width = engine::Device().screen_size.x;
    if (unit <= 0 || width <= 0) return;
    const float screen_unit = width / 1080, scale = std::max(smallest * screen_unit / unit, 1.0f);
    float left = INFINITY, right = -INFINITY;
    const auto include = [&](const engine::RectTransform& part, float pixels) {
        const engine::Rect area = part.Area();
        const float middle = part.ScreenPoint({area.x + area.width / 2, 0}).x - moved_ * unit;
        left = std::min(left, middle - area.width / 2 * pixels);
        right = std::max(right, middle + area.width / 2 * pixels);
    };
    include(*sign, unit * scale);
    if (badge) {
        const float own_scale = screen_unit / (unit * scale);  // the badge is part of the sign, and would grow with it
        badge->GetObject()->SetLocalScale({own_scale, own_scale, 1});
        if (std::ranges::any_of(badge->GetObject()->Children(), &engine::Object::ActiveSelf))
            include(*badge, screen_unit);
    }

    const float side = room * screen_unit;
    // Keeps a visible sign between the round buttons at both sides, if there is room for it. Above these buttons, the
    // sign returns to its own place.
    const bool fits = right - left < width - 2 * side && right > 0 && left < width;
    const float shift = !fits ? 0 : std::max(side - left, 0.0f) - std::max(right - (width - side), 0.0f);
    const float above = engine::Clamp01((sign->ScreenPoint({}).y / screen_unit - up_to) / kFades);
    Place(shift * (1 - above) / unit, scale);
}

void SignInSight::Place(float moved, float scale) {
    if (std::abs(moved - moved_) < 0.5f && std::abs(scale - scale_) < 0.005f) return;
    moved_ = moved;
    scale_ = scale;
    if (!home_) home_ = sign->AnchoredPosition();
    sign->SetAnchoredPosition(*home_ + engine::Vec2{moved, 0});
    if (smallest > 0) sign->GetObject()->SetLocalScale({scale, scale, 1});
}

}  // namespace game
