/*
 * Turns a position and a visible share into the anchors of the handle, and turns the finger's
 * place on the track back into a position. Show() is the way for code to move the handle; only
 * OnDrag() raises Changed, also when OnPress() calls it for a press beside the handle.
 */
#include "engine/ui/scrollbar.h"

namespace engine {

void Scrollbar::Show(float value, float part) {
    value_ = Clamp01(value);
    part_ = std::clamp(part, 0.05f, 1.0f);
    if (!handle_) return;
    handle_->GetObject()->SetActive(part_ < 1);
    Vec2 low{0, 0}, high{1, 1};
    // The handle travels over what its own length leaves free: a part of 0.25 at value 1 spans
    // 0.75 to 1.
    engine::Along(low, direction_) = value_ * (1 - part_);
    engine::Along(high, direction_) = value_ * (1 - part_) + part_;
    handle_->SetAnchors(low, high);
}

float Scrollbar::Along(Vec2 screen_point) const {
    const RectTransform* track = handle_->Parent() ? handle_->Parent() : GetRect();
    const Rect area = track->Area();
    const float length = engine::Along(area.Size(), direction_);
    return length > 0 ? engine::Along(track->LocalPoint(screen_point) - Vec2{area.x, area.y}, direction_) / length : 0;
}

void Scrollbar::OnPress(const PointerEventData& event) {
    Control::OnPress(event);
    if (!handle_ || !IsInteractable()) return;
    const float low = value_ * (1 - part_);
    grabbed_at_ = Along(event.position) - low;
    if (grabbed_at_ >= 0 && grabbed_at_ <= part_) return;
    grabbed_at_ = part_ / 2;  // pressed beside the handle: its middle comes to the finger
    OnDrag(event);
}

void Scrollbar::OnDrag(const PointerEventData& event) {
    if (!handle_ || !IsInteractable() || part_ >= 1) return;
    // Reverses the formula in Show(); the check for a full part above prevents division by zero.
    const float value = Clamp01((Along(event.position) - grabbed_at_) / (1 - part_));
    if (value == value_) return;
    Show(value, part_);
    Changed.Raise(value);
}

}  // namespace engine
