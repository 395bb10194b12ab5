#include "engine/ui/deliberate.h"

#include "engine/core/clock.h"
#include "engine/platform/device.h"
#include "engine/ui/canvas.h"

namespace engine {
namespace {

constexpr double kGlimpse = 0.25;  // seconds: no finger answers sooner to what comes to light
constexpr float kVisible = 0.5f;   // of what it is when all there
constexpr float kDrift = 0.12f;    // inches that it may move meanwhile

}  // namespace

bool Deliberate::CanBeMeant() const {
    return guards != Guard::Owned || Clock::RealNow() - seen_since_ >= kGlimpse;
}

void Deliberate::Renew() {
    seen_since_ = Clock::RealNow();
}

void Deliberate::LateUpdate() {
    const RectTransform* rect = RectTransform::Of(GetObject());
    if (guards != Guard::Owned || !rect) return;
    const Vec2 place = rect->ScreenPoint(rect->Area().Center());
    const bool has_moved = Length(place - place_) > kDrift * Device().pixels_per_inch;
    if (!has_moved && Canvas::AlphaOf(GetObject()) >= kVisible) return;
    place_ = place;
    Renew();
}

}  // namespace engine
