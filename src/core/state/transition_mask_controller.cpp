/*
 * Draws a cover with a round hole and animates the hole's size. MaskTransition moves mask_scale_
 * frame by frame to zero or OpenScale(), SetMaskScale turns it into an opening from 0 to 1, and
 * Draw builds the cover from that. Each transition starts from the current scale, so it can take
 * over from another midway.
 */
#include "core/state/transition_mask_controller.h"

#include "engine/draw/painter.h"
#include "engine/platform/device.h"

namespace game {

REGISTER(TransitionMask, TransitionMaskController)

namespace {

// White with a round hole that touches the edges. Small: it is only ever scaled.
const engine::Sprite& Hole() {
    static const engine::Sprite hole = [] {
        constexpr int size = 512;
        engine::Bitmap bitmap(size, size);
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x) {
                const float distance = std::hypot(float(x) + 0.5f - size / 2, float(y) + 0.5f - size / 2);
                // Alpha rises from 0 to 255 between 254 and 255 pixels from the centre, e.g. 127
                // at 254.5. The outermost pixels are solid, so they meet the rectangles in Draw
                // without a gap.
                const auto solid = uint32_t(engine::Clamp01(distance - size / 2 + 2) * 255);
                bitmap.Row(y)[x] = solid * 0x01010101u;
            }
        return engine::Sprite::Of(std::move(bitmap), "transition hole");
    }();
    return hole;
}

}  // namespace

void TransitionMask::Draw(engine::Painter& painter, const engine::Affine& place, engine::Color tint) {
    static const engine::Sprite plain = engine::Sprite::Parse("gradient:#ffffff");
    const engine::Rect area = GetRect()->Area();
    const engine::Vec2 center = area.Center();
    // The open hole must clear the corners, and the 2% makes up for the sprite's solid rim. For
    // 600 by 800 the radius is 510 and the clear part reaches 506, past the corners at 500.
    const float radius = std::hypot(area.width, area.height) / 2 * opening * 1.02f;
    const float left = center.x - radius, right = center.x + radius;
    const float bottom = center.y - radius, top = center.y + radius;
    const engine::Paint paint(Color() * tint);

    if (radius > 0) painter.Draw(Hole(), engine::Rect{left, bottom, 2 * radius, 2 * radius}, place, paint);
    const auto fill = [&](float x0, float y0, float x1, float y1) {
        if (x1 > x0 && y1 > y0) painter.Draw(plain, engine::Rect{x0, y0, x1 - x0, y1 - y0}, place, paint);
    };
    const float area_right = area.x + area.width, area_top = area.y + area.height;
    // Full-width strips below and above the hole, then the sides between them. At radius 0 the
    // first two meet at the centre and cover everything.
    fill(area.x, area.y, area_right, bottom);
    fill(area.x, top, area_right, area_top);
    fill(area.x, std::max(bottom, area.y), left, std::min(top, area_top));
    fill(right, std::max(bottom, area.y), area_right, std::min(top, area_top));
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
    // Real time: a paused game can be left, too.
    for (float time = 0; time <= duration; time += engine::Clock::RealDelta()) {
        // The lower bound avoids 0/0 when the duration is zero.
        SetMaskScale(engine::Lerp(origin, target, time / std::max(duration, 0.001f)));
        co_await engine::NextFrame();
    }
    // Frames rarely land exactly on the duration, so the end value is set here.
    SetMaskScale(target);
    in_transition_ = false;
    // After closing, the mask stays enabled to keep the screen covered.
    if (MaskImage && !transitionIn) MaskImage->SetEnabled(false);
}

}  // namespace game
