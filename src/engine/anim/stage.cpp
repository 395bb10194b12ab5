#include "engine/anim/stage.h"

namespace engine {

REGISTER(Stage, StageLayer)

namespace {

// The sum of two waves with different periods, so that the shaking never looks like a circle.
float Swing(double now, double speed, double phase) {
    return float(std::sin(now * speed + phase) * 0.6 + std::sin(now * speed * 1.7 + phase * 2) * 0.4);
}

}  // namespace

void Stage::Shake(float amount) {
    amount_ = std::min(amount_ + amount, 1.0f);
}

Async<void> Stage::Focus(Vec2 at, float zoom, Motion::Timing timing) {
    return Motion::Tween(this, "focus", timing, [=, this, from = focus_, before = zoom_](float way) {
        zoom_ = LerpUnclamped(before, zoom, way);
        // If the stage is zoomed in already, the focus moves over gradually. Otherwise it starts at the new point.
        focus_ = before == 1 ? at : LerpUnclamped(from, at, way);
    });
}

Async<void> Stage::Focus(Ref<Object> on, float zoom, Motion::Timing timing) {
    if (!on) return CompletedAsync();
    const Vec3 middle = on->WorldMatrix() * Vec3(on->Extent().Center());
    return Focus((GetObject()->WorldMatrix().Inverse() * middle).XY(), zoom, timing);
}

void Stage::Update() {
    amount_ = std::max(amount_ - Clock::RealDelta() * calm, 0.0f);
}

void StageLayer::LateUpdate() {
    if (!stage_) return;
    const double now = Clock::RealNow();
    const float swing = stage_->amount_ * stage_->amount_ * stage_->reach * shake;
    const Vec2 offset{Swing(now, 61, 0) * swing, Swing(now, 53, 2) * swing};
    const float size = LerpUnclamped(1.0f, stage_->zoom_, zoom);
    // The focus is in the stage's space, and the pivot in the layer's own, which may be shifted.
    const Vec2 pivot =
        GetObject() == stage_->GetObject() ? stage_->focus_ : stage_->focus_ - GetObject()->LocalPosition().XY();
    GetObject()->SetPose(
        this,
        {.offset = offset, .angle = Swing(now, 47, 1) * swing * 0.03f * zoom, .scale = {size, size}, .pivot = pivot});
}

}  // namespace engine
