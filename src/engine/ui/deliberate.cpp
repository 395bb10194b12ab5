#include "engine/ui/deliberate.h"

#include "engine/core/clock.h"
#include "engine/platform/device.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"

namespace engine {

void Deliberate::RenewAll(const Object* root) {
    for (Deliberate* button : root->GetAllInChildren<Deliberate>()) button->seen_since_ = Clock::RealNow();
}

void Deliberate::OnEnable() {
    seen_since_ = Clock::RealNow();
}

void Deliberate::LateUpdate() {
    constexpr float kVisible = 0.1f;  // of what it is when all there
    constexpr float kDrift = 0.25f;   // inches that it may move meanwhile
    const RectTransform* rect = RectTransform::Of(GetObject());
    if (!rect) return;
    const auto* control = Get<Control>();
    const auto* caption = control ? dynamic_cast<const Text*>(control->Caption().Get()) : nullptr;
    const Vec2 place = rect->ScreenPoint(rect->Area().Center());
    const bool has_moved = Length(place - place_) > kDrift * Device().pixels_per_inch;
    const bool says_else = caption && caption->Content() != words_;
    if (!has_moved && !says_else && Canvas::AlphaOf(GetObject()) >= kVisible) return;
    seen_since_ = Clock::RealNow();
    place_ = place;
    if (caption) words_ = caption->Content();
}

}  // namespace engine
