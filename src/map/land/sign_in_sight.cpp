#include "map/land/sign_in_sight.h"

#include <algorithm>

#include "engine/platform/device.h"

namespace game {

REGISTER(SignInSight)

namespace {
constexpr float kFades = 60;  // so far above the highest button it is back in its place
}  // namespace

void SignInSight::LateUpdate() {
    if (!sign || !sign->GetObject()->ActiveInHierarchy()) return;
    const auto* ground = engine::RectTransform::Of(sign->GetObject()->Parent());
    const float unit = ground ? ground->OnScreen().right.x : 0, width = engine::Device().screen_size.x;
    if (unit <= 0 || width <= 0) return;
    float left = INFINITY, right = -INFINITY;
    const auto include = [&](const engine::RectTransform& part) {
        const engine::Rect area = part.Area();
        const float middle = part.ScreenPoint({area.x + area.width / 2, 0}).x - moved_ * unit;
        const float half = area.width / 2 * part.OnScreen().right.x;
        left = std::min(left, middle - half);
        right = std::max(right, middle + half);
    };
    include(*sign);
    for (const auto& part : with_it)
        if (part && std::ranges::any_of(part->GetObject()->Children(), &engine::Object::ActiveSelf)) include(*part);

    const float screen_unit = width / 1080, side = room * screen_unit;
    // What is on its way out of the picture goes; the rest stays between the buttons, if it fits there.
    const bool fits = right - left < width - 2 * side && right > 0 && left < width;
    const float too_far = !fits ? 0 : std::max(side - left, 0.0f) - std::max(right - (width - side), 0.0f);
    const float above = engine::Clamp01((sign->ScreenPoint({}).y / screen_unit - up_to) / kFades);
    Move(too_far * (1 - above) / unit - moved_);
}

void SignInSight::Move(float by) {
    if (std::abs(by) < 0.5f) return;
    moved_ += by;
    const auto move = [by](engine::RectTransform* part) {
        if (part) part->SetAnchoredPosition(part->AnchoredPosition() + engine::Vec2{by, 0});
    };
    move(sign);
    for (const auto& part : with_it) move(part);
}

}  // namespace game
