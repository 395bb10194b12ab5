/*
 * Keeps a value within a range and shows it through the anchors of the fill and the handle.
 * Presses and drags go through Follow() to SetValue(), which leaves rounding, limits and display
 * to SetQuietly() and raises Changed only if the stored value differs afterwards.
 */
#include "engine/ui/slider.h"

#include <algorithm>
#include <cmath>

#include "engine/ui/canvas.h"

namespace engine {

void Slider::SetValue(float value) {
    const float before = value_;
    SetQuietly(value);
    if (value_ != before) Changed.Raise(value_);
}

void Slider::SetQuietly(float value) {
    if (!std::isfinite(value)) return;
    if (whole_numbers_) value = std::nearbyint(value);
    // Limits come after rounding and win over it: with whole numbers and a maximum of 2.5, 3
    // becomes 2.5. The inner max keeps std::clamp valid while the minimum is above the maximum, as
    // between SetMin() and SetMax().
    value_ = std::clamp(value, min_, std::max(min_, max_));
    Show();
}

void Slider::SetRange(float min, float max) {
    min_ = min;
    max_ = max;
    SetValue(value_);
}

void Slider::SetWholeNumbers(bool whole) {
    whole_numbers_ = whole;
    SetValue(value_);
}

void Slider::SetDirection(Axis direction) {
    direction_ = direction;
    Show();
}

void Slider::SetFillRect(Ref<RectTransform> fill) {
    fill_ = fill;
    Show();
}

void Slider::SetHandle(Ref<RectTransform> handle) {
    handle_ = handle;
    Show();
}

void Slider::OnEnable() {
    Control::OnEnable();
    Show();
}

void Slider::Show() {
    Vec2 low{0, 0}, high{1, 1};
    Along(high, direction_) = Fraction();
    if (fill_) fill_->SetAnchors(low, high);
    // The fill starts at 0, but the handle gets both anchors at the fraction.
    Along(low, direction_) = Fraction();
    if (handle_) handle_->SetAnchors(low, high);
}

void Slider::OnPress(const PointerEventData& event) {
    Control::OnPress(event);
    Follow(event.position);
}

void Slider::OnDrag(const PointerEventData& event) {
    Follow(event.position);
}

void Slider::Follow(Vec2 screen_point) {
    if (!IsInteractable()) return;
    const RectTransform* track = handle_ && handle_->Parent() ? handle_->Parent() : GetRect();
    const Vec2 at = track->LocalPoint(screen_point);
    const Rect area = track->Area();
    const float length = Along(area.Size(), direction_);
    if (length <= 0) return;
    const float fraction = Along(at - Vec2{area.x, area.y}, direction_) / length;
    SetValue(min_ + (max_ - min_) * Clamp01(fraction));
}

}  // namespace engine
