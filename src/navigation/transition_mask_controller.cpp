#include "navigation/transition_mask_controller.h"

#include "engine/draw/painter.h"
#include "engine/platform/device.h"

namespace game {

REGISTER(TransitionMask, TransitionMaskController)

namespace {

constexpr float kRim = 14;       // units
constexpr float kMargin = 0.2f;  // share of the picture on each side of the hole

// Returns a white picture with a round hole. It is always scaled, so it can be small.
const engine::Sprite& Hole() {
    static const engine::Sprite hole = [] {
        constexpr int size = 512;
        engine::Bitmap bitmap(size, size);
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) {
                const float distance = std::hypot(float(x) + 0.5f - size / 2, float(y) + 0.5f - size / 2);
                const auto solid = uint32_t(engine::Clamp01(distance - size * (0.5f - kMargin)) * 255);
                bitmap.Row(y)[x] = solid * 0x01010101u;
            }
        return engine::Sprite::Of(std::move(bitmap), "transition hole");
    }();
    return hole;
}

// Returns where the picture has to be drawn for a hole of this radius.
engine::Rect Around(engine::Vec2 center, float radius) {
    const float half = radius / (1 - 2 * kMargin);
    return {center.x - half, center.y - half, 2 * half, 2 * half};
}

}  // namespace

void TransitionMask::Draw(engine::Painter& painter, const engine::Affine& place, engine::Color tint) {
    static const engine::Sprite plain = engine::Sprite::Parse("gradient:#ffffff");
    const engine::Rect area = GetRect()->Area();
    const engine::Paint paint(Color() * tint);
    const float radius = std::hypot(area.width, area.height) / 2 * opening * 1.02f;
    if (radius <= 0) return painter.Draw(plain, area, place, paint);

    painter.Draw(Hole(), Around(area.Center(), radius), place, rim * tint);
    const engine::Rect hole = Around(area.Center(), radius + kRim);
    painter.Draw(Hole(), hole, place, paint);

    // Fill the rest, up to the edges of the screen. It overlaps the picture a little, so that no seam shows.
    const float right = area.x + area.width, top = area.y + area.height;
    const float low = std::max(hole.y + 2, area.y), high = std::min(hole.y + hole.height - 2, top);
    const auto fill = [&](float x0, float y0, float x1, float y1) {
        if (x1 > x0 && y1 > y0) painter.Draw(plain, engine::Rect{x0, y0, x1 - x0, y1 - y0}, place, paint);
    };
    fill(area.x, area.y, right, low);
    fill(area.x, high, right, top);
    fill(area.x, low, hole.x + 2, high);
    fill(hole.x + hole.width - 2, low, right, high);
}

void TransitionMaskController::OnStart() {
    UpdateAspectRatio();
    if (!in_transition_) SetMaskScale(OpenScale());
}

void TransitionMaskController::UpdateAspectRatio() {
    const engine::Vec2 screen = engine::Device().screen_size;
    if (screen.y > 0) aspect_ratio_ = screen.x / screen.y;
}

void TransitionMaskController::SetMaskScale(float scale) {
    mask_scale_ = scale;
    if (MaskImage) MaskImage->opening = scale / OpenScale();
}

void TransitionMaskController::StartTransition(bool transitionIn) {
    routine_.Stop();
    routine_ = Start(MaskTransition(transitionIn));
}

engine::Routine TransitionMaskController::MaskTransition(bool transitionIn) {
    UpdateAspectRatio();
    in_transition_ = true;
    if (MaskImage) MaskImage->SetEnabled(true);
    const float origin = mask_scale_, target = transitionIn ? 0 : OpenScale();
    const float duration = transitionIn ? InTransitionTime : OutTransitionTime;
    // Uses real time, because the player can also leave a paused game.
    for (float time = 0; time <= duration; time += engine::Clock::RealDelta()) {
        SetMaskScale(engine::Lerp(origin, target, time / std::max(duration, 0.001f)));
        co_await engine::NextFrame();
    }
    SetMaskScale(target);
    in_transition_ = false;
    if (MaskImage && !transitionIn) MaskImage->SetEnabled(false);
}

}  // namespace game
